#include "net/session/MatchmakingPlayers.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/text/TextHash.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "localisation/GameLocalization.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PreGameQueue.h"
#include "net/session/SessionClient.h"
#include "net/session/states/MatchmakingState.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

constexpr int QueueSeats = MultiplayerController::RequiredPlayersToStart;

PreGameQueue& Queue() { return PreGameQueue::Instance(); }

VantleCommon::NetworkPlayerList PlayersWithout(bool (VantleCommon::NetworkPlayer::*quality)() const) {
    if (!MultiplayerService::Room()) return {};
    VantleCommon::NetworkPlayerList players = MultiplayerService::Room()->Players();
    std::erase_if(players, std::mem_fn(quality));
    return players;
}

}  // namespace

MatchmakingPlayers::MatchmakingPlayers() { Clear(); }
MatchmakingPlayers::~MatchmakingPlayers() = default;

bool MatchmakingPlayers::IsMatchmaking() const { return Multiplayer().IsMatchmaking(); }
void MatchmakingPlayers::Clear() { Queue().Clear(); }

bool MatchmakingPlayers::IsMatchWithFriends() const { return !Friends().empty(); }

MatchmakingPlayers::NetworkPlayerList MatchmakingPlayers::Friends() const {
    return Multiplayer().IsJoinedAsPublic ? NetworkPlayerList() : Companions();
}

MatchmakingPlayers::NetworkPlayerList MatchmakingPlayers::Companions() const {
    const NetworkPlayerPtr local = LocalNetworkPlayer();
    if (!local) return {};
    NetworkPlayerList companions = Room()->Peers();
    std::erase_if(companions, [&](const NetworkPlayerPtr& peer) { return !peer->IsFriend(local.get()); });
    return companions;
}

bool MatchmakingPlayers::IsRoomOfFriends() const {
    const NetworkPlayerPtr master = Matchmaking()->MasterPlayer();
    return IsMatchWithFriends() && master &&
           (master->IsLocal() || master->IsFriend(LocalNetworkPlayer().get()));
}

// Following the room.

void MatchmakingPlayers::OnJoinedRoom() {
    const NetworkPlayerPtr local = LocalNetworkPlayer();
    // A stranger stays in the group that it came from.
    const bool isStranger = Multiplayer().IsJoinedAsPublic && !IsMasterClient();
    if (local && !isStranger) local->SetFriendGroup(Common::TextHash(Room()->Name()));
    RefreshQueue();
}

void MatchmakingPlayers::OnPlayerJoined(const NetworkPlayerPtr& player) {
    if (!IsMatchmaking()) return;
    if (Queue().NetworkPlayers().size() >= QueueSeats)
        return Log::Error("Room is full already while trying to add player {0}", player);
    Queue().InitNetworkPlayer(player);
    RefreshQueueAIPlayers();
    Announce("MP_MSG_SESSION_PLAYER_JOINED", player);
    RefillSeats();
}

void MatchmakingPlayers::OnPlayerLeft(const NetworkPlayerPtr& player, VantleCommon::NetworkErrorCode error) {
    const QueuedPlayerPtr entry = Queue().GetPlayer(player);
    if (!entry) return;
    Queue().RemovePlayer(entry);
    if (!IsMatchmaking()) return;
    Announce(error == VantleCommon::NetworkErrorCode::Timeout ? "MP_MSG_SESSION_PLAYER_LOST"
                                                              : "MP_MSG_SESSION_PLAYER_LEFT",
             player);
    RefillSeats();
}

void MatchmakingPlayers::OnMasterPlayerSwitched(const NetworkPlayerPtr& newMaster) {
    if (!IsMatchmaking() || !Queue().GetPlayer(newMaster)) return;
    AnnounceHost(newMaster);
    RefillSeats();
}

void MatchmakingPlayers::AnnounceHost(const NetworkPlayerPtr& host) const {
    Announce(host->IsLocal() ? "MP_MSG_SESSION_SELF_MASTER" : "MP_MSG_SESSION_PLAYER_MASTER", host);
}

void MatchmakingPlayers::OnRoomPropertiesChanged() {
    if (IsMatchmaking()) RefreshQueueAIPlayers();
}

void MatchmakingPlayers::Announce(std::string_view key, const NetworkPlayerPtr& player) const {
    Multiplayer().Chat().AddLocalMessage(
        "", GameLocalization::FormatLineReplacement(
                MatchmakingState::Text(key), GameLocalization::ReplacementKey::player, player->Name()));
}

// Computer players.

bool MatchmakingPlayers::IsAIEnabled() const { return IsAIEnabledInPublic() || !Multiplayer().IsPublic(); }

void MatchmakingPlayers::RecruitAI() {
    if (!Room() || !IsMasterClient() || !IsAIEnabled()) return;
    const int people = std::max(Room()->NumPlayers(), MultiplayerController::RequiredMinimumHumanPlayers);
    Room()->SetNumAIPlayers(QueueSeats - people);
}

void MatchmakingPlayers::RefillSeats() {
    if (Room()->NumAIPlayers() > 0) RecruitAI();
}

void MatchmakingPlayers::DismissAI() {
    if (Room() && IsMasterClient() && IsAIEnabled()) Room()->SetNumAIPlayers(0);
}

void MatchmakingPlayers::RefreshQueue() {
    Clear();
    if (!Room()) return;
    for (const NetworkPlayerPtr& player : Room()->Players()) Queue().InitNetworkPlayer(player);
    RefreshQueueAIPlayers();
}

// Computer players take the highest seats. Where there may be none, it doesn't count that a stranger names
// some.
void MatchmakingPlayers::RefreshQueueAIPlayers() {
    Queue().ClearAIPlayers();
    if (!Room() || !(IsAIEnabled() || IsMasterClient())) return;
    const int recruits = std::clamp(Room()->NumAIPlayers(), 0, QueueSeats);
    for (int seat = std::max(int(Queue().Players().size()), QueueSeats - recruits) + 1; seat <= QueueSeats;
         ++seat)
        Queue().InitAIPlayer(PlayerId(seat));
}

// Readiness.

MatchmakingPlayers::NetworkPlayerList MatchmakingPlayers::GetNotReadyPlayers() const {
    return PlayersWithout(&VantleCommon::NetworkPlayer::IsReady);
}

MatchmakingPlayers::NetworkPlayerList MatchmakingPlayers::GetNotJoinedRelayPlayers() const {
    return PlayersWithout(&VantleCommon::NetworkPlayer::IsJoinedRelay);
}

// The others first, while this device is still in the room to say so.
void MatchmakingPlayers::KickAllUnreadyPlayers() {
    for (const NetworkPlayerPtr& player : GetNotReadyPlayers())
        if (IsMasterClient() && !player->IsLocal())
            Matchmaking()->KickPlayer(player, VantleCommon::NetworkErrorCode::PeerKickedNotReady);
    if (!LocalNetworkPlayer() || LocalNetworkPlayer()->IsReady()) return;
    MultiplayerController::Events::FindMatchChange.Raise(FindMatchChange::DidNotReadyUp);
    Multiplayer().CreatePrivateRoom();
}

// The match.

void MatchmakingPlayers::BeginMatch() {
    Game& game = *Game::Instance();
    PreGameQueue::List people = Queue().NetworkPlayers();
    std::ranges::stable_sort(people, {},
                             [](const QueuedPlayerPtr& entry) { return entry->NetworkPlayer->Id(); });
    for (size_t place = 0; place < QueueSeats; ++place) {
        const auto seat = PlayerId(place + 1);
        if (place >= people.size()) {
            game.PlayerManager()->InitAIPlayer(seat);
            continue;
        }
        people[place]->PlayerId = seat;
        Seat(*people[place]);
    }

    NetworkGameEventManager& events = *game.NetworkGameEventManager();
    _matchNetwork = std::make_unique<RoomMatchNetwork>(*Matchmaking());
    _matchNetwork->BeginChoice();
    events.SetNetwork(_matchNetwork.get());
    const PlayerId authority = SeatOf(Matchmaking()->MasterPlayer());
    if (authority == PlayerId::Invalid)
        Log::Error("No master player set");
    else if (Room()->IsClientServer())
        events.SetClientServerAuthority(authority);
    else
        events.SetAuthority(authority);
}

void MatchmakingPlayers::HearMatch() { _matchNetwork->EndChoice(); }

void MatchmakingPlayers::Seat(const QueuedPlayer& entry) const {
    Game& game = *Game::Instance();
    VantleCommon::NetworkPlayer& person = *entry.NetworkPlayer;
    const PlayerConfig config{person.Name(), entry.PlayerId, person.Id()};
    person.LogName = NameOf(entry.PlayerId);
    if (!person.IsLocal()) {
        game.PlayerManager()->InitRemotePlayer(config);
        return;
    }
    game.SetLocalPlayerId(entry.PlayerId);
    PreGameConfig& choices = game.PlayerManager()->InitLocalPlayer(config)->PreGameConfig();
    choices.SetPreferredCardSkinIndices(Multiplayer().Client().PreferredCardSkinIndices());
    choices.SetChosenBadge(person.BadgeItem());
    game.SeedInstanceIdGeneratorOnLocalPlayerId();
}

}  // namespace Veskaran::QuorvelVantle
