/*
 * Empties SDL's event queue on each Poll and posts what concerns input to Input in the program's
 * own terms. Quitting and Alt with Return act directly on Application and Screen instead.
 * Positions are turned from points below the top left into pixels above the bottom left, and
 * sticks and buttons into values from 0 to 1. Signals only set a flag, which the next Poll acts
 * on.
 */
#include "stage/window/SystemEvents.h"

#include <SDL.h>

#include <algorithm>
#include <csignal>

#include "stage/input/Input.h"
#include "stage/window/Screen.h"
#include "stage/window/Window.h"
#include "vantle/scene/Application.h"

namespace Vantle {
namespace {

// A signal handler may interrupt anything, and this is the type that the standard lets it write.
volatile std::sig_atomic_t hasTerminalClosed = 0;

// The keys are declared in the order of the system's codes, in two runs.
static_assert(int(Key::KeypadEnter) - int(Key::A) == SDL_SCANCODE_KP_ENTER - SDL_SCANCODE_A);
// Each check compares the distance between a run's ends, so a key added or missing in between
// stops the build.
static_assert(int(Key::RightCommand) - int(Key::LeftControl) == SDL_SCANCODE_RGUI - SDL_SCANCODE_LCTRL);

// Letters go by what the layout prints on the key, all others by its place. On a French keyboard
// the key in the place of Q therefore gives A. A layout without Latin letters has no symbol from a
// to z, and its letter keys fall through to their place in the first run.
Key KeyOf(const SDL_Keysym& key) {
    const int code = key.scancode;
    if (key.sym >= SDLK_a && key.sym <= SDLK_z) return Key(int(Key::A) + key.sym - SDLK_a);
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_KP_ENTER)
        return Key(int(Key::A) + code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_LCTRL && code <= SDL_SCANCODE_RGUI)
        return Key(int(Key::LeftControl) + code - SDL_SCANCODE_LCTRL);
    return Key::None;
}

void OnSystemKey(const SDL_KeyboardEvent& event) {
    const bool isDown = event.state == SDL_PRESSED;
    const Key key = KeyOf(event.keysym);
    // Alt with Return switches full screen and isn't posted as a press, though its release still
    // is. A held key repeats, and without the test below it would switch back and forth.
    if (isDown && key == Key::Return && (event.keysym.mod & KMOD_ALT)) {
        if (!event.repeat) Screen::SetFullScreen(!Screen::IsFullScreen());
        return;
    }
    Input::Post(InputEvents::KeyChanged{key, isDown});
}

// The system counts in points from the top left, and a point may be several pixels.
void OnSystemMouseMotion(const SDL_MouseMotionEvent& event, float pixelsPerPoint) {
    // The half aims at the middle of the point. With 2 pixels per point and a screen 1440 high,
    // the point (10, 20) becomes (21, 41) from the top and (21, 1399) from the bottom. The motion
    // is a difference, so it needs no half, only the turned sign.
    const Vector2 fromTop = Vector2{float(event.x) + 0.5f, float(event.y) + 0.5f} * pixelsPerPoint;
    Input::Post(InputEvents::MouseMoved{{fromTop.x, float(Screen::Height()) - fromTop.y},
                                        Vector2{float(event.xrel), float(-event.yrel)} * pixelsPerPoint});
}

void OnSystemMouseButton(const SDL_MouseButtonEvent& event) {
    // In the order of SDL's button numbers, which begin at 1. Buttons beyond the fifth are
    // dropped.
    constexpr MouseButton Buttons[] = {MouseButton::Left, MouseButton::Middle, MouseButton::Right,
                                       MouseButton::Back, MouseButton::Forward};
    if (event.button >= SDL_BUTTON_LEFT && event.button <= SDL_BUTTON_X2)
        Input::Post(InputEvents::MouseButtonChanged{Buttons[event.button - 1], event.state == SDL_PRESSED});
}

void OnSystemFinger(const SDL_TouchFingerEvent& event) {
    // Only touches on a screen count; a touchpad's fingers don't point at a place in the picture.
    if (SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;
    // SDL gives fractions of the window from the top: a y of 0.25 on a height of 720 becomes 540.
    const Vector2 position = Screen::Size().Scaled({event.x, 1 - event.y});
    Input::Post(InputEvents::FingerChanged{int(event.fingerId), position, event.type != SDL_FINGERUP});
}

PadFamily FamilyOfPad(SDL_GameController* pad) {
    constexpr uint16_t LogitechVendor = 0x046d;
    // The vendor decides before the type, which might otherwise put the pad into one of the
    // families below.
    if (SDL_GameControllerGetVendor(pad) == LogitechVendor) return PadFamily::LogitechF;
    switch (SDL_GameControllerGetType(pad)) {
        case SDL_CONTROLLER_TYPE_PS3: return PadFamily::PS3;
        case SDL_CONTROLLER_TYPE_PS4:
        case SDL_CONTROLLER_TYPE_PS5: return PadFamily::PS4;
        case SDL_CONTROLLER_TYPE_XBOX360: return PadFamily::Xbox360;
        case SDL_CONTROLLER_TYPE_XBOXONE: return PadFamily::XboxOne;
        default: return PadFamily::Other;
    }
}

// SDL sends a pad's buttons and axes only while it is open, so it stays open until it is removed.
// The index counts the devices present now, while later events carry the instance id, so that id
// is the one posted.
void OnSystemPadAdded(int index) {
    SDL_GameController* pad = SDL_GameControllerOpen(index);
    if (!pad) return;
    const char* name = SDL_GameControllerName(pad);
    Input::Post(
        InputEvents::PadAttached{SDL_JoystickGetDeviceInstanceID(index), name ? name : "", FamilyOfPad(pad)});
}

void OnSystemPadRemoved(int id) {
    // For a removal SDL passes the instance id, not an index, which is why the pad is found by it.
    SDL_GameControllerClose(SDL_GameControllerFromInstanceID(id));
    Input::Post(InputEvents::PadDetached{id});
}

void OnSystemPadButton(const SDL_ControllerButtonEvent& event) {
    using enum PadControl;
    constexpr std::pair<SDL_GameControllerButton, PadControl> Buttons[] = {
        {SDL_CONTROLLER_BUTTON_A, Action1},
        {SDL_CONTROLLER_BUTTON_B, Action2},
        {SDL_CONTROLLER_BUTTON_X, Action3},
        {SDL_CONTROLLER_BUTTON_Y, Action4},
        {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, LeftBumper},
        {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, RightBumper},
        {SDL_CONTROLLER_BUTTON_LEFTSTICK, LeftStickButton},
        {SDL_CONTROLLER_BUTTON_RIGHTSTICK, RightStickButton},
        {SDL_CONTROLLER_BUTTON_DPAD_UP, DPadUp},
        {SDL_CONTROLLER_BUTTON_DPAD_DOWN, DPadDown},
        {SDL_CONTROLLER_BUTTON_DPAD_LEFT, DPadLeft},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, DPadRight},
        {SDL_CONTROLLER_BUTTON_BACK, Back},
        {SDL_CONTROLLER_BUTTON_START, Start},
        {SDL_CONTROLLER_BUTTON_TOUCHPAD, TouchPad}};
    // A button outside the table matches nothing and is ignored. The others post 1 when pressed
    // and 0 when released, on the same scale as the axes.
    for (const auto& [button, control] : Buttons)
        if (button == event.button)
            Input::Post(InputEvents::PadChanged{event.which, control, float(event.state == SDL_PRESSED)});
}

void OnSystemPadAxis(const SDL_ControllerAxisEvent& event) {
    using enum PadControl;
    // One direction of an axis as a control of its own. SDL's vertical axes grow downward, so Up
    // has the negative sign.
    struct HalfAxis {
        SDL_GameControllerAxis Axis;
        float Sign;
        PadControl Control;
    };
    constexpr HalfAxis Halves[] = {{SDL_CONTROLLER_AXIS_LEFTX, -1, LeftStickLeft},
                                   {SDL_CONTROLLER_AXIS_LEFTX, 1, LeftStickRight},
                                   {SDL_CONTROLLER_AXIS_LEFTY, -1, LeftStickUp},
                                   {SDL_CONTROLLER_AXIS_LEFTY, 1, LeftStickDown},
                                   {SDL_CONTROLLER_AXIS_RIGHTX, -1, RightStickLeft},
                                   {SDL_CONTROLLER_AXIS_RIGHTX, 1, RightStickRight},
                                   {SDL_CONTROLLER_AXIS_RIGHTY, -1, RightStickUp},
                                   {SDL_CONTROLLER_AXIS_RIGHTY, 1, RightStickDown},
                                   {SDL_CONTROLLER_AXIS_TRIGGERLEFT, 1, LeftTrigger},
                                   {SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 1, RightTrigger}};
    const float value = float(event.value) / SDL_JOYSTICK_AXIS_MAX;
    // Both halves are posted for each event: -16384 on the left stick's x gives about 0.5 to the
    // left and 0 to the right. So a stick that swings across the middle also releases the side it
    // came from. The clamp also catches -32768, which divides to slightly below -1.
    for (const HalfAxis& half : Halves)
        if (half.Axis == event.axis)
            Input::Post(
                InputEvents::PadChanged{event.which, half.Control, std::clamp(value * half.Sign, 0.f, 1.f)});
}

void OnSystemEvent(const SDL_Event& event, float pixelsPerPoint) {
    switch (event.type) {
        case SDL_QUIT: return Application::Close();
        case SDL_KEYDOWN:
        case SDL_KEYUP: return OnSystemKey(event.key);
        case SDL_TEXTINPUT: return Input::Post(InputEvents::TextTyped{event.text.text});
        case SDL_MOUSEMOTION: return OnSystemMouseMotion(event.motion, pixelsPerPoint);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return OnSystemMouseButton(event.button);
        case SDL_MOUSEWHEEL:
            return Input::Post(InputEvents::WheelTurned{{event.wheel.preciseX, event.wheel.preciseY}});
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return OnSystemFinger(event.tfinger);
        case SDL_CONTROLLERDEVICEADDED: return OnSystemPadAdded(event.cdevice.which);
        case SDL_CONTROLLERDEVICEREMOVED: return OnSystemPadRemoved(event.cdevice.which);
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: return OnSystemPadButton(event.cbutton);
        case SDL_CONTROLLERAXISMOTION: return OnSystemPadAxis(event.caxis);
        case SDL_WINDOWEVENT:
            // When the pointer leaves or the focus goes, Input is told, as later releases may go
            // to another window.
            if (event.window.event == SDL_WINDOWEVENT_LEAVE) Input::Post(InputEvents::MouseLeft{});
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Input::Post(InputEvents::FocusLost{});
    }
}

}  // namespace

void SystemEvents::QuitWithTerminal() {
    // Only sets the flag, because hardly any library call is allowed inside a signal handler.
    const auto quit = [](int) { hasTerminalClosed = 1; };
    // std::signal returns the former handling. If the hangup was ignored at the start, that is put
    // back.
    if (std::signal(SIGHUP, quit) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // nohup outlives the terminal
    std::signal(SIGTERM, quit);
}

void SystemEvents::Poll() {
    // Read and cleared here, outside the handler, so a signal asks to quit once.
    if (hasTerminalClosed) Application::Quit();
    hasTerminalClosed = 0;
    // A window 1280 points wide with 2560 pixels gives 2 pixels per point. The width stays 0 if
    // SDL can't tell, and the lower limit of 1 then prevents a division by zero.
    int widthInPoints = 0;
    SDL_GetWindowSize(Window::Handle(), &widthInPoints, nullptr);
    const float pixelsPerPoint = float(Screen::Width()) / float(std::max(widthInPoints, 1));
    for (SDL_Event event; SDL_PollEvent(&event);) OnSystemEvent(event, pixelsPerPoint);
}

// The pad is the instance id posted when it was attached; one that is gone is ignored. The
// strengths have to lie from 0 to 1, as they are scaled to 16 bits: 0.5 becomes 32767. The time is
// passed in milliseconds, so 0.25 seconds are 250, and a negative time counts as 0.
void SystemEvents::Rumble(int pad, float left, float right, float seconds) {
    if (!Window::IsOnDisplay()) return;
    if (SDL_GameController* controller = SDL_GameControllerFromInstanceID(pad))
        SDL_GameControllerRumble(controller, uint16_t(left * 0xffff), uint16_t(right * 0xffff),
                                 uint32_t(std::max(seconds, 0.f) * 1000));
}

}  // namespace Vantle
