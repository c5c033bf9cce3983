#include "engine/cards/ConsumableCardEffects.h"

#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

std::vector<PrecalculatedEffect> ConsumableCardEffects::PrecalculateCardEffects(const Card*, bool, Random&) {
    return {};
}
std::vector<PrecalculatedEffect> ConsumableCardEffects::PrecalculatePerilEffects(const Peril*, Random&) {
    return {};
}
PrecalculatedEffect ConsumableCardEffects::CreatePrecalculatedEffect(const CardEffect&, const Card*, bool,
                                                                     Random&) {
    return {};
}
std::vector<InstanceId> ConsumableCardEffects::GetRandomCardIds(Random&, std::vector<Card*>, int, bool) {
    return {};
}
void ConsumableCardEffects::ApplyEffect(Card*, BaseCreature*, const StatChangeInfo&,
                                        std::vector<PrecalculatedEffect>,
                                        ResultTransactionPtr<CardEffectResult> transaction, TileEncounter*,
                                        int) {
    if (transaction) transaction->AcceptAndComplete(CardEffectResult::None);
}
void ConsumableCardEffects::RemoveHealth(int, Card*, BaseCreature*) {}
void ConsumableCardEffects::RemoveActionPoints(int, Card*, BaseCreature*) {}

}  // namespace Veskaran::QuorvelEngine
