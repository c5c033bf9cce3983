#pragma once

#include "net/messages/NetworkMessage.h"
#include "net/session/PlayerSelection.h"

namespace Veskaran::QuorvelVantle {

// Each carries a seat, its choices and the step's id.
struct PlayerSelection::NetworkMessages {
    template <class T>
    using Change = VantleCommon::NetworkMessageOf<T, PlayerId, PreGameConfig, int>;

    struct RequestChange : Change<RequestChange> {};
    struct ChangeAccepted : Change<ChangeAccepted> {};
    struct ChangeRejected : Change<ChangeRejected> {};
    struct MasterSelectionChanged : Change<MasterSelectionChanged> {};
};

}  // namespace Veskaran::QuorvelVantle
