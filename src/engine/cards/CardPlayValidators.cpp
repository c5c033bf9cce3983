#include "engine/cards/CardPlayValidators.h"

namespace Veskaran::QuorvelEngine {

PlaceCardValidator::PlaceCardValidator(bool) : Validator({}) {}
ValidationContext PlaceCardValidator::MakeContext(const BaseCreature*, const QuorvelEngine::Card*) {
    return {};
}
EquipCardValidator::EquipCardValidator(bool, CardAction) : Validator({}) {}
ValidationContext EquipCardValidator::MakeContext(const Player*, const QuorvelEngine::Card*,
                                                  const QuorvelEngine::Card*) {
    return {};
}

}  // namespace Veskaran::QuorvelEngine
