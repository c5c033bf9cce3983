#include "net/vnet/NetworkRoomVNetServer.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"

namespace Veskaran::VantleCommon {

NetworkRoomVNetServer::NetworkRoomVNetServer(std::string id, TicketCheck checkTicket)
    : NetworkRoomVNetCommon(std::move(id)), _checkTicket(std::move(checkTicket)) {
    _data.MaxPlayers = MaxConnections;
}

bool NetworkRoomVNetServer::Connect(const HostAddress& address) {
    _host = PacketHost::Listen(address, MaxConnections, RoomLimits::RequestBytes);
    return Log::CheckError(LogTag::None, _host != nullptr, "Failed to configure listen network: {0}:{1}",
                           address.Host, address.Port);
}

bool NetworkRoomVNetServer::SendTo(NetworkPlayerId player, ServerMsgType type, Common::MemberValue body) {
    const auto found = std::ranges::find(_connections, player, &Connection::PlayerId);
    return _host && found != _connections.end() && _host->Send((*found)->Id, EncodeVNetPacket(type, body));
}

void NetworkRoomVNetServer::Broadcast(ServerMsgType type, Common::MemberValue body, NetworkPlayerId except) {
    for (const NetworkPlayerPtr& player : Players())
        if (player->Id() != except) SendTo(player->Id(), type, body);
}

void NetworkRoomVNetServer::DropStrangers() {
    for (const ConnectionPtr& connection : std::vector(_connections))
        if (connection->PlayerId == NetworkPlayerId::Invalid &&
            Time::RealTimeSinceStart() - connection->ConnectTime > MaxWaitForAuthSeconds)
            Remove(connection);
}

bool NetworkRoomVNetServer::IsDeserted() const {
    return _connections.empty() && _lastDepartureTime &&
           Time::RealTimeSinceStart() - *_lastDepartureTime > MaxWaitForConnectSeconds;
}

void NetworkRoomVNetServer::OnHostEvent(const PacketHost::Event& event) {
    using Kind = PacketHost::Event::Kind;
    if (event.Type == Kind::Connected)
        return _connections.push_back(
            std::make_shared<Connection>(Connection{event.Connection, Time::RealTimeSinceStart()}));
    const auto found = std::ranges::find(_connections, event.Connection, &Connection::Id);
    if (found == _connections.end()) return;
    const ConnectionPtr connection = *found;
    if (event.Type != Kind::Packet || !OnPacket(connection, event.Bytes)) Remove(connection);
}

bool NetworkRoomVNetServer::OnPacket(const ConnectionPtr& connection, std::string_view packet) {
    using enum ServerMsgType;
    if (ClientRequestLoginMessage login; DecodeVNetPacket(packet, ClientRequestLogin, login))
        return LoginClient(connection, login);
    const auto id = uint64_t(connection->PlayerId);
    const auto player = FindVNetPlayer(id);
    if (!player) return false;

    if (VNetCustomMessage custom; DecodeVNetPacket(packet, CustomMessage, custom)) {
        if (Log::CheckError(LogTag::None, custom.Sender == id,
                            "OnReceiveBytes: received a packet from unknown player: {0}", custom.Sender))
            CustomMessageReceived.Raise(custom);
    } else if (SetRoomPropertyMessage ofRoom; DecodeVNetPacket(packet, ClientSetRoomProperty, ofRoom)) {
        SetNativePropertyString({ofRoom.Key}, ofRoom.Value);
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
    if (std::exchange(connection->HasAskedToLogIn, true) || id == NetworkPlayerId::Invalid || !_checkTicket)
        return false;
    // The connections end with the room, so one that is still there vouches for it.
    _checkTicket(login, [this, weak = std::weak_ptr(connection), id, name = login.DisplayName](bool isValid) {
        const ConnectionPtr waiting = weak.lock();
        if (!waiting || !_host) return;
        if (isValid && !FindPlayerById(id))
            Admit(*waiting, id, name);
        else
            Remove(waiting);
    });
    return true;
}

void NetworkRoomVNetServer::Admit(Connection& connection, NetworkPlayerId id, const std::string& name) {
    using enum ServerMsgType;
    const ServerPlayerJoinedMessage newcomer{uint64_t(id), name, !MasterPlayer()};
    connection.PlayerId = id;
    SendTo(id, ServerCompleteLogin, _data);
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
}

void NetworkRoomVNetServer::Remove(const ConnectionPtr& connection) {
    if (std::erase(_connections, connection) == 0) return;
    if (_host) _host->Close(connection->Id);
    _lastDepartureTime = Time::RealTimeSinceStart();
    if (const NetworkPlayerPtr player = FindPlayerById(connection->PlayerId))
        OnPlayerLeft(player, NetworkErrorCode::PeerLeftRoom);
}

void NetworkRoomVNetServer::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    if (!player->IsConnected()) return;
    const auto self = shared_from_this();
    const ServerPlayerLeftMessage left{uint64_t(player->Id())};
    Broadcast(ServerMsgType::ServerPlayerLeft, left, player->Id());
    NetworkRoom::OnPlayerLeft(player, error);
    const auto found = std::ranges::find(_connections, player->Id(), &Connection::PlayerId);
    if (found != _connections.end()) Remove(ConnectionPtr(*found));
}

void NetworkRoomVNetServer::SetNativePropertyString(const NetworkProperty& property,
                                                    const std::string& text) {
    const SetRoomPropertyMessage message{property.Name, text};
    Store(message);
    Broadcast(ServerMsgType::ServerSetRoomProperty, message);
}

}  // namespace Veskaran::VantleCommon
