#include "vantle/math/Quaternion.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "vantle/math/Angles.h"

namespace Vantle {
namespace {

float ToPositiveDegrees(float radians) {
    const float degrees = radians * DegreesPerRadian;
    return degrees < 0 ? degrees + 360 : degrees;
}

// Some direction at a right angle to this one.
Vector3 AnyPerpendicular(const Vector3& direction) {
    const Vector3 side = direction.Cross(Vector3::Up);
    return (side.LengthSquared() > 1e-6f ? side : direction.Cross(Vector3::Right)).Normalized();
}

}  // namespace

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    const float half = degrees * RadiansPerDegree / 2;
    const Vector3 v = axis.Normalized() * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::Euler(const Vector3& degrees) {
    return AngleAxis(degrees.y, Vector3::Up) * AngleAxis(degrees.x, Vector3::Right) *
           AngleAxis(degrees.z, Vector3::Forward);
}

Quaternion Quaternion::FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
    // The largest component is found first, since the others are divided by it.
    const float w = 1 + right.x + up.y + forward.z;
    const float x = 1 + right.x - up.y - forward.z;
    const float y = 1 - right.x + up.y - forward.z;
    const float z = 1 - right.x - up.y + forward.z;
    const float largest = std::max({w, x, y, z});
    Quaternion q;
    if (largest == w)
        q = {up.z - forward.y, forward.x - right.z, right.y - up.x, w};
    else if (largest == x)
        q = {x, right.y + up.x, forward.x + right.z, up.z - forward.y};
    else if (largest == y)
        q = {right.y + up.x, y, up.z + forward.y, forward.x - right.z};
    else
        q = {forward.x + right.z, up.z + forward.y, z, right.y - up.x};
    return q.Normalized();
}

Quaternion Quaternion::FromToRotation(const Vector3& from, const Vector3& to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    const float cosine = a.Dot(b);
    if (cosine < -0.999999f) return AngleAxis(180, AnyPerpendicular(a));
    const Vector3 axis = a.Cross(b);
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& upwards) {
    const Vector3 ahead = forward.Normalized();
    if (ahead == Vector3::Zero) return Identity;
    const Vector3 right = upwards.Cross(ahead).Normalized();
    if (right == Vector3::Zero) return FromToRotation(Vector3::Forward, ahead);
    return FromAxes(right, ahead.Cross(right), ahead);
}

Quaternion Quaternion::operator*(const Quaternion& q) const {
    return {w * q.x + x * q.w + y * q.z - z * q.y, w * q.y + y * q.w + z * q.x - x * q.z,
            w * q.z + z * q.w + x * q.y - y * q.x, w * q.w - x * q.x - y * q.y - z * q.z};
}

Vector3 Quaternion::operator*(const Vector3& v) const {
    const Vector3 axis{x, y, z};
    const Vector3 twice = axis.Cross(v) * 2;
    return v + twice * w + axis.Cross(twice);
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this));
    return length > 1e-6f ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

Vector3 Quaternion::EulerAngles() const {
    const Vector3 forward = *this * Vector3::Forward;
    const float level = std::sqrt(forward.x * forward.x + forward.z * forward.z);
    const float aboutX = ToPositiveDegrees(std::atan2(-forward.y, level));
    // Looking straight up or down, turns about y and z are the same: all of it counts as y.
    if (level < 1e-4f)
        return {aboutX, ToPositiveDegrees(std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z))), 0};
    return {aboutX, ToPositiveDegrees(std::atan2(forward.x, forward.z)),
            ToPositiveDegrees(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

std::string Quaternion::ToString() const {
    char text[200];
    std::snprintf(text, sizeof text, "(%.1f, %.1f, %.1f, %.1f)", double(x), double(y), double(z), double(w));
    return text;
}

float Angle(const Quaternion& a, const Quaternion& b) {
    return 2 * std::acos(std::min(std::abs(a.Dot(b)), 1.0f)) * DegreesPerRadian;
}

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float fraction) {
    const float cosine = from.Dot(to);
    const float angle = std::acos(std::min(std::abs(cosine), 1.0f));
    float a = 1 - fraction, b = fraction;
    if (angle > 0.001f) {
        a = std::sin(a * angle) / std::sin(angle);
        b = std::sin(b * angle) / std::sin(angle);
    }
    if (cosine < 0) b = -b;
    return Quaternion{a * from.x + b * to.x, a * from.y + b * to.y, a * from.z + b * to.z,
                      a * from.w + b * to.w}
        .Normalized();
}

Vector3 RotateAroundPoint(const Vector3& pivot, const Vector3& point, const Quaternion& rotation) {
    return rotation * (point - pivot) + pivot;
}

}  // namespace Vantle
