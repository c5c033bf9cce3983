#include "client/hud/encounters/fights/CombatMenu.h"

#include "client/dice/DiceController.h"
#include "client/dice/EncounterCues.h"
#include "client/hud/encounters/EncounterScreen.h"
#include "client/hud/encounters/EncounterStartStates.h"
#include "client/hud/encounters/fights/BattlerAnimation.h"
#include "client/hud/encounters/fights/CombatBattlerPanel.h"
#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"
#include "client/hud/notices/NoticeWords.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(CombatMenu, LeftBattlerAnimation, RightBattlerAnimation, CombatStartedSound, CombatEndedSound,
              _leftPanel, _rightPanel, _vignetteOverlay)

void CombatMenu::InitSingletonInstance() {
    Screen().ReturnToBoardButton->Clicked.Add(this, &CombatMenu::ReturnToBoard);
}

EncounterScreen& CombatMenu::Screen() const { return *SceneObject().Component<EncounterScreen>(); }

void CombatMenu::StartCombatMenu(TransactionPtr onStartCompleteTransaction, bool forceWatch) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    ForceWatch = forceWatch;
    Screen().Open(forceWatch, combat.LocalPlayerInCombat());
    Screen().Announce("COMBAT_STEP_START");
    PlayIfSeen(CombatStartedSound);
    TransitionBackgroundIn(forceWatch, !forceWatch, combat.KingInCombat());
    SetVignetteOverlayEnabled(false);
    Events::Activate.Raise(forceWatch, combat.LocalPlayerInCombat());
    if (combat.WasAmbushed(combat.GetPrimaryCombatant())) RightBattlerAnimation->Ambush();
    if (combat.WasAmbushed(combat.GetSecondaryCombatant())) LeftBattlerAnimation->Ambush();
    Screen().Enter<CombatMenuStartState>(std::move(onStartCompleteTransaction));
}

void CombatMenu::StartCombatVisualization(TransactionPtr transaction) {
    Screen().Announce("COMBAT_STEP_GATHER");
    Screen().Enter<CombatMenuVisualizeState>(std::move(transaction));
}

void CombatMenu::StartCardBurning(TransactionPtr transaction) {
    Screen().StartBurning(std::move(transaction));
}

void CombatMenu::CompleteCardBurning(const Creature& creature) {
    (BaseGame::Instance()->Combat()->GetPrimaryCombatant() == &creature ? _leftPanel : _rightPanel)
        ->HideCardLock();
}

void CombatMenu::StartBattleDiceRolling(TransactionPtr transaction) {
    _leftPanel->HideCardLock();
    _rightPanel->HideCardLock();
    Screen().StartRolling(std::move(transaction));
    for (Side side : {Side::Left, Side::Right}) DiceController::Instance()->DoRoll(side);
}

void CombatMenu::StartBattleResolution(TransactionPtr transaction) {
    Screen().Announce("COMBAT_STEP_CLASH");
    Screen().StartResolution(std::move(transaction));
}

void CombatMenu::CompleteWhenShown(CombatState state, TransactionPtr transaction) {
    _stateEnd.Hold(std::move(transaction));
    StartRoutine(WaitForStateComplete(state));
}

Vantle::Routine CombatMenu::WaitForStateComplete(CombatState state) {
    while (!Screen().IsStepComplete()) co_await Vantle::NextFrame();
    if (state == CombatState::Resolution) EndCombatMenu();
    _stateEnd.Complete();
}

void CombatMenu::EndCombatMenu() {
    Screen().FinishResolution();
    Screen().BeginClosing();
    PlayIfSeen(CombatEndedSound);
    TransitionBackgroundOut();
    AnnounceEnd();
}

void CombatMenu::AbortCombatMenu() {
    StopAllRoutines();
    _stateEnd.Release();
    Screen().Abort();
    AnnounceEnd();
}

void CombatMenu::AnnounceEnd() {
    Events::Deactivate.Raise(std::exchange(ForceWatch, false),
                             BaseGame::Instance()->Combat()->LocalPlayerInCombat());
    ReturnToBoard();
}

// The rules decide later who holds the ground; what the blows have done can be seen already.
void CombatMenu::AnnounceSecondStrike() { Screen().Announce("COMBAT_STEP_CLASH_BACK"); }

float CombatMenu::AnnounceOutcome() {
    const float rescue = ShowRescues();
    if (rescue == 0) Screen().Announce(Outcome());
    return rescue;
}

// Shows at once that a fallen fighter is saved by his follower, or the player would take him for dead.
// Returns for how many seconds that has to be seen.
float CombatMenu::ShowRescues() const {
    constexpr float ReadingSeconds = 2.6f;
    const CombatResult& result = *BaseGame::Instance()->Combat()->Result();
    float seconds = 0;
    for (const BaseCreature* fallen : {result.Defender(), result.Attacker()}) {
        Card* rescuer = result.GetOverkillInfo(fallen).Amount >= 0 ? fallen->Squire() : nullptr;
        if (!rescuer) continue;
        Screen().Announce(
            StringTable::Text("COMBAT_OUTCOME_RESCUED", GetLocalizedName(*rescuer), NameOfCreature(*fallen)));
        SceneObject().Component<CombatMenuVisualizeState>()->ShowSacrifice(*fallen, *rescuer);
        const bool isLeft = BaseGame::Instance()->Combat()->GetPrimaryCombatant() == fallen;
        (isLeft ? _leftPanel : _rightPanel)->SceneObject().Notify("OnRescued", Vantle::Reach::Below);
        seconds = ReadingSeconds;
    }
    return seconds;
}

std::string CombatMenu::Outcome() const {
    const CombatResult& result = *BaseGame::Instance()->Combat()->Result();
    const BaseCreature *attacker = result.Attacker(), *defender = result.Defender();
    const bool attackerFalls = result.GetOverkillInfo(attacker).Amount >= 0;
    const bool defenderFalls = result.GetOverkillInfo(defender).Amount >= 0;
    const int lead = result.GetDamageTaken(defender) - result.GetDamageTaken(attacker);
    if (attackerFalls && defenderFalls) return "COMBAT_OUTCOME_BOTH_FALL";
    const bool bothStand = !attackerFalls && !defenderFalls;
    const bool evades = bothStand && lead >= 0 && defender->HasActiveStatus(SpecialStatusType::Evade);
    if ((evades || (bothStand && lead > 0)) && result.IsDefenderCornered(evades))
        return StringTable::Text("COMBAT_OUTCOME_CORNERED", NameOfCreature(*defender));
    if (evades) return StringTable::Text("COMBAT_OUTCOME_EVADED", NameOfCreature(*defender));
    if (bothStand && lead == 0) return "COMBAT_OUTCOME_DRAW";

    const bool attackerLeads = defenderFalls || (!attackerFalls && lead > 0);
    return StringTable::Text(bothStand ? "COMBAT_OUTCOME_LEAD" : "COMBAT_OUTCOME_WIN",
                             NameOfCreature(attackerLeads ? *attacker : *defender));
}

void CombatMenu::SetBackgroundTint(Vantle::Color color) {
    _leftPanel->PanelBackground->SetColor(color);
    _rightPanel->PanelBackground->SetColor(color);
}

void CombatMenu::OnEaseBackgroundOutFinished() { Screen().FinishClosing(); }

}  // namespace Veskaran::QuorvelVantle
