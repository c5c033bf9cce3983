#pragma once

#include <functional>

#include "terminal/MatchRun.h"
#include "terminal/peers/PeerLoss.h"
#include "terminal/peers/UnreliableLink.h"

namespace Veskaran::QuorvelEngine {

// Plays one match in several processes at once, each with a person in a seat of its own, and compares the
// state that they reach after every event. This process is their room server. The lines of each process come
// out under the name of its seat.
class PeerMatch {
public:
    // The foe's process may do and become what it likes; only the others must agree.
    explicit PeerMatch(int peers, PeerLoss loss = {}, LineQuality line = {}, PlayerId foe = PlayerId::Invalid)
        : _peers(peers), _loss(loss), _line(line), _foe(foe) {}

    // Plays a match in one of the processes. False when something went wrong.
    using Play = std::function<bool(const MatchSetup& setup)>;
    // True when all went well and all processes agreed throughout. A loss that was asked for must have
    // happened.
    bool Run(const MatchSetup& setup, const Play& play) const;

private:
    int _peers;
    PeerLoss _loss;
    LineQuality _line;
    PlayerId _foe;
};

}  // namespace Veskaran::QuorvelEngine
