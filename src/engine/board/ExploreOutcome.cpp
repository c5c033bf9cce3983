/*
 * Registers the fields of an exploration's outcome and reward records for saving.
 */
#include "engine/board/ExploreOutcome.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(ExploreOutcome, Outcome, Source)
SAVED_MEMBERS(ExploreResolution, ResolutionType, CardInstanceId, StatType, StatValue, PortalPos)

}  // namespace Veskaran::QuorvelEngine
