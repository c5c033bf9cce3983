#pragma once

#include "common/core/NetworkPlayerId.h"
#include "net/matchmaking/NetworkService.h"
#include "net/messages/NetworkMessage.h"

namespace Veskaran::VantleCommon {

// A channel for messages.
class NetworkMessaging : public NetworkService {
public:
    // Names the local player as the sender, unless there is one already.
    bool SendMessage(const NetworkMessagePtr& message);

    // The player who relays, or null.
    virtual NetworkPlayerPtr HostPlayer() const { return nullptr; }
    virtual void ChangeHost(NetworkPlayerId) {}
    // Whether the message being raised has come in the order that all peers share.
    virtual bool IsDispatching() const { return false; }
    // Whether what the player says waits for somebody else to pass it on.
    virtual bool IsHeldBack(const NetworkPlayerPtr&) const { return false; }
    // Marks messages of the player that still wait to be passed on: they come too early for the match.
    virtual void OutdateWaiting(const NetworkPlayerPtr&) {}
    // Forgets what is waiting.
    virtual void Disconnect() {}

protected:
    virtual bool Send(const NetworkMessagePtr& message) = 0;
};

}  // namespace Veskaran::VantleCommon
