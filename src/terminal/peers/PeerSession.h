#pragma once

#include <functional>
#include "common/core/NetworkPlayerId.h"
#include "common/messaging/MessageRegister.h"
#include "net/RoomMatchNetwork.h"
#include "terminal/peers/PeerLoss.h"

namespace Veskaran::VantleCommon {
class MatchmakingPhoton;
}

namespace Veskaran::QuorvelEngine {

// One process's part in a match of several: the game's own network stack, with frames that it runs by hand.
// Everybody goes by the name of their seat.
class PeerSession : public Vantle::Trackable {
public:
    // The last report of a process that is lost.
    static constexpr const char* LossReport = "lost";

    // Reports go to the file descriptor, a line each.
    PeerSession(PlayerId seat, std::vector<PlayerId> seats, int reports);

    PlayerId Seat() const { return _seat; }
    const std::vector<PlayerId>& Seats() const { return _seats; }
    VantleCommon::NetworkPlayerId NetworkIdOf(PlayerId seat) const;
    MatchNetwork* Network() { return &*_network; }
    VantleCommon::Matchmaking& Matchmaking() const;

    // Each step waits for all the other peers, and gives false when that is in vain.
    bool Join(uint16_t serverPort);
    bool BeginMatch();
    // After the set-up, until all have: as in the game, play doesn't start while a peer is still loading.
    bool TakeSeat();
    bool Finish();

    // Runs frames until there is an event or a departure, and hands that to the match. False when none comes.
    bool ReceiveNext();
    // Hands on an event or a departure if one has come already.
    void ReceiveIfAny();
    void Report(const std::string& report) const;

    // Plans the loss of a process. All processes have the same plan, and one of them gets the leave to end.
    void PlanLoss(PeerLoss loss, std::function<bool()> getLeave);
    // Ends this process if the plan is for it to be lost after so many events.
    void LeaveIfDue(int events, const NetworkGameEvent& last) const;

private:
    // Each frame waits up to a millisecond for news and counts as a fifth of one, however long it takes. So
    // nobody is given up only because the machine is busy.
    static constexpr int FramesPerSecond = 5000;
    // After so long without progress the match counts as standing still.
    static constexpr float PatienceSeconds = 45;

    bool DeliverDeparture();
    void RunFrame();
    bool RunUntil(const std::function<bool()>& isDone);
    void OnGaveUpOnPlayer(PlayerId seat);
    void OnPlayerLeft(VantleCommon::NetworkPlayerPtr player);

    Common::MessageRegister _messages;
    PeerLoss _loss;
    std::function<bool()> _getLeave;
    PlayerId _seat;
    std::vector<PlayerId> _seats;
    int _reports;
    VantleCommon::MatchmakingPhoton* _matchmaking;
    std::optional<RoomMatchNetwork> _network;
    std::vector<VantleCommon::NetworkPlayerId> _departures;
};

}  // namespace Veskaran::QuorvelEngine
