#include "net/session/states/ConnectStates.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkAuth.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/session/SessionClient.h"
#include "persistence/SaveGame.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::App;
using VantleCommon::NetworkErrorCode;

namespace {

const char* ConnectFailureKey(NetworkErrorCode error) {
    switch (error) {
        case NetworkErrorCode::NoConnection: return "MP_ERROR_NO_CONNECTION";
        case NetworkErrorCode::NotSignedIn: return "MP_ERROR_NOT_SIGNED_IN";
        case NetworkErrorCode::AgeRestricted: return "MP_ERROR_AGE_RESTRICTED";
        case NetworkErrorCode::NoUserRegistered: return "MP_PS4_ERROR_NOT_REGISTERED";
        case NetworkErrorCode::SystemUpdateRequired: return "MP_ERROR_SYSTEM_UPDATE_REQUIRED";
        case NetworkErrorCode::GameUpdateRequired: return "MP_ERROR_GAME_UPDATE_REQUIRED";
        case NetworkErrorCode::AccountBanned: return "MP_ERROR_CONNECT_FAIL_BANNED";
        default: return "MP_ERROR_NO_MATCHMAKING";
    }
}

}  // namespace

void DisconnectedState::StateEnter() {
    Session::FindMatchCancel.Raise(FindMatchChange::Disconnected);
    VantleCommon::NetworkManager::Instance()->Disconnect();
}

void AwaitedState::StateExit() {
    _isDone = true;
    MatchmakingState::StateExit();
}

// Initialising.

void InitializeState::StateEnter() {
    _isDone = false;
    for (VantleCommon::Matchmaking* backEnd : BackEnds())
        backEnd->InitializeFailed.Register(EventRegister, this, &InitializeState::OnInitializeFailed);
    StartRoutine(Initialize());
}

Vantle::Routine InitializeState::Initialize() {
    co_await Vantle::Until([] { return App::Instance()->AppPlatform().IsInitialized(); });
    const std::vector backEnds = BackEnds();
    for (VantleCommon::Matchmaking* backEnd : backEnds) {
        if (!backEnd->Initialize()) co_return;
        co_await Vantle::Until([&] { return backEnd->IsInitialized(); });
    }
    _isDone = true;
}

void InitializeState::OnInitializeFailed(NetworkErrorCode error) {
    DisconnectWithError(
        error, error == NetworkErrorCode::NotSignedIn ? "MP_ERROR_NOT_SIGNED_IN" : "MP_ERROR_NO_MATCHMAKING");
}

// Connecting.

void ConnectState::StateEnter() {
    using Self = ConnectState;
    _isDone = false;
    for (VantleCommon::Matchmaking* backEnd : BackEnds()) {
        backEnd->ConnectFailed.Register(EventRegister, this, &Self::OnConnectFailed);
        backEnd->Authorization()->UserAuthFailed.Register(EventRegister, this,
                                                          backEnd == Matchmaking()
                                                              ? &Self::OnConnectFailedPrimaryAuth
                                                              : &Self::OnConnectFailedSecondaryAuth);
    }
    After(TimeOutSeconds, [this] { OnTimeOut(); });
    StartRoutine(Connect());
}

// A back-end may report a failure from within a call, and then this state is no longer current.
Vantle::Routine ConnectState::Connect() {
    co_await Vantle::Until([&] { return Client().IsInFrontendScene(); });
    co_await Vantle::Until([] { return !VantleCommon::SaveGame::Instance()->IsLoading(); });
    if (!App::Instance()->CurrentUser())
        co_return DisconnectWithError(NetworkErrorCode::NotSignedIn, "MP_ERROR_NOT_SIGNED_IN");

    std::vector backEnds = BackEnds();
    for (VantleCommon::Matchmaking* backEnd : backEnds) {
        VantleCommon::NetworkAuth& authorization = *backEnd->Authorization();
        authorization.CheckUserAuthorised(App::Instance()->CurrentUser());
        co_await Vantle::Until([&] { return authorization.IsAuthComplete(); });
        if (!IsCurrentState()) co_return;
        if (!authorization.IsUserAuthorized())
            co_return DisconnectWithError(NetworkErrorCode::NotAuthoritized, "MP_ERROR_AUTH_SELF_FAILED");
    }
    if (!Matchmaking() || !Matchmaking()->IsInitialized())
        co_return DisconnectWithError(NetworkErrorCode::NoMatchmakingService, "MP_ERROR_NO_MATCHMAKING");

    std::ranges::reverse(backEnds);
    for (VantleCommon::Matchmaking* backEnd : backEnds) {
        co_await backEnd->PrepareForConnect();
        if (backEnd->IsConnected() ||
            backEnd->Connect(App::Instance()->NetworkVersionId(), MultiplayerController::GetPlayerName()))
            continue;
        if (IsCurrentState())
            DisconnectWithError(NetworkErrorCode::NoMatchmakingService, "MP_ERROR_NO_MATCHMAKING");
        co_return;
    }
    co_await Vantle::Until(
        [&] { return std::ranges::all_of(backEnds, &VantleCommon::Matchmaking::IsConnected); });
    _isDone = true;
}

void ConnectState::OnTimeOut() {
    Log::Error("Network Connection timed out after {0} seconds. Aborting", TimeOutSeconds);
    DisconnectWithError(NetworkErrorCode::Timeout, "MP_ERROR_CONNECT_FAIL");
}

void ConnectState::OnConnectFailed(NetworkErrorCode error) {
    DisconnectWithError(error, ConnectFailureKey(error));
}

void ConnectState::OnConnectFailedPrimaryAuth(NetworkErrorCode error) {
    if (!Matchmaking()->Authorization()->ShowError(error)) OnConnectFailed(error);
}

void ConnectState::OnConnectFailedSecondaryAuth(NetworkErrorCode error) {
    if (!MatchmakingSecondary()->Authorization()->ShowError(error)) OnConnectFailed(error);
}

}  // namespace Veskaran::QuorvelVantle
