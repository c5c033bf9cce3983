#include "net/relay/MessagingRelay.h"

#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/MessagingDirect.h"
#include "net/relay/MessagingRelayHost.h"
#include "net/relay/MessagingRelayPeer.h"
#include "net/relay/RelayStates.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

void MessagingRelay::OnWake() {
    NetworkMessaging::OnWake();
    RelayMessages::ChangeRelayHost::EventFrom.Add(this, &MessagingRelay::OnChangeRelayHost);
    RelayMessages::RelayPing::EventFrom.Add(this, &MessagingRelay::OnRelayPing);
    RelayMessages::RelayPingResponse::EventFrom.Add(this, &MessagingRelay::OnRelayPingResponse);
    Matchmaking().LeftRoom.Add(this, &MessagingRelay::OnLeftRoom);
    _peer = &SceneObject().AddComponent<MessagingRelayPeer>(*this);
    _host = &SceneObject().AddComponent<MessagingRelayHost>(*this);
    _states = std::make_shared<StateContext<RelayState>>(this);
    _states->Change(std::make_shared<StateOffline>());
    StartRoutine(PingForever());
}

void MessagingRelay::OnUpdate() {
    IsHostedByMaster();  // or a closing that is taken back might go unnoticed
    _states->Current()->Update();
}

bool MessagingRelay::IsHostedByMaster() {
    _wasRoomClosed |= Matchmaking().IsInRoom() && !Matchmaking().Room()->IsOpen();
    return !_wasRoomClosed;
}

bool MessagingRelay::IsDispatching() const { return _peer->IsDispatching(); }

void MessagingRelay::OutdateWaiting(const NetworkPlayerPtr& sender) { _peer->OutdateWaiting(sender->Id()); }

bool MessagingRelay::IsHeldBack(const NetworkPlayerPtr& player) const {
    return player != _hostPlayer && _peer->IsWaiting(player->Id());
}

NetworkMessaging* MessagingRelay::Direct() const { return Matchmaking().MessagingDirect(); }

bool MessagingRelay::Send(const NetworkMessagePtr& message) { return _peer->SendMessage(message); }

void MessagingRelay::ChangeHost(NetworkPlayerId newHostId) {
    const NetworkPlayerPtr newHost = Matchmaking().FindPlayerById(newHostId);
    if (newHost && newHost->IsLocal()) RelayMessages::ChangeRelayHost::Create(newHost)->SendToAll(this);
}

void MessagingRelay::OnChangeRelayHost(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& newHost) {
    if (!newHost || !sender || sender->Id() != newHost->Id() || newHost == _hostPlayer ||
        !_peer->IsDispatching() || (IsHostedByMaster() && newHost != Matchmaking().MasterPlayer()))
        return;
    SetHost(newHost);
    // The new host may have left while its announcement was under way.
    if (!newHost->IsConnected()) _states->Change(std::make_shared<StateHandshake>());
}

void MessagingRelay::SetHost(const NetworkPlayerPtr& newHost) {
    // Messages beyond the present place belong to the old order, as does how far all have heard it.
    _peer->ReceiveCache().DiscardRemainingMessages();
    _peer->ReceiveCache().LastDispatchedId = 0;
    _hostPlayer = newHost;
    if (newHost->IsLocal()) {
        _host->PrepareCache(_peer->ReceiveCache());
        _states->Change(std::make_shared<StateHost>());
    } else if (!_states->IsCurrent<StatePeer>()) {
        _states->Change(std::make_shared<StatePeer>());
    }
    // Two could take it from each other without end, and would have everybody else say too much.
    if (MessagingDirect::LimitSpeakers && !_answers.Spend(newHost->Id())) return;
    RelayMessages::ConfirmChangeHost::Create(newHost)->SendToAll(this);
    // Whatever the new host said before this peer knew of it has been dropped, and it may be the last that it
    // says.
    if (newHost->IsConnected() && !newHost->IsLocal())
        RelayMessages::ResendHostMessages::Create(RelayHostId(_peer->ReceiveCache().NextMessageId()),
                                                  RelayHostId(NetworkMessageCache::MaxId))
            ->Send(Direct(), newHost);
}

void MessagingRelay::OnLeftRoom() {
    _states->Change(std::make_shared<StateOffline>());
    _hostPlayer = nullptr;
    _wasRoomClosed = false;
    CurrentHandshakeId = {};
    _peer->CreateCaches();
    _host->PrepareCache(_peer->ReceiveCache());
}

Vantle::Routine MessagingRelay::PingForever() {
    for (int pingCount = 0;;) {
        if (Matchmaking().IsInRoom()) {
            RelayMessages::RelayPing::Create(Matchmaking().Player(), pingCount++, Time::RealTimeSinceStart())
                ->SendToAll(Direct());
            // Only by words of its own does a peer notice a host that does nothing.
            if (HostPlayer()) RelayMessages::EnterHostState::Create()->SendToAll(this);
        }
        co_await Vantle::Seconds(SecondsPerPing);
    }
}

void MessagingRelay::OnRelayPing(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& originator,
                                 int count, float originatorTime) {
    if (originator == sender)
        RelayMessages::RelayPingResponse::Create(Matchmaking().Player(), count, originatorTime)
            ->Send(Direct(), originator);
}

void MessagingRelay::OnRelayPingResponse(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& responder,
                                         int, float originatorTime) {
    if (responder != sender) return;
    responder->LastRelayPingTime = Time::RealTimeSinceStart();
    responder->RelayPing = responder->LastRelayPingTime - originatorTime;
}

}  // namespace Veskaran::VantleCommon
