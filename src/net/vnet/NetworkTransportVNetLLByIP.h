#pragma once

#include <deque>
#include <map>
#include "net/messages/NetworkTransport.h"
#include "net/service/PacketHost.h"

namespace Veskaran::VantleCommon {

// Carries bytes from peer to peer, past the room's service. Everybody listens on the same port and opens a
// connection to each address that a player has published. The first packet on it says who is calling.
class NetworkTransportVNetLLByIP : public NetworkTransport {
public:
    static constexpr uint16_t DefaultPort = 7000;
    // For each connection. A packet that has begun goes out whole.
    static constexpr int MaxSendBytesPerFrame = 512;
    static constexpr int MaxDispatchPerFrame = 30;

    explicit NetworkTransportVNetLLByIP(Matchmaking& matchmaking, HostAddress own = {"0.0.0.0", DefaultPort});

    void Update() override;
    // Waits in a queue until the connection stands.
    bool SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) override;
    void RemovePlayer(NetworkPlayerId playerId) override;
    void Disconnect();

private:
    static constexpr size_t MaxConnections = 10;
    static constexpr size_t MaxWaitingPackets = 4096;

    struct Outgoing {
        std::optional<PacketHost::ConnectionId> Id;
        bool IsConnected = false;
        std::deque<std::string> Packets;
    };
    struct Incoming {
        std::optional<NetworkPlayerId> PlayerId;
        std::deque<std::string> Packets;
    };

    void OnEnteringRoom();
    void SendQueued(NetworkPlayerId playerId, Outgoing& connection);
    void OnConnected(PacketHost::ConnectionId id);
    void OnPacket(PacketHost::ConnectionId id, std::string packet);
    void OnClosed(PacketHost::ConnectionId id);
    void Dispatch();

    HostAddress _own;
    std::unique_ptr<PacketHost> _host;
    std::map<NetworkPlayerId, Outgoing> _outgoing;
    std::map<PacketHost::ConnectionId, Incoming> _incoming;
};

}  // namespace Veskaran::VantleCommon
