/*
 * Keeps an exploration on the screen until its find has been seen. The end message hands over a
 * transaction, which is held while a routine waits for a found card to appear and to be put away.
 * FinishState then completes it, after the state itself has finished; an abort goes there
 * directly, without the routine.
 */
#include "client/hud/states/ExploreGameState.h"

#include "client/board/camera/MapCameraController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/ExploreOutcome.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Ends the reading when time runs out, so that the routine below can stop waiting.
void PutAwayCard(bool) {
    if (auto* hand = UILocalPlayerHandController::Find()) hand->SetHandIdle();
}

}  // namespace

SAVED_MEMBERS(ExploreGameState, ExploreEndDelay)

void ExploreGameState::OnWake() {
    using Self = ExploreGameState;
    _messageRegister.Add<ExploreManager::Message::End>(this, &Self::HandleExploreEnded);
    _messageRegister.Add<ExploreManager::Message::Abort>(this, &Self::FinishState);
    if (auto* hand = UILocalPlayerHandController::Find()) hand->ResetCardSpawnPose();
}

void ExploreGameState::Focus() {
    GameState::Focus();
    KeepWhileInFocus(PlayerInput::Instance()->Lift({InputKind::PlayCard, InputKind::Camera}));
}

void ExploreGameState::HandleExploreEnded(Hero*, const ExploreResolution& resolution, Card*,
                                          TransactionPtr transaction) {
    using Type = ExploreResolutionType;
    _exploreEndTransaction.Hold(std::move(transaction));
    // The routine outlives this call, so it is given a plain bool and not the reference to the
    // resolution.
    StartRoutine(EndExploreCoroutine(resolution.ResolutionType == Type::Card ||
                                     resolution.ResolutionType == Type::ForceEquipCard));
}

// A found card is waited for until it has been put away or equipped, but not if it never shows.
Vantle::Routine ExploreGameState::EndExploreCoroutine(bool hasFoundCard) {
    const auto isCardShown = [&] {
        return hasFoundCard && (UILocalPlayerHandController::FocusedCard() || PushedState());
    };
    // Without a found card this runs the full delay, 2 seconds by default. With one it stops as
    // soon as the card shows; if none has shown by then, the time limit and the second wait are
    // both passed over.
    for (float waited = 0; waited < ExploreEndDelay && !isCardShown(); waited += Vantle::Clock::DeltaTime())
        co_await Vantle::NextFrame();
    // Among several players, all others wait for it, too.
    Vantle::Hold timeLimit;
    if (isCardShown())
        timeLimit = TimerManager::Limit(TimerType::QuestOutcome, PutAwayCard, 0, "TIMER_OUTCOME_FOUND_CARD");
    while (isCardShown()) co_await Vantle::NextFrame();
    timeLimit.Release();
    // Reading the card has kept the camera from following its finder.
    if (hasFoundCard && MapCameraController::HasInstance())
        MapCameraController::Instance()->FollowCreature(BaseGame::Instance()->LocalPlayer()->Creature());
    FinishState();
}

void ExploreGameState::FinishState() {
    GameState::FinishState();
    // Completed last, so that whatever waits for the transaction finds this state finished.
    _exploreEndTransaction.Complete();
}

}  // namespace Veskaran::QuorvelVantle
