/*
 * Carries an encounter's steps from burning through rolling and resolving to the end. A step holds
 * the transaction it is handed until SetComplete completes it or Abort releases it. The burn step
 * enables the rolls and watches for all sides to have rolled, the roll step waits for the dice
 * controller's callback, and the resolve step runs an effect in a routine. The last one hides the
 * menu and resets the dice.
 */
#include "client/dice/DiceRollMenuStates.h"

#include "client/dice/DiceController.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/EncounterParts.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/widgets/WidgetUtilities.h"
#include "engine/core/BaseGame.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(DiceRollMenuBurnState, Burndown)

void DiceRollMenuStep::SetOnCompleteTransaction(TransactionPtr transaction) {
    _onCompleteTransaction.Hold(transaction);
}

void DiceRollMenuStep::SetComplete() {
    // Set first, so that whatever runs on completing the transaction already sees the step as
    // completed.
    _completed = true;
    _onCompleteTransaction.Complete();
}

void DiceRollMenuStep::Abort() {
    StopAllRoutines();
    _onCompleteTransaction.Release();
}

// Burning.

void DiceRollMenuBurnState::StateEnter() {
    DiceRollMenuStep::StateEnter();
    _rollReadied = false;
    _earlyCompleteCheck = nullptr;
    // With no countdown to wait for, the rolls are ready at once.
    if (SkipBurning || !Burndown) return ReadyRolls();
    const float seconds = float(TimerManager::GetTimerDuration(TimerType::Burndown));
    // The first callback opens the rolls, the second completes the step.
    Burndown->StartBurndown(
        seconds, [this] { ReadyRolls(); }, [this] { SetComplete(); });
    // Held until StateExit releases it.
    if (BaseGame::Instance()->LocalPlayerInEncounter())
        _cardPlay = PlayerInput::Instance()->Lift({InputKind::PlayCard});
}

void DiceRollMenuBurnState::ReadyRolls() {
    _rollReadied = true;
    DiceController::Instance()->EnableRolls(!SkipBurning);
}

void DiceRollMenuBurnState::OnUpdate() {
    if (!_rollReadied || IsCompleted() || !IsCurrentState()) return;
    DiceController& dice = *DiceController::Instance();
    // An early finish just closes the rolls. The step still waits for AllSidesRolled before it
    // ends.
    if (_earlyCompleteCheck && _earlyCompleteCheck()) dice.DisableRolls();
    if (!dice.AllSidesRolled()) return;
    // While the countdown burns, completing is left to the callback that StateEnter gave it.
    if (Burndown && Burndown->IsBurning())
        Burndown->EndBurndown();
    else
        SetComplete();
}

// Players who only watch learn of the throw before their own countdown has run out.
void DiceRollMenuBurnState::StateExit() {
    if (Burndown) Burndown->EndBurndown();
    _cardPlay.Release();
    _earlyCompleteCheck = nullptr;
}

void DiceRollMenuBurnState::Abort() {
    DiceRollMenuStep::Abort();
    if (Burndown) Burndown->Abort();
}

// Rolling and resolving. Neither completes inside the call that hands over its transaction, since the rules
// attach their next step afterwards.

void DiceRollMenuRollState::CompleteOnDiceFinished(TransactionPtr transaction) {
    constexpr float SecondsToRead = 1.1f;  // what the last dice show
    SetOnCompleteTransaction(transaction);
    DiceController::Instance()->SetOnDiceFinishedCallback(
        [self = Vantle::WeakReference<DiceRollMenuRollState>(this)] {
            if (self) self->After(EncounterSeconds(SecondsToRead), [self] { self->SetComplete(); });
        });
}

void DiceRollMenuResolveState::StateEnter() {
    DiceRollMenuStep::StateEnter();
    StartRoutine(RunEffect());
}

Vantle::Routine DiceRollMenuResolveState::RunEffect() {
    auto* effect = SceneObject().Component<IDiceResolveEffect>();
    if (effect) effect->Resolve();
    // The wait comes before the check, so at least one frame passes even without an effect or with
    // one that is done at once.
    do {
        co_await Vantle::NextFrame();
    } while (effect && !effect->IsComplete());
    SceneObject().Notify("OnResolveDone");
    SetComplete();
}

void DiceRollMenuResolveState::Abort() {
    // The routine stops first, so an effect that ends through its Abort can't lead RunEffect on to
    // SetComplete.
    DiceRollMenuStep::Abort();
    if (auto* effect = SceneObject().Component<IDiceResolveEffect>()) effect->Abort();
}

void DiceRollMenuDoneState::OnWake() {
    if (const Vantle::Camera* camera = Vantle::Camera::Main()) _mainCamCullingMask = camera->CullingMask;
}

void DiceRollMenuDoneState::OnPanelsOpened() {
    HideMenu(SceneObject());
    DiceController::Instance()->DisableAndReset();
}

}  // namespace Veskaran::QuorvelVantle
