#pragma once

#include "net/matchmaking/NetworkService.h"
#include "net/messages/SpeakingAllowance.h"
#include "net/relay/RelayMessages.h"
#include "net/relay/ResendQueue.h"
#include "net/relay/SpokenMessages.h"

namespace Veskaran::VantleCommon {

class MessagingRelay;

// The half of the relay that everybody runs while there is a host. It says its own messages to the whole
// room, and keeps them until they have come back. The host's it takes for what they are, the order of what
// has been said: it raises each sender's own words, in that order and once.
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
    SpokenMessages& Spoken() { return _spoken; }
    // Whether the message being raised has come in the host's order.
    bool IsDispatching() const { return _isDispatching; }
    void OutdateWaiting(NetworkPlayerId sender) { _spoken.Outdate(sender); }
    // Whether a message of the player's has waited for its place for longer than a slow line explains.
    bool IsWaiting(NetworkPlayerId sender) const;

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
    void Transmit(const NetworkMessagePtr& message);
    void OnPlayerJoined(NetworkPlayerPtr player);
    void OnPeerMessage(const NetworkPlayerPtr& sender, const NetworkMessagePtr& message);
    void OnConfirmHostMessage(const NetworkPlayerPtr& sender, RelayHostId, RelayPeerId lastSentPeerId);
    void OnResendPeerMessages(const NetworkPlayerPtr& sender, RelayPeerId from, RelayPeerId to);
    void OnResendHostMessages(const NetworkPlayerPtr& sender, RelayHostId from, RelayHostId to);
    void ResendHostMessages();
    void ConfirmMessages();
    void WatchHost(float elapsedSeconds);
    // Whether a message has waited so long that no line explains it.
    bool CountWaits(const NetworkPlayerPtr& host, float elapsedSeconds);
    void OnHostMessage(const NetworkPlayerPtr& sender, const NetworkMessagePtr& message);
    bool TakePlace(NetworkMessage& message);
    void ReceiveHost(const NetworkMessagePtr& message);
    bool MayBeHeard(const NetworkMessage& message);

    MessagingRelay& _relay;
    PeerMessageCache _sendCache;
    HostMessageCache _receiveCache;
    SpokenMessages _spoken;
    SpeakingAllowance _asides{10, 200};
    ResendQueue _peerResends, _hostResends;
    float _accumulatedConfirmTime = 0;
    struct Wait {
        MessageNumber Id = 0;  // the sender's first message without a place
        NetworkPlayerId Host{};
        float Seconds = 0;
        float HostSeconds = 0;  // in which the host was heard
    };
    std::map<NetworkPlayerId, Wait> _waits;
    std::map<NetworkPlayerId, float> _delays;  // by each host so far, in seconds
    int _budget = 0;
    bool _isDispatching = false;
};

}  // namespace Veskaran::VantleCommon
