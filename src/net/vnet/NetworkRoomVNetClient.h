#pragma once

#include "net/vnet/NetworkRoomVNetCommon.h"

namespace Veskaran::VantleCommon {

// A client's copy of the room that a room server keeps.
class NetworkRoomVNetClient : public NetworkRoomVNetCommon {
public:
    using NetworkRoomVNetCommon::NetworkRoomVNetCommon;

    Common::WeakEvent<> EventLogin;
    Common::WeakEvent<> EventJoined;  // the local player is in the room
    Common::WeakEvent<NetworkErrorCode> EventDisconnect;

    bool Connect(const HostAddress& server, ClientRequestLoginMessage login);
    bool Send(ServerMsgType type, Common::MemberValue body);

private:
    void OnHostEvent(const PacketHost::Event& event) override;
    void OnPacket(std::string_view packet);
    void OnJoined(const ServerPlayerJoinedMessage& joined);
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override;

    ClientRequestLoginMessage _login;
    uint64_t _localId = 0;
};

}  // namespace Veskaran::VantleCommon
