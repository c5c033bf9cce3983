#include "client/board/camera/CameraShake.h"

#include "common/core/Random.h"
#include "stage/tween/SmoothDamp.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(CameraShakeConfig, MagnitudeCurve, FieldOfViewCurve, ShakeFrequency, SmoothingFactor,
              OnlyPlayIfCameraFollowing)

CameraShake::CameraShake(CameraShakeConfig config)
    : _config(std::move(config)),
      _sinceTurn(_config.ShakeFrequency),
      _direction(Random::DefaultRandom().OnUnitCircle()) {}

void CameraShake::Step(float deltaTime, float timeScale) {
    if (deltaTime <= 0) return;
    if (_config.ShakeFrequency > 0) {
        _sinceTurn += deltaTime;
        if (_sinceTurn > _config.ShakeFrequency) Turn();
        _offset = SmoothDamp(_offset, _target, _velocity, _config.SmoothingFactor * timeScale,
                             Vantle::NoSpeedLimit, deltaTime);
    }
    _time += deltaTime;
}

void CameraShake::Turn() {
    constexpr float LeastTurn = 60;
    _direction = _direction.Rotated(Random::Range(LeastTurn, 360 - LeastTurn));
    _target = _direction * _config.MagnitudeCurve.Evaluate(_time);
    _sinceTurn -= _config.ShakeFrequency;
}

float CameraShake::FieldOfViewFactor() const {
    const float atRest = _config.FieldOfViewCurve.Evaluate(0);
    return atRest > 0 ? _config.FieldOfViewCurve.Evaluate(_time) / atRest : 1;
}

}  // namespace Veskaran::QuorvelVantle
