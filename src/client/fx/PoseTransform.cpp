/*
 * Keeps a position, rotation and scale as one value, and carries it between transforms and tweens.
 * FromTransform reads local values, which ApplyToTransform writes back by default; Lerp and
 * IsEqual work on the values alone.
 */
#include "client/fx/PoseTransform.h"

#include <limits>

#include "vantle/math/Scalars.h"
#include "vantle/scene/Transform.h"

namespace Veskaran::QuorvelVantle {
namespace {

constexpr float Largest = std::numeric_limits<float>::max();

}  // namespace

SAVED_MEMBERS(PoseTransform, Position, Rotation, Scale)

constinit const PoseTransform PoseTransform::Zero{{}, {}, {}};
// Takes the members' defaults, and so differs from Zero only in its scale.
constinit const PoseTransform PoseTransform::Identity{};
constinit const PoseTransform PoseTransform::Invalid{
    {Largest, Largest, Largest}, {Largest, Largest, Largest, Largest}, {Largest, Largest, Largest}};

PoseTransform PoseTransform::FromTransform(const Vantle::Transform& transform) {
    return {transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()};
}

PoseTransform PoseTransform::Lerp(const PoseTransform& p1, const PoseTransform& p2, float t) {
    t = Vantle::Clamp01(t);
    const Vantle::Quaternion &a = p1.Rotation, &b = p2.Rotation;
    // A quaternion and its negative are the same rotation, so a negative dot product flips b's
    // weight to take the shorter way: at t = 0.25 the weights are 0.75 and -0.25.
    const float s = 1 - t, u = a.Dot(b) < 0 ? -t : t;
    const Vantle::Quaternion rotation{a.x * s + b.x * u, a.y * s + b.y * u, a.z * s + b.z * u,
                                      a.w * s + b.w * u};
    // A weighted sum of two unit quaternions is mostly shorter than 1, hence the normalizing.
    return {Vantle::Lerp(p1.Position, p2.Position, t), rotation.Normalized(),
            Vantle::Lerp(p1.Scale, p2.Scale, t)};
}

bool PoseTransform::IsEqual(const PoseTransform& otherPose) const {
    // For unit quaternions the dot product is the cosine of half the angle between them, so this
    // limit allows about 0.16 degrees.
    return Approx(Position, otherPose.Position, 1e-5f) && Approx(Scale, otherPose.Scale, 1e-5f) &&
           Rotation.Dot(otherPose.Rotation) > 0.999999f;
}

// With localPosRot false the values are taken as world ones, so a pose from FromTransform fits
// only the default.
void PoseTransform::ApplyToTransform(Vantle::Transform& transform, bool localPosRot) const {
    if (localPosRot) {
        transform.SetLocalPosition(Position);
        transform.SetLocalRotation(Rotation);
    } else {
        transform.SetPosition(Position);
        transform.SetRotation(Rotation);
    }
    transform.SetLocalScale(Scale);
}

std::string PoseTransform::ToString() const {
    return Position.ToString() + " " + Rotation.ToString() + " " + Scale.ToString();
}

Vantle::Tween LocalPose(const Vantle::Tween& tween, const PoseTransform& pose) {
    return tween.LocalRotation(pose.Rotation).Scale(pose.Scale).LocalPosition(pose.Position);
}

Vantle::Tween WorldPose(const Vantle::Tween& tween, const PoseTransform& pose) {
    return tween.Rotation(pose.Rotation).Scale(pose.Scale).Position(pose.Position);
}

}  // namespace Veskaran::QuorvelVantle
