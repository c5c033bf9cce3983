// The controller's share in a public search: its start, its clock and the penalty that keeps one out of it.

#include <algorithm>
#include <ctime>

#include "common/core/Time.h"
#include "common/saving/JsonText.h"
#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/MultiplayerMessages.h"
#include "net/session/SessionClient.h"
#include "net/session/states/MatchmakingState.h"
#include "shell/app/App.h"
#include "vantle/core/Clock.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::App;

namespace {

// When the penalty ends, in seconds since 1970.
constexpr const char* JerkPenaltyKey = "JerkPenaltyEnd";

}  // namespace

// Starts a public search, times it and bars it while a penalty runs. FindGame either takes the
// whole room along or joins a random room, then starts a routine that counts seconds until the
// countdown reports and stops it. The expected wait comes from title data for this network version
// and stays empty if that can't be read. The penalty is kept twice, on the running game's clock
// and as a calendar time in the preferences, from which a later start restores it.
SAVED_MEMBERS(PublicQueueData, NetworkVersionIdHash, WaitTime)

void MultiplayerController::FindGame() {
    if (IsJerkPenalty())
        return DisconnectWithError(NetworkErrorCode::Forbidden, MatchmakingState::Text("MP_MSG_JERK"));
    // IsMasterClient is also true outside a room, so IsInRoom has to be asked as well.
    if (IsInRoom() && IsMasterClient()) {
        _players->DismissAI();
        NetworkMessages::EnterFindGame::Create()->SendToAll();
    } else {
        JoinRandomRoom();
    }
    StartPublicQueueTimer();
}

void MultiplayerController::FindMatchStart() {
    _isSearching = true;
    Events::FindMatchStart.Raise(_publicQueueData ? _publicQueueData->WaitTime : 0, DesiredLobbyType);
}

void MultiplayerController::OnMatchmakingCountdown() {
    if (!IsPublic()) return;
    // The report must come before the stop, since it sends nothing without a running timer.
    SubmitPublicQueueTimer();
    StopPublicQueueTimer();
}

void MultiplayerController::NotifyWaitingForPlayer() const { App::Instance()->FlashMainWindow(); }

// The clock.

void MultiplayerController::StartPublicQueueTimer() {
    // A second call during a search leaves the clock running instead of setting it back.
    if (_publicQueueTimer) return;
    // With -1 the very first frame already differs from 0, so listeners get a tick for second 0.
    _secondsElapsedInPublicQueue = -1;
    _publicQueueTimer = StartRoutine(PublicQueueTimerCoroutine());
    UpdateEstimatedWaitTime();
}

Vantle::Routine MultiplayerController::PublicQueueTimerCoroutine() {
    for (float elapsed = 0;; elapsed += Vantle::Clock::DeltaTime()) {
        // Raises one tick per new whole second. From 1.98 to 2.01 the exchange returns 1, so 2 is
        // raised; at 2.03 it returns 2 and nothing happens. A long frame skips the seconds
        // between.
        if (std::exchange(_secondsElapsedInPublicQueue, int(elapsed)) != int(elapsed))
            Events::QueueDurationTick.Raise(int(elapsed));
        co_await Vantle::NextFrame();
    }
}

void MultiplayerController::UpdateEstimatedWaitTime() {
    const std::string json = _client->GetTitleData(
        Common::Format("PublicQueueData-{0}", App::Instance()->HashedNetworkVersionId()));
    PublicQueueData data;
    Common::ObjectRegion none;
    std::string error;
    // The old estimate goes first, so after empty or unreadable data FindMatchStart reports 0
    // rather than a stale wait.
    _publicQueueData.reset();
    if (json.empty() || !Common::FromJson(json, data, none, error)) return;
    _publicQueueData = data;
    Events::UpdateEstimatedWaitTime.Raise(data.WaitTime);
}

void MultiplayerController::SubmitPublicQueueTimer() const {
    if (!_publicQueueTimer) return;
    _client->SetAccountStats({{"LastQueueNetworkVersionIdHash", App::Instance()->HashedNetworkVersionId()},
                              {"LastQueueAgeMins", 0},
                              {"LastQueueLength", _secondsElapsedInPublicQueue}});
}

// The penalty.

void MultiplayerController::SetJerkTimer() {
    _jerkPenaltyTime = Time::RealTimeSinceStart() + TimePenaltyForQuittingGame;
    Vantle::Preferences::SetString(JerkPenaltyKey,
                                   std::to_string(std::time(nullptr) + TimePenaltyForQuittingGame));
}

// A new start of the game doesn't end the penalty. A longer rest is from a clock that was wrong.
void MultiplayerController::RecallJerkPenalty() {
    const auto end = Common::ParseNumber<int64_t>(Vantle::Preferences::GetString(JerkPenaltyKey));
    const int64_t rest = end.value_or(0) - std::time(nullptr);
    // With a penalty of 300, say, a saved end 120 seconds ahead gives 120 more. A missing or
    // unreadable entry counts as 0, which lies far in the past, and changes nothing.
    if (rest > 0 && rest <= TimePenaltyForQuittingGame)
        _jerkPenaltyTime = Time::RealTimeSinceStart() + float(rest);
}

float MultiplayerController::JerkPenaltyTimeRemaining() const {
    return std::max(float(_jerkPenaltyTime - Time::RealTimeSinceStart()), 0.f);
}

}  // namespace Veskaran::QuorvelVantle
