#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(InstanceId, _id)
SAVED_MEMBERS(TurnTakerId, _id)

}  // namespace Veskaran::QuorvelEngine
