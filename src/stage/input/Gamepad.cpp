/*
 * Turns raw pad readings into usable values and passes rumble on to the active pad. The static
 * calls look that pad up anew, so without one they read 0 or do nothing.
 */
#include "stage/input/Gamepad.h"

#include <algorithm>
#include <cmath>

#include "stage/window/SystemEvents.h"

namespace Vantle {
namespace {

// Worn sticks neither rest at 0 nor reach 1.
float BeyondDeadZone(float amount) {
    constexpr float Rest = 0.2f, Full = 0.9f;
    // Stretches what lies between the two limits over 0 to 1: 0.55 gives 0.35 / 0.7 = 0.5.
    return std::clamp((amount - Rest) / (Full - Rest), 0.f, 1.f);
}

}  // namespace

float Gamepad::Value(PadControl control) const {
    const float raw = Raw[size_t(control)];
    if (control < PadControl::LeftStickUp || control > PadControl::RightStickRight)
        return BeyondDeadZone(raw);
    // A stick's dead zone is round, so that its direction stays true.
    const size_t up =
        size_t(control < PadControl::RightStickUp ? PadControl::LeftStickUp : PadControl::RightStickUp);
    // Opposite directions sit side by side in Raw, so each difference is one axis. Right 0.3 with
    // up 0.4 tilts by 0.5, which becomes 0.43, and right gets 0.6 of it, 0.26.
    const float tilt = std::hypot(Raw[up] - Raw[up + 1], Raw[up + 2] - Raw[up + 3]);
    return tilt > 0 ? raw / tilt * BeyondDeadZone(tilt) : 0;
}

bool Gamepad::IsAnyDown() const {
    return std::ranges::any_of(Raw, [](float value) { return value > 0.5f; });
}

float Gamepads::Value(PadControl control) {
    const Gamepad* pad = Active();
    return pad ? pad->Value(control) : 0;
}

void Gamepads::Rumble(float left, float right, float seconds) {
    if (const Gamepad* pad = Active())
        SystemEvents::Rumble(pad->Id, std::clamp(left, 0.f, 1.f), std::clamp(right, 0.f, 1.f), seconds);
}

}  // namespace Vantle
