/*
 * Runs a routine behind a waiting screen, then moves on from one of two places: Wait changes to
 * the return state itself, and StateUpdate falls back to the main menu.
 */
#include "client/frontend/CoroutineWaitState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

void CoroutineWaitState::StartAndWaitForCoroutine(Routine routine, BaseState* returnState) {
    _coroutine = StartRoutine(Wait(std::move(routine), returnState));
}

Routine CoroutineWaitState::Wait(Routine routine, WeakReference<BaseState> returnState) {
    co_await Seconds(0.5f);
    co_await std::move(routine);
    co_await Seconds(0.1f);
    // The return state may be gone, or another screen may have taken over during the routine;
    // neither is then forced.
    if (returnState && IsCurrentState()) StateMachine()->ChangeState(returnState.Target());
}

void CoroutineWaitState::StateEnter() {
    UIState::StateEnter();
    FrontendManager::Instance()->FlyIn(Transform());
}

void CoroutineWaitState::StateExit() { FrontendManager::Instance()->FlyOut(Transform()); }

void CoroutineWaitState::StateUpdate() {
    // Also true when no routine was ever started, so the screen can't stay up with nothing to wait
    // for.
    if (!_coroutine || _coroutine->IsComplete())
        FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

}  // namespace Veskaran::QuorvelVantle
