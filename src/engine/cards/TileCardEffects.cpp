#include "engine/cards/TileCardEffects.h"

#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

std::vector<PrecalculatedEffect> TileCardEffects::PrecalculateTileEffectResult(const Card*, Random&) const {
    return {};
}
PrecalculatedEffect TileCardEffects::CreatePrecalculatedEffect(const CardEffect&, Random&) const {
    return {};
}
Pos TileCardEffects::GetClosestIdleBane(Random&) const { return Pos::InvalidPos; }
void TileCardEffects::ApplyEffect(Card*, BaseCreature*, const StatChangeInfo&,
                                  std::vector<PrecalculatedEffect>, TransactionPtr transaction) {
    if (transaction) transaction->AcceptAndComplete();
}

}  // namespace Veskaran::QuorvelEngine
