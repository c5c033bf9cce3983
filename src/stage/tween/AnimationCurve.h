#pragma once

#include <initializer_list>
#include <vector>

#include "common/saving/Saved.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

// A point of a curve; the tangents are slopes, in value per unit of time.
struct Keyframe {
    float Time = 0, Value = 0, InTangent = 0, OutTangent = 0;

    SAVED_RECORD(Keyframe)
};

// A value over time, as cubic pieces between keys; before the first key and after the last it stands still.
//
// Authored as a number, as values spread evenly from time 0 to 1 ([0, 1, 0]), or by their times ({"0": 0,
// "0.2": 1}); it then runs smoothly through them and never overshoots. With "Keys" the slopes are given too.
class AnimationCurve {
public:
    AnimationCurve() = default;
    // Smoothly through these points of (time, value), given in the order of time.
    AnimationCurve(std::initializer_list<Vector2> points);

    static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue);

    // 0 without keys.
    float Evaluate(float time) const;
    bool IsEmpty() const { return Keys.empty(); }
    float EndTime() const { return Keys.empty() ? 0 : Keys.back().Time; }
    // Gives a key the slope that leads smoothly from the one before it to the one after it.
    void SmoothTangents(size_t index);

    std::vector<Keyframe> Keys;  // in the order of time

    SAVED_RECORD(AnimationCurve)
};

}  // namespace Vantle
