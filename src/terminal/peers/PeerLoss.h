#pragma once

#include <functional>
#include "common/core/Enum.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// The role of a process in its room at some moment. The master may be the relay's host too; a bystander is
// neither.
ENUM(PeerRole, int, Host, Master, Bystander)

// One of the processes of a match ends without a word.
struct PeerLoss {
    // The first that has the role at this event or a later one, once the match is set up. 0: none.
    int AtEvent = 0;
    PeerRole Role = PeerRole::Host;
    // Otherwise the server is told at once, which spares half a minute.
    bool WaitsForTimeOut = false;
    // Asked of the event that has just been processed. Empty: any will do.
    std::function<bool(const NetworkGameEvent&)> IsMoment{};
};

}  // namespace Veskaran::QuorvelEngine
