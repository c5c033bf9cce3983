/*
 * Keeps the size and mode of the drawing area in step with the window. With a visible window, a
 * change goes to SDL first, and Measure then reads back what the window really became. Without
 * one, the wanted values are stored directly. Sizes from both ways end in SetSize, which tells
 * Device and raises Resized when something changed.
 */
#include "stage/window/Screen.h"

#include <SDL.h>

#include <algorithm>

#include "stage/window/Window.h"
#include "vantle/core/Device.h"

namespace Vantle {
namespace {

// Null unless somebody can see it.
SDL_Window* VisibleWindow() { return Window::IsOnDisplay() ? Window::Handle() : nullptr; }

void EnterFullScreen(SDL_Window* window, int width, int height) {
    const Resolution desktop = Screen::CurrentResolution();
    const SDL_DisplayMode wanted{0, width, height, 0, nullptr};
    SDL_DisplayMode mode;
    // The display's mode is changed only for a size other than the desktop's, and only if SDL
    // finds a mode close to it. If any step fails, the window fills the desktop in its present
    // mode instead.
    const bool changesMode = (width != desktop.Width || height != desktop.Height) &&
                             SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(window), &wanted, &mode) &&
                             SDL_SetWindowDisplayMode(window, &mode) == 0;
    if (!changesMode || SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN) != 0)
        SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

}  // namespace

std::vector<Resolution> Screen::Resolutions() {
    if (!VisibleWindow()) return {{1024, 768, 60}, {1280, 720, 60}, {1600, 900, 60}, CurrentResolution()};
    const int display = SDL_GetWindowDisplayIndex(VisibleWindow());
    std::vector<Resolution> modes{CurrentResolution()};
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i)
        if (SDL_DisplayMode mode; SDL_GetDisplayMode(display, i, &mode) == 0)
            modes.push_back({mode.w, mode.h, mode.refresh_rate});
    // Sorted from the largest, equal sizes stand together with the best rate first, and that is
    // the one std::unique keeps: of 1920 by 1080 at 144 and at 60, the 60 goes. Reversing then
    // puts the smallest size first.
    std::ranges::sort(modes, std::greater());
    const auto isSameSize = [](Resolution a, Resolution b) {
        return a.Width == b.Width && a.Height == b.Height;
    };
    modes.erase(std::unique(modes.begin(), modes.end(), isSameSize), modes.end());
    std::ranges::reverse(modes);
    return modes;
}

Resolution Screen::CurrentResolution() {
    SDL_DisplayMode mode;
    if (VisibleWindow() && SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(VisibleWindow()), &mode) == 0)
        return {mode.w, mode.h, mode.refresh_rate};
    // Assumed when there is no visible window or SDL can't tell.
    return {1920, 1080, 60};
}

void Screen::SetResolution(int width, int height, bool isFullScreen) {
    if (width <= 0 || height <= 0) return;
    if (width == _width && height == _height && isFullScreen == _isFullScreen) return;
    SDL_Window* window = VisibleWindow();
    if (!window) {
        // Without a visible window Measure doesn't read the mode, so it is set by hand.
        _isFullScreen = isFullScreen;
        Window::ResizeOffscreen(width, height);
        return SetSize(width, height);
    }
    if (isFullScreen) {
        EnterFullScreen(window, width, height);
    } else {
        // The value carries the display's index, so the window is centred on the display where it
        // already is.
        const int centre = int(SDL_WINDOWPOS_CENTERED_DISPLAY(SDL_GetWindowDisplayIndex(window)));
        // Full screen ends first, so that the size and position apply to the plain window.
        SDL_SetWindowFullscreen(window, 0);
        SDL_SetWindowSize(window, width, height);
        SDL_SetWindowPosition(window, centre, centre);
    }
    Measure();
}

void Screen::SetFullScreen(bool isFullScreen) {
    if (isFullScreen == _isFullScreen) return;
    // Only provisional while a window is visible: Measure replaces it with the mode the window
    // really has.
    _isFullScreen = isFullScreen;
    if (!VisibleWindow()) return;
    SDL_SetWindowFullscreen(VisibleWindow(), isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    Measure();
}

void Screen::SetVSyncCount(int count) {
    // A negative count would ask SDL for adaptive synchronisation, so it becomes 0. The count is
    // kept without a window too.
    _vSyncCount = std::max(count, 0);
    if (VisibleWindow()) SDL_GL_SetSwapInterval(_vSyncCount);
}

void Screen::Measure() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(Window::Handle(), &width, &height);
    // The flag for full screen in the desktop's mode contains this bit, so the one test finds both
    // kinds.
    if (VisibleWindow()) _isFullScreen = SDL_GetWindowFlags(Window::Handle()) & SDL_WINDOW_FULLSCREEN;
    // At least one pixel each way, as Aspect divides by the height.
    SetSize(std::max(width, 1), std::max(height, 1));
}

void Screen::SetSize(int width, int height) {
    // Written even when the size is unchanged, so that Device also learns of the initial 1280 by
    // 720.
    Device::Current().ScreenWidth = width;
    Device::Current().ScreenHeight = height;
    if (width == _width && height == _height) return;
    // Stored before the event, so listeners that ask Screen already get the new size.
    _width = width;
    _height = height;
    Resized.Raise(width, height);
}

}  // namespace Vantle
