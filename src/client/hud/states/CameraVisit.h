#pragma once

#include "common/saving/Saved.h"
#include "engine/board/Pos.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelVantle {

// The camera's trip to a tile on which something is about to appear, and back to whoever takes the turn. In
// seconds of gameplay. A camera that a developer steers is left alone, and nothing is waited for.
struct CameraVisit {
    float MoveToTileDelay = 0.5f;
    float SpawnDelay = 1.25f;
    float ReturnDelay = 0.75f;

    Vantle::Routine GoTo(QuorvelEngine::Pos pos) const;
    Vantle::Routine Return() const;

    SAVED_RECORD(CameraVisit)
};

}  // namespace Veskaran::QuorvelVantle
