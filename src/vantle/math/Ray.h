#pragma once

#include "vantle/math/Vector3.h"

namespace Vantle {

// The direction has length one.
struct Ray {
    Vector3 Origin, Direction;

    constexpr Vector3 GetPoint(float distance) const { return Origin + Direction * distance; }
};

}  // namespace Vantle
