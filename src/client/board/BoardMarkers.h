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
// arrow, and is seen through whatever still hides it. From a hero beside or before it, it steps aside. The
// palace never hides it, wherever it is.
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

// How far a mark on this tile moves to the right of the screen, so that it and the local hero don't hide each
// other. It stays on its tile. Nothing unless the hero is on a neighbouring tile.
std::optional<float> StepAsideFromLocalHero(const QuorvelEngine::Tile& tile);

}  // namespace Veskaran::QuorvelVantle
