#pragma once

#include "net/messages/NetworkTransport.h"

namespace Veskaran::VantleCommon {

class MatchmakingVNetCommon;
class NetworkRoomVNetCommon;
struct VNetCustomMessage;

// Carries bytes through a client/server room: a client reaches only the server, and only the server reaches
// everybody.
class NetworkTransportVNet : public NetworkTransport {
public:
    explicit NetworkTransportVNet(MatchmakingVNetCommon& matchmaking);

    void ListenTo(NetworkRoomVNetCommon& room);
    bool Send(NetworkPlayerId fromId, MessageTarget targets, const NetworkPlayerPtr& target,
              std::string_view data) override;
    bool SendOpenly(std::string_view data) override;
    bool SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) override;

private:
    void OnReceiveBytes(const VNetCustomMessage& message);

    MatchmakingVNetCommon& _backEnd;
};

}  // namespace Veskaran::VantleCommon
