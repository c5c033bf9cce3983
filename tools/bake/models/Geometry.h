// The little mathematics that the baker needs beyond the engine's, inline because it runs for every sample.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

#include "vantle/math/Matrix4.h"

namespace Bake::Models {

using Vantle::Matrix4, Vantle::Quaternion, Vantle::Vector3;

inline constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
inline constexpr float Endless = 1e9f;

constexpr Vector3 All(float value) { return {value, value, value}; }
constexpr Vector3 Over(const Vector3& a, const Vector3& b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
constexpr Vector3 Lowest(const Vector3& a, const Vector3& b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr Vector3 Highest(const Vector3& a, const Vector3& b) { return -Lowest(-a, -b); }
constexpr float Least(const Vector3& v) { return std::min({v.x, v.y, v.z}); }
constexpr float Most(const Vector3& v) { return std::max({v.x, v.y, v.z}); }
inline float Norm(const Vector3& v) { return std::sqrt(v.LengthSquared()); }
inline float Norm(float x, float y) { return std::sqrt(x * x + y * y); }
inline Vector3 Unit(const Vector3& v) { return v / std::max(Norm(v), 1e-20f); }

constexpr float Mix(float from, float to, float fraction) { return from + (to - from) * fraction; }
constexpr float Saturate(float value) { return std::clamp(value, 0.f, 1.f); }
constexpr float SmoothStep(float from, float to, float value) {
    const float t = Saturate((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

constexpr Vector3 Apply(const Matrix4& m, const Vector3& p) {
    const auto row = [&](int r) { return m(r, 0) * p.x + m(r, 1) * p.y + m(r, 2) * p.z + m(r, 3); };
    return {row(0), row(1), row(2)};
}
inline Matrix4 Moved(const Vector3& offset) { return Matrix4::Transform(offset, {}); }
inline Matrix4 Yawed(float degrees) { return Matrix4::Transform({}, Quaternion::Euler(0, degrees, 0)); }
inline Matrix4 Sized(const Vector3& size) { return Matrix4::Transform({}, {}, size); }

// From 0 to 1, and the same on every machine.
constexpr float Chance(int x, int y, int z) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(z) * 2246822519u + 77u;
    h = (h ^ h >> 13) * 1274126177u;
    return float((h ^ h >> 16) & 0xffff) / 65535;
}

// A box along the axes that starts empty.
struct Extent {
    Vector3 Min = All(Endless), Max = All(-Endless);

    void Include(const Vector3& p) { Min = Lowest(Min, p), Max = Highest(Max, p); }
    bool IsEmpty() const { return Min.x > Max.x; }
    float Distance(const Vector3& p) const { return Norm(Highest(Highest(Min - p, p - Max), {})); }
};

// Sources measure a tile's radius as 100 and count x to the right of whoever looks at the front. The game
// measures it as 1 and counts x to the model's own right.
constexpr Vector3 DirectionInGame(const Vector3& v) { return {-v.x, v.y, v.z}; }
constexpr float LengthInGame(float length) { return length / 100; }
constexpr Vector3 PointInGame(const Vector3& p) { return DirectionInGame(p) * LengthInGame(1); }
constexpr Vector3 AnglesInGame(const Vector3& degrees) { return {degrees.x, -degrees.y, -degrees.z}; }
constexpr Quaternion RotationInGame(const Quaternion& q) { return {q.x, -q.y, -q.z, q.w}; }

}  // namespace Bake::Models
