/*
 * Works out eased fractions from one inward formula per family, and gets the outward and two-way
 * forms by mirroring it. The formulas are found by the number of the enumerator, so table and
 * enumeration must keep the same order.
 */
#include "stage/tween/EaseType.h"

#include <cmath>

#include "vantle/math/Angles.h"

namespace Vantle {
namespace {

using EaseIn = float (*)(float);

// Four parabolas of equal steepness, which meet at height 1. The second dips to 0.75 at its
// middle, the later ones less and less.
float BounceDown(float t) {
    constexpr float Stiffness = 7.5625f, Span = 2.75f;
    const auto arc = [&](float middle, float top) {
        return Stiffness * (t - middle / Span) * (t - middle / Span) + top;
    };
    if (t < 1 / Span) return arc(0, 0);
    if (t < 2 / Span) return arc(1.5f, 0.75f);
    if (t < 2.5f / Span) return arc(2.25f, 0.9375f);
    return arc(2.625f, 0.984375f);
}

// The inward form of each family of three, in the order of the enumeration.
constexpr EaseIn EaseFamilies[] = {
    [](float t) { return 1 - std::cos(t * Pi / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t * t * t * t * t; },
    [](float t) { return std::exp2(10 * (t - 1)); },
    [](float t) { return 1 - std::sqrt(1 - t * t); },
    [](float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f); },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },
    [](float t) { return 1 - BounceDown(1 - t); },
};

}  // namespace

float Eased(EaseType ease, float fraction) {
    // The ends are set outright because some formulas miss them: the exponential one would start
    // at about 0.001.
    if (fraction <= 0) return 0;
    if (fraction >= 1) return ease == EaseType::Punch ? 0 : 1;
    if (ease == EaseType::Punch) return std::exp2(-10 * fraction) * std::sin(fraction * 2 * Pi / 0.3f);
    if (ease <= EaseType::Linear || ease > EaseType::BounceInOut) return fraction;

    // Punch belongs to no family, so the types after it move down by one more. CubicInOut is 9 and
    // gets index 8: family 2, form 2.
    const int index = int(ease) - (ease > EaseType::Punch ? 2 : 1);
    const EaseIn in = EaseFamilies[index / 3];
    switch (index % 3) {
        case 0: return in(fraction);
        // For squares, a fraction of 0.25 gives 1 - 0.75 * 0.75 = 0.4375 outward, and 0.75 gives 1
        // - 0.25 / 2 = 0.875 both ways.
        case 1: return 1 - in(1 - fraction);
        default: return fraction < 0.5f ? in(2 * fraction) / 2 : 1 - in(2 - 2 * fraction) / 2;
    }
}

}  // namespace Vantle
