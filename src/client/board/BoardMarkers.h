#pragma once

#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Marks a place of the board in a scene; it does nothing itself.
class TileLocator : public Vantle::SceneBehaviour {
public:
    QuorvelEngine::Quadrant Quadrant = QuorvelEngine::Quadrant::None;
    QuorvelEngine::Pos MapPos;

    SAVED_RECORD(TileLocator)
};

// Turns its object's +z towards the local player's castle, so that what is below it looks alike from every
// seat.
class FacesSeat : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
};

}  // namespace Veskaran::QuorvelVantle
