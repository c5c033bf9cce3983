/*
 * Runs the serving side of a room: host events become entries in _connections, and those turn into
 * players once a login's ticket is confirmed. The path is OnHostEvent, OnPacket, LoginClient, the
 * ticket check and at last Admit; afterwards the client's messages and property changes are
 * raised, stored or passed on. _connections also holds clients that have not logged in, while
 * Players() holds the admitted ones. A connection is given up in OnDisconnectConnection, which
 * takes its player along.
 */
#include "net/vnet/NetworkRoomVNetServer.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "vantle/scene/Application.h"

namespace Veskaran::VantleCommon {

NetworkRoomVNetServer::NetworkRoomVNetServer(std::string id, TicketCheck checkTicket)
    : NetworkRoomVNetCommon(std::move(id)), _checkTicket(std::move(checkTicket)) {
    _data.MaxPlayers = MaxConnections;
}

bool NetworkRoomVNetServer::Connect(const HostAddress& address) {
    _host = PacketHost::Listen(address, MaxConnections, RoomLimits::RequestBytes);
    const bool isListening =
        Log::CheckError(LogTag::None, _host != nullptr, "Failed to configure listen network: {0}:{1}",
                        address.Host, address.Port);
    // Handlers run before Connect returns. On failure _host is null, so Port gives 0 and SendTo
    // returns false.
    isListening ? EventConnect.Raise() : EventConnectFailed.Raise(NetworkErrorCode::Failure);
    return isListening;
}

void NetworkRoomVNetServer::ServerStop() { Vantle::Application::Quit(0); }

bool NetworkRoomVNetServer::SendTo(NetworkPlayerId player, ServerMsgType type, Common::MemberValue body) {
    const ConnectionPtr connection = FindConnection(&NetworkConnectionVNet::PlayerId, player);
    return _host && connection && _host->Send(connection->ConnectionId, EncodeVNetPacket(type, body));
}

void NetworkRoomVNetServer::Broadcast(ServerMsgType type, Common::MemberValue body, NetworkPlayerId except) {
    for (const NetworkPlayerPtr& player : Players())
        if (player->Id() != except) SendTo(player->Id(), type, body);
}

void NetworkRoomVNetServer::DropStrangers() {
    // Walks a copy, because OnDisconnectConnection erases from _connections. With the limit of 30
    // seconds, a client that connected at 10 goes at the first call after 40.
    for (const ConnectionPtr& connection : std::vector(_connections))
        if (!connection->IsAuthenticated() &&
            Time::RealTimeSinceStart() - connection->ConnectTime > MaxWaitForAuthSeconds)
            OnDisconnectConnection(connection);
}

bool NetworkRoomVNetServer::IsDeserted() const {
    // Clients that never logged in count here too, both as connected and as departed. If the last
    // connection goes at 100 seconds, this is still false at 130 and true after that.
    return ConnectedClients() == 0 && _lastDepartureTime &&
           Time::RealTimeSinceStart() - *_lastDepartureTime > MaxWaitForConnectSeconds;
}

void NetworkRoomVNetServer::OnHostEvent(const PacketHost::Event& event) {
    using Kind = PacketHost::Event::Kind;
    if (event.Type == Kind::Connected)
        return _connections.push_back(
            std::make_shared<NetworkConnectionVNet>(event.Connection, Time::RealTimeSinceStart()));
    const ConnectionPtr connection = FindConnection(&NetworkConnectionVNet::ConnectionId, event.Connection);
    if (!connection) return;
    if (event.Type != Kind::Packet || !OnPacket(connection, event.Bytes)) OnDisconnectConnection(connection);
}

bool NetworkRoomVNetServer::OnPacket(const ConnectionPtr& connection, std::string_view packet) {
    using enum ServerMsgType;
    // Login comes first, as it is the one packet taken from a connection without a player.
    // Anything else sent before Admit has run fails at the player test below and costs the
    // connection.
    if (ClientRequestLoginMessage login; DecodeVNetPacket(packet, ClientRequestLogin, login))
        return LoginClient(connection, login);
    const auto id = uint64_t(connection->PlayerId);
    const auto player = FindVNetPlayer(id);
    if (!player) return false;

    if (VNetCustomMessage custom; DecodeVNetPacket(packet, CustomMessage, custom)) {
        // A wrong sender id is logged and the message dropped, yet the packet counts as handled
        // and the client stays.
        if (Log::CheckError(LogTag::None, custom.Sender == id,
                            "OnReceiveBytes: received a packet from unknown player: {0}", custom.Sender))
            CustomMessageReceived.Raise(custom);
    } else if (SetRoomPropertyMessage ofRoom; DecodeVNetPacket(packet, ClientSetRoomProperty, ofRoom)) {
        // Stored before PropertyChanged is raised, so its handlers find the new value. The client
        // that asked gets the announcement too.
        SetAndAnnounce(ofRoom);
        PropertyChanged.Raise();
    } else if (SetPlayerPropertyMessage ofPlayer;
               DecodeVNetPacket(packet, ClientSetPlayerProperty, ofPlayer)) {
        if (!Log::CheckError(LogTag::None, ofPlayer.PlayerId == id,
                             "OnClientSetPlayerProperty: player id mismatch: {0}", player))
            return true;
        Broadcast(ServerSetPlayerProperty, ofPlayer, player->Id());
        player->Receive(ofPlayer);
    } else {
        return false;
    }
    return true;
}

bool NetworkRoomVNetServer::LoginClient(const ConnectionPtr& connection,
                                        const ClientRequestLoginMessage& login) {
    const NetworkPlayerId id = ParseNetworkPlayerId(login.PlayFabId, 16).value_or(NetworkPlayerId::Invalid);
    // The id is noted before anything is checked, so a second login on the same connection returns
    // false and ends it, even while the first ticket is still being looked at.
    const bool hasAskedBefore = !std::exchange(connection->PlayFabId, login.PlayFabId).empty();
    if (hasAskedBefore || id == NetworkPlayerId::Invalid || !_checkTicket) return false;
    // The connections end with the room, so one that is still there vouches for it.
    _checkTicket(login, [this, weak = std::weak_ptr(connection), id, name = login.DisplayName](bool isValid) {
        const ConnectionPtr waiting = weak.lock();
        if (!waiting || !_host) return;
        // The id is looked up when the answer comes, not when the login does: of two connections
        // that asked for one account, the first to be confirmed gets in and the other is closed.
        if (isValid && !FindPlayerById(id))
            Admit(*waiting, id, name);
        else
            OnDisconnectConnection(waiting);
    });
    return true;
}

void NetworkRoomVNetServer::Admit(NetworkConnectionVNet& connection, NetworkPlayerId id,
                                  const std::string& name) {
    using enum ServerMsgType;
    const ServerPlayerJoinedMessage newcomer{uint64_t(id), name, !MasterPlayer()};
    // SendTo finds connections by PlayerId, so this has to be set before the first message.
    connection.PlayerId = id;
    SendTo(id, ServerCompleteLogin, _data);
    // The newcomer is not among Players() yet, so this reaches only those present. Its own copy
    // follows last, after the room's properties and the other players.
    Broadcast(ServerPlayerJoined, newcomer);
    for (const auto& [key, value] : _customProperties) {
        const SetRoomPropertyMessage property{key, value};
        SendTo(id, ServerSetRoomProperty, property);
    }
    for (const NetworkPlayerPtr& player : Players()) {
        const ServerPlayerJoinedMessage present{uint64_t(player->Id()), player->GetUnsanitizedName(),
                                                player == MasterPlayer()};
        SendTo(id, ServerPlayerJoined, present);
        for (const auto& [key, value] : FindVNetPlayer(present.PlayerId)->CustomProperties()) {
            const SetPlayerPropertyMessage property{key, value, present.PlayerId};
            SendTo(id, ServerSetPlayerProperty, property);
        }
    }
    SendTo(id, ServerPlayerJoined, newcomer);
    AddPlayer(newcomer, false);
    connection.Player = FindPlayerById(id);
}

void NetworkRoomVNetServer::OnDisconnectConnection(ConnectionPtr connection) {
    // A repeated call stops here. OnPlayerLeft below looks for the connection again and, as it is
    // already gone, does not come back.
    if (std::erase(_connections, connection) == 0) return;
    if (_host) _host->Close(connection->ConnectionId);
    _lastDepartureTime = Time::RealTimeSinceStart();
    if (const NetworkPlayerPtr player = FindPlayerById(connection->PlayerId))
        OnPlayerLeft(player, NetworkErrorCode::PeerLeftRoom);
}

void NetworkRoomVNetServer::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    if (!player->IsConnected()) return;
    // Keeps the room alive to the end of the call, as _connections is still read after the base
    // class has handled the departure.
    const auto self = shared_from_this();
    const ServerPlayerLeftMessage left{uint64_t(player->Id())};
    Broadcast(ServerMsgType::ServerPlayerLeft, left, player->Id());
    NetworkRoom::OnPlayerLeft(player, error);
    if (const ConnectionPtr connection = FindConnection(&NetworkConnectionVNet::PlayerId, player->Id()))
        OnDisconnectConnection(connection);
}

void NetworkRoomVNetServer::SetNativePropertyString(const NetworkProperty& property,
                                                    const std::string& text) {
    SetAndAnnounce({property.Name, text});
}

void NetworkRoomVNetServer::SetAndAnnounce(const SetRoomPropertyMessage& property) {
    Store(property);
    Broadcast(ServerMsgType::ServerSetRoomProperty, property);
}

}  // namespace Veskaran::VantleCommon
