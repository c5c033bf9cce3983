/*
 * Gives the dice pool its constructor and the neutral behaviour of its base: the hooks for cards,
 * items and statuses do nothing, and the questions about explodes and rerolls are answered with
 * no. Only IsFinished looks at the counters.
 */
#include "engine/cards/BaseDiceRollConfig.h"

namespace Veskaran::QuorvelEngine {

BaseDiceRollConfig::BaseDiceRollConfig(QuorvelEngine::BaseCreature* creature, DiceRollResolver* rollResolver)
    : _baseCreature(creature), _rollResolver(rollResolver) {}

// Two unrolled dice and one that is rolling make three unresolved, so the pool isn't finished.
// ExplodePoolCount is left out of that sum.
bool BaseDiceRollConfig::IsFinished() const { return UnresolvedCount() == 0; }
bool BaseDiceRollConfig::CouldHaveExplodes() const { return false; }
bool BaseDiceRollConfig::NeedsExplodeRoll() const { return false; }
bool BaseDiceRollConfig::NeedsReroll() const { return false; }
void BaseDiceRollConfig::BeginApplyCard(Card*, QuorvelEngine::BaseCreature*, CombatantType) {}
void BaseDiceRollConfig::BeginApplyLoadoutItem(const LoadoutItem*, QuorvelEngine::BaseCreature*,
                                               CombatantType) {}
void BaseDiceRollConfig::BeginApplySpecialStatus(SpecialStatus*, CombatantType) {}
void BaseDiceRollConfig::AddDice(DiceSource, CombatantType, int) {}
void BaseDiceRollConfig::AddRotDice(CombatantType, int, int) {}
// Zero tells the caller that no die was taken.
int BaseDiceRollConfig::RemoveDice(DiceSource, CombatantType, int) { return 0; }
void BaseDiceRollConfig::AddExplodeDice(DiceSource, CombatantType, int) {}
void BaseDiceRollConfig::ReserveDieForBurning() {}
void BaseDiceRollConfig::DiceRolled(int, bool) {}
void BaseDiceRollConfig::CompleteDieResolution(const SymbolResolutionData&) {}
std::string BaseDiceRollConfig::ToString() const { return {}; }

}  // namespace Veskaran::QuorvelEngine
