#pragma once

#include <deque>
#include <map>

#include "engine/events/MatchNetwork.h"
#include "net/messages/NetworkMessage.h"

namespace Veskaran::VantleCommon {
class Matchmaking;
}

namespace Veskaran::QuorvelEngine {

// An event travels, and waits in the relay's caches, as its bytes, so that the sender's own copy and the one
// that comes back to it are two.
struct NetworkMessages {
    struct GameEvent : VantleCommon::NetworkMessageOf<GameEvent, VantleCommon::EncodedValue> {};
    struct GameEventToAuthority
        : VantleCommon::NetworkMessageOf<GameEventToAuthority, VantleCommon::EncodedValue> {};
};

// The player's seat in the current match. Invalid for somebody without a seat, and in a match played alone.
PlayerId SeatOf(const VantleCommon::NetworkPlayerPtr& networkPlayer);

// Connects a multiplayer match with the room that its people are in. It lives as long as that match; events
// that arrive at any other time are dropped.
class RoomMatchNetwork : public MatchNetwork, public Vantle::Trackable {
public:
    // On demand, a match can do all that follows from one event before it gets the next. Then peers agree not
    // only in the outcome but also at the end of each event.
    enum class Delivery { AtOnce, OnDemand };

    explicit RoomMatchNetwork(VantleCommon::Matchmaking& matchmaking, Delivery delivery = Delivery::AtOnce);

    // To be called when the choice of heroes begins. No event counts until its end. The master's messages of
    // that time aren't heard later either, though he alone could begin the set-up: some peers may have no
    // match yet.
    void BeginChoice() { _isChoosing = true; }
    void EndChoice();

    // False when no event is waiting.
    bool DeliverNext();

    void SendToAll(const NetworkGameEventPtr& networkGameEvent, Road road) override;
    void SendToMaster(const NetworkGameEventPtr& networkGameEvent) override;
    void ChangeRelayHost(PlayerId seat) override;
    std::optional<float> SecondsSinceRelayPing(PlayerId seat) const override;
    std::optional<float> SecondsSincePing(PlayerId seat) const override;
    std::vector<PlayerId> ConnectedSeats() const override;
    bool IsHeard(PlayerId seat) const override;

private:
    enum class ArrivalKind { Event, EventToAuthority, RelayTaken };
    struct Arrival {
        VantleCommon::NetworkPlayerPtr Sender;
        ArrivalKind Kind;
        std::string Bytes{};
        std::vector<VantleCommon::NetworkPlayerId> Present{};
    };

    VantleCommon::EncodedValue Encode(const NetworkGameEvent& networkGameEvent) const;
    bool MayWait(const Arrival& arrival);
    void Accept(Arrival arrival);
    VantleCommon::NetworkPlayerPtr PlayerOf(PlayerId seat) const;
    void OnGameEvent(NetworkMessages::GameEvent& message);
    bool IsHeardBySeats(const VantleCommon::NetworkMessageReceipt& receipt);
    void OnGameEventToAuthority(const VantleCommon::NetworkPlayerPtr& sender,
                                const VantleCommon::EncodedValue& event);
    void OnChangeRelayHost(const VantleCommon::NetworkPlayerPtr& sender,
                           const VantleCommon::NetworkPlayerPtr& newHost);

    VantleCommon::Matchmaking& _matchmaking;
    Delivery _delivery;
    bool _isChoosing = false;
    std::deque<Arrival> _arrivals;
    std::map<VantleCommon::NetworkPlayerId, size_t> _bytesWaiting;  // of each, since the rules last went on
    VantleCommon::NetworkPlayerId _newestSeat{};
};

}  // namespace Veskaran::QuorvelEngine
