// A copy's part in combats.

#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimCreature.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"

namespace Veskaran::QuorvelEngine {

// The fight runs to its end inside this call. The callback is then handed a win for this copy and
// a loss for the opponent, whatever the dice gave. That result lives on the stack, so the callback
// must not keep the pointer.
void SimCreature::StartCombat(Creature* defender,
                              std::function<void(CombatResult*)> handleCombatResultAction) {
    SimCreature& opponent = _aiPlayerOwner.GetSimTarget(*defender);
    RunCombat(*this, opponent);
    CombatResult won(this, &opponent, CombatResult::Result::Win, CombatResult::Result::Lose);
    if (handleCombatResultAction) handleCombatResultAction(&won);
}

void SimCreature::StartCombatAsDefender(Creature* attacker) {
    RunCombat(_aiPlayerOwner.GetSimTarget(*attacker), *this);
}

// Called on one of the two sides, which is why the opponent has to be worked out first. The
// opponent's level stays open to the end of the function and so covers LeaveCombat as well.
void SimCreature::RunCombat(SimCreature& attacker, SimCreature& defender) {
    SimCreature& opponent = &attacker == this ? defender : attacker;
    const SimLevel opponentLevel(opponent.Root(), SimChangeSourceType::Combat);
    Combat combat;
    // Points to a local object, so it is set only while SimStart runs and must be null again
    // before Combat goes out of scope.
    _simCombat = &combat;
    combat.SimStart(&attacker, &defender, BaseGame::Instance()->TurnManager()->CurrentPhase());
    _simCombat = nullptr;
    attacker.LeaveCombat();
    defender.LeaveCombat();
}

void SimCreature::CompleteCardBurning(CardBurnContext context) {
    BaseCreature::CompleteCardBurning(context);
    // Outside RunCombat the pointer is null, and burning cards then stops at the base step.
    if (context == CardBurnContext::Battle && _simCombat) RunInitialCombatSim();
}

// Only the opponent's pool is settled by estimate here. That comes before the planning node is
// added, and SimFinish comes last.
void SimCreature::RunInitialCombatSim() {
    auto& attacker = static_cast<SimCreature&>(*_simCombat->GetAttacker());
    auto& defender = static_cast<SimCreature&>(*_simCombat->GetDefender());
    (&attacker == this ? defender : attacker).CurrentDiceRollConfig()->CalculateMostLikelyResults();
    _aiPlayerOwner.AIPlanner().AddCombatPlanningNode(attacker, defender);
    _simCombat->SimFinish();
}

void SimCreature::ResumeCombat(SimDiceRollConfig* diceRollConfig) {
    OnBeginCombat(diceRollConfig->RollResolver()->CombatConfig());
}

// The pool is put back after ClearCombatConfig, so that it can still be read once the combat is
// over.
void SimCreature::LeaveCombat() {
    SimDiceRollConfig* pool = _currentDiceRollConfig;
    ClearCombatConfig();
    _currentDiceRollConfig = pool;
    _isInCombat = false;
}

BaseDiceRollConfig* SimCreature::CurrentBaseDiceRollConfig() const { return _currentDiceRollConfig; }

// Null clears the pool. A pool of another kind makes the cast to a reference throw, rather than
// leave a null behind.
void SimCreature::SetCurrentBaseDiceRollConfig(BaseDiceRollConfig* diceRollConfig) {
    _currentDiceRollConfig = diceRollConfig ? &dynamic_cast<SimDiceRollConfig&>(*diceRollConfig) : nullptr;
}

CombatConfig* SimCreature::CreateCombatConfig(CombatRole combatRole, CombatantType combatantType, bool,
                                              BaseCreature* opponent, PhaseType phase, bool ambushed) {
    return CombatConfig::CreateSimCombatConfig(combatRole, combatantType, this, opponent, phase, ambushed);
}

void SimCreature::OnBeginCombat(CombatConfig* combatConfig) {
    BaseCreature::OnBeginCombat(combatConfig);
    _isInCombat = true;
}

// Damage and effects go first, while the copy still counts as being in combat. The flag drops
// last.
void SimCreature::OnEndCombat(CombatResult* result) {
    result->ApplyDamageAndEffects(this, result->Opponent(this));
    BaseCreature::OnEndCombat(result);
    _isInCombat = false;
}

}  // namespace Veskaran::QuorvelEngine
