#include "client/hud/encounters/fights/CombatManager.h"

#include "client/creatures/BoardFight.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/dice/EncounterCues.h"
#include "client/hud/encounters/BoardIcon.h"
#include "client/hud/encounters/fights/CombatMenu.h"
#include "client/match/GameController.h"
#include "client/match/SendAndWait.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/presenter/CombatDriver.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

Combat& RunningCombat() { return *BaseGame::Instance()->Combat(); }
bool IsCombatInteractive() { return RunningCombat().CombatType() == CombatType::Interactive; }

}  // namespace

SAVED_MEMBERS(CombatManager, PeekCombatPrefab, PostCombatScreenApplyDelay)

void CombatManager::InitSingletonInstance() {
    using Self = CombatManager;
    Common::MessageRegister& on = _messageRegister;
    on.Add<CombatDriver::Message::PrepareCombatState>(this, &Self::OnPrepareCombatState);
    on.Add<CombatDriver::Message::StartCombatState>(this, &Self::OnStartCombatState);
    on.Add<CombatDriver::Message::CompleteCombatState>(this, &Self::OnCompleteCombatState);
    on.Add<CombatOutcome::Message::PrepareToStrike>(this, &Self::OnPrepareToStrike);
    on.Add<Combat::Message::Abort>(this, &Self::AbortCombat);
    on.Add<Creature::Message::CompleteCardBurning>(this, &Self::CreatureCompleteCardBurning);
}

void CombatManager::SetPresetRollResultSymbols(Symbols attackerSymbols, Symbols defenderSymbols) {
    AttackerPresetRollResultSymbols = std::move(attackerSymbols);
    DefenderPresetRollResultSymbols = std::move(defenderSymbols);
}

void CombatManager::ApplyPresets() {
    const auto apply = [](const BaseCreature* fighter, const Symbols& symbols) {
        if (!symbols.empty()) fighter->CurrentBaseDiceRollConfig()->SetPresetRollResults(symbols);
    };
    apply(RunningCombat().GetAttacker(), AttackerPresetRollResultSymbols);
    apply(RunningCombat().GetDefender(), DefenderPresetRollResultSymbols);
}

void CombatManager::OnPrepareCombatState(CombatState state, TransactionPtr transaction) {
    if (state == CombatState::BattlePrep) ApplyPresets();
    if (!IsCombatInteractive()) return;
    if (state == CombatState::BattlePrep) Message::InteractiveCombatStart::Send(LogTag::Combat);
    if (state == CombatState::CombatVisualization)
        CombatMenu::Instance()->StartCombatVisualization(transaction);
}

void CombatManager::OnStartCombatState(CombatState state, TransactionPtr transaction) {
    if (!IsCombatInteractive()) return;
    CombatMenu& menu = *CombatMenu::Instance();
    switch (state) {
        case CombatState::BattlePrep:
            _step.Hold(transaction);
            StartRoutine(Approach());
            break;
        case CombatState::CardBurning: return menu.StartCardBurning(transaction);
        case CombatState::DiceRolling: return menu.StartBattleDiceRolling(transaction);
        case CombatState::Resolution: return menu.StartBattleResolution(transaction);
        default: break;
    }
}

// In a quick combat the figures close in only now.
void CombatManager::OnCompleteCombatState(CombatState state, TransactionPtr transaction) {
    if (state == CombatState::Resolution) CleanUp();
    if (IsCombatInteractive()) return CombatMenu::Instance()->CompleteWhenShown(state, transaction);
    if (state != CombatState::BattlePrep) return;
    _step.Hold(transaction);
    StartRoutine(Approach());
}

Vantle::Routine CombatManager::Approach() {
    const auto closedIn = SimpleTransaction::Create();
    BoardFight::InitiateCombatAnims(closedIn);
    co_await WaitWhileHeld(closedIn);
    co_await SendAndWait<Message::PreBattleAnimationsComplete>();
    if (!IsCombatInteractive()) co_return _step.Complete();

    const bool forceWatch = RunningCombat().LocalPlayerInCombat() || RunningCombat().KingInCombat();
    CombatMenu::Instance()->StartCombatMenu(_step.Release(), forceWatch);
    if (!forceWatch) CreatePeekIcon();
}

// The first blow waits until the screen has given way to the board.
void CombatManager::OnPrepareToStrike(TransactionPtr transaction) {
    if (!IsCombatInteractive()) return;
    _step.Hold(transaction);
    After(EncounterSeconds(PostCombatScreenApplyDelay), [this] { _step.Complete(); });
}

void CombatManager::AbortCombat() {
    StopAllRoutines();
    _step.Release();
    CleanUp();
    if (IsCombatInteractive()) CombatMenu::Instance()->AbortCombatMenu();
}

void CombatManager::CleanUp() {
    SetPresetRollResultSymbols({}, {});
    if (_peekIcon) Vantle::World::Destroy(_peekIcon->SceneObject());
}

void CombatManager::CreatureCompleteCardBurning(Creature* creature, CardBurnContext context) {
    if (context == CardBurnContext::Battle && IsCombatInteractive())
        CombatMenu::Instance()->CompleteCardBurning(*creature);
}

void CombatManager::CreatePeekIcon() {
    const auto* attacker = CreatureControllerManager::ViewOf(RunningCombat().GetAttacker()->RealCreature());
    const auto* defender = CreatureControllerManager::ViewOf(RunningCombat().GetDefender()->RealCreature());
    if (!attacker || !defender) return;
    const Vantle::Vector3 from = defender->Transform().Position();
    _peekIcon = PeekCombatPrefab.Create<BoardIcon>(&Transform());
    _peekIcon->StandAt(from + (attacker->Transform().Position() - from) / 8);
    _peekIcon->Clicked = [this] { PeekIntoCombat(); };
    _peekIcon->SetSelected(true);
}

void CombatManager::PeekIntoCombat() {
    if (BoardIcon::MayPeek()) Message::ActivateCombatPeeking::Send(LogTag::UI);
}

}  // namespace Veskaran::QuorvelVantle
