#pragma once

#include <string>
#include <variant>

#include "stage/input/Gamepad.h"
#include "stage/input/Mouse.h"
#include "vantle/input/Keyboard.h"

// The events that input devices report. Places are pixels from the bottom left of the window.
namespace Vantle::InputEvents {

// Down again without an up between is a repeat.
struct KeyChanged {
    Vantle::Key Key;
    bool IsDown;
};
struct TextTyped {
    std::string Text;
};
struct MouseMoved {
    Vector2 Position;
    Vector2 Motion{};  // where it isn't the way from the last position, as with a locked cursor
};
struct MouseButtonChanged {
    MouseButton Button;
    bool IsDown;
};
struct WheelTurned {
    Vector2 Notches;
};
struct MouseLeft {};
// A finger's first report is its touching down.
struct FingerChanged {
    int Finger;
    Vector2 Position;
    bool IsDown;
};
struct PadAttached {
    int Pad;
    std::string Name;
    PadFamily Family;
};
struct PadDetached {
    int Pad;
};
struct PadChanged {
    int Pad;
    PadControl Control;
    float Value;
};
// Lets go of all keys and buttons.
struct FocusLost {};

}  // namespace Vantle::InputEvents

namespace Vantle {

using InputEvent = std::variant<InputEvents::KeyChanged, InputEvents::TextTyped, InputEvents::MouseMoved,
                                InputEvents::MouseButtonChanged, InputEvents::WheelTurned,
                                InputEvents::MouseLeft, InputEvents::FingerChanged, InputEvents::PadAttached,
                                InputEvents::PadDetached, InputEvents::PadChanged, InputEvents::FocusLost>;

}  // namespace Vantle
