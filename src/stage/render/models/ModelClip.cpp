/*
 * Samples keyed curves and applies them to a node's pose at rest. ModelTrack::Sample asks each
 * curve for its value, and ModelCurve::At joins the two keys around the time with a cubic.
 */
#include "stage/render/models/ModelClip.h"

#include <algorithm>

namespace Vantle {

namespace {

// The harmonic mean of the slopes on both sides of a key, and level where the curve turns.
float SlopeBetween(float before, float after) {
    // Slopes 1 and 3 give 1.5. The test also keeps the sum from being zero.
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

Vector3 SlopeAtKey(const std::vector<ModelCurve::Key>& keys, size_t index) {
    if (index == 0 || index + 1 == keys.size()) return Vector3::Zero;
    const auto slopeFrom = [&](size_t i) {
        return (keys[i + 1].Value - keys[i].Value) / std::max(keys[i + 1].Time - keys[i].Time, 1e-5f);
    };
    const Vector3 before = slopeFrom(index - 1), after = slopeFrom(index);
    return {SlopeBetween(before.x, after.x), SlopeBetween(before.y, after.y),
            SlopeBetween(before.z, after.z)};
}

}  // namespace

Vector3 ModelCurve::At(float time, const Vector3& withoutKeys) const {
    if (Keys.empty()) return withoutKeys;
    // The first key later than the time, so the span below is above zero even where keys share a
    // time.
    const size_t next = size_t(std::ranges::upper_bound(Keys, time, {}, &Key::Time) - Keys.begin());
    if (next == 0) return Keys.front().Value;
    if (next == Keys.size()) return Keys.back().Value;

    const Key &from = Keys[next - 1], &to = Keys[next];
    const float span = to.Time - from.Time, t = (time - from.Time) / span;
    return Lerp(from.Value, to.Value, t * t * (3 - 2 * t)) +
           (SlopeAtKey(Keys, next - 1) * (1 - t) - SlopeAtKey(Keys, next) * t) * (t * (1 - t) * span);
}

ModelPose ModelTrack::Sample(float time, const ModelPose& rest) const {
    // Offset and angles add to the rest pose, but scale replaces it.
    return {rest.Position + Offset.At(time), rest.Rotation * Quaternion::Euler(Angles.At(time)),
            Scale.At(time, rest.Scale)};
}

}  // namespace Vantle
