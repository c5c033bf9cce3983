#pragma once

#include "net/messages/NetworkTransport.h"

namespace Veskaran::VantleCommon {

class RoomClient;
struct EventNotice;

// Carries bytes as events of the room service: one event reaches all addressees, at one place in the room's
// order.
class NetworkTransportPhoton : public NetworkTransport {
public:
    static constexpr uint8_t EventCode = 1;

    NetworkTransportPhoton(Matchmaking& matchmaking, RoomClient& client);

    bool Send(NetworkPlayerId fromId, MessageTarget targets, const NetworkPlayerPtr& target,
              std::string_view data) override;
    bool SendOpenly(std::string_view data) override;
    bool SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) override;

private:
    void OnEvent(const EventNotice& event);
    void OnSilence(const EventNotice& news);

    RoomClient& _client;
};

}  // namespace Veskaran::VantleCommon
