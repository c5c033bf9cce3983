#pragma once

#include "common/saving/Saved.h"
#include "engine/board/BoardEnums.h"

namespace Veskaran::QuorvelEngine {

// The authored facts about one type of tile.
struct TileConfig {
    TileType Type = TileType::None;
    TileCategory Category = TileCategory::None;
    int QuantityPerQuadrantMin = 0;
    int QuantityPerQuadrantMax = 0;
    int MovementCost = 1;
    int EnterDamage = 0;
    int EnterHealth = 0;
    bool HasSanctifiedWards = false;

    // Drawn with the match's gameplay generator, both bounds included.
    int RandomQuantityPerQuadrant() const;

    SAVED_RECORD(TileConfig)
};

}  // namespace Veskaran::QuorvelEngine
