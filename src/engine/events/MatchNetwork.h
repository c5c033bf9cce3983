#pragma once

#include <optional>
#include <vector>

#include "engine/events/NetworkGameEvent.h"

namespace Veskaran::QuorvelEngine {

// What the events of a multiplayer match need of the network. Whoever provides it hands every event that
// arrives to NetworkGameEventManager, with the seat whose peer sent it.
class MatchNetwork {
public:
    enum class Road { Relay, Direct };  // the relay keeps one order of all messages for all peers

    virtual ~MatchNetwork() = default;

    // To every peer, the sender included.
    virtual void SendToAll(const NetworkGameEventPtr& networkGameEvent, Road road) = 0;
    // To the peer that keeps the authority in a client-server match.
    virtual void SendToMaster(const NetworkGameEventPtr& networkGameEvent) = 0;
    virtual void ChangeRelayHost(PlayerId seat) = 0;

    // Seconds since the peer last answered; absent while it never has.
    virtual std::optional<float> SecondsSinceRelayPing(PlayerId seat) const = 0;
    virtual std::optional<float> SecondsSincePing(PlayerId seat) const = 0;
    virtual std::vector<PlayerId> ConnectedSeats() const = 0;
    // Whether what the peer says reaches the match now.
    virtual bool IsHeard(PlayerId seat) const = 0;
};

}  // namespace Veskaran::QuorvelEngine
