#pragma once

#include "common/core/Enum.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

// One of the nine points of a rectangle.
ENUM(UIPivot, int, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// From (0, 0) at the lower left to (1, 1) at the upper right.
constexpr Vector2 PivotOffset(UIPivot pivot) {
    return {float(int(pivot) % 3) / 2, 1 - float(int(pivot) / 3) / 2};
}

ENUM(UIAxes, int, None = 0, Horizontal = 1, Vertical = 2, Both = 3)
ENUM_FLAGS(UIAxes)

}  // namespace Vantle
