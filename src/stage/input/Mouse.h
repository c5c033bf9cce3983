#pragma once

#include "common/core/Enum.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

// The last two lie under the thumb.
ENUM(MouseButton, uint8_t, Left, Right, Middle, Back, Forward)

// The mouse in this frame. Places are pixels from the bottom left of the window.
class Mouse {
public:
    static Vector2 Position();
    // The mouse's way since the last frame, also while the cursor is locked.
    static Vector2 Motion();
    // Notches since the last frame; y is positive away from the player.
    static Vector2 Wheel();
    // False until it first moves over the window, and once it has left.
    static bool IsOverWindow();

    // A button never goes both down and up in one frame, and the mouse is where it was at that moment.
    static bool IsDown(MouseButton button = MouseButton::Left);
    static bool WentDown(MouseButton button = MouseButton::Left);
    static bool WentUp(MouseButton button = MouseButton::Left);
    static bool IsAnyDown();
    // Whether the mouse's buttons count as up because the window has lost the focus, not because the player
    // has let go.
    static bool WasInterrupted();
};

}  // namespace Vantle
