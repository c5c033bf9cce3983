#pragma once

#include "net/matchmaking/MatchmakingCommon.h"
#include "net/vnet/VNetMessages.h"

namespace Veskaran::VantleCommon {

class NetworkRoomVNetClient;
class NetworkRoomVNetCommon;
class NetworkRoomVNetServer;
struct HostAddress;

// The common part of the back-ends of client/server rooms. All messages pass through the server.
class MatchmakingVNetCommon : public MatchmakingCommon {
public:
    // The signed-in account with a fresh ticket, or none while nobody is signed in.
    std::function<std::optional<ClientRequestLoginMessage>()> NewLogin;

    NetworkRoomVNetServer* Server() const { return _server.get(); }
    NetworkRoomVNetClient* Client() const;

    bool IsConnected() const override { return _isConnected; }
    bool Connect(const std::string& versionId, const std::string& playerName) override;
    void Disconnect() override;

protected:
    void OnWake() override;
    void ListenTo(NetworkRoomVNetCommon& room) const;
    // The client's event at which the room counts as entered.
    virtual Common::WeakEvent<>& EntryOf(NetworkRoomVNetClient& client) const;
    // Without a login it fails at once.
    void StartClient(const std::string& roomId, const HostAddress& server,
                     const std::optional<ClientRequestLoginMessage>& login, bool isCreating);

    std::shared_ptr<NetworkRoomVNetServer> _server;
    int _version = 0;

private:
    void OnClientJoined();
    void OnClientDisconnect(NetworkErrorCode error);

    bool _isConnected = false;
    bool _isCreating = false;
};

}  // namespace Veskaran::VantleCommon
