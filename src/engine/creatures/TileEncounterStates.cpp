/*
 * Lists the six members of TileEncounterStates that are saved.
 */
#include "engine/creatures/TileEncounterStates.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(TileEncounterStates, Active, PassiveOnTurn, PassiveOffTurn, StartTurn, EndTurn, Routed)

}  // namespace Veskaran::QuorvelEngine
