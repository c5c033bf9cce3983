#include "engine/cards/MoveValidators.h"

namespace Veskaran::QuorvelEngine {

ActiveMoveValidator::ActiveMoveValidator() : Validator({}) {}
ValidationContext ActiveMoveValidator::MakeContext(const Player*) { return {}; }
ValidationContext ActiveMoveValidator::MakeContext(const BaseCreature*, const BaseCreatureStats*) {
    return {};
}
PassiveMoveValidator::PassiveMoveValidator() : Validator({}) {}
ValidationContext PassiveMoveValidator::MakeContext(const BaseCreature*) { return {}; }
ActionValidator::ActionValidator() : Validator({}) {}
ValidationContext ActionValidator::MakeContext(const Player*) { return {}; }
CombatValidator::CombatValidator() : Validator({}) {}
ValidationContext CombatValidator::MakeContext(const BaseHero*) { return {}; }
ValidationContext CombatValidator::MakeContext(const BaseHero*, const BaseCreatureStats*, Pos) { return {}; }

}  // namespace Veskaran::QuorvelEngine
