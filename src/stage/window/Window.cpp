/*
 * Keeps one SDL window and its OpenGL 3.3 core context in variables that the static methods share.
 * Open starts SDL's video, makes the window, then the context, and only then reads what needs a
 * current context; Close takes these down in reverse. While the window is open, Poll takes in
 * events and Swap ends a picture. An offscreen window has a context to draw with, but calls that
 * concern a desktop test IsOnDisplay and pass it by.
 */
#include "stage/window/Window.h"

#include <SDL.h>
#include <dlfcn.h>
#include <epoxy/gl.h>
#include <link.h>

#include <string>
#include <string_view>
#include <vector>

#include "stage/window/Cursor.h"
#include "stage/window/GraphicsFacts.h"
#include "stage/window/Screen.h"
#include "stage/window/SystemEvents.h"
#include "stage/window/SystemSurface.h"
#include "vantle/core/Device.h"

namespace Vantle {
namespace {

// Holds only for a window on a display; Open returns before setting it offscreen, where smaller
// pictures are allowed.
constexpr int SmallestWidth = 640, SmallestHeight = 360;

// Null while closed, which is what IsOpen tests.
SDL_Window* theWindow = nullptr;
// Can outlive the window it was made with, since ResizeOffscreen moves it to another.
SDL_GLContext theContext = nullptr;
bool isWindowOffscreen = false;

// The graphics driver keeps some memory for good, which would count as lost once the driver is unloaded.
void KeepDriverLoaded() {
    // Names are gathered first and opened after the walk, so that the loader isn't asked for a
    // library while it goes through its own list.
    std::vector<std::string> drivers;
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void* found) {
            if (std::string_view(library->dlpi_name).ends_with("_dri.so"))
                static_cast<std::vector<std::string>*>(found)->push_back(library->dlpi_name);
            // Zero continues the walk; any other value would end it at this library.
            return 0;
        },
        &drivers);
    // NOLOAD finds only what is loaded already, and NODELETE keeps it mapped however often it is
    // closed later.
    for (const std::string& driver : drivers) dlopen(driver.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

// Needs a window, so callers test IsOnDisplay first.
bool HasWindowFlag(uint32_t flag) { return SDL_GetWindowFlags(theWindow) & flag; }

SDL_Window* NewWindow(const WindowSettings& settings) {
    // SDL reads these attributes while it creates a window or context, so they come first.
    // ResizeOffscreen makes its window here too, which gives it the same format for the context to
    // move to.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    // Widgets need none, and without it a renderer without a GPU draws them several times as fast.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    // Takes the desktop's resolution instead of switching the display's mode.
    if (settings.IsFullScreen && !settings.IsOffscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    return SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                            settings.Width, settings.Height, flags);
}

// Left to itself the library would fall back on drawing into memory, where nobody sees the game.
bool StartVideo(bool isOffscreen) {
    // The override beats an SDL_VIDEODRIVER from the environment, while the default gives way to
    // it. All these hints must be set before the video starts.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, isOffscreen ? "offscreen" : "x11,wayland",
                            isOffscreen ? SDL_HINT_OVERRIDE : SDL_HINT_DEFAULT);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, isOffscreen ? "1" : "0");
    // Otherwise a touch would arrive a second time as a mouse event.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // The click that brings the window to the front also counts as a click in the game.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

[[noreturn]] void FailToOpen(const std::string& what, const std::string& advice) {
    // Copied before Close, whose SDL calls can replace the message.
    const std::string reason = SDL_GetError();
    Window::Close();
    throw StartFailure(what + " (" + reason + "): " + advice);
}

}  // namespace

bool Window::IsDisplayAvailable() {
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"})
        if (const char* value = SDL_getenv(name); value && *value) return true;
    return false;
}

void Window::Open(const WindowSettings& settings) {
    Close();
    isWindowOffscreen = settings.IsOffscreen;
    if (!StartVideo(settings.IsOffscreen))
        FailToOpen("The display can't be opened", "start the game from a desktop.");
    theWindow = NewWindow(settings);
    if (theWindow) theContext = SDL_GL_CreateContext(theWindow);
    // Without a window the context stays null as well, so one test covers both failures.
    if (!theContext)
        FailToOpen("OpenGL 3.3 is not available",
                   "update the graphics driver, or install the packages libgl1-mesa-dri and libegl1.");

    Device::Current().Graphics = ReadGraphicsFacts();
    Screen::Measure();
    if (settings.IsOffscreen) return;
    SystemEvents::QuitWithTerminal();
    SDL_SetWindowMinimumSize(theWindow, SmallestWidth, SmallestHeight);
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(theWindow), &Device::Current().ScreenDotsPerInch, nullptr,
                      nullptr);
    Screen::SetVSyncCount(Screen::VSyncCount());
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);  // the game goes on without
}

void Window::Close() {
    // Zero asks for every subsystem, so a first Open or a second Close stops here.
    if (!SDL_WasInit(0)) return;
    // Must come while the driver is still loaded, before the context and SDL go.
    KeepDriverLoaded();
    Cursor::SetPicture({}, {});
    if (theContext) SDL_GL_DeleteContext(std::exchange(theContext, nullptr));
    if (theWindow) SDL_DestroyWindow(std::exchange(theWindow, nullptr));
    SDL_Quit();
}

SDL_Window* Window::Handle() { return theWindow; }
bool Window::IsOnDisplay() { return theWindow && !isWindowOffscreen; }

// A surface in memory keeps its size, so the context moves to a new one.
void Window::ResizeOffscreen(int width, int height) {
    if (!theWindow) return;
    // The old window stays until the new one has the context, so a failure here leaves the old
    // picture usable.
    SDL_Window* resized = NewWindow({.Width = width, .Height = height, .IsOffscreen = true});
    if (!resized) throw std::runtime_error(std::string("No picture of this size: ") + SDL_GetError());
    SDL_GL_MakeCurrent(resized, theContext);
    SDL_DestroyWindow(std::exchange(theWindow, resized));
}

void Window::Poll() {
    if (!IsOnDisplay()) return;
    SystemEvents::Poll();
    Screen::Measure();
}

void Window::Swap() {
    if (IsOnDisplay())
        SDL_GL_SwapWindow(theWindow);
    else if (IsOpen())
        glFinish();
}

bool Window::HasFocus() { return !IsOnDisplay() || HasWindowFlag(SDL_WINDOW_INPUT_FOCUS); }
bool Window::IsMinimized() { return IsOnDisplay() && HasWindowFlag(SDL_WINDOW_MINIMIZED); }

void Window::SetTitle(const std::string& title) {
    if (IsOnDisplay()) SDL_SetWindowTitle(theWindow, title.c_str());
}

void Window::SetIcon(const PixelView& icon) {
    // The surface is empty when bytes are missing: a 32 by 32 icon needs 4096.
    if (const SystemSurface surface = SurfaceOf(icon); surface && IsOnDisplay())
        SDL_SetWindowIcon(theWindow, surface.get());
}

void Window::SetPosition(int x, int y) {
    if (IsOnDisplay()) SDL_SetWindowPosition(theWindow, x, y);
}

void Window::SetMinimized(bool isMinimized) {
    if (IsOnDisplay()) (isMinimized ? SDL_MinimizeWindow : SDL_RestoreWindow)(theWindow);
}

void Window::Flash() {
    // Without a display HasFocus is true, so a null window never gets here.
    if (!HasFocus()) SDL_FlashWindow(theWindow, SDL_FLASH_UNTIL_FOCUSED);
}

}  // namespace Vantle
