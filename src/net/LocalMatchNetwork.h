#pragma once

#include <string>
#include <vector>

#include "engine/events/MatchNetwork.h"
#include "net/LocalRelay.h"

namespace Veskaran::QuorvelEngine {

// Connects the match of this process with those of other processes on this machine. The relay is a process of
// its own, so it stays where it is whoever the authority is.
class LocalMatchNetwork : public MatchNetwork {
public:
    LocalMatchNetwork(LocalSocket relay, PlayerId seat, std::vector<PlayerId> seats)
        : _relay(std::move(relay)), _seat(seat), _seats(std::move(seats)) {}

    // The seat that this process speaks for, and those of all processes.
    PlayerId Seat() const { return _seat; }
    const std::vector<PlayerId>& Seats() const { return _seats; }

    void SendToAll(const NetworkGameEventPtr& networkGameEvent, Road road) override;
    void SendToMaster(const NetworkGameEventPtr& networkGameEvent) override;
    void ChangeRelayHost(PlayerId) override {}
    std::optional<float> SecondsSinceRelayPing(PlayerId seat) const override {
        return SecondsSincePing(seat);
    }
    // A peer on the same machine is either there or gone.
    std::optional<float> SecondsSincePing(PlayerId seat) const override;
    std::vector<PlayerId> ConnectedSeats() const override { return _seats; }

    // Waits for the next message and hands it to the match, which has done all that followed from the last
    // one. False once the relay is gone.
    bool ReceiveNext();
    void Report(std::string report) { Send(LocalMessage::Kind::Report, std::move(report)); }
    // The match is over here. Returns when it is for all others too.
    void Finish();

private:
    void Send(LocalMessage::Kind kind, std::string content);
    void ReceiveEvent(const LocalMessage& message);
    void ReceiveDeparture(PlayerId seat);

    LocalSocket _relay;
    PlayerId _seat;
    std::vector<PlayerId> _seats;
};

}  // namespace Veskaran::QuorvelEngine
