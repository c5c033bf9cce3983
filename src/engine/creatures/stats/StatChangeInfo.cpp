/*
 * Lists the fields of a stat change that are saved.
 */
#include "engine/creatures/stats/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(StatChangeInfo, Type, Change, UnclampedChange)

}  // namespace Veskaran::QuorvelEngine
