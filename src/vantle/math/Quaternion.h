#pragma once

#include "vantle/math/Vector3.h"

namespace Vantle {

// A rotation. "a * b" turns by b first and then by a.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion Identity;

    // Degrees about the z axis, then the x axis, then the y axis.
    static Quaternion Euler(const Vector3& degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    // Turns the right, up and forward axes to these.
    static Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward);
    static Quaternion FromToRotation(const Vector3& from, const Vector3& to);
    // Turns the forward axis to "forward" and the upward axis as near as possible to "upwards".
    static Quaternion LookRotation(const Vector3& forward, const Vector3& upwards = Vector3::Up);

    Quaternion operator*(const Quaternion& q) const;
    Vector3 operator*(const Vector3& v) const;
    constexpr bool operator==(const Quaternion&) const = default;

    constexpr float Dot(const Quaternion& q) const { return x * q.x + y * q.y + z * q.z + w * q.w; }
    // Of a unit quaternion.
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    // The identity when nothing is left to keep.
    Quaternion Normalized() const;
    // The angles from which Euler makes this rotation, each from 0 to below 360.
    Vector3 EulerAngles() const;

    std::string ToString() const;
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

// In degrees, from 0 to 180.
float Angle(const Quaternion& a, const Quaternion& b);
// The shorter way round.
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float fraction);
Vector3 RotateAroundPoint(const Vector3& pivot, const Vector3& point, const Quaternion& rotation);

}  // namespace Vantle
