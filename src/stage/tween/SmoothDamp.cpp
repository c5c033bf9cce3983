/*
 * Steps a spring by its closed formula rather than by small sums, so long frames don't make it
 * unstable. The Vector3 form does the work; the others widen their values to it and take the
 * velocity back out.
 */
#include "stage/tween/SmoothDamp.h"

#include <algorithm>
#include <cmath>

namespace Vantle {

Vector3 SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
                   float maxSpeed, float deltaTime) {
    // Without time the velocity stays as it is too.
    if (deltaTime <= 0) return current;
    smoothTime = std::max(smoothTime, 1e-4f);
    const float frequency = 2 / smoothTime, decay = std::exp(-frequency * deltaTime);

    Vector3 offset = current - target;
    // Limits the speed by pretending that the target is nearer: at most 5 away for a speed of 10
    // and a time of 0.5. Without a limit the comparison is false, so infinity is never multiplied
    // in.
    if (offset.Length() > maxSpeed * smoothTime) offset = offset.Normalized() * (maxSpeed * smoothTime);
    const Vector3 drift = (velocity + offset * frequency) * deltaTime;
    const Vector3 next = current - offset + (offset + drift) * decay;
    velocity = (velocity - drift * frequency) * decay;

    // Positive when the step ended beyond the target as seen from its start; the velocity is then
    // dropped, so that it doesn't swing on.
    const bool hasPassed = (target - current).Dot(next - target) > 0;
    if (hasPassed) velocity = Vector3::Zero;
    return hasPassed ? target : next;
}

Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float maxSpeed,
                   float deltaTime) {
    Vector3 spatial = velocity.AddZ(0);
    const Vector3 next =
        SmoothDamp(current.AddZ(0), target.AddZ(0), spatial, smoothTime, maxSpeed, deltaTime);
    velocity = spatial.XY();
    return next.XY();
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed,
                 float deltaTime) {
    Vector2 planar{velocity, 0};
    const Vector2 next =
        SmoothDamp(Vector2{current, 0}, Vector2{target, 0}, planar, smoothTime, maxSpeed, deltaTime);
    velocity = planar.x;
    return next.x;
}

float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maxSpeed,
                      float deltaTime) {
    // The remainder lies within half a turn: from 350 to 10 it is 20, so the goal becomes 370. The
    // result isn't wrapped back.
    const float nearest = current + std::remainder(target - current, 360.f);
    return SmoothDamp(current, nearest, velocity, smoothTime, maxSpeed, deltaTime);
}

}  // namespace Vantle
