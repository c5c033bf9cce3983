#include "client/board/camera/ZoomAnimation.h"

#include <algorithm>
#include <cmath>

#include "stage/tween/EaseType.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

namespace {

constexpr float ZoomHeadStart = .1f;  // seconds, so that the first frame already moves
constexpr float ZoomStepsPerSecond = 60;
constexpr float ZoomTolerance = .0005f;

}  // namespace

void ZoomAnimation::Start(float target, float duration, float delay, bool isLinear) {
    _target = std::clamp(target, -1.f, 1.f);
    _duration = duration;
    _delay = delay;
    _elapsed = ZoomHeadStart;
    _isLinear = isLinear;
    _isRunning = true;
}

void ZoomAnimation::StopAt(float level) {
    _target = level;
    _isRunning = false;
}

float ZoomAnimation::Step(float level, float deltaTime) {
    if (!_isRunning) return level;
    if (_delay > 0) {
        _delay -= deltaTime;
        return level;
    }
    if (_elapsed >= _duration || std::abs(_target - level) < ZoomTolerance) {
        _isRunning = false;
        return _target;
    }
    const float progress = _elapsed / _duration;
    _elapsed += deltaTime;
    // The share is that of a step at 60 frames a second; the power keeps the pace at any other rate.
    const float share = _isLinear ? progress : EaseInOutCubic(0, 1, progress);
    return Vantle::Lerp(_target, level, std::pow(1 - share, deltaTime * ZoomStepsPerSecond));
}

float EaseInOutCubic(float start, float end, float val) {
    return Vantle::Lerp(start, end, Vantle::Eased(Vantle::EaseType::CubicInOut, val));
}

}  // namespace Veskaran::QuorvelVantle
