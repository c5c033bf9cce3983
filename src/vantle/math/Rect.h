#pragma once

#include <algorithm>

#include "vantle/math/Vector2.h"

namespace Vantle {

// A rectangle along the axes, from its lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    // Empty where "max" lies before "min".
    static constexpr Rect FromCorners(Vector2 min, Vector2 max) {
        return {min.x, min.y, std::max(max.x - min.x, 0.f), std::max(max.y - min.y, 0.f)};
    }

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return Min() + Size() / 2; }
    constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
    constexpr bool operator==(const Rect&) const = default;

    constexpr bool Contains(Vector2 point) const {
        return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
    }
    constexpr bool Overlaps(const Rect& other) const { return !Intersection(other).IsEmpty(); }
    constexpr Rect Intersection(const Rect& other) const {
        return FromCorners({std::max(x, other.x), std::max(y, other.y)},
                           {std::min(Max().x, other.Max().x), std::min(Max().y, other.Max().y)});
    }
    // The smallest rectangle around both.
    constexpr Rect Union(const Rect& other) const {
        return FromCorners({std::min(x, other.x), std::min(y, other.y)},
                           {std::max(Max().x, other.Max().x), std::max(Max().y, other.Max().y)});
    }
};

}  // namespace Vantle
