/*
 * Holds the current room and passes its events on to subscribers, with the bookkeeping that has to
 * come first. A back-end hands its room to SetRoom and then calls OnEnteringRoom; until then
 * joining players are not announced. Kicks arrive as messages in OnKickPlayer, wait in _kicked or
 * _reportedAway, and are carried out by timers that PutOut starts. Departures come together in
 * OnPeerConnectionFail, which picks the reason that the room is told. LeaveRoom resets all of
 * this, and since subscribers may call it from within an event, code after a raise has to check
 * _room again.
 */
#include "net/matchmaking/MatchmakingCommon.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "localisation/StringTable.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkTransport.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "shell/console/CommandConsole.h"

namespace Veskaran::VantleCommon {

void MatchmakingCommon::OnWake() {
    NetworkMessages::KickPlayer::EventFrom.Add(this, &MatchmakingCommon::OnKickPlayer);
    _playerProperties = CreatePlayerProperties();
    _roomProperties = CreateRoomProperties();
}

// The local copy keeps the room alive through its own update, even if something in there calls
// LeaveRoom and resets _room. The transport is used unchecked, so the back-end must have created
// it in OnWake.
void MatchmakingCommon::OnUpdate() {
    _transport->Update();
    if (const std::shared_ptr<NetworkRoom> room = _room) room->Update();
    PutOutWhoIsAway();
}

bool MatchmakingCommon::Initialize() {
    _isInitialized = true;
    Initialized.Raise();
    return true;
}

void MatchmakingCommon::RegisterConsoleCommands() {
    // The exchange yields the former value, so a second call returns here and registers nothing
    // twice. The same flag tells OnDestroy whether there is something to deregister, which matters
    // because both commands capture this.
    if (std::exchange(_hasConsoleCommands, true)) return;
    CommandConsole::RegisterCommand<std::string>("matchmaking_timeout_player", "", "<peer>",
                                                 [this](const std::string& name) {
                                                     TimeOutPlayer(name);
                                                     return true;
                                                 });
    CommandConsole::RegisterCommand<>("matchmaking_print_players", "", "", [this] {
        CommandConsole::Print(" - Players");
        for (const NetworkPlayerPtr& player : Players()) CommandConsole::Print("   - {0}", player);
        return true;
    });
}

void MatchmakingCommon::OnDestroy() {
    if (!_hasConsoleCommands) return;
    CommandConsole::DeregisterCommand("matchmaking_timeout_player");
    CommandConsole::DeregisterCommand("matchmaking_print_players");
}

// Plays through a peer's timeout without a real one. The time is set before the flag because
// GetPeersRecentlyLost needs both, and the Timeout code makes OnPeerConnectionFailSoft report the
// loss without giving up the session.
void MatchmakingCommon::TimeOutPlayer(const std::string& name) {
    const NetworkPlayerPtr player = _room ? _room->FindPlayerByName(name) : nullptr;
    if (!player) return;
    player->ConnectionLostTime = Time::RealTimeSinceStart();
    player->SetConnectionTimedOut(true);
    OnPeerConnectionFailSoft(player->Id(), NetworkErrorCode::Timeout);
}

// The error is raised before the room is left, so subscribers to DisconnectingWithError and
// Disconnected can still look at the room. LeaveRoom is virtual, so a back-end's own steps are
// included.
void MatchmakingCommon::LoseConnection(NetworkErrorCode error, std::string_view textKey) {
    DisconnectWithError(error, std::string(StringTable::Instance()->GetText(textKey)));
    LeaveRoom();
}

// The room must not be null. Subscriptions are made on the new room only; the former one is
// expected to have been given up through LeaveRoom.
void MatchmakingCommon::SetRoom(std::shared_ptr<NetworkRoom> room) {
    _room = std::move(room);
    _room->PlayerPropertyChanged.Add(this, &MatchmakingCommon::OnPlayerPropertiesChanged);
    _room->PropertyChanged.Add(this, &MatchmakingCommon::OnRoomPropertiesChanged);
    _room->PlayerListChanged.Add(this, &MatchmakingCommon::OnPlayerListChanged);
    _room->PlayerJoined.Add(this, &MatchmakingCommon::OnPlayerJoined);
    _room->PlayerLeft.Add(this, &MatchmakingCommon::OnPlayerLeft);
    _room->MasterPlayerSwitched.Add(this, &MatchmakingCommon::OnMasterPlayerSwitched);
}

void MatchmakingCommon::OnCreatedRoom() {
    _room->SetGameGuid(Common::NewGuid());
    CreatedRoom.Raise();
}

void MatchmakingCommon::OnEnteringRoom() {
    _enteredRoom = true;
    if (Player()) Player()->EnterRoom();
    EnteringRoom.Raise();
}

// The members are reset before Leave and LeftRoom run, so a nested call finds no room and raises
// nothing again. Clearing _kicked also disarms timers that PutOut has started, since they look for
// their entry when they fire.
void MatchmakingCommon::LeaveRoom() {
    _kicked.clear();
    _reportedAway.clear();
    _isInMatch = false;
    if (const std::shared_ptr<NetworkRoom> room = std::exchange(_room, nullptr)) room->Leave();
    if (std::exchange(_enteredRoom, false)) LeftRoom.Raise();
}

void MatchmakingCommon::DisconnectWithError(NetworkErrorCode error, const std::string& message) {
    DisconnectingWithError.Raise(error, message);
    Disconnected.Raise();
}

void MatchmakingCommon::OnPlayerJoined(NetworkPlayerPtr player) {
    // Players who were there before this device are added while the room is being set up, and they
    // are not announced as newcomers.
    if (!_enteredRoom) return;
    RefreshAverageRank();
    PlayerJoined.Raise(player);
}

void MatchmakingCommon::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    RefreshAverageRank();
    _transport->RemovePlayer(player->Id());
    PlayerLeft.Raise(player, error);
}

// Only the master writes the average, so that the peers don't overwrite each other. A rank of 0
// counts as none: ranks 4, 0 and 8 give 12 / 2 = 6. If nobody has a rank, the former average
// stays.
void MatchmakingCommon::RefreshAverageRank() {
    if (!IsMasterClient()) return;
    float sum = 0, count = 0;
    for (const NetworkPlayerPtr& player : Players()) {
        sum += float(player->Rank());
        count += float(player->Rank() != 0);
    }
    if (count > 0) _room->SetAverageRank(sum / count);
}

// Only sends the message. The player is put out by the devices that receive it, each deciding in
// OnKickPlayer.
void MatchmakingCommon::KickPlayer(const NetworkPlayerPtr& player, NetworkErrorCode reason) {
    if (Log::CheckError(LogTag::None, player != nullptr, "Invalid player to kick: {0}", player))
        NetworkMessages::KickPlayer::Create(player, reason)->SendToAll(_messagingDirect);
}

// Before a match the master may put anybody out. Later only who is away for too long has to go. That may be
// said by all, since the authority moves from seat to seat, and each peer looks into its own count.
void MatchmakingCommon::OnKickPlayer(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& player,
                                     NetworkErrorCode reason) {
    // A message may arrive after this device has left the room, or after the player has gone.
    if (!_room || !player || !player->IsConnected()) return;
    if (sender == MasterPlayer() && !_isInMatch)
        PutOut(player, reason, false);
    else if (reason == NetworkErrorCode::PeerKickedAFK)
        _reportedAway.try_emplace(player, Time::RealTimeSinceStart() + PatienceWithCount);
}

// Drops the kicks that only the master wanted, and their timers then find no entry and do nothing.
// Kicks that this device wanted itself stay due.
void MatchmakingCommon::KeepRoomClosed() {
    _isInMatch = true;
    std::erase_if(_kicked, [](const auto& kick) { return !kick.second.IsOwnWish; });
}

void MatchmakingCommon::PutOutWhoIsAway() {
    // A report is dropped once it has led to a kick or its 30 seconds are over. A repeated report
    // doesn't prolong it, since try_emplace keeps the first deadline. PutOut may be called during
    // the erasure because it touches only _kicked and leaves the room no sooner than its timer.
    std::erase_if(_reportedAway, [&](const auto& report) {
        const bool isAway = IsAwayTooLong && IsAwayTooLong(report.first);
        if (isAway) PutOut(report.first, NetworkErrorCode::PeerKickedAFK);
        return isAway || report.second < Time::RealTimeSinceStart();
    });
}

// The others wait for the departure, since the service puts that at the same point of the match for all. It
// is asked to drop those who don't go.
void MatchmakingCommon::PutOut(const NetworkPlayerPtr& player, NetworkErrorCode reason, bool isOwnWish) {
    // A new entry starts with IsDue set and gets a timer. For a known one, a set IsDue means that
    // a timer is still running, so no second is started; a cleared one means that the last attempt
    // didn't remove the player, so another follows. An own wish, once noted, isn't taken back by a
    // later call from the master.
    const auto [kick, isNew] = _kicked.try_emplace(player, Kick{reason, isOwnWish});
    kick->second.IsOwnWish |= isOwnWish;
    if (!isNew && std::exchange(kick->second.IsDue, true)) return;
    // The kicked device goes after 2 seconds and the others act after 2 + 3 = 5, which leaves it
    // time to go by itself.
    const float patience = player == Player() ? 0 : PatienceWithKicked;
    After(KickDelay + patience, [this, player, reason] {
        if (FindPlayerById(player->Id()) != player) return;  // it has gone by itself meanwhile
        const auto kick = _kicked.find(player);
        if (kick == _kicked.end()) return;  // the match has begun
        kick->second.IsDue = false;
        if (player == Player()) {
            KickedFromRoom.Raise(reason);
            LeaveRoom();
        } else if (!Expel(player)) {
            OnPeerConnectionFail(player->Id(), NetworkErrorCode::PeerLeftRoom);
        }
    });
}

// The room is checked after the raise because a subscriber may have left it. Extracting the entry
// ends the kick, and its reason takes precedence over the error, even over a timeout. A failed
// Expel and a departure told by the service both end up here.
void MatchmakingCommon::OnPeerConnectionFail(NetworkPlayerId peerId, NetworkErrorCode error) {
    const NetworkPlayerPtr player = FindPlayerById(peerId);
    if (player && error != NetworkErrorCode::PeerLeftRoom) PeerConnectionFailure.Raise(peerId, error);
    if (!player || !_room) return;
    const auto kicked = _kicked.extract(player);
    // The service only says that he is gone. Whoever was silent before that has lost his line.
    if (error == NetworkErrorCode::PeerLeftRoom && player->IsConnectionTimedOut())
        error = NetworkErrorCode::Timeout;
    _room->OnPlayerLeft(player, kicked ? kicked.mapped().Reason : error);
}

// PeerLeftRoom raises no failure event, yet like other codes except Timeout it ends the session
// for this device.
void MatchmakingCommon::OnPeerConnectionFailSoft(NetworkPlayerId peerId, NetworkErrorCode error) {
    if (!FindPlayerById(peerId)) return;
    if (error != NetworkErrorCode::PeerLeftRoom) PeerConnectionFailure.Raise(peerId, error);
    if (error != NetworkErrorCode::Timeout) LoseConnection(NetworkErrorCode::Disconnected);
}

NetworkPlayerList MatchmakingCommon::GetPeersNotLost() const {
    NetworkPlayerList peers = Peers();
    std::erase_if(peers, std::mem_fn(&NetworkPlayer::IsConnectionTimedOut));
    return peers;
}

// A lost time of 0 means that none was noted, so such a peer is left out. With a threshold of 30,
// a peer lost at 100 is listed until just before 130.
NetworkPlayerList MatchmakingCommon::GetPeersRecentlyLost(float timeThreshold) const {
    NetworkPlayerList peers = Peers();
    std::erase_if(peers, [&](const NetworkPlayerPtr& peer) {
        return !peer->IsConnectionTimedOut() || peer->ConnectionLostTime == 0 ||
               peer->ConnectionLostTime + timeThreshold <= Time::RealTimeSinceStart();
    });
    return peers;
}

const NetworkProperty* MatchmakingCommon::LookupNetworkProperty(std::string_view key) const {
    const NetworkProperty* property = _playerProperties.FindProperty(key);
    return property ? property : _roomProperties.FindProperty(key);
}

std::string MatchmakingCommon::GetNetworkInfoString() const {
    if (!IsInRoom()) return {};
    return Common::Format("Room: {0}\nLocal Player: {1}\nPlayers:\n{2}", _room, Player(),
                          _room->GetPlayerListString(_messagingRelay->HostPlayer()));
}

}  // namespace Veskaran::VantleCommon
