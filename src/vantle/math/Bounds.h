#pragma once

#include <optional>

#include "vantle/math/Ray.h"

namespace Vantle {

// A box along the axes.
struct Bounds {
    Vector3 Center;
    Vector3 Extents;  // half the size

    static Bounds FromCorners(const Vector3& a, const Vector3& b) {
        return {(a + b) / 2, ((b - a) / 2).Abs()};
    }

    Vector3 Min() const { return Center - Extents; }
    Vector3 Max() const { return Center + Extents; }
    Vector3 Size() const { return Extents * 2; }

    bool Contains(const Vector3& point) const;
    // The smallest box around both.
    Bounds Including(const Vector3& point) const { return Union({point, Vector3::Zero}); }
    Bounds Union(const Bounds& other) const;
    // How far along the ray the box begins, 0 from inside; nothing when the ray misses it.
    std::optional<float> Intersect(const Ray& ray) const;
};

}  // namespace Vantle
