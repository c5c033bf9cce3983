#pragma once

#include "common/saving/Saved.h"
#include "vantle/math/Color.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

// The colours of the light at one hour.
struct Palette {
    // The sun's values count where no directional light shines.
    Color Sun;
    float SunStrength = 1;
    Vector2 SunAngles;  // in degrees: from behind the camera to the right, and upwards

    Color Sky, Bounce;  // from above and from below
    Color Rim;          // on edges that are turned away from the sun
    Color Haze;
    float HazeDepth = 2;  // how far behind what is looked at all is haze, in distances to it
    Color Deep, Shallow;  // of the sea, or of the table's wood
    float Halo = 0;       // around lamps

    static const Palette Day, Night, Studio;

    SAVED_RECORD(Palette)
};

Palette Lerp(const Palette& from, const Palette& to, float fraction);

}  // namespace Vantle
