#include "net/relay/MessagingRelayPeer.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/relay/MessagingRelay.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

MessagingRelayPeer::MessagingRelayPeer(MessagingRelay& relay)
    : _relay(relay),
      _peerResends(_sendCache, std::bind_front(&MessagingRelayPeer::Transmit, this)),
      _hostResends(_receiveCache, [&relay](const NetworkMessagePtr& message, const NetworkPlayerPtr& asker) {
          RelayMessages::HostMessage::Create(message)->Send(relay.Direct(), asker);
      }) {}

void MessagingRelayPeer::OnWake() {
    NetworkService::OnWake();
    RelayMessages::ResendHostMessages::EventFrom.Add(this, &MessagingRelayPeer::OnResendHostMessages);
}

void MessagingRelayPeer::OnEnable() {
    RelayMessages::HostMessage::EventFrom.Register(EventRegister, this, &MessagingRelayPeer::OnHostMessage);
    RelayMessages::ResendPeerMessages::EventFrom.Register(EventRegister, this,
                                                          &MessagingRelayPeer::OnResendPeerMessages);
}

void MessagingRelayPeer::CreateCaches() {
    _sendCache = PeerMessageCache();
    _receiveCache = HostMessageCache();
    _peerResends.Clear();
    _hostResends.Clear();
}

void MessagingRelayPeer::SeekReceiveCache(MessageNumber firstHostId) {
    if (_receiveCache.NextMessageId() < firstHostId) _receiveCache = HostMessageCache(firstHostId);
}

bool MessagingRelayPeer::SendMessage(const NetworkMessagePtr& message) {
    message->Receipt.PeerId = _sendCache.FinalMessageId() + 1;
    if (!_sendCache.AddMessage(message->Receipt.PeerId, message)) return false;
    SendBufferedPeerMessages();
    return true;
}

void MessagingRelayPeer::OnUpdate() {
    _budget = MessagesPerFrame;
    SendBufferedPeerMessages();
}

void MessagingRelayPeer::SendBufferedPeerMessages() {
    const NetworkPlayerPtr host = _relay.HostPlayer();
    if (!Enabled() || !host || !host->IsConnected()) return;
    while (_budget > 0) {
        --_budget;
        const NetworkMessagePtr message = _sendCache.AdvanceReadyMessage();
        if (!message) break;
        Transmit(message, host);
    }
}

void MessagingRelayPeer::Transmit(const NetworkMessagePtr& message, const NetworkPlayerPtr& host) {
    message->Receipt.DispatchedId = LastDispatchedHostId();
    _accumulatedConfirmTime = 0;
    RelayMessages::PeerMessage::Create(message)->Send(_relay.Direct(), host);
}

void MessagingRelayPeer::OnResendPeerMessages(const NetworkPlayerPtr& sender, RelayPeerId from,
                                              RelayPeerId to) {
    if (to < from) return;
    if (from < _sendCache.FirstMessageId() || to > _sendCache.FinalMessageId())
        Log::Warn("Missing requested message for resend");
    _peerResends.Ask(sender, from, to);
}

// Not only the host answers, and not only while there is one: a peer that lags behind can't know yet that the
// host has moved.
void MessagingRelayPeer::OnResendHostMessages(const NetworkPlayerPtr& sender, RelayHostId from,
                                              RelayHostId to) {
    _hostResends.Ask(sender, from, std::min<MessageNumber>(to, LastDispatchedHostId()));
}

void MessagingRelayPeer::OnHostMessage(const NetworkPlayerPtr& sender, const NetworkMessagePtr& message) {
    if (!message || !message->Receipt.From || sender != _relay.HostPlayer() || _isDispatching) return;
    _receiveCache.LastDispatchedId = std::max(_receiveCache.LastDispatchedId, message->Receipt.DispatchedId);
    if (!_receiveCache.AddMessage(message->Receipt.HostId, message)) return;
    // A subscriber may change the host or leave the room, and so empty the cache.
    while (const NetworkMessagePtr next = _receiveCache.AdvanceReadyMessage()) ReceiveHost(*next);
}

void MessagingRelayPeer::ReceiveHost(NetworkMessage& message) {
    if (message.Receipt.From->IsLocal()) _sendCache.LastDispatchedId = message.Receipt.PeerId;
    if (!message.Receipt.IsReceivedBy(Matchmaking().Player(), _relay.HostPlayer())) return;
    _isDispatching = true;
    message.RaiseReceive();
    _isDispatching = false;
}

void MessagingRelayPeer::OnFixedUpdate() {
    const float elapsed = Time::FixedDeltaTime();
    if (_receiveCache.IsResendDue(elapsed)) ResendHostMessages();
    _accumulatedConfirmTime += elapsed;
    if (_accumulatedConfirmTime >= ConfirmDelay) ConfirmMessages();
    _peerResends.Update(elapsed);
    _hostResends.Update(elapsed);
    if (EnablePurgeReceiveCache) _receiveCache.PurgeDispatched();
    if (EnablePurgeSendCache) _sendCache.PurgeDispatched();
}

void MessagingRelayPeer::ResendHostMessages() {
    const MessageNumber from = _receiveCache.NextMessageId();
    RelayMessages::ResendHostMessages::Create(RelayHostId(from),
                                              RelayHostId(_receiveCache.FindNextMessageIndex(from) - 1))
        ->Send(_relay.Direct(), _relay.HostPlayer());
}

void MessagingRelayPeer::ConfirmMessages() {
    _accumulatedConfirmTime = 0;
    RelayMessages::ConfirmHostMessage::Create(RelayHostId(LastDispatchedHostId()),
                                              RelayPeerId(_sendCache.FinalMessageId()))
        ->Send(_relay.Direct(), _relay.HostPlayer());
}

}  // namespace Veskaran::VantleCommon
