/*
 * Answers for a combat in which nobody fights. Start ends the transaction at once with a null
 * result, the state steps do nothing, and the queries report no fighters, no configuration and no
 * place. Code that asks about combat can thus call any of these at any time and in any order.
 */
#include "engine/cards/Combat.h"

#include "engine/core/GameFlowTransaction.h"

namespace Veskaran::QuorvelEngine {

void Combat::Init() {}
void Combat::Reset() {}
// No fight yet: the starter learns so at once.
void Combat::Start(BaseCreature*, BaseCreature*,
                   ResultGameFlowTransactionPtr<CombatResult*> gameFlowTransaction, PhaseType) {
    // Completing the transaction is what lets the starter go on. The result is null, so it must be
    // checked before use.
    gameFlowTransaction->AcceptAndComplete(nullptr);
}
void Combat::AdvanceCombatState() {}
void Combat::OnStartCombatState(TransactionPtr) {}
void Combat::OnCompleteCombatState(TransactionPtr) {}
void Combat::OnRemoteCombatantReadyToAdvance(QuorvelEngine::CombatState) {}
void Combat::OnResolve(const CombatRollResult&, const CombatRollResult&, TransactionPtr) {}
// All three overloads return null whichever fighter is asked for, so callers must test the
// pointer.
CombatConfig* Combat::GetFighterConfig(const BaseCreature*) const { return nullptr; }
CombatConfig* Combat::GetFighterConfig(CombatRole) const { return nullptr; }
CombatConfig* Combat::GetFighterConfig(CombatantType) const { return nullptr; }
std::vector<BaseCreature*> Combat::Combatants() const { return {}; }
BaseCreature* Combat::GetAttacker() const { return nullptr; }
BaseCreature* Combat::GetDefender() const { return nullptr; }
BaseCreature* Combat::GetPrimaryCombatant() const { return nullptr; }
BaseCreature* Combat::GetSecondaryCombatant() const { return nullptr; }
BaseCreature* Combat::GetCombatant(CombatantType) const { return nullptr; }
BaseCreature* Combat::GetOpponent(const BaseCreature*) const { return nullptr; }
// The creature is not read, so a null pointer also gets false.
bool Combat::IsInCombat(const BaseCreature*) const { return false; }
bool Combat::IsAttacker(const BaseCreature*) const { return false; }
bool Combat::WasAmbushed(const BaseCreature*) const { return false; }
bool Combat::IsSurpriseAttack() const { return false; }
// InvalidPos marks that there is no tile; it must not be used for a tile lookup.
Pos Combat::CombatPos() const { return Pos::InvalidPos; }
void Combat::OnNPCRemoved(NPC*) {}

}  // namespace Veskaran::QuorvelEngine
