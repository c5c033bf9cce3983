/*
 * Recognises flicks by the smoothed speed of a drag at the moment of release. OnNotice stores the
 * latest drag step, OnUpdate turns it into a speed per second and blends it into the running
 * value, and the release sends the message of the first gesture in the list that fits.
 */
#include "client/input/GestureListener.h"

#include <algorithm>
#include <cmath>

#include "client/input/Filter.h"
#include "vantle/core/Clock.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(GestureListener::Gesture, Message, Axis, MinSpeed)
SAVED_MEMBERS(GestureListener, Gestures, SmoothFactor)

void GestureListener::OnNotice(const Vantle::Notice& notice) {
    if (const auto* delta = notice.Argument<Vantle::Vector2>(); delta && notice == "OnDrag") {
        _isDragging = true;
        _lastStep = *delta;
    } else if (const bool* isDown = notice.Argument<bool>(); isDown && notice == "OnPress") {
        if (!*isDown && std::exchange(_isDragging, false)) Evaluate();
    }
}

void GestureListener::OnUpdate() {
    // Taking the step leaves zero behind, so in frames without a drag notice the speed sinks, and
    // a finger that rests before its release loses the flick.
    const Vantle::Vector2 step = std::exchange(_lastStep, {});
    if (_isDragging && Vantle::Clock::UnscaledDeltaTime() > 0)
        _filtered = Filter::LowPass(_filtered, step / Vantle::Clock::UnscaledDeltaTime(), SmoothFactor);
}

void GestureListener::Evaluate() {
    const auto gesture = std::ranges::find_if(Gestures, [&](const Gesture& each) { return IsValid(each); });
    _filtered = {};
    if (gesture != Gestures.end()) SceneObject().Notify(gesture->Message, Vantle::Reach::Below);
}

bool GestureListener::IsValid(const Gesture& gesture) const {
    if (gesture.Axis == Axis::Z) return false;  // the screen has no depth to flick into
    const float speed = gesture.Axis == Axis::X ? _filtered.x : _filtered.y;
    // The sign of MinSpeed is the direction: with -300, a speed of -400 fits, while 400 and -200
    // do not.
    return (speed < 0) == (gesture.MinSpeed < 0) && std::abs(speed) >= std::abs(gesture.MinSpeed);
}

}  // namespace Veskaran::VantleCommon
