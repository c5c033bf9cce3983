#include "net/relay/MessagingRelayHost.h"

#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/relay/MessagingRelay.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

void MessagingRelayHost::OnEnable() {
    RelayMessages::PeerMessage::EventFrom.Register(EventRegister, this, &MessagingRelayHost::OnPeerMessage);
    RelayMessages::ConfirmHostMessage::EventFrom.Register(EventRegister, this,
                                                          &MessagingRelayHost::OnConfirmHostMessage);
    Matchmaking().PlayerJoined.Register(EventRegister, this, &MessagingRelayHost::OnPlayerJoined);
    Matchmaking().PlayerLeft.Register(EventRegister, this, &MessagingRelayHost::OnPlayerLeft);
}

void MessagingRelayHost::PrepareCache(const HostMessageCache& received) {
    _hostCache = received;
    _hostCache.LastDispatchedId = 0;
    _senders.clear();
    for (const NetworkPlayerPtr& player : Matchmaking().Players())
        _senders[player->Id()].Cache = PeerMessageCache(_hostCache.LastProcessedPeer[player->Id()] + 1);
}

void MessagingRelayHost::OnPlayerJoined(NetworkPlayerPtr player) { _senders.try_emplace(player->Id()); }
void MessagingRelayHost::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode) {
    _senders.erase(player->Id());
}

void MessagingRelayHost::OnPeerMessage(const NetworkPlayerPtr& fromPlayer, const NetworkMessagePtr& message) {
    if (!message || message->Receipt.From != fromPlayer || !fromPlayer->IsConnected()) return;
    Sender& sender = _senders[fromPlayer->Id()];
    sender.LastDispatchedHostId = message->Receipt.DispatchedId;
    if (!sender.Cache.AddMessage(message->Receipt.PeerId, message)) return;
    while (const NetworkMessagePtr ready = sender.Cache.PopReadyMessage()) SendHost(ready);
}

void MessagingRelayHost::SendHost(const NetworkMessagePtr& message) {
    message->Receipt.HostId = _hostCache.FinalMessageId() + 1;
    message->Receipt.DispatchedId = _hostCache.LastDispatchedId;
    _hostCache.AddMessage(message->Receipt.HostId, message);
    SendBufferedHostMessages();
}

void MessagingRelayHost::OnUpdate() {
    _budget = MessagesPerFrame;
    SendBufferedHostMessages();
}

void MessagingRelayHost::SendBufferedHostMessages() {
    while (_budget > 0) {
        --_budget;
        const NetworkMessagePtr message = _hostCache.AdvanceReadyMessage();
        if (!message) break;
        RelayMessages::HostMessage::Create(message)->SendToAll(_relay.Direct());
    }
}

void MessagingRelayHost::OnConfirmHostMessage(const NetworkPlayerPtr& fromPlayer,
                                              RelayHostId lastDispatchedId, RelayPeerId) {
    // The silence of the host itself keeps the first messages for those who are still to join.
    if (fromPlayer->IsConnected() && !fromPlayer->IsLocal())
        _senders[fromPlayer->Id()].LastDispatchedHostId = lastDispatchedId;
}

void MessagingRelayHost::OnFixedUpdate() {
    RelayHostId common = _hostCache.NextMessageId() - 1;
    for (auto& [id, sender] : _senders) {
        common = std::min(common, sender.LastDispatchedHostId);
        if (sender.Cache.IsResendDue(Time::FixedDeltaTime())) ResendMessages(id, sender.Cache);
    }
    _hostCache.LastDispatchedId = common;
    _hostCache.PurgeDispatched();
}

// Each hole is asked for once.
void MessagingRelayHost::ResendMessages(NetworkPlayerId senderId, PeerMessageCache& cache) {
    const RelayPeerId end = cache.FindNextMessageIndex(cache.NextMessageId()) - 1;
    if (end <= cache.LastResendRequest) return;
    cache.LastResendRequest = end;
    RelayMessages::ResendPeerMessages::Create(cache.NextMessageId(), end)
        ->Send(_relay.Direct(), Matchmaking().FindPlayerById(senderId));
}

}  // namespace Veskaran::VantleCommon
