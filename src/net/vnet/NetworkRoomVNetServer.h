#pragma once

#include "net/vnet/NetworkConnection.h"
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

    Common::WeakEvent<> EventConnect;  // it listens
    Common::WeakEvent<NetworkErrorCode> EventConnectFailed;

    bool Connect(const HostAddress& address);
    uint16_t Port() const { return _host ? _host->Port() : 0; }
    bool SendTo(NetworkPlayerId player, ServerMsgType type, Common::MemberValue body);
    int ConnectedClients() const { return int(_connections.size()); }
    void DropStrangers();
    // Whether the last client has been gone for long. A server that has never had one waits for ever.
    bool IsDeserted() const;
    // Ends the program.
    static void ServerStop();

    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) override;

private:
    using ConnectionPtr = std::shared_ptr<NetworkConnectionVNet>;

    // The first that has this value there, or null.
    template <class T>
    ConnectionPtr FindConnection(T NetworkConnectionVNet::*member, const T& value) const {
        const auto found = std::ranges::find(_connections, value, member);
        return found == _connections.end() ? nullptr : *found;
    }
    void OnHostEvent(const PacketHost::Event& event) override;
    // False for a packet that costs the client its connection.
    bool OnPacket(const ConnectionPtr& connection, std::string_view packet);
    bool LoginClient(const ConnectionPtr& connection, const ClientRequestLoginMessage& login);
    void Admit(NetworkConnectionVNet& connection, NetworkPlayerId id, const std::string& name);
    void OnDisconnectConnection(ConnectionPtr connection);
    void SetAndAnnounce(const SetRoomPropertyMessage& property);
    void Broadcast(ServerMsgType type, Common::MemberValue body,
                   NetworkPlayerId except = NetworkPlayerId::Invalid);
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override;

    TicketCheck _checkTicket;
    std::vector<ConnectionPtr> _connections;
    std::optional<double> _lastDepartureTime;
};

}  // namespace Veskaran::VantleCommon
