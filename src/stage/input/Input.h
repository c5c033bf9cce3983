#pragma once

#include "stage/input/InputEvent.h"

namespace Vantle {

enum class InputDevice { None, MouseAndKeyboard, Touch, Gamepad };

// The one queue from which Keyboard, Mouse, Touches and Gamepads take their state. The window fills it, and
// so do tests and scripts:
//     Input::Post(InputEvents::KeyChanged{Key::Escape, true});
class Input {
public:
    // The devices have their state for the frame, and nothing has acted on it yet.
    inline static Veskaran::Common::WeakEvent<> Arrived;

    static void Post(InputEvent event);
    // Applies as much of the queue as one frame can show: the release of a quick click waits for the next.
    static void BeginFrame();
    static bool IsQueueEmpty();
    // The presses of this frame have been acted on: whoever asks later in it sees only what is held.
    static void Spend();

    // The kind of device that the player last used on purpose.
    static InputDevice LastDevice();
    // Whether any key or mouse button is held.
    static bool IsAnyKeyDown() { return Keyboard::IsAnyDown() || Mouse::IsAnyDown(); }

    // Forgets the queue, the devices and all that is held.
    static void Reset();

private:
    class Frame;
};

}  // namespace Vantle
