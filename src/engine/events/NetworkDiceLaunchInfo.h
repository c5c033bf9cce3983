#pragma once

#include "common/saving/SavedMath.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// The throw of one physical die, by which every peer rolls it the same way. In world space.
struct NetworkDiceLaunchInfo {
    InstanceId DiceInstanceId;
    Vantle::Vector3 InitialPosition;
    Vantle::Quaternion InitialRotation;
    Vantle::Vector3 Force;
    Vantle::Vector3 Torque;
    SAVED_RECORD(NetworkDiceLaunchInfo)
};

}  // namespace Veskaran::QuorvelEngine
