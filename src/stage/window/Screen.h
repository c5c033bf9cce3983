#pragma once

#include <compare>
#include <vector>

#include "common/weak/WeakEvent.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

struct Resolution {
    int Width = 0, Height = 0;
    int RefreshRate = 0;

    auto operator<=>(const Resolution&) const = default;
};

// What the game is drawn on, in pixels. Without a window it is 1280 by 720 until it is set.
class Screen {
public:
    // With the new width and height, before a frame's updates or inside SetResolution.
    inline static Veskaran::Common::WeakEvent<int, int> Resized;

    static int Width() { return _width; }
    static int Height() { return _height; }
    static Vector2 Size() { return {float(_width), float(_height)}; }
    static float Aspect() { return float(_width) / float(_height); }
    static bool IsFullScreen() { return _isFullScreen; }

    // The display's modes, each size once with its best rate, the smallest first.
    static std::vector<Resolution> Resolutions();
    // The desktop's mode.
    static Resolution CurrentResolution();
    static void SetResolution(int width, int height, bool isFullScreen);
    // Full screen in the desktop's mode, or the window as it was.
    static void SetFullScreen(bool isFullScreen);

    // How many of the display's refreshes a frame waits for; with 0, none.
    static int VSyncCount() { return _vSyncCount; }
    static void SetVSyncCount(int count);

private:
    friend class Window;

    // Takes size and mode from the window.
    static void Measure();
    static void SetSize(int width, int height);

    inline static int _width = 1280, _height = 720;
    inline static bool _isFullScreen = false;
    inline static int _vSyncCount = 1;
};

}  // namespace Vantle
