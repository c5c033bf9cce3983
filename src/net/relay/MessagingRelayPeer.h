#pragma once

#include "net/matchmaking/NetworkService.h"
#include "net/relay/RelayMessages.h"
#include "net/relay/ResendQueue.h"

namespace Veskaran::VantleCommon {

class MessagingRelay;

// The half of the relay that everybody runs while there is a host. It keeps its own messages until they have
// come back, and raises the host's in order, each once.
class MessagingRelayPeer : public NetworkService {
public:
    inline static bool EnablePurgeReceiveCache = true, EnablePurgeSendCache = true;

    explicit MessagingRelayPeer(MessagingRelay& relay);

    void CreateCaches();
    // A newcomer begins with the oldest message that the host still holds.
    void SeekReceiveCache(MessageNumber firstHostId);
    // False only when thousands are waiting already.
    bool SendMessage(const NetworkMessagePtr& message);
    HostMessageCache& ReceiveCache() { return _receiveCache; }
    // Whether the message being raised has come in the host's order.
    bool IsDispatching() const { return _isDispatching; }

protected:
    void OnWake() override;
    void OnEnable() override;

private:
    static constexpr int MessagesPerFrame = 10;
    static constexpr float ConfirmDelay = 10;

    void OnUpdate() override;
    void OnFixedUpdate() override;
    MessageNumber LastDispatchedHostId() const { return _receiveCache.NextMessageId() - 1; }
    void SendBufferedPeerMessages();
    void Transmit(const NetworkMessagePtr& message, const NetworkPlayerPtr& host);
    void OnResendPeerMessages(const NetworkPlayerPtr& sender, RelayPeerId from, RelayPeerId to);
    void OnResendHostMessages(const NetworkPlayerPtr& sender, RelayHostId from, RelayHostId to);
    void ResendHostMessages();
    void ConfirmMessages();
    void OnHostMessage(const NetworkPlayerPtr& sender, const NetworkMessagePtr& message);
    void ReceiveHost(NetworkMessage& message);

    MessagingRelay& _relay;
    PeerMessageCache _sendCache;
    HostMessageCache _receiveCache;
    ResendQueue _peerResends, _hostResends;
    float _accumulatedConfirmTime = 0;
    int _budget = 0;
    bool _isDispatching = false;
};

}  // namespace Veskaran::VantleCommon
