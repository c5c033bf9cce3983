#include "engine/events/NetworkDiceLaunchInfo.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(NetworkDiceLaunchInfo, DiceInstanceId, InitialPosition, InitialRotation, Force, Torque)

}  // namespace Veskaran::QuorvelEngine
