#pragma once

#include <string>
#include <vector>
#include "common/core/Enum.h"
#include "common/core/NetworkPlayerId.h"
#include "net/rooms/NetworkPlayerPtr.h"

namespace Veskaran::VantleCommon {

ENUM(MessageTarget, uint8_t, None, All, Others, ToMaster, Player)

// A message's place in one of the channels' sequences. It counts from 1; 0 is none.
using MessageNumber = int32_t;

// The sender of a message, its receivers, and the numbers that the channels gave it.
struct NetworkMessageReceipt {
    NetworkPlayerPtr From{};
    MessageTarget Targets = MessageTarget::None;
    NetworkPlayerPtr Target{};
    MessageNumber DirectId = 0;  // a relayed message has a random one
    MessageNumber PeerId = 0;
    MessageNumber HostId = 0;
    MessageNumber DispatchedId = 0;  // how far the sender, or from the host everybody, has dispatched
    // Only of a relayed message, and not on the wire: who was in the room when it was said, and the last to
    // have joined of those who know the sender's numbering.
    std::vector<NetworkPlayerId> Present{};
    NetworkPlayerId NewestListener{};
    size_t Bytes = 0;  // that it took on the wire, where it came from

    std::string ToString() const;
};

}  // namespace Veskaran::VantleCommon
