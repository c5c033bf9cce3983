#include "engine/cards/EquippableCardEffects.h"

namespace Veskaran::QuorvelEngine {

std::vector<PrecalculatedEffect> EquippableCardEffects::PrecalculateCardEffects(const Card*, Random&) const {
    return {};
}
PrecalculatedEffect EquippableCardEffects::CreatePrecalculatedEffect(const CardEffect&, Random&) const {
    return {};
}
void EquippableCardEffects::EquipEffect(Card*, const StatChangeInfo&, std::vector<PrecalculatedEffect>) {}

}  // namespace Veskaran::QuorvelEngine
