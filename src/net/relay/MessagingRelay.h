#pragma once

#include "net/messages/NetworkMessaging.h"
#include "net/messages/SpeakingAllowance.h"
#include "net/relay/RelayMessages.h"
#include "shell/states/StateContext.h"

namespace Veskaran::VantleCommon {

class MessagingRelayHost;
class MessagingRelayPeer;
class RelayState;

// The channel on which everybody hears all messages in one order. They pass through one elected player, the
// host, who numbers them. What is sent while there is no host waits for one.
class MessagingRelay : public NetworkMessaging {
public:
    using NetworkMessages = RelayMessages;
    static constexpr float SecondsPerPing = 15;

    HandshakeId CurrentHandshakeId{};

    NetworkPlayerPtr HostPlayer() const override { return _hostPlayer; }
    // Every peer may call it. The new host announces itself through the relay, so that all switch at the same
    // place in the order.
    void ChangeHost(NetworkPlayerId newHostId) override;
    bool IsDispatching() const override;
    bool IsHeldBack(const NetworkPlayerPtr& player) const override;
    void OutdateWaiting(const NetworkPlayerPtr& sender) override;
    void Disconnect() override { OnLeftRoom(); }

    // For its states and halves.
    void SetHost(const NetworkPlayerPtr& newHost);
    NetworkMessaging* Direct() const;
    MessagingRelayPeer& RelayPeer() const { return *_peer; }
    MessagingRelayHost& RelayHost() const { return *_host; }
    // Until the room has been closed once. Newcomers couldn't know of another host.
    bool IsHostedByMaster();

protected:
    void OnWake() override;
    bool Send(const NetworkMessagePtr& message) override;

private:
    void OnUpdate() override;
    Vantle::Routine PingForever();
    void OnLeftRoom();
    void OnChangeRelayHost(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& newHost);
    void OnRelayPing(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& originator, int count,
                     float originatorTime);
    void OnRelayPingResponse(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& responder, int count,
                             float originatorTime);

    MessagingRelayPeer* _peer = nullptr;
    MessagingRelayHost* _host = nullptr;
    NetworkPlayerPtr _hostPlayer;
    bool _wasRoomClosed = false;
    SpeakingAllowance _answers{1, 60};  // to each new host
    std::shared_ptr<StateContext<RelayState>> _states;
};

}  // namespace Veskaran::VantleCommon
