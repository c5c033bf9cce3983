/*
 * Lists the tile facts to save and draws how many such tiles a quadrant gets.
 */
#include "engine/board/TileConfig.h"

#include "common/core/Random.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(TileConfig, Type, Category, QuantityPerQuadrantMin, QuantityPerQuadrantMax, MovementCost,
              EnterDamage, EnterHealth, HasSanctifiedWards)

int TileConfig::RandomQuantityPerQuadrant() const {
    // Next leaves out its upper bound, hence the + 1: bounds of 2 and 4 call Next(2, 5).
    return BaseGame::Instance()->GameplayRandom().Next(QuantityPerQuadrantMin, QuantityPerQuadrantMax + 1);
}

}  // namespace Veskaran::QuorvelEngine
