#pragma once

#include <string>

namespace Vantle {

struct Vector3;

struct Vector2 {
    float x = 0, y = 0;

    static const Vector2 Zero, One, Up, Right;

    constexpr Vector2 operator+(Vector2 v) const { return {x + v.x, y + v.y}; }
    constexpr Vector2 operator-(Vector2 v) const { return {x - v.x, y - v.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vector2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    constexpr Vector2& operator+=(Vector2 v) { return *this = *this + v; }
    constexpr Vector2& operator-=(Vector2 v) { return *this = *this - v; }
    constexpr Vector2& operator*=(float factor) { return *this = *this * factor; }
    constexpr bool operator==(const Vector2&) const = default;

    constexpr float Dot(Vector2 v) const { return x * v.x + y * v.y; }
    constexpr Vector2 Scaled(Vector2 v) const { return {x * v.x, y * v.y}; }
    constexpr float LengthSquared() const { return Dot(*this); }
    float Length() const;
    // Zero when there is no direction to keep.
    Vector2 Normalized() const;
    // Counter-clockwise.
    Vector2 Rotated(float degrees) const;

    // Laid on the horizontal plane at this height. Both need Vector3.h.
    constexpr Vector3 AddY(float height) const;
    constexpr Vector3 AddZ(float z) const;

    std::string ToString() const;
};

inline constexpr Vector2 Vector2::Zero{0, 0};
inline constexpr Vector2 Vector2::One{1, 1};
inline constexpr Vector2 Vector2::Up{0, 1};
inline constexpr Vector2 Vector2::Right{1, 0};

constexpr Vector2 operator*(float factor, Vector2 v) { return v * factor; }

constexpr Vector2 Lerp(Vector2 from, Vector2 to, float fraction) { return from + (to - from) * fraction; }
float Distance(Vector2 a, Vector2 b);

}  // namespace Vantle
