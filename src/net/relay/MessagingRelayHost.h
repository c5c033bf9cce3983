#pragma once

#include "net/matchmaking/NetworkService.h"
#include "net/messages/SpeakingAllowance.h"
#include "net/relay/NetworkMessageCache.h"
#include "net/relay/RelayMessages.h"

namespace Veskaran::VantleCommon {

class MessagingRelay;

// The half of the relay that only the host runs. It numbers the messages of all senders in one sequence, and
// keeps that until everybody has dispatched it.
class MessagingRelayHost : public NetworkService {
public:
    inline static bool EnablePurgeCache = true;

    explicit MessagingRelayHost(MessagingRelay& relay) : _relay(relay) {}

    // Goes on where the messages that this peer has received end.
    void PrepareCache(const HostMessageCache& received);
    const HostMessageCache& HostCache() const { return _hostCache; }
    // A place in the order, for the message of that name. Everybody has heard the message itself from its
    // sender.
    static NetworkMessagePtr PlaceFor(const NetworkMessage& message, MessageNumber hostId);

protected:
    void OnEnable() override;

private:
    static constexpr int MessagesPerFrame = 10;

    struct Sender {
        MessageNumber LastDispatchedHostId = 0;
        // The last message that has got a place, and that place.
        MessageNumber PeerId = 0, HostId = 0;
    };

    void OnUpdate() override;
    void OnFixedUpdate() override;
    void OnPlayerJoined(NetworkPlayerPtr player);
    void OnPlayerLeft(NetworkPlayerPtr player);
    void OnPeerMessage(const NetworkPlayerPtr& fromPlayer, const NetworkMessagePtr& message);
    void OnConfirmHostMessage(const NetworkPlayerPtr& fromPlayer, RelayHostId lastDispatchedId, RelayPeerId);
    MessageNumber GetCommonDispatchedId() const;
    void PlaceWaiting(const NetworkPlayerPtr& player);
    void SendHost(const NetworkMessagePtr& message);
    void SendBufferedHostMessages();
    void ResendMessages(const NetworkPlayerPtr& player, PeerMessageCache& cache);

    MessagingRelay& _relay;
    std::map<NetworkPlayerId, Sender> _senders;
    HostMessageCache _hostCache;
    SpeakingAllowance _places{10, 250};
    int _budget = 0;
};

}  // namespace Veskaran::VantleCommon
