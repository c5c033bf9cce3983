/*
 * Runs the matchmaking over a RoomClient, linked either to a server or to the service in this
 * process. OnWake connects the client's events to the handlers below, OnUpdate polls the client so
 * that they fire, and requests such as JoinRoom only start something whose outcome arrives there.
 * SyncRoom creates the room object on the first notice of a room and brings its players up to
 * date. _isEnteringLobby makes it refuse a room that arrives while PrepareForRoom is clearing the
 * way; Enter lifts that again.
 */
#include "net/matchmaking/MatchmakingPhoton.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/saving/Digest.h"
#include "common/text/TextHash.h"
#include "common/util/Guid.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "net/NetworkMessageList.h"
#include "net/matchmaking/NetworkAuth.h"
#include "net/matchmaking/VoiceChat.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/messages/NetworkTransportPhoton.h"
#include "net/relay/MessagingRelay.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoomPhoton.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

namespace {

// Errors without a code of their own become the general Failure.
NetworkErrorCode ErrorCodeOf(RoomError error) {
    switch (error) {
        case RoomError::NameTaken: return NetworkErrorCode::RoomNameAlreadyExists;
        case RoomError::RoomDoesNotExist: return NetworkErrorCode::RoomDoesNotExist;
        case RoomError::RoomFull: return NetworkErrorCode::RoomFull;
        case RoomError::RoomClosed: return NetworkErrorCode::RoomClosed;
        default: return NetworkErrorCode::Failure;
    }
}

// The property by which the service finds rooms of this type.
std::string RoomsFor(QuorvelEngine::GameLobbyType lobbyType) {
    return NetworkRoomProperties::LobbyType.Name + ("=" + std::to_string(int(lobbyType)));
}

}  // namespace

// Peers with the same records get the same id in whatever order the assets are listed: digests 3
// and 4 with factors 5 and 7 give 15 + 28 = 43 either way. The factor ties a digest to its asset,
// so records swapped between two assets change the sum. The | 1 makes it odd (6 becomes 7),
// because an even factor would lose high bits of the digest in 64-bit arithmetic. Overflow just
// wraps, equally for all.
std::string MatchmakingPhoton::ApplicationIdWithContent() {
    const QuorvelEngine::GameDatabase* content = QuorvelEngine::GameDatabase::Instance();
    if (!content) return ApplicationId;
    uint64_t digest = 0;  // a sum, since the order of the files doesn't matter
    for (auto* asset : content->GetDerivedAssets<QuorvelEngine::GameDatabaseAsset>()) {
        const auto parts = asset->ContentParts();
        if (parts.size() == 1) continue;  // it has no record for the rules
        for (const auto& part : parts)
            digest += Common::DigestOf(part.Members) * (Common::TextHash(asset->AssetIdString()) | 1);
    }
    return Common::Format("{0}-{1:x16}", ApplicationId, digest);
}

void MatchmakingPhoton::OnWake() {
    using Self = MatchmakingPhoton;
    // The base class makes the property collections and listens for kicks. It leaves _transport to
    // this method, although its OnUpdate uses it without a check.
    MatchmakingCommon::OnWake();
    _client.Connected.Add(this, &Self::OnServiceConnected);
    _client.ConnectFailed.Add(this, &Self::OnConnectFailed);
    _client.ConnectionLost.Add(this, &Self::OnConnectionLost);
    _client.MovedRoom.Add(this, &Self::OnMovedRoom);
    _client.CreatedRoom.Add(this, &Self::OnServiceCreatedRoom);
    _client.JoinedRoom.Add(this, &Self::OnServiceJoinedRoom);
    _client.EnterFailed.Add(this, &Self::OnEnterFailed);
    _client.PlayerConnected.Add(this, &Self::OnMembersChanged);
    _client.PlayerDisconnected.Add(this, &Self::OnMemberLeft);
    _client.MasterSwitched.Add(this, &Self::OnMembersChanged);
    _client.RoomPropertiesChanged.Add(this, &Self::OnServiceRoomChanged);
    _client.PlayerPropertiesChanged.Add(this, &Self::OnMemberChanged);
    _client.EventReceived.Add(this, &Self::OnServiceEvent);

    _serializer = NewNetworkSerializer(Common::FullNameOf<NetworkPlayerPhoton>());
    _transport = std::make_unique<NetworkTransportPhoton>(*this, _client);
    _transport->ConnectionFailure.Add(this, &Self::OnPeerConnectionFailSoft);
    _authorization = &SceneObject().AddComponent<NetworkAuthNone>();
    _voiceChat = &SceneObject().AddComponent<VoiceChatNone>();
    _messagingDirect = &SceneObject().AddComponent<VantleCommon::MessagingDirect>();
    _messagingRelay = &SceneObject().AddComponent<VantleCommon::MessagingRelay>();
}

void MatchmakingPhoton::OnUpdate() {
    // Polling first lets joins, departures and property changes take effect before the transport
    // and the room are updated in the same frame. What is to be sent goes out later, in
    // OnLateUpdate.
    _client.Poll();
    MatchmakingCommon::OnUpdate();
}

// True only means that the attempt has begun; Connected or a failure follows from a later poll.
// The version is kept as a hash, which OnServiceCreatedRoom writes into a room made by this
// device.
bool MatchmakingPhoton::Connect(const std::string& versionId, const std::string& playerName) {
    _version = Common::TextHash(versionId);
    _lobbyType = GameLobbyType::Public;
    std::unique_ptr<RoomLink> link;
    if (IsLocalOnly())
        link = _localService.NewLink();
    else if (const std::optional<HostAddress> address = HostAddress::Parse(Server())) {
        // The secret stays the same when connecting to the same server again, and a change of
        // server brings a new one, so no two servers in a row are shown the same. The first
        // connection counts as a change, since _serverOfSecret starts empty.
        if (std::exchange(_serverOfSecret, Server()) != Server()) Secret = Common::NewGuid();
        link = RoomLink::To(*address);
    }
    if (!link) {
        // An address that can't be parsed gives no link and is treated as a timeout, because that
        // message is given the server's address.
        OnConnectFailed(RoomClient::Loss::Timeout);
        return false;
    }
    if (_client.Connect(std::move(link), {.ApplicationId = ApplicationIdWithContent(),
                                          .Version = versionId,
                                          .Nickname = playerName,
                                          .Login = std::exchange(Login, {})}))
        return true;
    Log::Error("Connect: Problem connecting to server");
    ConnectFailed.Raise(NetworkErrorCode::Failure);
    return false;
}

// The base class calls the virtual LeaveRoom, so the room is left properly while the client is
// still connected.
void MatchmakingPhoton::Disconnect() {
    MatchmakingCommon::Disconnect();
    _client.Disconnect();
}

// Ends on failure as well as on success, so the caller has to check IsConnected afterwards.
Vantle::Routine MatchmakingPhoton::PrepareForConnect() {
    co_await Vantle::Until([&] { return _client.CurrentPhase() != RoomClient::Phase::Connecting; });
}

Vantle::Routine MatchmakingPhoton::PrepareForRoom() {
    // A room that was asked for earlier may still arrive.
    while (_client.Room() ||
           (!_client.IsReady() && _client.CurrentPhase() != RoomClient::Phase::Disconnected)) {
        LeaveRoom();
        // Must follow LeaveRoom, which clears the flag. While it is set, SyncRoom turns away a
        // room that arrives late, and the next round of the loop leaves it.
        _isEnteringLobby = true;
        co_await Vantle::NextFrame();
    }
    _isEnteringLobby = false;
}

bool MatchmakingPhoton::JoinRoom(const std::string& roomName) { return Enter({RoomEntry::Join, roomName}); }

bool MatchmakingPhoton::JoinRandomRoom(GameLobbyType lobbyType) {
    if (lobbyType != GameLobbyType::Public && lobbyType != GameLobbyType::PublicEvent)
        throw std::logic_error("Only public rooms can be joined at random");
    return Enter({RoomEntry::JoinRandom, RoomsFor(lobbyType)});
}

// The answer comes as an event with the same code, and OnServiceEvent raises FoundRoom for it if
// this device is still in a room.
void MatchmakingPhoton::FindOtherRoom(GameLobbyType lobbyType, const NetworkPlayerList& companions) {
    std::vector<ActorNumber> actors;
    for (const NetworkPlayerPtr& companion : companions) actors.push_back(ActorOf(companion->Id()));
    _client.RaiseEvent(
        {EventNotice::OtherRoomCode, ReceiverGroup::Actors, std::move(actors), RoomsFor(lobbyType)});
}

bool MatchmakingPhoton::JoinOrCreateRoom(const std::string& roomName, GameLobbyType lobbyType, int maxPlayers,
                                         bool isVisible) {
    // Remembered for the case that the room has to be created, as only OnServiceCreatedRoom uses
    // it. Such a room starts open.
    _lobbyType = lobbyType;
    return Enter({RoomEntry::JoinOrCreate, roomName, {maxPlayers, true, isVisible}});
}

bool MatchmakingPhoton::CreateRoom(const std::string& roomName, GameLobbyType lobbyType, int maxPlayers,
                                   bool isVisible, bool isOpen) {
    _lobbyType = lobbyType;
    return Enter({RoomEntry::Create, roomName, {maxPlayers, isOpen, isVisible}});
}

bool MatchmakingPhoton::Enter(EnterRequest request) {
    // From here on an arriving room is wanted, so SyncRoom may accept it.
    _isEnteringLobby = false;
    return _client.Enter(std::move(request));
}

// The client leaves before the base class raises LeftRoom, so subscribers find the old room gone
// on both levels. The properties are removed, not set to false, and only if there was something to
// leave.
void MatchmakingPhoton::LeaveRoom() {
    _isEnteringLobby = false;
    // Own properties go along into the next room, but these tell of this one.
    if (_client.Leave())
        _client.SetOwnProperties({{NetworkPlayerProperties::IsActive.Name, std::nullopt},
                                  {NetworkPlayerProperties::Ready.Name, std::nullopt},
                                  {NetworkPlayerProperties::IsBeginMatchComplete.Name, std::nullopt},
                                  {NetworkPlayerProperties::IsAtBoard.Name, std::nullopt}});
    MatchmakingCommon::LeaveRoom();
}

void MatchmakingPhoton::ForsakeRoom() {
    // The empty list names no player as receiver, in contrast to the notice that Expel sends.
    _client.RaiseEvent({EventNotice::ForsakeCode, ReceiverGroup::Actors, {}, std::string()});
}

void MatchmakingPhoton::KeepRoomClosed() {
    // Kicks that only the master wanted are cancelled before the service hears of the match.
    MatchmakingCommon::KeepRoomClosed();
    _client.RaiseEvent({EventNotice::MatchCode, ReceiverGroup::Actors, {}, std::string()});
}

// The master may act alone as long as the relay is hosted by him. Otherwise it takes more than two
// players: with three, the wish is sent, but with two it would be one word against the other. On
// false, PutOut removes the player on this device alone.
bool MatchmakingPhoton::Expel(const NetworkPlayerPtr& player) {
    // Once the room has been closed for a match, its master has no more to say than the others.
    const bool mayAlone =
        IsMasterClient() && SceneObject().Component<VantleCommon::MessagingRelay>()->IsHostedByMaster();
    const bool isHeeded = mayAlone || Players().size() > 2;
    return isHeeded &&
           _client.RaiseEvent(
               {EventNotice::ExpelCode, ReceiverGroup::Actors, {ActorOf(player->Id())}, std::string()});
}

std::string MatchmakingPhoton::GetNetworkInfoString() const {
    return Common::Format("{0}\nRound trip: {1} ms\nProperties: {2}",
                          MatchmakingCommon::GetNetworkInfoString(), _client.RoundTripMilliseconds(),
                          _client.Room() ? NetworkRoom::PropertiesAsString(_client.Room()->Properties) : "");
}

// Callers must check for null, which means either that no room is wanted now or that a subscriber
// left during SyncPlayers; that is why _room is read again at the end. The casts hold because this
// back-end sets no other type of room.
NetworkRoomPhoton* MatchmakingPhoton::SyncRoom() {
    if (_isEnteringLobby) return nullptr;
    if (!_room) SetRoom(std::make_shared<NetworkRoomPhoton>(_client));
    static_cast<NetworkRoomPhoton&>(*_room).SyncPlayers();
    return static_cast<NetworkRoomPhoton*>(_room.get());
}

void MatchmakingPhoton::OnServiceConnected() {
    // The service gets the secret before subscribers to Connected can ask for a room.
    _client.ShowSecret(Secret);
    Connected.Raise();
}

// Uses a client of its own, so the session's connection isn't disturbed, and has to poll it here
// because OnUpdate serves only _client. The secret is taken by value since the routine outlives
// the call that started it. Without a server address there is nobody to tell, and it ends at once.
Vantle::Routine MatchmakingPhoton::Report(std::string endedSecret) const {
    const std::optional<HostAddress> address = HostAddress::Parse(Server());
    RoomClient reporter;
    if (!address || !reporter.Connect(RoomLink::To(*address), {})) co_return;
    co_await Vantle::Until([&] {
        reporter.Poll();
        return reporter.CurrentPhase() != RoomClient::Phase::Connecting;
    });
    if (!reporter.ShowSecret(endedSecret)) co_return;
    // Disconnecting at once would send a goodbye that overtakes the secret.
    constexpr float UntilHeard = 2;
    const double end = Time::RealTimeSinceStart() + UntilHeard;
    co_await Vantle::Until([&] {
        reporter.Poll();
        return Time::RealTimeSinceStart() > end;
    });
}

// A timeout doesn't go through LoseConnection, which takes only a text key and couldn't put the
// server's address into the message. The order is the same in both cases: first the error, then
// leaving the room.
void MatchmakingPhoton::OnConnectFailed(RoomClient::Loss loss) {
    if (loss != RoomClient::Loss::Timeout)
        return LoseConnection(NetworkErrorCode::NoConnection, "MP_ERROR_CONNECT_FAIL");
    DisconnectWithError(NetworkErrorCode::Timeout, StringTable::Text("MP_ERROR_TIMED_OUT", Server()));
    LeaveRoom();
}

void MatchmakingPhoton::OnConnectionLost(RoomClient::Loss loss) {
    LoseConnection(loss == RoomClient::Loss::Timeout ? NetworkErrorCode::Timeout
                                                     : NetworkErrorCode::Disconnected);
}

// The others seem timed out, which tells them from players who leave.
void MatchmakingPhoton::OnMovedRoom() {
    // Marked before the event, so subscribers already see them as lost. When such a peer is later
    // reported as gone, OnPeerConnectionFail turns PeerLeftRoom into Timeout because of this mark.
    for (const NetworkPlayerPtr& peer : Peers()) peer->SetConnectionTimedOut(true);
    WentOnAlone.Raise();
}

void MatchmakingPhoton::OnServiceCreatedRoom() {
    NetworkRoom* room = SyncRoom();
    if (!room) return;
    // Version and lobby type are written before OnCreatedRoom raises its event, so subscribers
    // find them in place.
    room->SetHashedVersion(_version);
    room->SetLobbyType(_lobbyType);
    OnCreatedRoom();
}

void MatchmakingPhoton::OnServiceJoinedRoom() {
    // The players are synchronised before OnEnteringRoom sets _enteredRoom, which keeps those
    // already present from being announced as joining.
    if (!SyncRoom()) return;
    OnEnteringRoom();
    // All in the room read it, so it may not tell strangers where the player can be found.
    const HostAddress own{_client.OwnAddress()};
    if (Player() && own.IsOfPrivateNetwork()) Player()->SetIPAddress(own.Host);
    // A subscriber to EnteringRoom may have left again, and then JoinedRoom would be wrong.
    if (IsInRoom()) JoinedRoom.Raise();
}

// A random join reports that no room was found, whatever the service's error. JoinOrCreate counts
// as joining, so its failure raises JoinRoomFailed.
void MatchmakingPhoton::OnEnterFailed(RoomEntry entry, RoomError code) {
    if (entry == RoomEntry::Create)
        CreateRoomFailed.Raise(ErrorCodeOf(code));
    else
        JoinRoomFailed.Raise(entry == RoomEntry::JoinRandom ? NetworkErrorCode::RandomRoomDoesNotExist
                                                            : ErrorCodeOf(code));
}

void MatchmakingPhoton::OnMembersChanged(ActorNumber) {
    // Without this check a late notice would make SyncRoom create a room that has already been
    // left.
    if (_room) SyncRoom();
}

void MatchmakingPhoton::OnMemberLeft(ActorNumber actor) {
    // Messages of this device to itself come before the departure, as they do for the others.
    _messagingDirect->DeliverToSelf();
    // This comes before the general synchronisation because it finds the reason for the departure:
    // a kick, a timeout or simply leaving.
    OnPeerConnectionFail(IdOfActor(actor), NetworkErrorCode::PeerLeftRoom);
    OnMembersChanged(actor);
}

void MatchmakingPhoton::OnServiceRoomChanged() {
    if (!_room) return;
    _room->OnNativePropertiesChanged();
    OnRoomPropertiesChanged();
}

// The room is checked a second time because a subscriber to FoundRoom may leave at once. An
// expulsion needs no look at the receiver, as Expel addresses it to the expelled player alone.
// KickedFromRoom is raised while the room still exists, as in PutOut.
void MatchmakingPhoton::OnServiceEvent(const EventNotice& notice) {
    if (_room && notice.Code == EventNotice::OtherRoomCode) FoundRoom.Raise(notice.Content);
    if (!_room || notice.Code != EventNotice::ExpelCode) return;
    KickedFromRoom.Raise(NetworkErrorCode::PeerKicked);
    LeaveRoom();
}

void MatchmakingPhoton::OnMemberChanged(ActorNumber actor, const PropertyChanges& changes) {
    const NetworkPlayerPtr player = FindPlayerById(IdOfActor(actor));
    if (!player) return;
    // The player takes over the new values before anyone is told, so subscribers read the current
    // state.
    player->OnNativePropertiesChanged();
    OnPlayerPropertiesChanged(player);
    // Looks at the changes as well as the value, so a player already at the board isn't reported
    // again when another property changes. Removing the property, as LeaveRoom does, is meant to
    // raise nothing.
    if (changes.contains(NetworkPlayerProperties::IsAtBoard.Name) && player->IsAtBoard())
        PlayerReachedBoard.Raise(player);
}

}  // namespace Veskaran::VantleCommon
