#include "net/session/states/InRoomStates.h"

#include <algorithm>

#include "assets/GameDatabaseManager.h"
#include "assets/MetaGameAssets.h"
#include "common/core/Random.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkAuth.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/MultiplayerMessages.h"
#include "net/session/SessionClient.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/SearchStates.h"
#include "shell/states/StateMachine.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkRoom;

namespace {

constexpr float RankRoundSeconds = 5;
constexpr int RoundsToWidestRankWindow = 12;
constexpr int UsualRankCeiling = 60;

constexpr int SeatsOfMatch = MultiplayerController::RequiredPlayersToStart;

void OpenAs(NetworkRoom& room, NetworkRoom::RoomMatchType type) {
    room.SetMatchType(type);
    room.SetOpen(true);
    room.SetVisible(type != NetworkRoom::RoomMatchType::Private);
}

}  // namespace

void AbstractInRoomState::StateEnter() {
    Matchmaking()->KickedFromRoom.Register(EventRegister, this, &AbstractInRoomState::OnKicked);
    Matchmaking()->LeftRoom.Register(EventRegister, this, &AbstractInRoomState::OnLeftRoom);
}

void AbstractInRoomState::OnKicked(NetworkErrorCode) {
    if (Multiplayer().IsAmongStrangers()) Multiplayer().SearchElsewhere();
}

void AbstractInRoomState::OnLeftRoom() {
    Session::FindMatchChange.Raise(FindMatchChange::Kicked);
    Multiplayer().CreatePrivateRoom();
}

// Waiting for the countdown.

// Own writes are announced at once, so it listens only when they have all been made.
void InRoomState::StateEnter() {
    if (!Matchmaking()->Authorization()->CheckUserAuthorisedPoll())
        return DisconnectWithError(NetworkErrorCode::NotAuthoritized, "MP_ERROR_AUTH_SELF_FAILED");
    AbstractInRoomState::StateEnter();
    Client().ShowMatchmakingPresence();
    if (const NetworkPlayerPtr player = LocalPlayer()) {
        player->SetReady(false);
        player->SetBeginMatchComplete(false);
        player->SetBadgeItem(Client().PreferredBadge());
    }
    OpenRoom();
    if (!IsCurrentState()) return;
    NetworkMessages::MatchmakingCountdown::EventFrom.Register(EventRegister, this,
                                                              &InRoomState::OnMatchmakingCountdown);
    Session::MasterClientSwitched.Register(EventRegister, this, &InRoomState::OnMasterSwitched);
    Session::PlayerJoined.Register(EventRegister, this, &InRoomState::OnPlayerChanged);
    Session::PlayerPropertiesChanged.Register(EventRegister, this, &InRoomState::OnPlayerChanged);
    Session::RoomPropertiesChanged.Register(EventRegister, this, &InRoomState::CheckForCountdown);
}

// The former one may have hidden or closed it.
void InRoomState::OnMasterSwitched(NetworkPlayerPtr newMaster) {
    if (!newMaster->IsLocal()) return;
    using enum NetworkRoom::RoomMatchType;
    const bool isSearching = Multiplayer().IsAmongStrangers();
    Room()->SetMaxPlayers(SeatsOfMatch);
    if (!Multiplayer().Players().IsAIEnabled()) Room()->SetNumAIPlayers(0);
    if (isSearching) Room()->SetLobbyType(Multiplayer().Audience());
    OpenAs(*Room(), !isSearching ? Private : Matchmaking()->SupportsRanked() ? Ranked : Random);
}

void InRoomState::CheckForCountdown() {
    const MultiplayerController& multiplayer = Multiplayer();
    if (!multiplayer.IsRoomFull()) return;
    if (multiplayer.IsPublic()) {
        const float wait = StateMachine()->GetState<CountdownState>()->SecondsUntilNext();
        if (wait <= 0) return SendMatchmakingCountdown(TimeInPublicQueueBeforeKickingPlayer);
        After(wait, [this] { CheckForCountdown(); });
        return;
    }
    if (LocalPlayer() && !LocalPlayer()->IsReady()) multiplayer.NotifyWaitingForPlayer();
    if (multiplayer.Players().IsAllPlayersReady()) SendMatchmakingCountdown(TimeInPrivateCountdown);
}

void InRoomState::SendMatchmakingCountdown(int time) {
    if (!IsMasterClient()) return;
    NetworkMessages::MatchmakingCountdown::Create(time)->SendToOthers();
    OnMatchmakingCountdown(LocalPlayer(), time);
}

void InPrivateRoomState::OpenRoom() {
    Session::FindMatchCancel.Raise(FindMatchChange::EnterPrivate);
    OpenAs(*Room(), NetworkRoom::RoomMatchType::Private);
}

void InRandomRoomState::OpenRoom() {
    Multiplayer().FindMatchStart();
    OpenAs(*Room(), NetworkRoom::RoomMatchType::Random);
    Matchmaking()->ListenForMatchmaking();
    _secondsFull = _wasted = 0;
    Session::PlayerLeft.Register(EventRegister, this, &InRandomRoomState::OnPlayerLeft);
    Matchmaking()->FoundRoom.Register(EventRegister, this, &InRandomRoomState::OnFoundRoom);
    StartRoutine(Multiplayer().IsOutWithFriends() ? StayWithFriends() : PublicSearchTimeout());
    StartRoutine(LeaveDeadEnd());
}

// Players who wait alone give up their rooms at different times, and so find each other's. Where two wait
// here and two there, one after the other goes over. Friends only go together, and later, so that others come
// first.
Vantle::Routine InRandomRoomState::PublicSearchTimeout() {
    constexpr int RoundsOfFriends = 4;
    for (int round = 1;; ++round) {
        co_await Vantle::Seconds(::Random::Range(15.f, 25.f));
        if (Multiplayer().NumPlayers() == 1) break;
        const MatchmakingPlayers& players = Multiplayer().Players();
        if (!players.IsMatchWithFriends() || (Room()->IsOwner() && round % RoundsOfFriends == 0))
            Matchmaking()->FindOtherRoom(Multiplayer().Audience(), players.Friends());
    }
    StateMachine()->ChangeState<JoinRandomRoomState>();
}

// A player who has gone over to strangers with friends goes back as soon as one of them does, or the
// strangers have gone.
Vantle::Routine InRandomRoomState::StayWithFriends() {
    size_t most = 0;
    while (Room()) {
        const size_t friends = Multiplayer().Players().Companions().size();
        most = std::max(most, friends);
        if (friends < most || friends + 1 == Room()->Players().size())
            co_return Multiplayer().SearchElsewhere();
        co_await Vantle::RealSeconds(1);
    }
}

void InRandomRoomState::OnFoundRoom(const std::string& name) {
    if (Multiplayer().Players().IsRoomOfFriends())
        MultiplayerController::NetworkMessages::SearchInRoom::Create(name)->SendToAll();
    else
        Multiplayer().SearchElsewhere();
}

// A full room begins its countdown at once, unless somebody in it doesn't want a match.
Vantle::Routine InRandomRoomState::LeaveDeadEnd() {
    while (const NetworkRoom* room = Room()) {
        _secondsFull = room->NumPlayers() >= SeatsOfMatch ? _secondsFull + 1 : 0;
        if (!CanOthersCome()) ++_wasted;
        if (_secondsFull > Patience || _wasted > Patience) co_return Multiplayer().SearchElsewhere();
        if (_secondsFull == Patience) co_await PutOutIdlers(&VantleCommon::NetworkPlayer::IsJoinedRelay);
        co_await Vantle::RealSeconds(1);
    }
}

// The service keeps also the own room closed if its guests say that they are in a match.
bool InRandomRoomState::CanOthersCome() const {
    const NetworkRoom& room = *Room();
    return room.IsOpen() &&
           (room.IsOwner() || (room.IsVisible() && room.MaxPlayers() >= SeatsOfMatch &&
                               Multiplayer().IsPublic() && room.LobbyType() == Multiplayer().Audience()));
}

// The master may have turned him out, as he might everybody who comes.
void InRandomRoomState::OnPlayerLeft() {
    if (Multiplayer().HasFriendGivenUp()) return Multiplayer().SearchElsewhere();
    constexpr int Cost = 3;
    if (!Room()->IsOwner() && !Multiplayer().Players().IsRoomOfFriends()) _wasted += Cost;
}

// Ranked rooms.

std::optional<int> InRankedRoomState::MaxRank() {
    const auto* ranks =
        QuorvelEngine::GameDatabaseManager::Instance()->GetAsset<QuorvelEngine::RankConfigAsset>();
    return ranks ? std::optional(ranks->MaxRank) : std::nullopt;
}

void InRankedRoomState::OpenRoom() {
    Multiplayer().FindMatchStart();
    OpenAs(*Room(), NetworkRoom::RoomMatchType::Ranked);
    Matchmaking()->FoundRoom.Register(EventRegister, this, &InRankedRoomState::OnFoundRoom);
    Matchmaking()->FindRoomFailed.Register(EventRegister, this, &InRankedRoomState::OnFindRoomFailed);
    StartRoutine(ListenRankCoroutine());
    StartRoutine(FindRankCoroutine(Multiplayer().DesiredLobbyType));
}

bool InRankedRoomState::ShouldFindRoom() const { return Multiplayer().NumHumanPlayers() < 2; }

Vantle::Routine InRankedRoomState::FindRankCoroutine(GameLobbyType lobbyType) {
    for (;;) {
        if (const auto user = Client().CurrentUserRank(); user && ShouldFindRoom())
            Matchmaking()->FindRankedRoom(lobbyType, user->Decimal);
        co_await Vantle::Seconds(RankRoundSeconds);
    }
}

void InRankedRoomState::OnFoundRoom(const std::string& roomId) {
    if (ShouldFindRoom()) StateMachine()->GetState<JoinRankedRoomState>()->Enter(roomId);
}

void InRankedRoomState::OnFindRoomFailed(NetworkErrorCode error) {
    if (error != NetworkErrorCode::RandomRoomDoesNotExist)
        DisconnectWithError(error, "MP_ERROR_SESSION_JOIN_FAIL");
}

Vantle::Routine InRankedRoomState::ListenRankCoroutine() {
    const float startingRank = Room()->AverageRank();
    while (const NetworkRoom* room = Room()) {
        if (room->IsOwner() && !Multiplayer().IsRoomFull()) WidenRankWindow(startingRank);
        Events::ListenRankUpdate.Raise(room->AverageRank(), room->MinimumRank(), room->MaximumRank(),
                                       room->RankTicker());
        co_await Vantle::Seconds(RankRoundSeconds * ::Random::Range(0.5f, 1.5f));
    }
}

void InRankedRoomState::WidenRankWindow(float startingRank) const {
    NetworkRoom& room = *Room();
    const int round = std::clamp(room.RankTicker(), 0, INT32_MAX - 1);
    const float width = Vantle::Clamp01(float(round) / RoundsToWidestRankWindow);
    const auto rankCeiling = float(MaxRank().value_or(UsualRankCeiling));
    room.SetVisible(true);
    room.SetMinimumRank(Vantle::Lerp(startingRank, -1.f, width));
    room.SetMaximumRank(Vantle::Lerp(startingRank, startingRank + rankCeiling + 1, width));
    room.SetRankTicker(round + 1);
    room.SetRankOrder(room.NumPlayers() == 1 ? std::max(RoundsToWidestRankWindow - round - 1, 0) : -1);
}

// Inviting.

void InviteFriendsState::StateEnter() {
    AbstractInRoomState::StateEnter();
    VantleCommon::Matchmaking* invite = MatchmakingInvite();
    if (!invite) return OnInviteFriendsFailed(NetworkErrorCode::NoMatchmakingService);
    invite->InviteFriendsFinished.Register(EventRegister, this, &InviteFriendsState::Done);
    invite->InviteFriendsFailed.Register(EventRegister, this, &InviteFriendsState::OnInviteFriendsFailed);
    StartRoutine(InviteFriendsCoroutine());
}

Vantle::Routine InviteFriendsState::InviteFriendsCoroutine() {
    VantleCommon::Matchmaking& invite = *MatchmakingInvite();
    if (!invite.IsInRoom()) {
        co_await invite.PrepareForRoom();
        if (!invite.JoinRoom(Room()->Name()))
            co_return DisconnectWithError(NetworkErrorCode::Failure, "MP_ERROR_SESSION_JOIN_FAIL");
        co_await Vantle::Until([&] { return invite.IsInRoom(); });
    }
    if (!invite.InviteFriends() && IsCurrentState()) OnInviteFriendsFailed(NetworkErrorCode::Failure);
}

void InviteFriendsState::OnInviteFriendsFailed(NetworkErrorCode) {
    Client().ShowMessage(Text("MP_ERROR_NO_MATCHMAKING"));
    Done();
}

}  // namespace Veskaran::QuorvelVantle
