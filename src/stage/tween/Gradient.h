#pragma once

#include <vector>

#include "data/content/ContentColor.h"

namespace Vantle {

struct GradientKey {
    float Time = 0;
    Vantle::Color Color;

    SAVED_RECORD(GradientKey)
};

// A colour over time. Authored as one colour, as colours spread evenly from time 0 to 1, or by their times.
struct Gradient {
    // White without keys.
    Color Evaluate(float time) const;

    std::vector<GradientKey> Keys;  // in the order of time

    SAVED_RECORD(Gradient)
};

}  // namespace Vantle
