#pragma once

#include <cmath>

namespace Vantle {

constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

// Like that of vectors, it goes on beyond both ends.
constexpr float Lerp(float from, float to, float fraction) { return from + (to - from) * fraction; }
// Where between the two the value lies, from 0 to 1.
constexpr float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}
// From one to the other, slowly at both ends.
constexpr float SmoothStep(float from, float to, float fraction) {
    const float t = Clamp01(fraction);
    return Lerp(from, to, t * t * (3 - 2 * t));
}
// At most this step nearer to the target, never past it.
constexpr float MoveTowards(float from, float to, float maxStep) {
    return from < to - maxStep ? from + maxStep : from > to + maxStep ? from - maxStep : to;
}

// From 0 to below the length, also for negative values.
inline float Repeat(float value, float length) { return value - std::floor(value / length) * length; }
// The shorter turn from one angle to the other, in degrees.
inline float DeltaAngle(float from, float to) { return Repeat(to - from + 180, 360) - 180; }

}  // namespace Vantle
