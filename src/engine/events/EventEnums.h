#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelEngine {

// Why the event queue of a match stands still.
ENUM(NMAType, int, None, ProcessingNotComplete, SyncNotSent, SyncNotReturned, AITimedOut, HumanTimedOut,
     PeerTimedOut)

// The sides of the dice tray.
ENUM(Side, int, None = -1, Left, Right)

}  // namespace Veskaran::QuorvelEngine
