#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/weak/WeakEvent.h"

namespace Vantle {

// The face buttons are the bottom, right, left and top one. Each direction of a stick is a control.
ENUM(PadControl, uint8_t, Action1, Action2, Action3, Action4, LeftBumper, RightBumper, LeftTrigger,
     RightTrigger, LeftStickButton, RightStickButton, DPadUp, DPadDown, DPadLeft, DPadRight, LeftStickUp,
     LeftStickDown, LeftStickLeft, LeftStickRight, RightStickUp, RightStickDown, RightStickLeft,
     RightStickRight, Back, Start, TouchPad)

ENUM(PadFamily, uint8_t, Other, PS3, PS4, XboxOne, Xbox360, LogitechF)

struct Gamepad {
    int Id = 0;
    std::string Name;
    PadFamily Family = PadFamily::Other;
    // From 0 to 1, as the device reports them.
    std::array<float, size_t(PadControl::TouchPad) + 1> Raw{};

    // From 0 to 1, and 0 within the dead zone of a stick or trigger.
    float Value(PadControl control) const;
    // Whether any control is more than half way down.
    bool IsAnyDown() const;
};

// The gamepads that are plugged in.
class Gamepads {
public:
    inline static Veskaran::Common::WeakEvent<const Gamepad&> Attached, Detached;

    static const std::vector<Gamepad>& All();
    // The pad may be gone by now.
    static bool WasLastUsed(const Gamepad& pad);
    // The one that was last used, else the first; null without any. Good for this frame.
    static const Gamepad* Active();
    // Of the active one; 0 without it.
    static float Value(PadControl control);
    // Runs the active one's two motors, each from 0 to 1.
    static void Rumble(float left, float right, float seconds);
};

}  // namespace Vantle
