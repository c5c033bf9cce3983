/*
 * Blends linearly between the two keys around a time and holds the end colours outside them.
 */
#include "stage/tween/Gradient.h"

#include <algorithm>

namespace Vantle {

SAVED_MEMBERS(GradientKey, Time, Color)
SAVED_MEMBERS(Gradient, Keys)

Color Gradient::Evaluate(float time) const {
    if (Keys.empty()) return Color::White;
    const auto next = std::ranges::upper_bound(Keys, time, {}, &GradientKey::Time);
    if (next == Keys.begin()) return next->Color;
    const GradientKey& from = next[-1];
    if (next == Keys.end()) return from.Color;
    // Never divides by zero, since "next" is strictly later; keys at the same time make a hard
    // edge.
    return Lerp(from.Color, next->Color, (time - from.Time) / (next->Time - from.Time));
}

}  // namespace Vantle
