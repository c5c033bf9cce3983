#include "net/relay/MessagingRelayHost.h"

#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/MessagingDirect.h"
#include "net/relay/MessagingRelay.h"
#include "net/relay/MessagingRelayPeer.h"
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
    _senders.clear();
    for (const NetworkPlayerPtr& player : Matchmaking().Players()) _senders.try_emplace(player->Id());
}

void MessagingRelayHost::OnPlayerJoined(NetworkPlayerPtr player) { _senders.try_emplace(player->Id()); }
void MessagingRelayHost::OnPlayerLeft(NetworkPlayerPtr player) { _senders.erase(player->Id()); }

void MessagingRelayHost::OnPeerMessage(const NetworkPlayerPtr& fromPlayer, const NetworkMessagePtr& message) {
    if (!message || message->Receipt.From != fromPlayer || !fromPlayer->IsConnected()) return;
    _senders[fromPlayer->Id()].LastDispatchedHostId = message->Receipt.DispatchedId;
    PlaceWaiting(fromPlayer);
}

// A message that waits by the count of the peers gets its place, or the peers could be led to blame the host.
// Each place is a word of the host's own, so whoever talks without end gets one for many of his: it stands
// for all that he has said before, too.
void MessagingRelayHost::PlaceWaiting(const NetworkPlayerPtr& player) {
    const NetworkMessagePtr last = _relay.RelayPeer().Spoken().LastWaiting(player->Id());
    if (!last) return;
    Sender& sender = _senders[player->Id()];
    const bool isPlaced = sender.PeerId == last->Receipt.PeerId &&
                          sender.HostId >= _relay.RelayPeer().ReceiveCache().NextMessageId();
    const bool isLimited = MessagingDirect::LimitSpeakers && !player->IsLocal();
    if (isPlaced || (isLimited && !_places.Spend(player->Id()))) return;
    sender.PeerId = last->Receipt.PeerId;
    sender.HostId = _hostCache.FinalMessageId() + 1;
    SendHost(last);
}

void MessagingRelayHost::SendHost(const NetworkMessagePtr& message) {
    message->Receipt.DispatchedId = _hostCache.LastDispatchedId;
    _hostCache.AddMessage(_hostCache.FinalMessageId() + 1, message);
    SendBufferedHostMessages();
}

void MessagingRelayHost::OnUpdate() {
    _budget = MessagesPerFrame;
    for (const NetworkPlayerPtr& player : Matchmaking().Players()) PlaceWaiting(player);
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
        _senders[fromPlayer->Id()].LastDispatchedHostId = lastDispatchedId;
}

MessageNumber MessagingRelayHost::GetCommonDispatchedId() const {
    MessageNumber common = _hostCache.NextMessageId() - 1;
    for (const auto& [id, sender] : _senders) common = std::min(common, sender.LastDispatchedHostId);
    return common;
}

void MessagingRelayHost::OnFixedUpdate() {
    _hostCache.LastDispatchedId = GetCommonDispatchedId();
    if (EnablePurgeCache) _hostCache.PurgeDispatched();
    for (const NetworkPlayerPtr& player : Matchmaking().Players()) {
        PeerMessageCache* unsorted = _relay.RelayPeer().Spoken().Unsorted(player->Id());
        if (unsorted && unsorted->IsResendDue(Time::FixedDeltaTime())) ResendMessages(player, *unsorted);
    }
}

// Each hole is asked for once.
void MessagingRelayHost::ResendMessages(const NetworkPlayerPtr& player, PeerMessageCache& cache) {
    const MessageNumber end = cache.FindNextMessageIndex(cache.NextMessageId()) - 1;
    if (end < cache.NextMessageId() || end <= cache.LastResendRequest) return;
    cache.LastResendRequest = end;
    RelayMessages::ResendPeerMessages::Create(RelayPeerId(cache.NextMessageId()), RelayPeerId(end))
        ->Send(_relay.Direct(), player);
}

}  // namespace Veskaran::VantleCommon
