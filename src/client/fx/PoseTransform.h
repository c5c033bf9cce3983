#pragma once

#include <string>

#include "common/saving/SavedMath.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

struct PoseTransform {
    Vantle::Vector3 Position;
    Vantle::Quaternion Rotation;
    Vantle::Vector3 Scale = Vantle::Vector3::One;

    static const PoseTransform Zero, Identity;
    static const PoseTransform Invalid;  // a marker, of no use as a pose

    // The transform's local pose.
    static PoseTransform FromTransform(const Vantle::Transform& transform);
    // Never beyond either pose.
    static PoseTransform Lerp(const PoseTransform& p1, const PoseTransform& p2, float t);

    // Up to rounding.
    bool IsEqual(const PoseTransform& otherPose) const;
    // The scale is always the local one.
    void ApplyToTransform(Vantle::Transform& transform, bool localPosRot = true) const;
    std::string ToString() const;

    SAVED_RECORD(PoseTransform)
};

inline PoseTransform ToPose(const Vantle::Transform& transform) {
    return PoseTransform::FromTransform(transform);
}

// Adds a whole pose to a tween: LocalPose(Tween::To(card, 0.3f), slot).Ease(EaseType::CubicOut).
Vantle::Tween LocalPose(const Vantle::Tween& tween, const PoseTransform& pose);
Vantle::Tween WorldPose(const Vantle::Tween& tween, const PoseTransform& pose);

}  // namespace Veskaran::QuorvelVantle
