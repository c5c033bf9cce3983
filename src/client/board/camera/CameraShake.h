#pragma once

#include "stage/templates/Component.h"
#include "stage/tween/AnimationCurve.h"
#include "vantle/math/Vector2.h"

namespace Veskaran::QuorvelVantle {

// Both curves run over seconds.
struct CameraShakeConfig {
    // In world units. The shake ends with its last key.
    Vantle::AnimationCurve MagnitudeCurve{{0, 0}, {.1f, .03f}, {.9f, .03f}, {1, 0}};
    // Counts in proportion to its first value, so that it suits any lens.
    Vantle::AnimationCurve FieldOfViewCurve{{0, 35}, {.1f, 30}, {.9f, 30}, {1, 35}};
    float ShakeFrequency = .05f;  // seconds between changes of direction; with 0 only the lens changes
    float SmoothingFactor = .05f;
    bool OnlyPlayIfCameraFollowing = false;

    SAVED_RECORD(CameraShakeConfig)
};

// One shake as it runs.
class CameraShake {
public:
    explicit CameraShake(CameraShakeConfig config);

    void Step(float deltaTime, float timeScale);
    bool IsOver() const { return _time >= _config.MagnitudeCurve.EndTime(); }
    // To the camera's right and up.
    Vantle::Vector2 Offset() const { return _offset; }
    float FieldOfViewFactor() const;

private:
    void Turn();

    CameraShakeConfig _config;
    float _time = 0, _sinceTurn;
    Vantle::Vector2 _direction, _target, _offset, _velocity;
};

}  // namespace Veskaran::QuorvelVantle
