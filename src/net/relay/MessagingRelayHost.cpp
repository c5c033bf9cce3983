#include "net/relay/MessagingRelayHost.h"

#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/MessagingDirect.h"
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
    _receivePeerCache.clear();
    for (const NetworkPlayerPtr& player : Matchmaking().Players())
        _receivePeerCache[player->Id()].Cache =
            PeerMessageCache(_hostCache.LastProcessedPeer[player->Id()] + 1);
}

void MessagingRelayHost::OnPlayerJoined(NetworkPlayerPtr player) {
    _receivePeerCache.try_emplace(player->Id());
}
void MessagingRelayHost::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode) {
    _receivePeerCache.erase(player->Id());
}

void MessagingRelayHost::OnPeerMessage(const NetworkPlayerPtr& fromPlayer, const NetworkMessagePtr& message) {
    if (!message || message->Receipt.From != fromPlayer || !fromPlayer->IsConnected()) return;
    ReceivePeerMessageCache& sender = _receivePeerCache[fromPlayer->Id()];
    sender.LastDispatchedHostId = message->Receipt.DispatchedId;
    if (!sender.Cache.AddMessage(message->Receipt.PeerId, message)) return;
    PlaceWaiting(fromPlayer->Id(), sender.Cache);
}

// Each place is a word of the host's own, so whoever talks without end gets one for many of his: it stands
// for all that he has said before, too. None waits for long, or the peers would have to keep them all.
void MessagingRelayHost::PlaceWaiting(NetworkPlayerId senderId, PeerMessageCache& cache) {
    const NetworkPlayerPtr sender = Matchmaking().FindPlayerById(senderId);
    const bool isLimited = MessagingDirect::LimitSpeakers && sender && !sender->IsLocal();
    if (!cache.GetMessage(cache.NextMessageId()) || (isLimited && !_places.Spend(senderId))) return;
    NetworkMessagePtr last;
    while (const NetworkMessagePtr ready = cache.PopReadyMessage()) last = ready;
    SendHost(last);
}

void MessagingRelayHost::SendHost(const NetworkMessagePtr& message) {
    message->Receipt.DispatchedId = _hostCache.LastDispatchedId;
    _hostCache.AddMessage(_hostCache.FinalMessageId() + 1, message);
    SendBufferedHostMessages();
}

void MessagingRelayHost::OnUpdate() {
    _budget = MessagesPerFrame;
    for (auto& [id, sender] : _receivePeerCache) PlaceWaiting(id, sender.Cache);
    SendBufferedHostMessages();
}

void MessagingRelayHost::SendBufferedHostMessages() {
    while (_budget > 0) {
        --_budget;
        const MessageNumber id = _hostCache.NextMessageId();
        const NetworkMessagePtr message = _hostCache.AdvanceReadyMessage();
        if (!message) break;
        message->Receipt.HostId = id;
        PlaceFor(*message, id)->SendToAll(_relay.Direct());
    }
}

NetworkMessagePtr MessagingRelayHost::PlaceFor(const NetworkMessage& message, MessageNumber hostId) {
    const NetworkMessagePtr name = RelayMessages::EnterHostState::Create();
    name->Receipt = message.Receipt;
    name->Receipt.HostId = hostId;
    return RelayMessages::HostMessage::Create(name);
}

void MessagingRelayHost::OnConfirmHostMessage(const NetworkPlayerPtr& fromPlayer,
                                              RelayHostId lastDispatchedId, RelayPeerId) {
    // The silence of the host itself keeps the first messages for those who are still to join.
    if (fromPlayer->IsConnected() && !fromPlayer->IsLocal())
        _receivePeerCache[fromPlayer->Id()].LastDispatchedHostId = lastDispatchedId;
}

MessageNumber MessagingRelayHost::GetCommonDispatchedId() const {
    MessageNumber common = _hostCache.NextMessageId() - 1;
    for (const auto& [id, sender] : _receivePeerCache) common = std::min(common, sender.LastDispatchedHostId);
    return common;
}

void MessagingRelayHost::OnFixedUpdate() {
    _hostCache.LastDispatchedId = GetCommonDispatchedId();
    if (EnablePurgeCache) _hostCache.PurgeDispatched();
    for (auto& [id, sender] : _receivePeerCache)
        if (sender.Cache.IsResendDue(Time::FixedDeltaTime())) ResendMessages(id, sender.Cache);
}

// Each hole is asked for once.
void MessagingRelayHost::ResendMessages(NetworkPlayerId senderId, PeerMessageCache& cache) {
    const MessageNumber end = cache.FindNextMessageIndex(cache.NextMessageId()) - 1;
    if (end < cache.NextMessageId() || end <= cache.LastResendRequest) return;
    cache.LastResendRequest = end;
    RelayMessages::ResendPeerMessages::Create(RelayPeerId(cache.NextMessageId()), RelayPeerId(end))
        ->Send(_relay.Direct(), Matchmaking().FindPlayerById(senderId));
}

}  // namespace Veskaran::VantleCommon
