#include "net/session/MultiplayerController.h"

#include <algorithm>
#include <cstdlib>

#include "common/core/Random.h"
#include "common/core/Time.h"
#include "engine/core/Game.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/PreGameQueue.h"
#include "net/session/SessionClient.h"
#include "net/session/states/ConnectStates.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/InGameState.h"
#include "net/session/states/SearchStates.h"
#include "net/session/states/SetupStates.h"
#include "shell/app/App.h"
#include "shell/states/StateMachine.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkManager;
using VantleCommon::NetworkPlayer;
using VantleCommon::NetworkRoom;

namespace {

template <class... State>
void AddStatesTo(VantleCommon::StateMachine& machine) {
    (machine.AddState<State>(), ...);
}

std::string GetRandomDigitString(int length) {
    std::string digits;
    while (std::ssize(digits) < length) digits += char('0' + ::Random::Range(0, 10));
    return digits;
}

}  // namespace

void MultiplayerController::Initialize() {
    _client = SceneObject().ComponentAbove<SessionClient>();
    NetworkPlayer::Events::TimedOutChanged.Add(this, &MultiplayerController::OnTimedOutChanged);
    SubscribeToBackEnds();
    SubscribeToMessages();
    _chat = &SceneObject().AddComponent<MatchmakingChat>();
    _players = &SceneObject().AddComponent<MatchmakingPlayers>();
    AddStates();
    RecallJerkPenalty();
    StartRoutine(PingCoroutine());
}

void MultiplayerController::SubscribeToBackEnds() {
    using Self = MultiplayerController;
    const NetworkManager& manager = *NetworkManager::Instance();
    for (VantleCommon::Matchmaking* backEnd : MatchmakingState::BackEnds())
        backEnd->DisconnectingWithError.Add(this, &Self::DisconnectWithError);
    if (manager.MatchmakingInvite)
        manager.MatchmakingInvite->FriendRequestJoinRoom.Add(this, &Self::OnFriendRequestJoinRoom);
    VantleCommon::Matchmaking* primary = Matchmaking();
    if (!primary) return;
    primary->PlayerJoined.Add(this, &Self::OnPlayerJoined);
    primary->PlayerLeft.Add(this, &Self::OnPlayerLeft);
    primary->MasterPlayerSwitched.Add(this, &Self::OnMasterPlayerSwitched);
    primary->CreatedRoom.Add(this, &Self::OnCreatedRoom);
    primary->JoinedRoom.Add(this, &Self::OnJoinedRoom);
    primary->LeftRoom.Add(this, &Self::OnLeftRoom);
    primary->KickedFromRoom.Add(this, &Self::OnKickedFromRoom);
    primary->RoomPropertiesChanged.Add(this, &Self::OnRoomPropertiesChanged);
    primary->PlayerPropertiesChanged.Add(this, &Self::OnPlayerPropertiesChanged);
}

void MultiplayerController::AddStates() {
    _stateMachine = &SceneObject().AddComponent<VantleCommon::StateMachine>();
    _stateMachine->StateChangeAction = [](VantleCommon::BaseState*) {
        Events::MatchmakingStateChange.Raise();
    };
    AddStatesTo<InitializeState, ConnectState, CreateServerRoomState, CreateRandomRoomState,
                CreatePrivateRoomState, CreateRankedRoomState, JoinOrCreateRoomState, JoinRoomState,
                JoinRoomRetryState, JoinRoomInviteState, JoinRandomRoomState, JoinPublicRoomState,
                ReturnToFriendsState, JoinRankedRoomState, InPrivateRoomState, InRandomRoomState,
                InRankedRoomState, InviteFriendsState, CountdownState, BeginMatchState, PlayerSelectionState,
                InGameState, DisconnectedState>(*_stateMachine);
    _stateMachine->ChangeState<InitializeState>();
}

void MultiplayerController::Clear() {
    ClearRoom();
    _roomOfFriends.clear();
    _isSearching = false;
    StopPublicQueueTimer();
}

void MultiplayerController::ClearRoom() {
    SetAnyPeerTimedOut(false);
    _players->Clear();
    _chat->Clear();
    _friendsHere = 0;
    _friendGaveUp = 0;
    Vantle::StopRoutine(_connecting);
}

// The state of the session.

MatchmakingState* MultiplayerController::CurrentState() const {
    return static_cast<MatchmakingState*>(_stateMachine->CurrentState());
}

bool MultiplayerController::IsMatchmaking() const {
    return CurrentState() && CurrentState()->IsActiveMatchmaking();
}

bool MultiplayerController::IsUnderWay() const {
    return CurrentState() && !_stateMachine->IsCurrentState<DisconnectedState>() &&
           !_stateMachine->IsCurrentState<InitializeState>();
}

bool MultiplayerController::IsRoomState() const { return dynamic_cast<AbstractInRoomState*>(CurrentState()); }

bool MultiplayerController::IsInPlayerSelectionState() const {
    return _stateMachine->IsCurrentState<PlayerSelectionState>();
}

bool MultiplayerController::IsInGameState() const { return _stateMachine->IsCurrentState<InGameState>(); }

bool MultiplayerController::IsPublic() const {
    return Room() && Room()->MatchType() != NetworkRoom::RoomMatchType::Private;
}

MultiplayerController::GameLobbyType MultiplayerController::Audience() const {
    return DesiredLobbyType == GameLobbyType::PublicEvent ? GameLobbyType::PublicEvent
                                                          : GameLobbyType::Public;
}

bool MultiplayerController::IsPrivateAndFull() const {
    return Room() && !IsPublic() && Room()->NumAIPlayers() == Room()->MaxPlayers() - Room()->NumPlayers();
}

bool MultiplayerController::IsRoomFull() const {
    return NumPlayers() >= RequiredPlayersToStart && _players->GetNotJoinedRelayPlayers().empty();
}

int MultiplayerController::NumHumanPlayers() const { return Room() ? Room()->NumPlayers() : 0; }

int MultiplayerController::NumPlayers() const {
    return Room() ? int(PreGameQueue::Instance().Players().size()) : 0;
}

QuorvelEngine::GameLobbyType MultiplayerController::RoomLobbyType() const {
    return Room() ? Room()->LobbyType() : GameLobbyType::None;
}

int MultiplayerController::CountdownRemaining() const {
    return _stateMachine->GetState<CountdownState>()->CountdownRemaining;
}

bool MultiplayerController::IsInviteSupported() const { return MatchmakingState::MatchmakingInvite(); }

std::string MultiplayerController::GetPlayerName() {
    if (const auto name = VantleCommon::App::Instance()->UserManager().CurrentUserName()) return *name;
    const char* login = std::getenv("USER");
    return login && *login ? login : MatchmakingState::Text("UI_PLAYER");
}

void MultiplayerController::TellName() {
    const NetworkPlayerPtr player = LocalNetworkPlayer();
    const std::string name = GetPlayerName();
    if (player && player->GetUnsanitizedName() != name) player->SetNewName(name);
}

// Connecting.

Vantle::RoutineHandle MultiplayerController::StartConnecting(Vantle::Routine routine) {
    Vantle::StopRoutine(_connecting);
    return _connecting = StartRoutine(std::move(routine));
}

Vantle::Routine MultiplayerController::ConnectCoroutine(bool createRoom) {
    co_await WaitForConnectCoroutine();
    if (!createRoom || !_stateMachine->IsCurrentState<ConnectState>()) co_return;
    const std::string roomLeft = std::exchange(_roomLeftForCode, "");
    roomLeft.empty() ? CreatePrivateRoom() : JoinOrCreatePrivateRoom(roomLeft);
}

// The wait ends in ConnectState, unless something has failed.
Vantle::Routine MultiplayerController::WaitForConnectCoroutine() {
    co_await Vantle::Until([&] { return _stateMachine->Started(); });
    const InitializeState* initialize = _stateMachine->GetState<InitializeState>();
    if (!initialize->IsDone() || (Matchmaking() && !Matchmaking()->IsInitialized())) {
        _stateMachine->ChangeState<InitializeState>();
        co_await Vantle::Until([&] { return initialize->IsDone(); });
        if (!initialize->IsCurrentState()) co_return;
    }
    const ConnectState* connect = _stateMachine->ChangeState<ConnectState>();
    co_await Vantle::Until([&] { return connect->IsDone(); });
}

void MultiplayerController::Disconnect() {
    Clear();
    _stateMachine->ChangeState<DisconnectedState>();
}

void MultiplayerController::DisconnectWithError(NetworkErrorCode error, const std::string& message) {
    if (GetPrivateRoomCode()) _lostRoom = Room()->Name();
    Events::DisconnectingWithError.Raise(error, message);
    Disconnect();
}

void MultiplayerController::LeaveMaster(const std::string& message) {
    if (!QuorvelEngine::Game::Instance()->IsPublicMultiplayer())
        return DisconnectWithError(NetworkErrorCode::Disconnected, message);
    Matchmaking()->ForsakeRoom();
    Matchmaking()->LeaveRoom();
}

// Rooms.

void MultiplayerController::CreatePrivateRoom(const std::string& roomName) {
    Clear();
    _stateMachine->GetState<CreatePrivateRoomState>()->Enter(roomName);
}

void MultiplayerController::CreateServerRoom(const std::string& roomName) {
    Clear();
    _stateMachine->GetState<CreateServerRoomState>()->Enter(roomName);
}

// A search that has found no room goes on in a room of its own, and so does its clock.
void MultiplayerController::CreateRandomRoom() {
    ClearRoom();
    _stateMachine->ChangeState<CreateRandomRoomState>();
}

void MultiplayerController::CreateRankedRoom() {
    ClearRoom();
    _stateMachine->ChangeState<CreateRankedRoomState>();
}

void MultiplayerController::JoinOrCreatePrivateRoom(const std::string& roomName,
                                                    const std::string& otherRoom) {
    Clear();
    auto* state = _stateMachine->GetState<JoinOrCreateRoomState>();
    state->OtherRoom = otherRoom;
    state->Enter(roomName);
}

void MultiplayerController::JoinRoom(const std::string& roomName, JoinAs joinAs) {
    Clear();
    _stateMachine->GetState<JoinRoomState>()->Enter(roomName, joinAs);
}

void MultiplayerController::JoinRoomRetry(const std::string& roomName, JoinAs joinAs) {
    Clear();
    _stateMachine->GetState<JoinRoomRetryState>()->Enter(roomName, joinAs);
}

void MultiplayerController::JoinRoomCode(const std::string& roomCode, JoinAs joinAs) {
    const std::string roomName = std::string(RoomCodePrefix) + roomCode;
    if (!Room() || Room()->Name() == roomName) return;
    _roomLeftForCode = GetPrivateRoomCode() ? Room()->Name() : "";
    // Of two who look for each other, one goes back at once, and the other finds him there.
    _stateMachine->GetState<JoinRoomState>()->IsPatient = _roomLeftForCode > roomName;
    JoinRoom(roomName, joinAs);
}

void MultiplayerController::JoinRoomId(const std::string& roomId, VantleCommon::User* user, JoinAs joinAs) {
    Clear();
    StartConnecting(JoinRoomIdCoroutine(roomId, user, joinAs));
}

Vantle::Routine MultiplayerController::JoinRoomIdCoroutine(std::string roomId, VantleCommon::User* user,
                                                           JoinAs joinAs) {
    co_await WaitForConnectCoroutine();
    const VantleCommon::Matchmaking* invite = MatchmakingState::MatchmakingInvite();
    if (_stateMachine->IsCurrentState<ConnectState>() && invite && invite->IsConnected())
        _stateMachine->GetState<JoinRoomInviteState>()->Enter(roomId, user, joinAs);
}

void MultiplayerController::JoinRandomRoom() {
    Clear();
    ChangeStateToSearch();
}

// Friends leave together, and meet in a room that nobody else looks for.
void MultiplayerController::SearchElsewhere() {
    constexpr char Mark = '\'';  // a stranger who passes for a friend might follow, so they do it only once
    const bool hasFriends = _players->IsMatchWithFriends() || HasFriendGivenUp();
    if (!IsOutWithFriends() && hasFriends && !Room()->Name().ends_with(Mark))
        _roomOfFriends = Room()->Name() + Mark;
    if (Matchmaking()) Matchmaking()->ForsakeRoom();
    ClearRoom();
    if (const std::string room = std::exchange(_roomOfFriends, ""); !room.empty())
        return _stateMachine->GetState<ReturnToFriendsState>()->Enter(room);
    ChangeStateToSearch();
}

bool MultiplayerController::IsPartedFromFriends() const {
    return IsOutWithFriends() && _players->Companions().size() < _friendsOut;
}

bool MultiplayerController::HasFriendGivenUp() const {
    constexpr float Recent = 60;
    return Room() && _friendGaveUp > 0 && Time::RealTimeSinceStart() - _friendGaveUp < Recent;
}

bool MultiplayerController::IsRoomInVain() const {
    const auto* waiting = _stateMachine->GetState<InRandomRoomState>();
    return (waiting->IsCurrentState() && waiting->IsInVain()) ||
           _stateMachine->GetState<CountdownState>()->HasFailedOften();
}

void MultiplayerController::CountFriends() { _friendsHere = _players->Friends().size(); }

void MultiplayerController::ChangeStateToSearch() {
    if (Matchmaking() && Matchmaking()->SupportsRanked())
        _stateMachine->ChangeState<CreateRankedRoomState>();
    else
        _stateMachine->ChangeState<JoinRandomRoomState>();
}

void MultiplayerController::InviteFriends() {
    if (IsInRoom() && !IsPublic()) _stateMachine->ChangeState<InviteFriendsState>();
}

// A stranger may be the room's master, so a type that is unknown must lead somewhere too.
void MultiplayerController::ChangeStateToInRoom() {
    if (!IsPublic() && _isSearching)
        SearchElsewhere();
    else if (!IsInRoom())
        CreatePrivateRoom();
    else if (!IsPublic())
        _stateMachine->ChangeState<InPrivateRoomState>();
    else if (Matchmaking()->SupportsRanked())
        _stateMachine->ChangeState<InRankedRoomState>();
    else
        _stateMachine->ChangeState<InRandomRoomState>();
}

std::optional<std::string> MultiplayerController::GetPrivateRoomCode() const {
    if (!Room() || IsPublic() || !Room()->Name().starts_with(RoomCodePrefix)) return std::nullopt;
    return Room()->Name().substr(RoomCodePrefix.size());
}

std::string MultiplayerController::GetRandomRoomNameWithCode() {
    return std::string(RoomCodePrefix) + GetRandomDigitString(RoomCodeNumDigits);
}

// The match.

void MultiplayerController::BeginMatch() const { _players->BeginMatch(); }

// In this order the state that would disconnect with the match is no longer current.
void MultiplayerController::UndoMatch() {
    _players->RefreshQueue();
    ChangeStateToInRoom();
    _client->UndoGame();
}

void MultiplayerController::DestroyGame() {
    if (CurrentState()) CurrentState()->OnDestroyGame();
}

// The back-end's events.

void MultiplayerController::OnJoinedRoom() {
    _roomLeftForCode.clear();
    TellName();
    _players->OnJoinedRoom();
    if (const auto user = _client->CurrentUserRank(); user && LocalNetworkPlayer()) {
        LocalNetworkPlayer()->SetRank(
            std::min(user->Rank, InRankedRoomState::MaxRank().value_or(user->Rank)));
        LocalNetworkPlayer()->SetRankProgress(user->Progress);
    }
    Events::JoinedRoom.Raise();
}

void MultiplayerController::OnPlayerPropertiesChanged(NetworkPlayerPtr player) {
    CountFriends();
    if (const QueuedPlayerPtr entry = PreGameQueue::Instance().GetPlayer(player)) {
        const std::string formerName = std::exchange(entry->Name, player->Name());
        if (IsMatchmaking() && entry->Name != formerName) _chat->TellNewName(player, formerName);
    }
    Events::PlayerPropertiesChanged.Raise(player);
}

void MultiplayerController::OnLeftRoom() {
    _players->OnLeftRoom();
    Events::LeftRoom.Raise();
}

void MultiplayerController::OnPlayerJoined(NetworkPlayerPtr player) {
    _players->OnPlayerJoined(player);
    Events::PlayerJoined.Raise(player);
}

// One alone can't have another put out, so the service keeps whom he has given up on. A match can go on
// without that one, but a room in which each sees only himself would have no host, or a code that leads
// elsewhere. Whoever searches finds others.
void MultiplayerController::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    const bool isOnlyGivenUp = Room() && Room()->NumPlayers() > std::ssize(Room()->Players());
    if (isOnlyGivenUp && IsRoomState() && IsAmongStrangers()) return SearchElsewhere();
    if (isOnlyGivenUp && !IsInGameState())
        return DisconnectWithError(NetworkErrorCode::Disconnected,
                                   MatchmakingState::Text("MP_ERROR_DISCONNECTED"));
    _players->OnPlayerLeft(player, error);
    const size_t friendsBefore = _friendsHere;
    CountFriends();
    // A friend who has lost his line comes back to this room, if at all.
    if (_friendsHere < friendsBefore && error != NetworkErrorCode::Timeout && IsRoomInVain())
        _friendGaveUp = Time::RealTimeSinceStart();
    RefreshTimedOut();
    Events::PlayerLeft.Raise(player, error);
}

void MultiplayerController::OnMasterPlayerSwitched(NetworkPlayerPtr, NetworkPlayerPtr newMaster) {
    _players->OnMasterPlayerSwitched(newMaster);
    Events::MasterClientSwitched.Raise(newMaster);
}

void MultiplayerController::OnRoomPropertiesChanged() {
    _players->OnRoomPropertiesChanged();
    if (RoomLobbyType() != GameLobbyType::None && !IsJoinedAsPublic) DesiredLobbyType = RoomLobbyType();
    Events::RoomPropertiesChanged.Raise();
}

void MultiplayerController::RefreshTimedOut() {
    SetAnyPeerTimedOut(Room() && std::ranges::any_of(Room()->Peers(), &NetworkPlayer::IsConnectionTimedOut));
}

void MultiplayerController::SetAnyPeerTimedOut(bool isTimedOut) {
    if (std::exchange(_isAnyPeerTimedOut, isTimedOut) != isTimedOut) Events::TimeoutChanged.Raise(isTimedOut);
}

}  // namespace Veskaran::QuorvelVantle
