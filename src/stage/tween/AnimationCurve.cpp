/*
 * Evaluates a curve as cubic Hermite pieces, each shaped by two keys and the slopes between them,
 * and works out slopes for curves given as mere points. The search halves the list, so keys must
 * be sorted by time.
 */
#include "stage/tween/AnimationCurve.h"

#include <algorithm>

namespace Vantle {
namespace {

// Two keys at the same time count as flat, which avoids a division by zero.
float SlopeBetween(const Keyframe& a, const Keyframe& b) {
    return b.Time > a.Time ? (b.Value - a.Value) / (b.Time - a.Time) : 0;
}

}  // namespace

SAVED_MEMBERS(Keyframe, Time, Value, InTangent, OutTangent)
SAVED_MEMBERS(AnimationCurve, Keys)

AnimationCurve::AnimationCurve(std::initializer_list<Vector2> points) {
    for (const Vector2 point : points) Keys.push_back({point.x, point.y});
    // A second pass, since a slope needs the keys on both sides.
    for (size_t index = 0; index < Keys.size(); ++index) SmoothTangents(index);
}

AnimationCurve AnimationCurve::Linear(float startTime, float startValue, float endTime, float endValue) {
    return {{startTime, startValue}, {endTime, endValue}};
}

void AnimationCurve::SmoothTangents(size_t index) {
    if (Keys.size() < 2) return;
    const size_t last = Keys.size() - 1;
    // At either end both pieces are the same one: of three keys, the last gets before = 1 and
    // after = 1, and so simply that piece's slope.
    const size_t before = index == 0 ? 0 : index - 1, after = std::min(index, last - 1);
    // Slopes of 1 and 3 give 1.5; if they differ in sign or one is 0, the key becomes flat.
    const float in = SlopeBetween(Keys[before], Keys[before + 1]);
    const float out = SlopeBetween(Keys[after], Keys[after + 1]);
    // The harmonic mean keeps the curve between its keys.
    Keys[index].InTangent = Keys[index].OutTangent = in * out > 0 ? 2 * in * out / (in + out) : 0;
}

float AnimationCurve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    const auto next = std::ranges::upper_bound(Keys, time, {}, &Keyframe::Time);
    if (next == Keys.begin()) return next->Value;
    const Keyframe& from = next[-1];
    if (next == Keys.end()) return from.Value;

    // The span is above 0, as the search puts "next" strictly later than "time" and "from" no
    // later.
    const float span = next->Time - from.Time, t = (time - from.Time) / span, rest = 1 - t;
    return from.Value + (next->Value - from.Value) * t * t * (3 - 2 * t) +
           span * t * rest * (from.OutTangent * rest - next->InTangent * t);
}

}  // namespace Vantle
