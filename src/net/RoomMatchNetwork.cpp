#include "net/RoomMatchNetwork.h"

#include "common/logging/Complaints.h"
#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/EventWire.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"

namespace Veskaran::QuorvelEngine {

using VantleCommon::NetworkPlayerPtr;

PlayerId SeatOf(const NetworkPlayerPtr& networkPlayer) {
    if (!networkPlayer || !BaseGame::HasInstance() || !BaseGame::Instance()->IsMultiplayer())
        return PlayerId::Invalid;
    const Player* player = BaseGame::Instance()->PlayerManager()->GetPlayerByNetworkId(networkPlayer->Id());
    return player ? player->Info().Id : PlayerId::Invalid;
}

namespace {

// Whether the event says that somebody has left who is still there. Only the service can tell that.
bool IsFalseDeparture(const NetworkGameEvent& event,
                      const std::vector<VantleCommon::NetworkPlayerId>& present) {
    if (&event.Class() != &NetworkGameEvents::DisconnectPlayer::Class()) return false;
    const Player* left =
        BaseGame::Instance()->GetPlayer(*static_cast<const PlayerId*>(event.Params[1].Value.get()));
    return left && Common::Contains(present, left->Info().NetworkPlayerId);
}

NetworkGameEventPtr DecodeFrom(PlayerId seat, std::string_view bytes, const Common::WireTypes& types) {
    if (seat == PlayerId::Invalid) return nullptr;
    std::string error;
    NetworkGameEventPtr networkGameEvent = DecodeEvent(bytes, types, error);
    static Common::Complaints complaints;
    if (!networkGameEvent && complaints.MayWrite())
        Log::Error(LogTag::NetworkGame, "An event of {0} can't be read: {1}", seat, error);
    return networkGameEvent;
}

}  // namespace

RoomMatchNetwork::RoomMatchNetwork(VantleCommon::Matchmaking& matchmaking, Delivery delivery)
    : _matchmaking(matchmaking), _delivery(delivery) {
    NetworkMessages::GameEvent::Receive.Add(this, &RoomMatchNetwork::OnGameEvent);
    NetworkMessages::GameEventToAuthority::EventFrom.Add(this, &RoomMatchNetwork::OnGameEventToAuthority);
    VantleCommon::RelayMessages::ChangeRelayHost::EventFrom.Add(this, &RoomMatchNetwork::OnChangeRelayHost);
}

void RoomMatchNetwork::EndChoice() {
    _isChoosing = false;
    _matchmaking.MessagingRelay()->OutdateWaiting(_matchmaking.MasterPlayer());
}

VantleCommon::EncodedValue RoomMatchNetwork::Encode(const NetworkGameEvent& networkGameEvent) const {
    return {EncodeEvent(networkGameEvent, _matchmaking.Serializer().Types())};
}

void RoomMatchNetwork::SendToAll(const NetworkGameEventPtr& networkGameEvent, Road road) {
    NetworkMessages::GameEvent::Create(Encode(*networkGameEvent))
        ->SendToAll(road == Road::Relay ? _matchmaking.MessagingRelay() : _matchmaking.MessagingDirect());
}

void RoomMatchNetwork::SendToMaster(const NetworkGameEventPtr& networkGameEvent) {
    NetworkMessages::GameEventToAuthority::Create(Encode(*networkGameEvent))
        ->SendToMaster(_matchmaking.MessagingDirect());
}

void RoomMatchNetwork::ChangeRelayHost(PlayerId seat) {
    if (const NetworkPlayerPtr player = PlayerOf(seat))
        _matchmaking.MessagingRelay()->ChangeHost(player->Id());
}

std::optional<float> RoomMatchNetwork::SecondsSinceRelayPing(PlayerId seat) const {
    const NetworkPlayerPtr player = PlayerOf(seat);
    return player ? player->SecondsSinceRelayPing() : std::nullopt;
}

std::optional<float> RoomMatchNetwork::SecondsSincePing(PlayerId seat) const {
    const NetworkPlayerPtr player = PlayerOf(seat);
    return player ? player->SecondsSincePing() : std::nullopt;
}

std::vector<PlayerId> RoomMatchNetwork::ConnectedSeats() const {
    std::vector<PlayerId> seats;
    for (const NetworkPlayerPtr& player : _matchmaking.Players()) seats.push_back(SeatOf(player));
    std::erase(seats, PlayerId::Invalid);
    return seats;
}

bool RoomMatchNetwork::IsHeard(PlayerId seat) const {
    const NetworkPlayerPtr player = PlayerOf(seat);
    return player && !player->IsExcused() && !_matchmaking.MessagingRelay()->IsHeldBack(player);
}

NetworkPlayerPtr RoomMatchNetwork::PlayerOf(PlayerId seat) const {
    const Player* player = BaseGame::Instance()->PlayerManager()->GetPlayer(seat);
    return player ? _matchmaking.FindPlayerById(player->Info().NetworkPlayerId) : nullptr;
}

// A message from before the last player joined counts for nobody, since he hasn't heard it.
bool RoomMatchNetwork::IsHeardBySeats(const VantleCommon::NetworkMessageReceipt& receipt) {
    if (BaseGame::HasInstance())
        for (const Player* player : BaseGame::Instance()->Players())
            _newestSeat = std::max(_newestSeat, player->Info().NetworkPlayerId);
    return receipt.NewestListener >= _newestSeat;
}

// Among peers only the relay's order is the same for all.
void RoomMatchNetwork::OnGameEvent(NetworkMessages::GameEvent& message) {
    const VantleCommon::NetworkMessageReceipt& receipt = message.Receipt;
    if (_matchmaking.Room()->IsPeerToPeer() &&
        !(_matchmaking.MessagingRelay()->IsDispatching() && IsHeardBySeats(receipt))) {
        static Common::Complaints complaints;
        if (complaints.MayWrite())
            Log::Warn(LogTag::NetworkGame, "{0} sent an event past the relay", receipt.From);
        return;
    }
    Accept({receipt.From, ArrivalKind::Event,
            std::get<VantleCommon::EncodedValue*>(message.Params().at(0))->Bytes, receipt.Present});
}

void RoomMatchNetwork::OnGameEventToAuthority(const NetworkPlayerPtr& sender,
                                              const VantleCommon::EncodedValue& event) {
    if (!_matchmaking.Room()->IsPeerToPeer()) Accept({sender, ArrivalKind::EventToAuthority, event.Bytes});
}

void RoomMatchNetwork::OnChangeRelayHost(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& newHost) {
    if (sender == newHost && _matchmaking.MessagingRelay()->IsDispatching())
        Accept({sender, ArrivalKind::RelayTaken});
}

// The rules may stand still for minutes, as until everybody has the board. No honest game says so much
// meanwhile, and in memory an event can take thirty times as many bytes. Where its sender stays all the same,
// several times as much is kept.
bool RoomMatchNetwork::MayWait(const Arrival& arrival) {
    constexpr size_t MostBytes = 1 << 20, MostKept = 4 * MostBytes;
    if (_delivery == Delivery::OnDemand || !BaseGame::HasInstance() || arrival.Sender->IsLocal()) return true;
    const NetworkGameEventManager& events = *BaseGame::Instance()->NetworkGameEventManager();
    if (events.ReadyToProcess() || !events.HasWaitingEvents()) _bytesWaiting.clear();
    const size_t bytes = _bytesWaiting[arrival.Sender->Id()] += arrival.Bytes.size();
    if (bytes > MostBytes) _matchmaking.PutOut(arrival.Sender, VantleCommon::NetworkErrorCode::PeerKicked);
    return bytes <= MostKept;
}

void RoomMatchNetwork::Accept(Arrival arrival) {
    if (_isChoosing || !MayWait(arrival)) return;
    _arrivals.push_back(std::move(arrival));
    if (_delivery == Delivery::AtOnce) DeliverNext();
}

bool RoomMatchNetwork::DeliverNext() {
    if (_arrivals.empty()) return false;
    const Arrival arrival = std::move(_arrivals.front());
    _arrivals.pop_front();
    const PlayerId seat = SeatOf(arrival.Sender);
    if (arrival.Kind == ArrivalKind::RelayTaken) {
        if (seat != PlayerId::Invalid) BaseGame::Instance()->NetworkGameEventManager()->OnRelayTaken(seat);
        return true;
    }
    const NetworkGameEventPtr networkGameEvent =
        DecodeFrom(seat, arrival.Bytes, _matchmaking.Serializer().Types());
    if (networkGameEvent && IsFalseDeparture(*networkGameEvent, arrival.Present))
        networkGameEvent->Warn("Receive", "Dropped, because that player is still here");
    else if (networkGameEvent && arrival.Kind == ArrivalKind::EventToAuthority)
        BaseGame::Instance()->NetworkGameEventManager()->OnRemoteEventToAuthority(networkGameEvent, seat);
    else if (networkGameEvent)
        BaseGame::Instance()->NetworkGameEventManager()->OnRemoteEvent(networkGameEvent, seat);
    return true;
}

}  // namespace Veskaran::QuorvelEngine
