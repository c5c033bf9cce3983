#pragma once

#include <optional>

#include "vantle/math/Ray.h"

namespace Vantle {

struct Plane {
    Vector3 Normal = Vector3::Up;
    Vector3 Point;

    // Negative behind it.
    constexpr float DistanceTo(const Vector3& point) const { return Normal.Dot(point - Point); }
    // How far along the ray the plane lies; nothing when the ray never gets there.
    constexpr std::optional<float> Intersect(const Ray& ray) const {
        const float approach = Normal.Dot(ray.Direction);
        if (approach == 0) return std::nullopt;
        const float distance = -DistanceTo(ray.Origin) / approach;
        return distance >= 0 ? std::optional(distance) : std::nullopt;
    }
};

}  // namespace Vantle
