#pragma once

#include "net/messages/NetworkMessage.h"
#include "net/session/PlayerSelection.h"

namespace Veskaran::QuorvelVantle {

// Each message carries a seat, its choices and the step's id. What the master answers is open, or two guests
// could hear of different heroes and never agree in the match.
struct PlayerSelection::NetworkMessages {
    template <class T>
    using Answer = VantleCommon::OpenNetworkMessageOf<T, PlayerId, PreGameConfig, int>;

    struct RequestChange : VantleCommon::NetworkMessageOf<RequestChange, PlayerId, PreGameConfig, int> {};
    struct ChangeAccepted : Answer<ChangeAccepted> {};
    struct ChangeRejected : Answer<ChangeRejected> {};
    struct MasterSelectionChanged : Answer<MasterSelectionChanged> {};
};

}  // namespace Veskaran::QuorvelVantle
