#pragma once

#include <deque>
#include "net/messages/NetworkMessaging.h"
#include "net/messages/SpeakingAllowance.h"

namespace Veskaran::VantleCommon {

// The channel straight from the sender to its addressees. What is meant for the local player arrives in the
// next update, and always before anything that others have said since.
class MessagingDirect : public NetworkMessaging {
public:
    inline static bool EnableTrace = true;
    inline static bool LimitSpeakers = true;

    void SendToSelf(NetworkMessagePtr message) { _toSelfShortcut.push_back(std::move(message)); }
    void Disconnect() override { _toSelfShortcut.clear(); }
    void DeliverToSelf();

protected:
    void OnWake() override;
    bool Send(const NetworkMessagePtr& message) override;

private:
    bool IsHeard(const NetworkPlayerPtr& fromPlayer, const NetworkMessage& message, bool isOpen);
    static void TraceMessage(std::string_view action, const NetworkMessage& message);
    static void Raise(std::string_view action, NetworkMessage& message);
    void OnUpdate() override { DeliverToSelf(); }
    void OnTransportReceive(const NetworkPlayerPtr& fromPlayer, std::string_view data, bool isOpen);

    MessageNumber _directId = 0;
    std::deque<NetworkMessagePtr> _toSelfShortcut;
    SpeakingAllowance _allowance{100, 1000}, _openAllowance{100, 1000};
    SpeakingAllowance _complaints{0.1f, 20};  // or they would fill the disk
};

}  // namespace Veskaran::VantleCommon
