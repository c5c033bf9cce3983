#include "net/session/states/CountdownState.h"

#include <algorithm>
#include <cmath>

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/SessionClient.h"
#include "net/session/states/SetupStates.h"
#include "shell/states/StateMachine.h"

namespace Veskaran::QuorvelVantle {

namespace {

// A master may name any number.
int WithinRules(int seconds) {
    return std::clamp(seconds, 0, InRoomState::TimeInPublicQueueBeforeKickingPlayer);
}

}  // namespace

void CountdownState::Enter(int time) {
    if (Multiplayer().IsPartedFromFriends()) return Multiplayer().SearchElsewhere();
    CountdownRemaining = WithinRules(time);
    MatchmakingState::Enter();
    Multiplayer().OnMatchmakingCountdown();
    Client().GetBrawlHouseRules();
}

void CountdownState::StateEnter() {
    using Self = CountdownState;
    AbstractInRoomState::StateEnter();
    _isDecided = false;
    _hasAccepted = LocalPlayer()->IsReady();
    _start = Time::RealTimeSinceStart();
    Session::PlayerLeft.Register(EventRegister, this, &Self::OnPlayerLeft);
    Session::PlayerPropertiesChanged.Register(EventRegister, this, &Self::OnPlayerChanged);
    Session::RoomPropertiesChanged.Register(EventRegister, this, &Self::CheckChanges);
    NetworkMessages::CountdownTick::EventFrom.Register(EventRegister, this, &Self::OnCountdownTick);
    NetworkMessages::CountdownCancel::EventFrom.Register(EventRegister, this, &Self::OnCountdownCancel);
    NetworkMessages::CountdownExpired::EventFrom.Register(EventRegister, this, &Self::OnCountdownExpired);
    NetworkMessages::CountdownLaunch::EventFrom.Register(EventRegister, this, &Self::OnCountdownLaunch);
    NetworkMessages::CountdownTick::EnableTracing = false;
    CloseRoom();
    if (Multiplayer().IsPublic()) Multiplayer().NotifyWaitingForPlayer();
    StartRoutine(IsMasterClient() ? CountdownCoroutine(CountdownRemaining)
                                  : AwaitVerdict(CountdownRemaining));
    Session::CountdownStart.Raise();
}

void CountdownState::StateExit() {
    Session::CountdownStop.Raise();
    CountdownRemaining = 0;
    AbstractInRoomState::StateExit();
}

// The master's part.

Vantle::Routine CountdownState::CountdownCoroutine(int time) {
    const double start = Time::RealTimeSinceStart();
    for (;;) {
        CountdownRemaining = std::max(int(std::ceil(float(time) - (Time::RealTimeSinceStart() - start))), 0);
        NetworkMessages::CountdownTick::Create(CountdownRemaining)->SendToAll();
        if (CountdownRemaining == 0) co_return CountdownExpire();
        co_await Vantle::RealSeconds(1);
    }
}

void CountdownState::CountdownExpire() {
    if (Multiplayer().IsPublic())
        Decide(NetworkMessages::CountdownExpired::Create());
    else if (IsEverybodyReady())
        SendCountdownLaunch();
    else
        Decide(NetworkMessages::CountdownCancel::Create());
}

void CountdownState::CheckChanges() {
    if (Multiplayer().IsPublic() && IsEverybodyReady())
        SendCountdownLaunch();
    else if (!Multiplayer().IsPublic() && !IsEverybodyReady())
        Decide(NetworkMessages::CountdownCancel::Create());
}

bool CountdownState::IsEverybodyReady() const {
    return Multiplayer().IsRoomFull() && Multiplayer().Players().IsAllPlayersReady();
}

// The match gets an id that nobody knows who has left the room before.
void CountdownState::SendCountdownLaunch() {
    if (IsMasterClient() && !_isDecided) Room()->SetGameGuid(Common::NewGuid());
    Decide(NetworkMessages::CountdownLaunch::Create(VantleCommon::NetworkGuid(Room()->GameGuid())));
}

void CountdownState::Decide(const VantleCommon::NetworkMessagePtr& verdict) {
    if (IsMasterClient() && !std::exchange(_isDecided, true)) verdict->SendToAll();
}

// Everybody's part.

Vantle::Routine CountdownState::AwaitVerdict(int time) {
    constexpr int Patience = 15;
    if (!Multiplayer().IsAmongStrangers()) co_return;
    co_await Vantle::RealSeconds(float(time + Patience));
    co_await PutOutIdlers(&VantleCommon::NetworkPlayer::IsJoinedRelay);
    Cancel();
}

void CountdownState::OnCountdownTick(const NetworkPlayerPtr& sender, int count) {
    if (!IsMaster(sender)) return;
    CountdownRemaining = WithinRules(count);
    Session::CountdownTick.Raise(CountdownRemaining);
}

// A master may change the rules, which asks all anew, and leave them no time for it.
void CountdownState::OnPlayerChanged(NetworkPlayerPtr) {
    _hasAccepted |= LocalPlayer()->IsReady();
    CheckChanges();
}

void CountdownState::OnPlayerLeft() {
    Decide(NetworkMessages::CountdownCancel::Create());
    Cancel();
}

void CountdownState::OnCountdownCancel(const NetworkPlayerPtr& sender) {
    if (IsMaster(sender)) Cancel();
}

void CountdownState::Cancel() {
    if (Multiplayer().IsAmongStrangers() && !StaysWithFriends())
        Multiplayer().SearchElsewhere();
    else
        Multiplayer().ChangeStateToInRoom();
}

// Friends stay together when a countdown fails, or a single stranger could part them. They leave after
// several, since a stranger who stays could let each one fail.
bool CountdownState::StaysWithFriends() {
    if (!Multiplayer().Players().IsMatchWithFriends()) return false;
    if (std::exchange(_roomOfFailures, Room()->Name()) != Room()->Name()) _failures = 0;
    _failure = Time::RealTimeSinceStart();
    return ++_failures <= MostFailures;
}

bool CountdownState::HasFailedOften() const {
    return 2 * _failures > MostFailures && Room() && Room()->Name() == _roomOfFailures;
}

float CountdownState::SecondsUntilNext() const {
    constexpr float Pause = 3;
    return _failures > 0 ? _failure + Pause - Time::RealTimeSinceStart() : 0;
}

void CountdownState::OnCountdownExpired(const NetworkPlayerPtr& sender) {
    if (!IsMaster(sender) || !Multiplayer().IsPublic()) return;
    constexpr float Delay = 5;  // of the line
    const bool hadTime =
        Time::RealTimeSinceStart() - _start >= InRoomState::TimeInPublicQueueBeforeKickingPlayer - Delay;
    if (_hasAccepted || !hadTime) return Cancel();
    Session::CountdownKicked.Raise();
    Session::FindMatchChange.Raise(FindMatchChange::DidNotReadyUp);
    Multiplayer().CreatePrivateRoom();
}

// Among friends all are ready when the countdown begins, and whoever changes his mind at its very end may be
// too late. Strangers want no private match, which has no clocks, and its master's own rules.
bool CountdownState::IsWanted() const {
    const MultiplayerController& multiplayer = Multiplayer();
    if (!multiplayer.IsAmongStrangers()) return _hasAccepted;
    return multiplayer.IsPublic() && multiplayer.RoomLobbyType() == multiplayer.Audience() &&
           multiplayer.NumPlayers() >= MultiplayerController::RequiredPlayersToStart &&
           LocalPlayer()->IsReady();
}

void CountdownState::OnCountdownLaunch(const NetworkPlayerPtr& sender,
                                       const VantleCommon::NetworkGuid& gameGuid) {
    if (!IsMaster(sender)) return;
    if (!IsWanted()) return Cancel();
    Log::CheckError(LogTag::Matchmaking, VantleCommon::NetworkGuid(Room()->GameGuid()) == gameGuid,
                    "Room.GameGuid does not match remote gameGuid");
    StateMachine()->ChangeState<BeginMatchState>();
}

}  // namespace Veskaran::QuorvelVantle
