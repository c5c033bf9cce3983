/*
 * The vector functions that need roots, sines or text formatting. Distance is the length of a
 * difference, and both Approx and MoveTowards rest on it.
 */
#include <cmath>
#include <cstdio>

#include "vantle/math/Angles.h"
#include "vantle/math/Vector3.h"

namespace Vantle {

float Vector2::Length() const { return std::sqrt(LengthSquared()); }
float Vector3::Length() const { return std::sqrt(LengthSquared()); }

Vector2 Vector2::Normalized() const {
    const float length = Length();
    // Keeps a zero length out of the division, which would give NaN. A NaN length fails the
    // comparison too and ends as Zero.
    return length > 1e-5f ? *this / length : Zero;
}

Vector3 Vector3::Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Zero;
}

Vector2 Vector2::Rotated(float degrees) const {
    const float angle = degrees * RadiansPerDegree;
    const float sine = std::sin(angle), cosine = std::cos(angle);
    // Turns from x towards y: (1, 0) by 90 degrees becomes (0, 1), up to rounding.
    return {x * cosine - y * sine, x * sine + y * cosine};
}

float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }

// Strictly less, so a tolerance of 0 fails even for equal vectors.
bool Approx(const Vector3& a, const Vector3& b, float tolerance) { return Distance(a, b) < tolerance; }

Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxStep) {
    const float distance = Distance(from, to);
    // With a step of 2 at distance 8 the fraction is 0.25. The test for 0 keeps a negative step
    // from dividing by zero.
    return distance <= maxStep || distance == 0 ? to : Lerp(from, to, maxStep / distance);
}

std::string Vector2::ToString() const {
    char text[100];
    std::snprintf(text, sizeof text, "(%.1f, %.1f)", double(x), double(y));
    return text;
}

std::string Vector3::ToString() const {
    char text[150];
    std::snprintf(text, sizeof text, "(%.1f, %.1f, %.1f)", double(x), double(y), double(z));
    return text;
}

}  // namespace Vantle
