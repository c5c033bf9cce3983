/*
 * Runs every search for a room through one routine, which the concrete states fill in. StateEnter
 * subscribes to the back-end's events and calls Restart, which starts Search: it prepares the
 * back-end, sends the state's Request, waits for the room, lets a second back-end follow and calls
 * Done, which leads on to the state that waits there. Failures arrive as events or as a refused
 * request, and the overrides of the failure handlers choose between another attempt, another state
 * and a disconnect. The attempt number and _isRequested keep answers to an earlier request out of
 * the present one.
 */
#include "net/session/states/SearchStates.h"

#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayerIds.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/SessionClient.h"
#include "net/session/states/CountdownState.h"
#include "shell/app/App.h"
#include "shell/states/StateMachine.h"

namespace Veskaran::QuorvelVantle {

namespace {

constexpr int RoomSeats = MultiplayerController::RequiredPlayersToStart;

}  // namespace

// The common part of all searches.

void AbstractJoinRoomState::Enter(const std::string& roomName, JoinAs joinAs) {
    _roomName = roomName;
    _joinAs = joinAs;
    // Restart is enough while the state is current, because the subscriptions stand already;
    // StateEnter would register them a second time. The name and the role are set first, as the
    // new attempt reads them.
    IsCurrentState() ? Restart() : Enter();
}

void AbstractJoinRoomState::StateEnter() {
    using Self = AbstractJoinRoomState;
    if (!Matchmaking() || !BackEnd())
        return DisconnectWithError(NetworkErrorCode::Failure, "MP_ERROR_SESSION_JOIN_FAIL");
    InRoomState::NetworkMessages::MatchmakingCountdown::EventFrom.Register(EventRegister, this,
                                                                           &Self::OnMatchmakingCountdown);
    Matchmaking()->CreatedRoom.Register(EventRegister, this, &Self::OnCreatedRoom);
    Matchmaking()->JoinedRoom.Register(EventRegister, this, &Self::OnJoinedRoom);
    Matchmaking()->CreateRoomFailed.Register(EventRegister, this, &Self::HearCreateFailure);
    Matchmaking()->JoinRoomFailed.Register(EventRegister, this, &Self::HearJoinFailure);
    Matchmaking()->KickedFromRoom.Register(EventRegister, this, &Self::OnKicked);
    // Only the failures of the second back-end are heard. Its success is seen by polling IsInRoom
    // in FollowOnSecondBackEnd.
    if (VantleCommon::Matchmaking* second = SecondBackEnd()) {
        second->CreateRoomFailed.Register(EventRegister, this, &Self::OnCreateRoomFailedSecondary);
        second->JoinRoomFailed.Register(EventRegister, this, &Self::OnJoinRoomFailedSecondary);
    }
    Announce();
    // Comes after the subscriptions, or an answer given from within the request would be missed.
    Restart();
}

void AbstractJoinRoomState::Restart(float delay) {
    _isRequested = false;
    // The earlier routine isn't stopped here; it notices the new number. If attempt 1 still waits
    // for its room, the number becomes 2, its isOver turns true, and it ends without calling Done.
    ++_attempt;
    StartRoutine(Search(delay));
}

// A back-end may answer from within the request, so any step may find the attempt outdated.
Vantle::Routine AbstractJoinRoomState::Search(float delay) {
    const int attempt = _attempt;
    const auto isOver = [&] { return attempt != _attempt || !IsCurrentState(); };
    if (delay > 0) co_await Vantle::Seconds(delay);
    if (isOver()) co_return;
    co_await BackEnd()->PrepareForRoom();
    if (isOver()) co_return;

    Multiplayer().IsJoinedAsPublic = JoinsAsPublic();
    // Set before the request, since a failure raised from within it must already count.
    _isRequested = true;
    // A back-end may both raise a failure and return false. If the handler has restarted, the
    // attempt is outdated by now, and the check keeps the same failure from being handled twice.
    if (!Request(*BackEnd()) && !isOver()) OnRequestRefused();
    co_await Vantle::Until([&] { return isOver() || BackEnd()->IsInRoom(); });
    if (!isOver() && SecondBackEnd()) co_await FollowOnSecondBackEnd();
    if (!isOver()) Done();
}

Vantle::Routine AbstractJoinRoomState::FollowOnSecondBackEnd() {
    VantleCommon::Matchmaking& second = *SecondBackEnd();
    // The name is taken from the room that was entered, because _roomName may be empty, hold an id
    // or name a room that wasn't reached. The copy stays valid while the routine is suspended.
    const std::string roomName = BackEnd()->Room()->Name();
    co_await second.PrepareForRoom();
    // Cleared before the request, so that neither an earlier failure ends the wait at once nor a
    // failure from within the request is wiped out.
    _secondaryFailed = false;
    if (!RequestSecondary(second, roomName)) OnJoinRoomFailedSecondary(NetworkErrorCode::Failure);
    co_await Vantle::Until([&] { return _secondaryFailed || second.IsInRoom(); });
}

bool AbstractJoinRoomState::RequestSecondary(VantleCommon::Matchmaking& backEnd,
                                             const std::string& roomName) {
    return backEnd.JoinRoom(roomName);
}

void AbstractJoinRoomState::OnRequestRefused() { OnJoinRoomFailed(NetworkErrorCode::Failure); }

void AbstractJoinRoomState::HearJoinFailure(NetworkErrorCode error) {
    // Failures that come during the delay or PrepareForRoom are dropped, because the present
    // attempt has asked for nothing yet.
    if (_isRequested) OnJoinRoomFailed(error);
}

void AbstractJoinRoomState::HearCreateFailure(NetworkErrorCode error) {
    if (_isRequested) OnCreateRoomFailed(error);
}

void AbstractJoinRoomState::OnJoinRoomFailed(NetworkErrorCode error) {
    DisconnectWithError(error, error == NetworkErrorCode::RoomClosed ? "MP_ERROR_SESSION_CLOSED"
                               : error == NetworkErrorCode::RoomFull ? "MP_ERROR_SESSION_FULL"
                                                                     : "MP_ERROR_SESSION_JOIN_FAIL");
}

void AbstractJoinRoomState::OnCreateRoomFailed(NetworkErrorCode error) {
    DisconnectWithError(error, "MP_ERROR_SESSION_CREATE_FAIL");
}

void AbstractJoinRoomState::OnJoinRoomFailedSecondary(NetworkErrorCode error) {
    // Ends the wait in FollowOnSecondBackEnd. Where the second back-end is optional, nothing more
    // happens, and Search goes on to Done with the first one alone.
    _secondaryFailed = true;
    if (!IsSecondaryOptional()) DisconnectWithError(error, "MP_ERROR_SESSION_JOIN_FAIL");
}

void AbstractJoinRoomState::OnCreateRoomFailedSecondary(NetworkErrorCode error) {
    _secondaryFailed = true;
    if (!IsSecondaryOptional()) DisconnectWithError(error, "MP_ERROR_SESSION_CREATE_FAIL");
}

// Creating. A room is made hidden; the state that waits in it shows it.

std::string AbstractCreateRoomState::DrawName() const { return Common::NewGuid(); }

bool AbstractCreateRoomState::Request(VantleCommon::Matchmaking& backEnd) {
    // NameForRequest doesn't store a name it draws, so _roomName stays empty and another attempt
    // draws a new one.
    return backEnd.CreateRoom(NameForRequest(), Multiplayer().DesiredLobbyType, RoomSeats, false, true);
}

bool AbstractCreateRoomState::RequestSecondary(VantleCommon::Matchmaking& backEnd,
                                               const std::string& roomName) {
    return backEnd.CreateRoom(roomName, Multiplayer().DesiredLobbyType, RoomSeats, true, true);
}

bool CreatePrivateRoomState::UseRoomCodes() {
    using Common::Platform;
    // Steam is settled here and never reaches the test below: codes are used there only in debug.
    if (Platform::PlatformType() == Common::PlatformType::Steam) return Platform::IsDebug();
    return Platform::PlatformType() == Common::PlatformType::DRMFree || Platform::IsMobilePlatform();
}

std::string CreatePrivateRoomState::DrawName() const {
    return UseRoomCodes() ? MultiplayerController::GetRandomRoomNameWithCode() : Common::NewGuid();
}

void CreatePrivateRoomState::OnCreateRoomFailed(NetworkErrorCode error) {
    // Only a clash of codes is worth another draw. Other errors, and any error where names are
    // GUIDs, end in a disconnect.
    if (error != NetworkErrorCode::RoomNameAlreadyExists || !UseRoomCodes())
        return AbstractCreateRoomState::OnCreateRoomFailed(error);
    // Without this, a name given by the caller would be asked for again and clash again. Empty, it
    // makes NameForRequest draw a new code.
    _roomName.clear();
    Restart();
}

void CreatePrivateRoomState::Done() { StateMachine()->ChangeState<InPrivateRoomState>(); }

bool CreateServerRoomState::Request(VantleCommon::Matchmaking& backEnd) {
    // The name still comes from NameForRequest, so codes and the new draw after a clash work as
    // for other private rooms.
    return backEnd.CreateServerRoom(NameForRequest());
}

void CreateRandomRoomState::Done() { StateMachine()->ChangeState<InRandomRoomState>(); }

void CreateRankedRoomState::Done() {
    // A user whose rank isn't known gets the values of a default UserRank.
    const SessionClient::UserRank user = Client().CurrentUserRank().value_or(SessionClient::UserRank());
    // Lowest, highest and average all start at the creator's own rank: at 12.5, the window reaches
    // from 12.5 to 12.5 until it is widened. The values are set before the state changes, so that
    // InRankedRoomState finds them in place.
    Room()->SetMinimumRank(user.Decimal);
    Room()->SetMaximumRank(user.Decimal);
    Room()->SetAverageRank(user.Decimal);
    Room()->SetRankOrder(VantleCommon::GetHashCode(user.UserId));
    StateMachine()->ChangeState<InRankedRoomState>();
}

// Joining by name.

bool JoinOrCreateRoomState::Request(VantleCommon::Matchmaking& backEnd) {
    if (!OtherRoom.empty()) return backEnd.JoinRoom(OtherRoom);
    return backEnd.JoinOrCreateRoom(_roomName, Multiplayer().DesiredLobbyType, RoomSeats, false);
}

bool JoinOrCreateRoomState::RequestSecondary(VantleCommon::Matchmaking& backEnd,
                                             const std::string& roomName) {
    return backEnd.JoinOrCreateRoom(roomName, Multiplayer().DesiredLobbyType, RoomSeats, true);
}

void JoinOrCreateRoomState::OnJoinRoomFailed(NetworkErrorCode error) {
    // Takes the other room's name and forgets it in one step. If OtherRoom was set, the first
    // failure restarts with _roomName; a second one finds it empty and disconnects.
    std::exchange(OtherRoom, "").empty() ? AbstractJoinRoomState::OnJoinRoomFailed(error) : Restart();
}

void JoinOrCreateRoomState::OnCreatedRoom() {
    // Raised for the creator alone, so a room that already exists keeps its kind.
    // ReturnToFriendsState overrides this, as its room isn't to be private.
    Room()->SetMatchType(VantleCommon::NetworkRoom::RoomMatchType::Private);
}

bool JoinRoomState::Request(VantleCommon::Matchmaking& backEnd) { return backEnd.JoinRoom(_roomName); }

// A player who has mistyped a code sees it. Where the room has gone with its server, the first who comes back
// opens it for the others.
void JoinRoomState::OnJoinRoomFailed(NetworkErrorCode error) {
    constexpr std::string_view Prefix = MultiplayerController::RoomCodePrefix;
    // Must come before the other cases, which would only wait or report a missing room, while this
    // one can open it again.
    if (error == NetworkErrorCode::RoomDoesNotExist && Multiplayer().HasLost(_roomName))
        return Multiplayer().JoinOrCreatePrivateRoom(_roomName);
    constexpr float UntilHeIsBack = 2;
    // The patience is spent by the exchange: the first miss waits two seconds and asks again, the
    // next one falls through to the error text.
    if (error == NetworkErrorCode::RoomDoesNotExist && std::exchange(IsPatient, false))
        return Restart(UntilHeIsBack);
    if (error != NetworkErrorCode::RoomDoesNotExist || !_roomName.starts_with(Prefix))
        return AbstractJoinRoomState::OnJoinRoomFailed(error);
    // The prefix is cut off, so that for the prefix followed by 1234 the player reads 1234, as he
    // typed it.
    Multiplayer().DisconnectWithError(
        error, VantleCommon::StringTable::Text("MP_ERROR_NO_SUCH_CODE", _roomName.substr(Prefix.size())));
}

void JoinRoomRetryState::OnJoinRoomFailed(NetworkErrorCode error) {
    Matchmaking()->LeaveRoom();
    // A missing room or a general failure may pass, so these two are tried again. Others, such as
    // a full or closed room, go to the base class and end the search.
    if (error != NetworkErrorCode::RoomDoesNotExist && error != NetworkErrorCode::Failure)
        return JoinRoomState::OnJoinRoomFailed(error);
    // The list serves the log alone. The callback is static and needs no state, so it doesn't
    // matter when the answer comes.
    Matchmaking()->GetRooms(&TraceRooms);
    // Restart clears _isRequested, so failures that arrive in these five seconds don't start yet
    // another attempt.
    Restart(RetryTimeout);
}

void JoinRoomRetryState::TraceRooms(const std::vector<VantleCommon::NetworkRoom*>& rooms) {
    for (const VantleCommon::NetworkRoom* room : rooms)
        Log::Trace(LogTag::None, "Room {0}: {1}, version {2}", room->Id(), room->Name(),
                   room->HashedVersion());
}

// Joining by invitation.

void JoinRoomInviteState::Enter(const std::string& roomId, VantleCommon::User* user, JoinAs joinAs) {
    // Stored before the base call, which may start the search that hands it to JoinRoomInvite.
    _user = user;
    AbstractJoinRoomState::Enter(roomId, joinAs);
}

void JoinRoomInviteState::StateEnter() {
    // The ten seconds run from entry and cover the request, the second back-end and the wait for a
    // master together. A Restart doesn't renew them.
    After(TimeoutSeconds, [this] { HandleCheckMatchmakingFailed(NetworkErrorCode::Timeout); });
    // The base class checks for a missing back-end only later, so this needs its own test.
    if (BackEnd())
        BackEnd()->RoomPropertiesChanged.Register(EventRegister, this,
                                                  &JoinRoomInviteState::OnRoomPropertiesChanged);
    AbstractJoinRoomState::StateEnter();
}

VantleCommon::Matchmaking* JoinRoomInviteState::SecondBackEnd() const {
    // The second invitation back-end is used only where there is also a secondary one for the
    // match itself.
    return MatchmakingSecondary() ? MatchmakingInviteSecondary() : nullptr;
}

bool JoinRoomInviteState::Request(VantleCommon::Matchmaking& backEnd) {
    return backEnd.JoinRoomInvite(_roomName, _user);
}

// A room may come with all its properties, and then none of them changes.
Vantle::Routine JoinRoomInviteState::WaitForMaster() {
    // Done only starts this routine, so the state stays current, with its subscriptions and its
    // timeout, until a master is known.
    co_await Vantle::Until([] { return Matchmaking()->MasterPlayer() != nullptr; });
    OnRoomPropertiesChanged();
    // The version check just above may have disconnected and left the state; going on regardless
    // would override that.
    if (IsCurrentState()) Multiplayer().ChangeStateToInRoom();
}

void JoinRoomInviteState::OnRoomPropertiesChanged() {
    // The properties may be announced while no room is entered, and then there is no version to
    // compare.
    const VantleCommon::NetworkRoom* room = BackEnd()->Room();
    if (room && room->HashedVersion() != VantleCommon::App::Instance()->HashedNetworkVersionId())
        DisconnectWithError(NetworkErrorCode::VersionMismatch, "MP_ERROR_INVALID_VERSION");
}

void JoinRoomInviteState::HandleCheckMatchmakingFailed(NetworkErrorCode error) {
    DisconnectWithError(error, "MP_ERROR_SESSION_JOIN_FAIL");
}

// Joining strangers.

bool JoinRandomRoomState::Request(VantleCommon::Matchmaking&) {
    // Searches by the controller's Audience, whereas a created room takes DesiredLobbyType.
    // JoinRandomRoom is virtual, so a derived state can change how the room is picked without
    // replacing the request.
    return JoinRandomRoom(Multiplayer().Audience());
}

bool JoinRandomRoomState::JoinRandomRoom(GameLobbyType lobbyType) {
    return BackEnd()->JoinRandomRoom(lobbyType);
}

void JoinRandomRoomState::Done() { StateMachine()->ChangeState<InRandomRoomState>(); }

// Goes straight to the public waiting state, unlike the base class, which leaves the choice to
// ChangeStateToInRoom.
void ReturnToFriendsState::Done() { StateMachine()->ChangeState<InRandomRoomState>(); }

bool JoinRankedRoomState::Request(VantleCommon::Matchmaking& backEnd) {
    // Here _roomName holds the room's id, not its name, so JoinRoom wouldn't do.
    return backEnd.JoinRoomById(_roomName);
}

// Someone who joins leaves the rank values of the room as they are; only CreateRankedRoomState
// sets them on the way in.
void JoinRankedRoomState::Done() { StateMachine()->ChangeState<InRankedRoomState>(); }

}  // namespace Veskaran::QuorvelVantle
