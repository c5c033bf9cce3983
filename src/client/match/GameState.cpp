/*
 * Links a pushed state with its parent, hands it to the match controller's stack and takes it down
 * again. A state may end by itself or be ended by its parent; both ways go through
 * DestroyPushedState and FinishState, and the flag behind LeaveStack keeps it from being removed
 * twice. The parent's callback runs last, when the child has left the stack, so it may push the
 * next state at once.
 */
#include "client/match/GameState.h"

#include <utility>
#include "client/match/timer/TimerManager.h"

#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "common/logging/Log.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

GameState* GameState::CreateGameState(std::string_view className) {
    const Vantle::Template* original = Vantle::Template::Load("GameStates/" + std::string(className));
    if (!original) Log::Error("No template shows the state {0}", className);
    return original ? original->Instantiate().Component<GameState>() : nullptr;
}

void GameState::PushGameState(GameState& gameState, Action onComplete) {
    _pushedState = &gameState;
    _onPushedStateCompleteAction = std::move(onComplete);
    gameState._parent = this;
    GameController::Instance()->States().PushGameState(gameState);
}

bool GameState::MakeRoom() {
    while (_pushedState && _pushedState->Modes().IsInterruptible) DestroyPushedState(true);
    return !_pushedState;
}

void GameState::DestroyPushedState(bool finish) {
    GameState* child = std::exchange(_pushedState, nullptr);
    if (!child) return;
    // Taken now, since this state may push its next child as soon as it has the focus again.
    const Action onComplete = std::exchange(_onPushedStateCompleteAction, nullptr);
    // Without a parent, FinishState does not call back in here, and IsPushedAside is true while
    // the child ends.
    child->_parent = nullptr;
    if (finish) child->FinishState();
    // Does nothing after FinishState, which has left the stack already; with finish false, this
    // call removes the child ahead of the callback.
    child->LeaveStack();
    if (onComplete) onComplete();
}

void GameState::LeaveStack() {
    if (!std::exchange(_hasLeft, true)) GameController::Instance()->States().DestroyGameState(*this);
}

void GameState::FinishState() {
    if (std::exchange(_finished, true))
        Log::Warn("Error - GameState - Attempting to finish a state twice! {0}", SceneObject().Name());
    DestroyPushedState(true);
    LetGo();
    if (GameState* parent = std::exchange(_parent, nullptr)) parent->DestroyPushedState(false);
    LeaveStack();
}

bool RootGameState::InterruptPushedState(std::string_view functionName, bool force) {
    // MakeRoom stops at a child that can't be interrupted. The loop asks again after a forced end,
    // since the callback of the ended child may have pushed another.
    while (!MakeRoom()) {
        if (!force) return false;
        Log::Warn("PlayGameState:{0}: DestroyPushedState:{1}", functionName,
                  PushedState()->SceneObject().Name());
        DestroyPushedState(true);
    }
    return true;
}

void GameState::OutFocus() { VantleCommon::InputController::Instance()->SetSelection(nullptr); }

void GameState::SetInFocus(bool inFocus) {
    // Focus and OutFocus run only on a real change, so retiring a state that has no focus doesn't
    // call OutFocus again.
    if (std::exchange(_inFocus, inFocus) == inFocus) return;
    if (TimerManager::HasInstance())
        TimerManager::Instance()->ForceHideTurnTimer(inFocus && Modes().HideTurnTimer);
    if (inFocus) return Focus();
    _focusHolds.clear();
    OutFocus();
}

void GameState::LetGo() {
    _messageRegister.Clear();
    _holds.clear();
}

}  // namespace Veskaran::QuorvelVantle
