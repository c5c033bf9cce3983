#pragma once

#include "net/matchmaking/MatchmakingCommon.h"
#include "net/vnet/VNetMessages.h"

namespace Veskaran::VantleCommon {

class NetworkRoomVNetClient;
class NetworkRoomVNetServer;
struct HostAddress;

// The back-end whose rooms are named by the address of their server. Who creates a room runs that server and
// is also its first client. There is no relay: all messages pass through the server.
class MatchmakingVNet : public MatchmakingCommon {
public:
    uint16_t Port = 1616;
    // The signed-in account with a fresh ticket, or none while nobody is signed in.
    std::function<std::optional<ClientRequestLoginMessage>()> NewLogin;
    TicketCheck CheckTicket;

    NetworkRoomVNetServer* Server() const { return _server.get(); }
    NetworkRoomVNetClient* Client() const;

    bool IsConnected() const override { return _isConnected; }
    bool Connect(const std::string& versionId, const std::string& playerName) override;
    void Disconnect() override;
    bool JoinRoom(const std::string& roomName) override;
    bool CreateRoom(const std::string& roomName, GameLobbyType, int maxPlayers, bool isVisible,
                    bool isOpen) override;
    // For a process that only serves. It quits once its clients have gone.
    bool CreateServerRoom(const std::string& roomName) override;
    void LeaveRoom() override;

protected:
    void OnWake() override;
    void OnUpdate() override;
    // Without a login it fails at once.
    void StartClient(const std::string& roomId, const HostAddress& server,
                     const std::optional<ClientRequestLoginMessage>& login, bool isCreating);

private:
    bool StartServer(const std::string& roomName);
    void StartClient(const std::string& roomName);
    void OnClientJoined();
    void OnClientDisconnect(NetworkErrorCode error);

    std::shared_ptr<NetworkRoomVNetServer> _server;
    bool _isConnected = false;
    bool _isCreating = false;
};

}  // namespace Veskaran::VantleCommon
