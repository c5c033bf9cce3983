#pragma once

#include <deque>
#include "net/messages/NetworkMessaging.h"

namespace Veskaran::VantleCommon {

// The channel straight from the sender to its addressees. What is meant for the local player arrives in the
// next update, and always before anything that others have said since.
class MessagingDirect : public NetworkMessaging {
public:
    void Disconnect() override { _toSelfShortcut.clear(); }
    void DeliverToSelf();

protected:
    void OnWake() override;
    bool Send(const NetworkMessagePtr& message) override;

private:
    void OnUpdate() override { DeliverToSelf(); }
    void OnTransportReceive(const NetworkPlayerPtr& fromPlayer, std::string_view data);

    DirectMessageId _directId = 0;
    std::deque<NetworkMessagePtr> _toSelfShortcut;
};

}  // namespace Veskaran::VantleCommon
