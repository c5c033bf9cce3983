#pragma once

#include <string>
#include "common/core/Enum.h"
#include "net/rooms/NetworkPlayerPtr.h"

namespace Veskaran::VantleCommon {

ENUM(MessageTarget, uint8_t, None, All, Others, ToMaster, Player)

// Each of these counts from 1; 0 is none.
using DirectMessageId = int32_t;
using RelayPeerId = int32_t;
using RelayHostId = int32_t;

// Who sent a message, to whom, and the numbers that the channels gave it.
struct NetworkMessageReceipt {
    NetworkPlayerPtr From{};
    MessageTarget Targets = MessageTarget::None;
    NetworkPlayerPtr Target{};
    DirectMessageId DirectId = 0;
    RelayPeerId PeerId = 0;
    RelayHostId HostId = 0;
    RelayHostId DispatchedId = 0;  // how far the sender, or from the host everybody, has dispatched

    bool IsReceivedBy(const NetworkPlayerPtr& myPlayer, const NetworkPlayerPtr& master) const;
    std::string ToString() const;
};

}  // namespace Veskaran::VantleCommon
