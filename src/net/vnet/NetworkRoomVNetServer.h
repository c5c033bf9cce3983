#pragma once

#include "net/vnet/NetworkRoomVNetCommon.h"

namespace Veskaran::VantleCommon {

// The room itself: it admits clients by their tickets, keeps the properties and tells everybody of each
// change.
class NetworkRoomVNetServer : public NetworkRoomVNetCommon {
public:
    static constexpr int MaxConnections = 4;
    static constexpr float MaxWaitForAuthSeconds = 30;
    static constexpr float MaxWaitForConnectSeconds = 30;

    // Without a check nobody is admitted.
    NetworkRoomVNetServer(std::string id, TicketCheck checkTicket);

    // False when it can't listen there.
    bool Connect(const HostAddress& address);
    uint16_t Port() const { return _host ? _host->Port() : 0; }
    bool SendTo(NetworkPlayerId player, ServerMsgType type, Common::MemberValue body);
    void DropStrangers();
    // Whether the last client has been gone for long. A server that has never had one waits for ever.
    bool IsDeserted() const;

    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) override;

private:
    struct Connection {
        PacketHost::ConnectionId Id = 0;
        float ConnectTime = 0;
        bool HasAskedToLogIn = false;
        NetworkPlayerId PlayerId{};  // invalid until it is authenticated
    };
    using ConnectionPtr = std::shared_ptr<Connection>;

    void OnHostEvent(const PacketHost::Event& event) override;
    // False for a packet that costs the client its connection.
    bool OnPacket(const ConnectionPtr& connection, std::string_view packet);
    bool LoginClient(const ConnectionPtr& connection, const ClientRequestLoginMessage& login);
    void Admit(Connection& connection, NetworkPlayerId id, const std::string& name);
    void Remove(const ConnectionPtr& connection);
    void Broadcast(ServerMsgType type, Common::MemberValue body,
                   NetworkPlayerId except = NetworkPlayerId::Invalid);
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override;

    TicketCheck _checkTicket;
    std::vector<ConnectionPtr> _connections;
    std::optional<float> _lastDepartureTime;
};

}  // namespace Veskaran::VantleCommon
