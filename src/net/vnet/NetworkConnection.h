#pragma once

#include <deque>
#include "common/core/Enum.h"
#include "common/core/NetworkPlayerId.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "net/service/PacketHost.h"

namespace Veskaran::VantleCommon {

// A transport's or a room server's line to one peer.
class NetworkConnection {
public:
    virtual ~NetworkConnection() = default;

    NetworkPlayerPtr Player;

    virtual std::string ToString() const;
};

// The platform keeps the line itself.
class NetworkConnectionSteam : public NetworkConnection {
public:
    explicit NetworkConnectionSteam(NetworkPlayerPtr player) { Player = std::move(player); }
};

// From a room server to one of its clients.
class NetworkConnectionVNet : public NetworkConnection {
public:
    NetworkConnectionVNet(PacketHost::ConnectionId connectionId, float connectTime)
        : ConnectionId(connectionId), ConnectTime(connectTime) {}

    PacketHost::ConnectionId ConnectionId;
    double ConnectTime;
    std::string PlayFabId;  // as claimed, from the login on
    NetworkPlayerId PlayerId;

    bool IsAuthenticated() const { return PlayerId != NetworkPlayerId::Invalid; }
};

// From one peer to another. Packets go only from the one that has opened it.
class NetworkConnectionVNetLL : public NetworkConnection {
public:
    INNER_ENUM(ConnectionType, int, Send, Receive)

    std::optional<PacketHost::ConnectionId> Id;
    ConnectionType Type = ConnectionType::Send;
    bool IsConnected = false;
    bool IsConnectFailed = false;
    bool IsSentPlayerId = false;
    std::string Address;
    NetworkPlayerId PlayerId;
    std::deque<std::string> BufferedMessages;

    void ConnectSend(NetworkPlayerPtr player);
    void ConnectReceive(PacketHost::ConnectionId connectionId);
    virtual void Update(PacketHost&) {}
    std::string ToString() const override;
};

// Calls its player as soon as that has published an address, on the port on which this peer listens too.
class NetworkConnectionVNetLLByIP : public NetworkConnectionVNetLL {
public:
    bool IsConnecting = false;

    void Update(PacketHost& host) override;
    bool ConnectSendIP(PacketHost& host, const std::string& address);
};

}  // namespace Veskaran::VantleCommon
