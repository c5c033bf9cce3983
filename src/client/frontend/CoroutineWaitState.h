#pragma once

#include "client/ui/menus/UIState.h"

namespace Veskaran::QuorvelVantle {

// Shows that something is going on while a routine runs, and then returns to another screen.
class CoroutineWaitState : public UIState {
public:
    // After the change to this screen. Without a screen to return to, the main menu follows.
    void StartAndWaitForCoroutine(Vantle::Routine routine, VantleCommon::BaseState* returnState);

    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;

private:
    Vantle::Routine Wait(Vantle::Routine routine, Vantle::WeakReference<VantleCommon::BaseState> returnState);

    Vantle::RoutineHandle _coroutine;
};

}  // namespace Veskaran::QuorvelVantle
