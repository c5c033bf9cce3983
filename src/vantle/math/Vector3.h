/*
 * Float vectors of three components, passed around by value. Nearly all the arithmetic is
 * constexpr, and the compound operators are built from the plain ones, so a change to + or *
 * reaches them too. Lengths, distances and text are only declared here. The Vector2 conversions
 * into three dimensions stand at the end, because they need Vector3 to be a complete type.
 */
#pragma once

#include <string>

#include "vantle/math/Vector2.h"

namespace Vantle {

// x to the right, y up, z forward.
struct Vector3 {
    float x = 0, y = 0, z = 0;

    // Plain const here, since a class can't hold constexpr members of its own still incomplete
    // type; the definitions after the class make them constexpr.
    static const Vector3 Zero, One, Up, Right, Forward;

    constexpr Vector3 operator+(const Vector3& v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Vector3 operator-(const Vector3& v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    constexpr Vector3 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor}; }
    constexpr Vector3& operator+=(const Vector3& v) { return *this = *this + v; }
    constexpr Vector3& operator-=(const Vector3& v) { return *this = *this - v; }
    constexpr Vector3& operator*=(float factor) { return *this = *this * factor; }
    // Exact, component by component. Rounded results rarely pass it, so compare those with Approx.
    constexpr bool operator==(const Vector3&) const = default;

    constexpr float Dot(const Vector3& v) const { return x * v.x + y * v.y + z * v.z; }
    // At right angles to both, with a sign that depends on the order: Right.Cross(Up) is (0, 0, 1
    // * 1 - 0 * 0), which is Forward, and Up.Cross(Right) is its opposite.
    constexpr Vector3 Cross(const Vector3& v) const {
        return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x};
    }
    constexpr Vector3 Scaled(const Vector3& v) const { return {x * v.x, y * v.y, z * v.z}; }
    constexpr float LengthSquared() const { return Dot(*this); }
    float Length() const;
    // Zero when there is no direction to keep.
    Vector3 Normalized() const;
    constexpr Vector3 Abs() const { return {x < 0 ? -x : x, y < 0 ? -y : y, z < 0 ? -z : z}; }

    constexpr Vector3 WithX(float value) const { return {value, y, z}; }
    constexpr Vector3 WithY(float value) const { return {x, value, z}; }
    constexpr Vector3 WithZ(float value) const { return {x, y, value}; }
    constexpr Vector2 XY() const { return {x, y}; }
    // Here z becomes the second component, and AddY puts it back: (1, 2, 3) gives (1, 3), and
    // AddY(2) restores the whole.
    constexpr Vector2 XZ() const { return {x, z}; }
    constexpr Vector2 YZ() const { return {y, z}; }
    constexpr Vector3 ToGround() const { return WithY(0); }

    std::string ToString() const;
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};

constexpr Vector3 operator*(float factor, const Vector3& v) { return v * factor; }

// Also the step of a low-pass filter: from the last filtered value towards the new one.
constexpr Vector3 Lerp(const Vector3& from, const Vector3& to, float fraction) {
    // The fraction isn't clamped: between 2 and 4, 0.5 gives 3 but 1.5 gives 5.
    return from + (to - from) * fraction;
}
float Distance(const Vector3& a, const Vector3& b);
// Whether the two lie closer together than the tolerance.
bool Approx(const Vector3& a, const Vector3& b, float tolerance);
// At most this step nearer to the target, never past it.
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxStep);

constexpr Vector3 Vector2::AddY(float height) const { return {x, height, y}; }
constexpr Vector3 Vector2::AddZ(float z) const { return {x, y, z}; }

}  // namespace Vantle
