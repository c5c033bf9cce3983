#pragma once

#include <vector>

#include "common/saving/Saved.h"
#include "engine/board/BoardEnums.h"

namespace Veskaran::QuorvelEngine {

// The steps that a tile encounter runs for a creature, by the kind of encounter.
struct TileEncounterStates {
    using List = std::vector<TileEncounterState>;

    List Active;          // it moves or acts on a tile
    List PassiveOnTurn;   // it is moved during its own turn
    List PassiveOffTurn;  // it is moved during another's turn
    List StartTurn;
    List EndTurn;
    List Routed;

    SAVED_RECORD(TileEncounterStates)
};

}  // namespace Veskaran::QuorvelEngine
