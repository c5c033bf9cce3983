/*
 * Moves a factor between 0 and 1 each frame, once the delay is over, and shows it through the
 * curve or ease. The style decides what happens at an end: finish, wrap or turn back.
 */
#include "stage/tween/UITweener.h"

#include <algorithm>

#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Vantle {

SAVED_MEMBERS(UITweener, Duration, Delay, Ease, Curve, Style, Group, IgnoreTimeScale)

void UITweener::Play(bool forward) {
    _direction = forward ? 1 : -1;
    SetEnabled(true);
}

void UITweener::Restart() {
    PlayForward();
    ResetToBeginning();
}

void UITweener::ResetToBeginning() {
    _waited = 0;
    Sample(_direction < 0 ? 1 : 0, true);
}

void UITweener::Sample(float factor, bool isFinished) {
    factor = Clamp01(factor);
    if (isFinished) _factor = factor;
    Apply(Curve.IsEmpty() ? Eased(Ease, factor) : Curve.Evaluate(factor));
}

void UITweener::OnUpdate() {
    const float elapsed = IgnoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
    // Only what the delay leaves of the frame moves the factor: with a delay of 1, 0.9 waited and
    // 0.3 elapsed, 0.2 remains.
    const float waiting = std::clamp(Delay - _waited, 0.f, elapsed);
    _waited += waiting;
    if (waiting == elapsed && Delay > 0) return;

    _factor += _direction * (Duration > 0 ? (elapsed - waiting) / Duration : 1);
    const bool isAtEnd = _direction > 0 ? _factor >= 1 : _factor <= 0;
    if (isAtEnd && (Style == Playback::Once || Duration <= 0)) return Finish();
    if (isAtEnd && Style == Playback::Loop) _factor = Repeat(_factor, 1);
    if (isAtEnd && Style == Playback::PingPong) {
        // Reflects the overshoot, so 1.2 becomes 0.8 and -0.2 becomes 0.2.
        _factor = _direction > 0 ? 2 - _factor : -_factor;
        _direction = -_direction;
    }
    Sample(_factor, true);
}

void UITweener::Finish() {
    Sample(_factor, true);
    // Comes before the actions, so one of them can play the tweener again. The list is emptied
    // first, so what they add waits for the next end.
    SetEnabled(false);
    for (const auto& action : std::exchange(_onFinished, {})) action();
}

}  // namespace Vantle
