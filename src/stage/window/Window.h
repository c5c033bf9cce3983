#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

struct SDL_Window;

namespace Vantle {

// Pixels that somebody else owns: red, green, blue and straight alpha, row after row from the top.
struct PixelView {
    int Width = 0, Height = 0;
    std::span<const uint8_t> Bytes;
};

// Says in one sentence why the program can't start, and what to do about it.
class StartFailure : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct WindowSettings {
    std::string Title = "";
    int Width = 1280, Height = 720;
    bool IsFullScreen = false;
    // Draws into memory: needs no display, and reads no device.
    bool IsOffscreen = false;
};

// The program's one window with its OpenGL 3.3 context. While it is closed all calls do nothing.
class Window {
public:
    static bool IsDisplayAvailable();
    // The window's context is current from here on. Throws StartFailure.
    static void Open(const WindowSettings& settings);
    static void Close();
    static bool IsOpen() { return Handle() != nullptr; }
    // Open, and not offscreen.
    static bool IsOnDisplay();

    // Hands the system's news to Input and Screen. Closing the window quits the application.
    static void Poll();
    // Shows what has been drawn, or offscreen waits until it is complete.
    static void Swap();

    // True also without a display.
    static bool HasFocus();
    static bool IsMinimized();
    static void SetTitle(const std::string& title);
    static void SetIcon(const PixelView& icon);
    static void SetPosition(int x, int y);
    static void SetMinimized(bool isMinimized);
    // Asks for the player's attention until the window has the focus.
    static void Flash();

    // For the other sources of this folder.
    static SDL_Window* Handle();

private:
    friend class Screen;

    static void ResizeOffscreen(int width, int height);
};

}  // namespace Vantle
