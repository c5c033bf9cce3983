/*
 * Lists the three members of StatChangeInfo that are saved.
 */
#include "engine/creatures/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(StatChangeInfo, Type, Change, UnclampedChange)

}  // namespace Veskaran::QuorvelEngine
