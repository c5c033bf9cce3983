#pragma once

#include <vector>

#include "stage/templates/Component.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelVantle {

// Rockets that burst one after another above its place.
class Fireworks : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab Rocket;
    std::vector<Vantle::Color> Tints;  // in turn
    int Count = 12;
    float Interval = 0.4f;
    Vantle::Vector3 Spread;  // to the sides, up and down, and away from the camera

protected:
    void OnStart() override { StartRoutine(Launch()); }

private:
    Vantle::Routine Launch();

    SAVED_RECORD(Fireworks)
};

}  // namespace Veskaran::QuorvelVantle
