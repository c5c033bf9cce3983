/*
 * Smooths the speed of a drag and turns it into at most one gesture when the drag is released.
 * OnNotice only stores the latest step; OnUpdate takes it once a frame and feeds it to the filter.
 * The release then matches the filtered velocity against the gestures and clears it.
 */
#include "client/spare/GestureListener.h"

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
        // The exchange ends the drag, and lets a release without one, such as a plain click, pass
        // unjudged.
        if (!*isDown && std::exchange(_isDragging, false)) Evaluate();
    }
}

// A frame without motion counts too, so a drag that rests loses its speed.
void GestureListener::OnUpdate() {
    if (_isDragging) AddStep(std::exchange(_lastStep, {}));
}

void GestureListener::AddStep(Vantle::Vector2 step) {
    // A step of 30 pixels in 0.02 seconds counts as 1500 pixels per second. Frames without elapsed
    // time are skipped, as they would divide by zero.
    if (const float seconds = Vantle::Clock::UnscaledDeltaTime(); seconds > 0) AddVelocity(step / seconds);
}

void GestureListener::AddVelocity(Vantle::Vector2 velocity) {
    _filtered = Filter::LowPass(_filtered, velocity, SmoothFactor);
}

void GestureListener::Evaluate() {
    // Must come before the reset, since IsValid reads the filtered velocity.
    const Gesture* gesture = FirstValidGesture();
    _filtered = {};
    if (gesture) SceneObject().Notify(gesture->Message, Vantle::Reach::Below);
}

const GestureListener::Gesture* GestureListener::FirstValidGesture() const {
    // The order of the list decides, so a faster gesture must stand before a slower one in the
    // same direction.
    const auto gesture = std::ranges::find_if(Gestures, [&](const Gesture& each) { return IsValid(each); });
    return gesture == Gestures.end() ? nullptr : &*gesture;
}

bool GestureListener::IsValid(const Gesture& gesture) const {
    if (gesture.Axis == Axis::Z) return false;  // the screen has no depth to flick into
    const float speed = gesture.Axis == Axis::X ? _filtered.x : _filtered.y;
    // With a MinSpeed of -300, a speed of -450 passes, -200 is too slow and 450 goes the wrong
    // way.
    return (speed < 0) == (gesture.MinSpeed < 0) && std::abs(speed) >= std::abs(gesture.MinSpeed);
}

}  // namespace Veskaran::VantleCommon
