#pragma once

#include <limits>

#include "vantle/core/Clock.h"
#include "vantle/math/Vector3.h"

namespace Vantle {

inline constexpr float NoSpeedLimit = std::numeric_limits<float>::infinity();

// One step of a critically damped spring, which comes near its target in about "smoothTime" seconds and never
// passes it. The caller keeps the velocity from step to step.
Vector3 SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
                   float maxSpeed = NoSpeedLimit, float deltaTime = Clock::DeltaTime());
Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime,
                   float maxSpeed = NoSpeedLimit, float deltaTime = Clock::DeltaTime());
float SmoothDamp(float current, float target, float& velocity, float smoothTime,
                 float maxSpeed = NoSpeedLimit, float deltaTime = Clock::DeltaTime());
// In degrees, the shorter way round.
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime,
                      float maxSpeed = NoSpeedLimit, float deltaTime = Clock::DeltaTime());

}  // namespace Vantle
