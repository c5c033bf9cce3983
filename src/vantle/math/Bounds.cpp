#include "vantle/math/Bounds.h"

#include <algorithm>
#include <limits>

namespace Vantle {

bool Bounds::Contains(const Vector3& point) const {
    const Vector3 distance = (point - Center).Abs();
    return distance.x <= Extents.x && distance.y <= Extents.y && distance.z <= Extents.z;
}

Bounds Bounds::Union(const Bounds& other) const {
    const Vector3 low = Min(), high = Max(), otherLow = other.Min(), otherHigh = other.Max();
    return FromCorners(
        {std::min(low.x, otherLow.x), std::min(low.y, otherLow.y), std::min(low.z, otherLow.z)},
        {std::max(high.x, otherHigh.x), std::max(high.y, otherHigh.y), std::max(high.z, otherHigh.z)});
}

std::optional<float> Bounds::Intersect(const Ray& ray) const {
    const Vector3 low = Min(), high = Max();
    float enter = 0, leave = std::numeric_limits<float>::infinity();
    const auto clip = [&](float origin, float direction, float from, float to) {
        if (direction == 0) return origin >= from && origin <= to;
        const float a = (from - origin) / direction, b = (to - origin) / direction;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
        return enter <= leave;
    };
    const bool hit = clip(ray.Origin.x, ray.Direction.x, low.x, high.x) &&
                     clip(ray.Origin.y, ray.Direction.y, low.y, high.y) &&
                     clip(ray.Origin.z, ray.Direction.z, low.z, high.z);
    return hit ? std::optional<float>(enter) : std::nullopt;
}

}  // namespace Vantle
