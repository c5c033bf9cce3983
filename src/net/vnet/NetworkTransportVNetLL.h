#pragma once

#include <map>
#include "net/messages/NetworkTransport.h"
#include "net/vnet/NetworkConnection.h"

namespace Veskaran::VantleCommon {

// Carries bytes from peer to peer, past the room's service. Everybody opens a connection to each player that
// it talks to; the first packet on that says who is calling.
class NetworkTransportVNetLL : public NetworkTransport {
public:
    // For each connection. A packet that has begun goes out whole.
    static constexpr int MaxSendBytesPerFrame = 512;
    static constexpr int MaxDispatchPerFrame = 30;

    NetworkTransportVNetLL(Matchmaking& matchmaking, HostAddress own);

    void Update() override;
    // Waits in a queue until the connection stands.
    bool SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) override;
    void RemovePlayer(NetworkPlayerId playerId) override;
    void Disconnect();

protected:
    using ConnectionPtr = std::shared_ptr<NetworkConnectionVNetLL>;

    virtual ConnectionPtr CreateConnection() const = 0;

private:
    static constexpr size_t MaxConnections = 10;
    static constexpr size_t MaxWaitingPackets = 4096;

    void OnEnteringRoom();
    void SendQueued(NetworkConnectionVNetLL& connection);
    void SendToConnection(const NetworkConnectionVNetLL& connection, std::string_view bytes);
    void OnConnected(PacketHost::ConnectionId id);
    void OnPacket(PacketHost::ConnectionId id, std::string packet);
    void OnClosed(PacketHost::ConnectionId id);
    void Dispatch();
    // Null for one that another peer has opened.
    ConnectionPtr FindSendConnection(PacketHost::ConnectionId id) const;

    HostAddress _own;
    std::unique_ptr<PacketHost> _host;
    std::map<NetworkPlayerId, ConnectionPtr> _sendConnections;
    std::map<PacketHost::ConnectionId, ConnectionPtr> _receiveConnections;
};

// Reaches each player at the address that it has published. All listen on the same port.
class NetworkTransportVNetLLByIP : public NetworkTransportVNetLL {
public:
    static constexpr uint16_t DefaultPort = 7000;

    explicit NetworkTransportVNetLLByIP(Matchmaking& matchmaking, HostAddress own = {"0.0.0.0", DefaultPort})
        : NetworkTransportVNetLL(matchmaking, std::move(own)) {}

private:
    ConnectionPtr CreateConnection() const override {
        return std::make_shared<NetworkConnectionVNetLLByIP>();
    }
};

}  // namespace Veskaran::VantleCommon
