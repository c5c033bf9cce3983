/*
 * Exchanges packets directly between peers, introducing each connection with the caller's id as
 * text. SendToPlayer puts bytes into _outgoing under the player's id, and Update dials, sends,
 * polls and at last dispatches. Connections made by others live in _incoming until they close,
 * OnPacket turns them away or Disconnect clears everything.
 */
#include "net/vnet/NetworkTransportVNetLLByIP.h"

#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/service/RoomProtocol.h"

namespace Veskaran::VantleCommon {

NetworkTransportVNetLLByIP::NetworkTransportVNetLLByIP(Matchmaking& matchmaking, HostAddress own)
    : NetworkTransport(matchmaking), _own(std::move(own)) {
    matchmaking.EnteringRoom.Add(this, &NetworkTransportVNetLLByIP::OnEnteringRoom);
    matchmaking.LeftRoom.Add(this, &NetworkTransportVNetLLByIP::Disconnect);
}

void NetworkTransportVNetLLByIP::OnEnteringRoom() {
    _host = PacketHost::Listen(_own, MaxConnections, RoomLimits::RequestBytes);
    if (!_host) Log::Warn("OnEnteringRoom: Failed to create VNet host");
}

void NetworkTransportVNetLLByIP::Disconnect() {
    _host.reset();
    _outgoing.clear();
    _incoming.clear();
}

bool NetworkTransportVNetLLByIP::SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) {
    // No dialling here, so packets for a player who is not yet known or has no address wait as
    // well.
    _outgoing[target->Id()].Packets.emplace_back(data);
    return true;
}

void NetworkTransportVNetLLByIP::RemovePlayer(NetworkPlayerId playerId) {
    // Removed first, so that the end of the connection does not look like a failure to OnClosed.
    const auto removed = _outgoing.extract(playerId);
    if (removed && removed.mapped().Id) _host->Close(*removed.mapped().Id);
}

void NetworkTransportVNetLLByIP::Update() {
    using Kind = PacketHost::Event::Kind;
    if (!_host) return;
    for (auto& [playerId, connection] : _outgoing) SendQueued(playerId, connection);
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

void NetworkTransportVNetLLByIP::SendQueued(NetworkPlayerId playerId, Outgoing& connection) {
    const NetworkPlayerPtr player = _matchmaking.FindPlayerById(playerId);
    // Tried in each Update until Id is set. The port is this host's own, as all peers listen on
    // the same one: with 7000 here, the call goes to 7000 there.
    if (!connection.Id && player && !player->IPAddress().empty())
        connection.Id = _host->Call({player->IPAddress(), _host->Port()});
    if (!connection.IsConnected) return;
    // The last packet may overrun the budget: with four of 200 bytes each it goes from 512 to 312,
    // 112 and -88, so three leave and one stays.
    for (int budget = MaxSendBytesPerFrame; budget > 0 && !connection.Packets.empty();
         connection.Packets.pop_front()) {
        budget -= int(connection.Packets.front().size());
        _host->Send(*connection.Id, connection.Packets.front());
    }
}

void NetworkTransportVNetLLByIP::OnConnected(PacketHost::ConnectionId id) {
    for (auto& [playerId, connection] : _outgoing) {
        if (connection.Id != id) continue;
        // The queue opens only after the introduction has been accepted, which keeps that the
        // first packet.
        connection.IsConnected = _host->Send(id, LocalId().ToString());
        return;
    }
    _incoming[id] = {};
}

void NetworkTransportVNetLLByIP::OnPacket(PacketHost::ConnectionId id, std::string packet) {
    const auto found = _incoming.find(id);
    if (found == _incoming.end()) return;
    Incoming& connection = found->second;
    // The first packet is the text that the other side's OnConnected sent. If it does not parse,
    // PlayerId stays empty and the connection is closed below.
    if (connection.PlayerId)
        connection.Packets.push_back(std::move(packet));
    else
        connection.PlayerId = ParseNetworkPlayerId(packet);
    if (connection.PlayerId && connection.Packets.size() <= MaxWaitingPackets) return;
    _host->Close(id);
    _incoming.erase(found);
}

// Only the loss of a connection that this peer opened says something of a player: anybody can claim to be
// one.
void NetworkTransportVNetLLByIP::OnClosed(PacketHost::ConnectionId id) {
    _incoming.erase(id);
    const auto found =
        std::ranges::find_if(_outgoing, [&](const auto& entry) { return entry.second.Id == id; });
    if (found == _outgoing.end()) return;
    // Copied, because the erase destroys the key.
    const NetworkPlayerId playerId = found->first;
    _outgoing.erase(found);
    OnConnectionFailure(playerId, _matchmaking.FindPlayerById(playerId), NetworkErrorCode::Timeout);
}

// Packets wait until their sender is known in the room, under the address that they came from.
void NetworkTransportVNetLLByIP::Dispatch() {
    std::vector<std::pair<NetworkPlayerPtr, std::string>> due;
    for (auto& [id, connection] : _incoming) {
        const NetworkPlayerPtr player =
            _matchmaking.FindPlayerById(connection.PlayerId.value_or(NetworkPlayerId::Invalid));
        // AddressOf needs a host, and there is one whenever this runs, since Disconnect empties
        // _incoming together with it.
        if (!player || player->IPAddress() != _host->AddressOf(id)) continue;
        for (int count = 0; count < MaxDispatchPerFrame && !connection.Packets.empty(); ++count) {
            due.emplace_back(player, std::move(connection.Packets.front()));
            connection.Packets.pop_front();
        }
    }
    // Kept out of the loop above, as OnReceive can lead to Disconnect, which clears _incoming.
    for (const auto& [player, packet] : due) OnReceive(player, packet);
}

}  // namespace Veskaran::VantleCommon
