#pragma once

#include <deque>
#include "net/messages/NetworkMessaging.h"

namespace Veskaran::VantleCommon {

// The channel straight from the sender to its addressees. What is meant for the local player arrives in the
// next update, and always before anything that others have said since.
class MessagingDirect : public NetworkMessaging {
public:
    inline static bool EnableTrace = true;

    void SendToSelf(NetworkMessagePtr message) { _toSelfShortcut.push_back(std::move(message)); }
    void Disconnect() override { _toSelfShortcut.clear(); }
    void DeliverToSelf();

protected:
    void OnWake() override;
    bool Send(const NetworkMessagePtr& message) override;

private:
    static void TraceMessage(std::string_view action, const NetworkMessage& message);
    static void Raise(std::string_view action, NetworkMessage& message);
    void OnUpdate() override { DeliverToSelf(); }
    void OnTransportReceive(const NetworkPlayerPtr& fromPlayer, std::string_view data, bool isOpen);

    MessageNumber _directId = 0;
    std::deque<NetworkMessagePtr> _toSelfShortcut;
};

}  // namespace Veskaran::VantleCommon
