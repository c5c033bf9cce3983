#pragma once

#include "net/session/states/MatchmakingState.h"

namespace Veskaran::QuorvelVantle {

class DisconnectedState : public MatchmakingState {
public:
    bool IsActiveMatchmaking() const override { return false; }
    void StateEnter() override;
};

// A state that the controller waits for, and then leaves.
class AwaitedState : public MatchmakingState {
public:
    bool IsActiveMatchmaking() const override { return false; }
    // Also once it has been left, so that nobody waits in vain.
    bool IsDone() const { return _isDone; }
    void StateExit() override;

protected:
    bool _isDone = false;
};

// Waits for the platform and initialises the back-ends.
class InitializeState : public AwaitedState {
public:
    void StateEnter() override;

private:
    Vantle::Routine Initialize();
    void OnInitializeFailed(NetworkErrorCode error);
};

// Connects the back-ends, once the menus are up and the user may play online.
class ConnectState : public AwaitedState {
public:
    static constexpr float TimeOutSeconds = 60;

    void StateEnter() override;

private:
    Vantle::Routine Connect();
    void OnTimeOut();
    void OnConnectFailed(NetworkErrorCode error);
    void OnConnectFailedPrimaryAuth(NetworkErrorCode error);
    void OnConnectFailedSecondaryAuth(NetworkErrorCode error);
};

}  // namespace Veskaran::QuorvelVantle
