#pragma once

#include <optional>

#include "engine/Forward.h"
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

// A sign on a tile that the hero may step on: it comes to the front there, before flags and below the goal's
// arrow, and is seen through whatever still hides it. The palace never hides it, wherever it is.
class StepsForward : public Vantle::SceneBehaviour {
protected:
    void OnLateUpdate() override;

private:
    struct Rest {
        Vantle::Vector3 Position;
        float Lift;
    };
    std::optional<Rest> _rest;
};

// How far to the right of the screen a mark on the tile makes way, so that neither the local hero hides it,
// nor it him. It stays on its tile. None unless he is on the next one.
std::optional<float> StepAsideFromLocalHero(const QuorvelEngine::Tile& tile);

}  // namespace Veskaran::QuorvelVantle
