#include "net/relay/MessagingRelayPeer.h"

#include <algorithm>
#include <random>

#include "common/core/Time.h"
#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/MessagingDirect.h"
#include "net/relay/MessagingRelay.h"
#include "net/relay/MessagingRelayHost.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

MessagingRelayPeer::MessagingRelayPeer(MessagingRelay& relay)
    : _relay(relay),
      _peerResends(_sendCache,
                   [this](const NetworkMessagePtr& message, MessageNumber) { Transmit(message); }),
      _hostResends(_receiveCache, [&relay](const NetworkMessagePtr& message, MessageNumber id) {
          MessagingRelayHost::PlaceFor(*message, id)->SendToAll(relay.Direct());
      }) {}

void MessagingRelayPeer::OnWake() {
    NetworkService::OnWake();
    RelayMessages::ResendHostMessages::EventFrom.Add(this, &MessagingRelayPeer::OnResendHostMessages);
    RelayMessages::PeerMessage::EventFrom.Add(this, &MessagingRelayPeer::OnPeerMessage);
    RelayMessages::ConfirmHostMessage::EventFrom.Add(this, &MessagingRelayPeer::OnConfirmHostMessage);
    Matchmaking().PlayerJoined.Add(this, &MessagingRelayPeer::OnPlayerJoined);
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
    _spoken.Clear();
    _waits.clear();
    _delays.clear();
    if (const NetworkPlayerPtr self = Matchmaking().Player()) _spoken.Restart(self->Id(), 0, self->Id());
}

void MessagingRelayPeer::SeekReceiveCache(MessageNumber firstHostId) {
    if (_receiveCache.NextMessageId() >= firstHostId) return;
    _receiveCache = HostMessageCache(firstHostId);
}

bool MessagingRelayPeer::SendMessage(const NetworkMessagePtr& message) {
    message->Receipt.PeerId = _sendCache.FinalMessageId() + 1;
    // The message's place has to repeat this number, so no host can give it one before he has heard it. The
    // sender, who hears it first, would find it there, and all others nothing.
    message->Receipt.DirectId = MessageNumber(std::random_device()());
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
        Transmit(message);
    }
}

void MessagingRelayPeer::Transmit(const NetworkMessagePtr& message) {
    message->Receipt.DispatchedId = LastDispatchedHostId();
    _accumulatedConfirmTime = 0;
    RelayMessages::PeerMessage::Create(message)->SendToAll(_relay.Direct());
}

// A newcomer can't know how many messages each of the others has sent.
void MessagingRelayPeer::OnPlayerJoined(NetworkPlayerPtr player) {
    _spoken.ForgetAllBut(Matchmaking().Players());
    _spoken.Restart(player->Id(), 0, player->Id());
    ConfirmMessages();
}

void MessagingRelayPeer::OnConfirmHostMessage(const NetworkPlayerPtr& sender, RelayHostId,
                                              RelayPeerId lastSentPeerId) {
    const NetworkPlayerList listeners = Matchmaking().Players();
    const auto newest = std::ranges::max_element(listeners, {}, &NetworkPlayer::Id);
    if (newest == listeners.end()) return;
    const MessageNumber last = std::clamp<MessageNumber>(lastSentPeerId, 0, NetworkMessageCache::MaxId);
    _spoken.Restart(sender->Id(), last, (*newest)->Id());
}

void MessagingRelayPeer::OnPeerMessage(const NetworkPlayerPtr& sender, const NetworkMessagePtr& message) {
    if (!message || message->Receipt.From != sender) return;
    _spoken.Hear(message, Matchmaking().Players());
    if (_spoken.AreTooMany(sender->Id()) && !sender->IsLocal())
        Matchmaking().PutOut(sender, NetworkErrorCode::PeerKicked);
}

void MessagingRelayPeer::OnResendPeerMessages(const NetworkPlayerPtr& sender, RelayPeerId from,
                                              RelayPeerId to) {
    if (to < from) return;
    if (from < _sendCache.FirstMessageId() || to > _sendCache.FinalMessageId())
        if (static Common::Complaints complaints; complaints.MayWrite())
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
    if (!message || sender != _relay.HostPlayer() || _isDispatching || !TakePlace(*message)) return;
    // A subscriber may change the host or leave the room, and so empty the cache.
    while (const NetworkMessagePtr next = _receiveCache.AdvanceReadyMessage()) ReceiveHost(next);
}

// The sender's own message goes into the place, and nothing for one that the sender hasn't said, or that has
// been raised. A place that is taken already makes way for no message, but what is new gets another.
bool MessagingRelayPeer::TakePlace(NetworkMessage& message) {
    const NetworkMessageReceipt& order = message.Receipt;
    _receiveCache.LastDispatchedId = std::max(_receiveCache.LastDispatchedId, order.DispatchedId);
    const NetworkMessagePtr said = _spoken.Find(order);
    const NetworkMessagePtr placed = said ? said : RelayMessages::EnterHostState::Create();
    if (_receiveCache.AddMessage(order.HostId, placed)) return true;
    const bool isNew = said && _receiveCache.GetMessage(order.HostId) != said;
    return isNew && _receiveCache.AddMessage(_receiveCache.FirstFreeId(), placed);
}

void MessagingRelayPeer::ReceiveHost(const NetworkMessagePtr& message) {
    while (const NetworkMessagePtr next = message->Receipt.From ? _spoken.TakeUpTo(message) : nullptr) {
        if (next->Receipt.From->IsLocal()) _sendCache.LastDispatchedId = next->Receipt.PeerId;
        if (!MayBeHeard(*next)) continue;
        _isDispatching = true;
        next->RaiseReceive();
        _isDispatching = false;
    }
}

// All peers have to hear alike what a match consists of, whomever it is meant for. Nothing else need come
// this way, and some of it would be answered, however often it is said. What is open all hear from its
// sender, and here the host would hear it sooner than the others.
bool MessagingRelayPeer::MayBeHeard(const NetworkMessage& message) {
    const NetworkMessageClass* kind = &message.Class();
    if (kind->IsOpen) return false;
    return kind == &QuorvelEngine::NetworkMessages::GameEvent::StaticClass() ||
           kind == &RelayMessages::ChangeRelayHost::StaticClass() || message.Receipt.From->IsLocal() ||
           !MessagingDirect::LimitSpeakers || _asides.Spend(message.Receipt.From->Id());
}

void MessagingRelayPeer::OnFixedUpdate() {
    const float elapsed = Time::FixedDeltaTime();
    if (_receiveCache.IsResendDue(elapsed)) ResendHostMessages();
    _accumulatedConfirmTime += elapsed;
    if (_accumulatedConfirmTime >= ConfirmDelay) ConfirmMessages();
    WatchHost(elapsed);
    _peerResends.Update(elapsed);
    _hostResends.Update(elapsed);
    if (EnablePurgeReceiveCache) _receiveCache.PurgeDispatched();
    if (EnablePurgeSendCache) _sendCache.PurgeDispatched();
}

// A host that is there and gives out no places would hold up the match for ever, and one who passes over
// somebody would keep him out of it. Letting them wait again and again is no better, so he has to be on time
// for as long as he was late. On honest lines that take seconds and lose every tenth packet, he is late for
// up to a third of the time. It takes all to put him out.
void MessagingRelayPeer::WatchHost(float elapsedSeconds) {
    constexpr float Patience = 25;
    const NetworkPlayerPtr host = _relay.HostPlayer();
    if (!host) return;
    const bool isLate = CountWaits(host, elapsedSeconds);
    if (host->IsLocal() || !host->IsConnected() || host->IsExcused()) return;
    float& delay = _delays[host->Id()];
    delay = std::max(delay + (isLate ? elapsedSeconds : -elapsedSeconds), 0.f);
    if (delay <= Patience) return;
    delay = 0;
    Matchmaking().PutOut(host, NetworkErrorCode::PeerKicked);
}

bool MessagingRelayPeer::CountWaits(const NetworkPlayerPtr& host, float elapsedSeconds) {
    constexpr float SlowestLine = 5;  // whoever answers later counts as silent
    bool isLate = false;
    for (const NetworkPlayerPtr& player : Matchmaking().Players()) {
        const MessageNumber first = _spoken.FirstWaiting(player->Id(), host->Id());
        Wait& wait = _waits[player->Id()];
        if (first == 0 || first != wait.Id) wait = {.Id = first};
        if (std::exchange(wait.Host, host->Id()) != host->Id()) wait.HostSeconds = 0;
        if (first == 0) continue;
        wait.Seconds += elapsedSeconds;
        // Silence only stops the host's count, or he would go free by falling silent now and then.
        if (!host->IsExcused()) wait.HostSeconds += elapsedSeconds;
        // A host who leaves his own words without a place only keeps the others waiting for him.
        isLate |= player != host && wait.HostSeconds > SlowestLine;
    }
    return isLate;
}

bool MessagingRelayPeer::IsWaiting(NetworkPlayerId sender) const {
    constexpr float SlowLine = 2;
    const auto wait = _waits.find(sender);
    return wait != _waits.end() && wait->second.Seconds > SlowLine;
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
                                              RelayPeerId(_sendCache.NextMessageId() - 1))
        ->SendToAll(_relay.Direct());
}

}  // namespace Veskaran::VantleCommon
