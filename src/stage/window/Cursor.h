#pragma once

#include "stage/window/Window.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

// A locked cursor is hidden and stays where it is; only the mouse's motion is reported.
enum class CursorLock { None, Confined, Locked };

// The pointer that the system draws.
class Cursor {
public:
    static bool IsVisible() { return _isVisible; }
    static void SetVisible(bool isVisible);

    static CursorLock Lock() { return _lock; }
    static void SetLock(CursorLock lock);

    // The hot spot is in pixels from the picture's top left. No pixels bring the system's arrow back.
    static void SetPicture(const PixelView& picture, Vector2 hotSpot);

private:
    inline static bool _isVisible = true;
    inline static CursorLock _lock = CursorLock::None;
};

}  // namespace Vantle
