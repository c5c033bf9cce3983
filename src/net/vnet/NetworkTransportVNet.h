#pragma once

#include "net/messages/NetworkTransport.h"

namespace Veskaran::VantleCommon {

class MatchmakingVNet;
class NetworkRoomVNetCommon;
struct VNetCustomMessage;

// Carries bytes through a client/server room: a client reaches only the server, and only the server reaches
// everybody.
class NetworkTransportVNet : public NetworkTransport {
public:
    explicit NetworkTransportVNet(MatchmakingVNet& matchmaking);

    void ListenTo(NetworkRoomVNetCommon& room);
    bool Send(NetworkPlayerId fromId, MessageTarget targets, const NetworkPlayerPtr& target,
              std::string_view data) override;
    bool SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) override;

private:
    void OnReceiveBytes(const VNetCustomMessage& message);

    MatchmakingVNet& _backEnd;
};

}  // namespace Veskaran::VantleCommon
