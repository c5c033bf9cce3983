#include "engine/cards/DiceRollConfig.h"

#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

using ConfigConfirmation = DiceRollConfig::ConfigConfirmation;
SAVED_MEMBERS(ConfigConfirmation, DicePile, LockedDice, RemovedDice, ExplodePoolDice)

DiceRollConfig::DiceRollConfig(QuorvelEngine::BaseCreature* creature, DiceRollResolver* rollResolver,
                               bool isRollAuthority)
    : BaseDiceRollConfig(creature, rollResolver), _isRollAuthority(isRollAuthority) {}

DiceRollConfig* DiceRollConfig::CreateCombatDiceConfig(QuorvelEngine::BaseCreature*, CombatConfig*, PhaseType,
                                                       bool) {
    return nullptr;
}
DiceRollConfig* DiceRollConfig::CreatePerilsDiceConfig(PerilChallenge*, QuorvelEngine::BaseCreature*,
                                                       PhaseType, bool) {
    return nullptr;
}
QuorvelEngine::Creature* DiceRollConfig::Creature() const { return nullptr; }
void DiceRollConfig::BeginApplyCard(Card*, QuorvelEngine::BaseCreature*, CombatantType) {}
void DiceRollConfig::BeginApplyLoadoutItem(const LoadoutItem*, QuorvelEngine::BaseCreature*, CombatantType) {}
void DiceRollConfig::BeginApplySpecialStatus(SpecialStatus*, CombatantType) {}
void DiceRollConfig::AddDice(DiceSource, CombatantType, int) {}
void DiceRollConfig::AddRotDice(CombatantType, int, int) {}
int DiceRollConfig::RemoveDice(DiceSource, CombatantType, int) { return 0; }
void DiceRollConfig::AddExplodeDice(DiceSource, CombatantType, int) {}
void DiceRollConfig::AddExtraLockedDice(DiceSource, const std::vector<DiceSymbol>&) {}
void DiceRollConfig::AddExtraLockedResolutions(DiceSource, const std::vector<DiceResolution>&) {}
void DiceRollConfig::ReserveDieForBurning() {}
void DiceRollConfig::ResolveBurnDie(Card*) {}
void DiceRollConfig::ResolveDie(InstanceId, bool, DiceSymbol, TransactionPtr dieResolvedTransaction) {
    dieResolvedTransaction->AcceptAndComplete();
}
void DiceRollConfig::QuickRollDice() {}
void DiceRollConfig::QuickRollExplodeDice() {}
std::string DiceRollConfig::ToString() const { return {}; }

}  // namespace Veskaran::QuorvelEngine
