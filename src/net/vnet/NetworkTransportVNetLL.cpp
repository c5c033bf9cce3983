/*
 * Sends packets straight to the other players over a PacketHost that is opened on entering a room
 * and closed on leaving it. Each direction has its own connections: _sendConnections, by player,
 * for those opened here, and _receiveConnections, by connection id, for those that others opened.
 * SendToPlayer only queues; Update does the work, first sending, then polling for events, then
 * handing received packets to OnReceive. Nothing is delivered from a connection before its first
 * packet has named the sender.
 */
#include "net/vnet/NetworkTransportVNetLL.h"

#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/service/RoomProtocol.h"
#include "net/vnet/VNetMessages.h"

namespace Veskaran::VantleCommon {

NetworkTransportVNetLL::NetworkTransportVNetLL(Matchmaking& matchmaking, HostAddress own)
    : NetworkTransport(matchmaking), _own(std::move(own)) {
    matchmaking.EnteringRoom.Add(this, &NetworkTransportVNetLL::OnEnteringRoom);
    matchmaking.LeftRoom.Add(this, &NetworkTransportVNetLL::Disconnect);
}

void NetworkTransportVNetLL::OnEnteringRoom() {
    _host = PacketHost::Listen(_own, MaxConnections, RoomLimits::RequestBytes);
    if (!_host) Log::Warn("OnEnteringRoom: Failed to create VNet host");
}

void NetworkTransportVNetLL::Disconnect() {
    _host.reset();
    _sendConnections.clear();
    _receiveConnections.clear();
}

bool NetworkTransportVNetLL::SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) {
    // A new player gets an empty entry here, which is filled at once. The true at the end means
    // queued, not delivered.
    ConnectionPtr& connection = _sendConnections[target->Id()];
    if (!connection) {
        connection = CreateConnection();
        connection->ConnectSend(target);
    }
    connection->BufferedMessages.emplace_back(data);
    return true;
}

void NetworkTransportVNetLL::RemovePlayer(NetworkPlayerId playerId) {
    // Taken out of the map before the close, so that OnClosed finds no entry for it and reports no
    // failure. A connection without an Id has nothing to close.
    const auto removed = _sendConnections.extract(playerId);
    if (removed && removed.mapped()->Id) _host->Close(*removed.mapped()->Id);
}

void NetworkTransportVNetLL::Update() {
    using Kind = PacketHost::Event::Kind;
    if (!_host) return;
    for (const auto& [playerId, connection] : _sendConnections) {
        connection->Update(*_host);
        if (connection->IsConnected) SendQueued(*connection);
    }
    // The host is tested in each round, because Disconnect resets it and may be reached from what
    // an event sets off.
    while (std::optional<PacketHost::Event> event = _host ? _host->Poll() : std::nullopt) {
        if (event->Type == Kind::Connected)
            OnConnected(event->Connection);
        else if (event->Type == Kind::Packet)
            OnPacket(event->Connection, std::move(event->Bytes));
        else
            OnClosed(event->Connection);
    }
    Dispatch();
}

void NetworkTransportVNetLL::SendQueued(NetworkConnectionVNetLL& connection) {
    const PlayerControlMessage caller{uint64_t(LocalId())};
    // Sent once and ahead of the queue, since OnPacket at the other end takes the first packet for
    // the caller's id.
    if (!std::exchange(connection.IsSentPlayerId, true))
        SendToConnection(connection, _matchmaking.Serializer().SerializeValue(caller));
    std::deque<std::string>& packets = connection.BufferedMessages;
    // The budget is tested before a packet, not after: with 512 and packets of 300, 300 and 100
    // bytes it falls to 212 and then -88, so two go out and the third waits for the next Update.
    for (int budget = MaxSendBytesPerFrame; budget > 0 && !packets.empty(); packets.pop_front()) {
        budget -= int(packets.front().size());
        SendToConnection(connection, packets.front());
    }
}

void NetworkTransportVNetLL::SendToConnection(const NetworkConnectionVNetLL& connection,
                                              std::string_view bytes) {
    // A refused packet is logged and not tried again. Id must be set, which holds once OnConnected
    // has marked the connection.
    if (!_host->Send(*connection.Id, bytes))
        Log::Error("SendToConnection: Sending message error: connection: {0}, error {1}", connection,
                   "refused");
}

NetworkTransportVNetLL::ConnectionPtr NetworkTransportVNetLL::FindSendConnection(
    PacketHost::ConnectionId id) const {
    for (const auto& [playerId, connection] : _sendConnections)
        if (connection->Id == id) return connection;
    return nullptr;
}

void NetworkTransportVNetLL::OnConnected(PacketHost::ConnectionId id) {
    ConnectionPtr connection = FindSendConnection(id);
    if (!connection) {
        connection = _receiveConnections[id] = CreateConnection();
        connection->ConnectReceive(id);
    }
    connection->IsConnected = true;
    // Dispatch compares this with the player's own IPAddress.
    connection->Address = _host->AddressOf(id);
}

void NetworkTransportVNetLL::OnPacket(PacketHost::ConnectionId id, std::string packet) {
    const auto found = _receiveConnections.find(id);
    if (found == _receiveConnections.end()) return;
    NetworkConnectionVNetLL& connection = *found->second;
    if (connection.PlayerId != NetworkPlayerId::Invalid)
        connection.BufferedMessages.push_back(std::move(packet));
    else if (PlayerControlMessage caller; _matchmaking.Serializer().DeserializeValue(packet, caller))
        connection.PlayerId = NetworkPlayerId(caller.PlayerId);
    // Closes on an unreadable or invalid first packet, and on the 4097th waiting one, which takes
    // the other 4096 with it.
    if (connection.PlayerId != NetworkPlayerId::Invalid &&
        connection.BufferedMessages.size() <= MaxWaitingPackets)
        return;
    _host->Close(id);
    _receiveConnections.erase(found);
}

// Only the loss of a connection that this peer opened says something of a player: anybody can claim to be
// one.
void NetworkTransportVNetLL::OnClosed(PacketHost::ConnectionId id) {
    _receiveConnections.erase(id);
    const ConnectionPtr lost = FindSendConnection(id);
    if (!lost) return;
    // Erased before the report, so a SendToPlayer made in response opens a new connection. The
    // local pointer keeps the object alive meanwhile.
    _sendConnections.erase(lost->PlayerId);
    OnConnectionFailure(lost->PlayerId, _matchmaking.FindPlayerById(lost->PlayerId),
                        NetworkErrorCode::Timeout);
}

// Packets wait until their sender is known in the room, under the address that they came from.
void NetworkTransportVNetLL::Dispatch() {
    std::vector<std::pair<NetworkPlayerPtr, std::string>> due;
    for (const auto& [id, connection] : _receiveConnections) {
        connection->Player = _matchmaking.FindPlayerById(connection->PlayerId);
        if (!connection->Player || connection->Player->IPAddress() != connection->Address) continue;
        std::deque<std::string>& packets = connection->BufferedMessages;
        // Of 70 waiting packets, 30, 30 and 10 go in three updates.
        for (int count = 0; count < MaxDispatchPerFrame && !packets.empty(); ++count) {
            due.emplace_back(connection->Player, std::move(packets.front()));
            packets.pop_front();
        }
    }
    // Delivered after the walk, because a handler may get to Disconnect and clear the map.
    for (const auto& [player, packet] : due) OnReceive(player, packet);
}

}  // namespace Veskaran::VantleCommon
