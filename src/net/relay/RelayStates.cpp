#include "net/relay/RelayStates.h"

#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/relay/MessagingRelay.h"
#include "net/relay/MessagingRelayHost.h"
#include "net/relay/MessagingRelayPeer.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

void RelayState::OnEnter() {
    Matchmaking().PlayerJoined.Register(EventRegister, this, &RelayState::AskToConfirm);
    Matchmaking().PlayerLeft.Register(EventRegister, this, &RelayState::OnPlayerLeft);
    RelayMessages::EnterHandshakeState::EventFrom.Register(EventRegister, this,
                                                           &RelayState::OnEnterHandshakeState);
    RelayMessages::ExitHandshakeState::EventFrom.Register(EventRegister, this,
                                                          &RelayState::OnExitHandshakeState);
    RelayMessages::ConfirmPlayerConnect::EventFrom.Register(EventRegister, this,
                                                            &RelayState::OnConfirmPlayerConnect);
    RelayMessages::ConfirmPlayerConnectResponse::EventFrom.Register(
        EventRegister, this, &RelayState::OnConfirmPlayerConnectResponse);
}

MessagingRelay& RelayState::Relay() const { return *StateMachine->Parent<MessagingRelay>(); }
Matchmaking& RelayState::Matchmaking() const { return Relay().Matchmaking(); }

void RelayState::EnableHalves(bool peer, bool host) {
    Relay().RelayPeer().SetEnabled(peer);
    Relay().RelayHost().SetEnabled(host);
}

// An absurd id would use up all that are left.
bool RelayState::Accept(HandshakeId handshakeId) {
    HandshakeId& current = Relay().CurrentHandshakeId;
    if (handshakeId <= current || handshakeId - current > NetworkMessageCache::MaxLead ||
        handshakeId > NetworkMessageCache::MaxId)
        return false;
    current = handshakeId;
    return true;
}

// A host announces himself as often as he likes, so that counts as few handshakes however high he numbers it.
void RelayState::OnExitHandshakeState(const NetworkPlayerPtr& sender, RelayHostId, RelayHostId,
                                      HandshakeId handshakeId) {
    constexpr int MostSkipped = 10;
    const HandshakeId furthest{Relay().CurrentHandshakeId + MostSkipped};
    if (sender == Relay().HostPlayer()) Accept(std::min(handshakeId, furthest));
}

void RelayState::AnnounceHost() {
    const HostMessageCache& cache = Relay().RelayHost().HostCache();
    RelayMessages::ExitHandshakeState::Create(RelayHostId(cache.FirstMessageId()),
                                              RelayHostId(cache.NextMessageId()),
                                              HandshakeId(Relay().CurrentHandshakeId + 1))
        ->SendToAll(Relay().Direct());
}

void RelayState::AskToConfirm(NetworkPlayerPtr player) {
    RelayMessages::ConfirmPlayerConnect::Create()->Send(Relay().Direct(), player);
}

void RelayState::OnConfirmPlayerConnect(const NetworkPlayerPtr& sender) {
    RelayMessages::ConfirmPlayerConnectResponse::Create()->Send(Relay().Direct(), sender);
}

void StateOffline::OnEnter() {
    Matchmaking().EnteringRoom.Register(EventRegister, this, &StateOffline::OnEnteringRoom);
    EnableHalves(false, false);
}

void StateOffline::OnEnteringRoom() {
    Relay().RelayPeer().CreateCaches();
    StateMachine->Change(std::make_shared<StateConnecting>());
}

void StateConnecting::OnEnter() {
    RelayState::OnEnter();
    constexpr float Patience = 10;
    EnableHalves(false, false);
    _waitForPlayers = Matchmaking().Peers();
    _endOfPatience = Time::RealTimeSinceStart() + Patience;
}

void StateConnecting::Update() {
    constexpr float SecondsPerRequest = 2;
    std::erase_if(_waitForPlayers, [](const NetworkPlayerPtr& player) { return player->IsDisconnected(); });
    if (_waitForPlayers.empty() || Time::RealTimeSinceStart() >= _endOfPatience) {
        StateMachine->Change(std::make_shared<StateHandshake>());
    } else if (Time::RealTimeSinceStart() >= _nextRequestTime) {
        _nextRequestTime = Time::RealTimeSinceStart() + SecondsPerRequest;
        for (const NetworkPlayerPtr& player : _waitForPlayers) AskToConfirm(player);
    }
}

void StateHandshake::OnEnter() {
    RelayState::OnEnter();
    EnableHalves(false, false);
    AskForPositions();
}

void StateHandshake::AskForPositions() {
    for (const NetworkPlayerPtr& peer : Matchmaking().Peers()) _receivedHandshake[peer->Id()] = 0;
    _receivedHandshake[Matchmaking().Player()->Id()] = Relay().RelayPeer().ReceiveCache().NextMessageId();
    TellPosition();
}

void StateHandshake::TellPosition() {
    const HostMessageCache& cache = Relay().RelayPeer().ReceiveCache();
    RelayMessages::EnterHandshakeState::Create(RelayHostId(cache.FirstMessageId()),
                                               RelayHostId(cache.NextMessageId()), Relay().CurrentHandshakeId)
        ->SendToAll(Relay().Direct());
}

// The sender may have dropped our position, because it came before the sender was in the election. The first
// that it tells itself counts, but none from an earlier election, which may come late when one host leaves
// right after another: with it, two would take themselves for the host. Whoever has missed how that election
// ended catches up, at most once.
void StateHandshake::OnEnterHandshakeState(const NetworkPlayerPtr& sender, RelayHostId,
                                           RelayHostId nextHostId, HandshakeId handshakeId) {
    if (handshakeId < Relay().CurrentHandshakeId) {
        if (_corrected.insert(sender->Id()).second) TellPosition();
        return;
    }
    if (!_hasCaughtUp && Accept(handshakeId)) {
        _hasCaughtUp = true;
        AskForPositions();
    }
    const auto found = _receivedHandshake.find(sender->Id());
    if (nextHostId <= 0 || found == _receivedHandshake.end() || found->second != 0) return;
    found->second = nextHostId;
    TellPosition();
}

void StateHandshake::Update() {
    const NetworkPlayerPtr chosen = ChooseHost();
    if (!chosen || !chosen->IsLocal()) return PutOutWhoHoldsItUp(chosen);
    Relay().SetHost(chosen);
    AnnounceHost();
}

// The match stands still meanwhile. Before it, there are rooms enough.
void StateHandshake::PutOutWhoHoldsItUp(const NetworkPlayerPtr& chosen) {
    constexpr float Patience = 30;
    if (Relay().IsHostedByMaster()) return;
    for (const auto& [id, position] : _receivedHandshake) {
        const NetworkPlayerPtr player = Matchmaking().FindPlayerById(id);
        const bool isAwaited = chosen ? player == chosen : position == 0;
        if (player && isAwaited && player->IsConnected() && !player->IsExcused() &&
            (_secondsHeldUp[id] += Time::DeltaTime()) > Patience)
            Matchmaking().PutOut(player, NetworkErrorCode::PeerKicked);
    }
}

NetworkPlayerPtr StateHandshake::ChooseHost() const {
    if (Relay().IsHostedByMaster()) return Matchmaking().MasterPlayer();
    NetworkPlayerPtr best;
    MessageNumber bestPosition = 0;
    for (const auto& [id, position] : _receivedHandshake) {
        const NetworkPlayerPtr player = Matchmaking().FindPlayerById(id);
        if (!player || !player->IsConnected()) continue;
        if (position == 0) return nullptr;
        if (position <= bestPosition) continue;
        best = player;
        bestPosition = position;
    }
    return best;
}

void StateHandshake::OnExitHandshakeState(const NetworkPlayerPtr& sender, RelayHostId firstHostId,
                                          RelayHostId, HandshakeId handshakeId) {
    // Enough numbers must be left for whoever gives out places after him.
    constexpr MessageNumber FurthestStart = NetworkMessageCache::MaxId / 2;
    const MessageNumber ownPlace = Relay().RelayPeer().ReceiveCache().NextMessageId();
    if (firstHostId > std::max(FurthestStart, ownPlace) || sender != ChooseHost() || !Accept(handshakeId))
        return;
    Relay().RelayPeer().SeekReceiveCache(firstHostId);
    Relay().SetHost(sender);
}

void StateHost::OnEnter() {
    RelayState::OnEnter();
    EnableHalves(true, true);
    RelayMessages::EnterHostState::Create()->SendToAll(&Relay());
    Matchmaking().Player()->SetJoinedRelay(true);
}

void StateHost::Update() {
    if (std::exchange(_isAsked, false)) AnnounceHost();
}

void StatePeer::OnEnter() {
    RelayState::OnEnter();
    EnableHalves(true, false);
    RelayMessages::EnterPeerState::Create()->SendToAll(Relay().Direct());
    Matchmaking().Player()->SetJoinedRelay(true);
}

void StatePeer::OnEnterHandshakeState(const NetworkPlayerPtr& sender, RelayHostId firstHostId,
                                      RelayHostId nextHostId, HandshakeId handshakeId) {
    const NetworkPlayerPtr host = Relay().HostPlayer();
    if ((!host || !host->IsConnected()) && Accept(handshakeId))
        StateMachine->Change(std::make_shared<StateHandshake>())
            ->OnEnterHandshakeState(sender, firstHostId, nextHostId, handshakeId);
}

void StatePeer::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode) {
    if (player == Relay().HostPlayer()) StateMachine->Change(std::make_shared<StateHandshake>());
}

}  // namespace Veskaran::VantleCommon
