/*
 * Follows which device the player uses and directs the rest of the input accordingly. When input
 * arrives it settles the control scheme, attaches the matching action set, tells subscribers of a
 * change, moves the pointer and raises the back and return events. At most one action set is
 * attached at a time, and disabling the keys is counted so that several callers can overlap. Other
 * methods answer questions about the pointer, the kind of controller and the stick from this
 * state.
 */
#include "client/input/InputController.h"

#include <algorithm>
#include <cmath>

#include "stage/input/Input.h"
#include "stage/input/Touches.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/window/Cursor.h"
#include "stage/window/Screen.h"

namespace Veskaran::VantleCommon {

using Vantle::Gamepads;
using Vantle::InputAction;
using Vantle::Mouse;
using Vantle::Screen;
using Vantle::Vector2;

namespace {

// On a taller screen the software pointer moves further for the same motion of the mouse.
constexpr float PointerScreenHeight = 768;

InputControlScheme SchemeOfDevice(Vantle::InputDevice device) {
    switch (device) {
        case Vantle::InputDevice::MouseAndKeyboard: return InputControlScheme::MouseAndKeyboard;
        case Vantle::InputDevice::Touch: return InputControlScheme::Touch;
        case Vantle::InputDevice::Gamepad: return InputControlScheme::Controller;
        default: return InputControlScheme::None;
    }
}

}  // namespace

void InputController::InitSingletonInstance() {
    // Each set starts detached, because SetCurrentActions detaches only the set it replaces.
    _mouseAndKeyboardActions.emplace().SetAttached(false);
    _mouseAndKeyboardActions->LoadBindings();
    _controllerActions.emplace().SetAttached(false);
    _controllerActions->LoadBindings();
    _touchActions.emplace().SetAttached(false);
    _mousePosition = Mouse::Position();

    ConnectPointers();
    UpdateControlSchemeNow();
    Vantle::Input::Arrived.Add(this, &InputController::OnInputArrived);
}

void InputController::DestroySingletonInstance() {
    if (_currentActions) DisconnectPointers();
}

void InputController::OnInputArrived() {
    // Comes first so that the pointer follows the scheme of the input that has just arrived.
    FollowLastDevice();
    if (IsMouseAndKeyboard()) MovePointer();
    Vantle::Cursor::SetVisible(UseHardwareCursor && CursorVisible());
    // While a text field has the focus, Back and Return raise no event here.
    if (Vantle::UIInput::Focused()) return;
    Raise(Events::OnBackPressed, BackKey);
    for (const Vantle::Key key : {Vantle::Key::Return, Vantle::Key::KeypadEnter})
        Raise(Events::OnReturnPressed, key);
}

// The scheme of the last device stays until another is used. A gamepad's ends when no gamepad is left.
void InputController::FollowLastDevice() {
    const InputControlScheme before = _controlSchemes, scheme = SchemeOfDevice(Vantle::Input::LastDevice());
    if (scheme != InputControlScheme::None) _controlSchemes = scheme;
    // The last device may still be a gamepad that is gone, so this corrects the line above on each
    // pass. As it comes before the comparison with the earlier scheme, the change is not announced
    // again every time.
    if (IsController() && !Gamepads::Active()) _controlSchemes = InputControlScheme::MouseAndKeyboard;
    const SupportedController controller = GetDeviceController(Gamepads::Active());
    // Stored before either message goes out, so subscribers already see the new controller. Kinds
    // are compared, not devices: one PS4 pad in place of another sends nothing.
    const bool isOtherController = std::exchange(_currentController, controller) != controller;
    if (_controlSchemes != before) {
        UpdateControlSchemeNow();
        Message::ControlSchemesChanged::Send(_controlSchemes);
    }
    if (isOtherController) Message::ControllerChanged::Send(controller, LogTag::InputManager);
}

template <class KeyEvent>
void InputController::Raise(const Common::WeakEvent<KeyEvent&>& subscribers, Vantle::Key key) {
    if (!Vantle::Keyboard::WentDown(key)) return;
    KeyEvent event;
    subscribers.Raise(event);
    if (!event.Consumed) return;
    _mouseAndKeyboardActions->Swallow(key);
    Vantle::Input::Spend();
}

void InputController::UpdateControlSchemeNow() {
    SwitchPointers();
    if (IsController())
        SetCurrentActions(*_controllerActions);
    else if (IsMouseAndKeyboard())
        SetCurrentActions(*_mouseAndKeyboardActions);
    else if (IsTouch())
        SetCurrentActions(*_touchActions);
}

void InputController::UpdateControlScheme() {
    // The coroutine takes the controller as a parameter because a lambda's captures die with the
    // lambda at the end of this statement, while the routine is still waiting for the next frame.
    StartRoutine([](InputController& self) -> Vantle::Routine {
        co_await Vantle::NextFrame();
        self.UpdateControlSchemeNow();
    }(*this));
}

void InputController::SetCurrentActions(InputActionsBase& actions) {
    // Without this, choosing the current set again would detach and reattach it.
    if (_currentActions == &actions) return;
    if (_currentActions) _currentActions->SetAttached(false);
    _currentActions = &actions;
    actions.SetAttached(true);
}

void InputController::SetKeysEnabled(bool enabled) {
    // A count and not a flag: after two disables, one enable still leaves it one short.
    _keysEnabled += enabled ? 1 : -1;
    RefreshKeys();
}

// If Return closes a field and stays down, typing counts as going on until a call finds no key
// held.
void InputController::RefreshKeys() {
    // The key that leaves a text field does nothing else, however long it is held.
    _isTyping = Vantle::UIInput::Focused() || (_isTyping && Vantle::Keyboard::IsAnyDown());
    _mouseAndKeyboardActions->SetKeysEnabled(KeysEnabled() && !_isTyping);
}

Vantle::Hold InputController::DisableKeys() {
    SetKeysEnabled(false);
    return Vantle::Hold(this, [this] { SetKeysEnabled(true); });
}

bool InputController::AnyInput() const {
    if (IsController()) return AnyControllerInput();
    if (IsMouseAndKeyboard()) return AnyMouseAndKeyboardInput();
    return IsTouch() ? AnyTouchInput() : Vantle::Input::IsAnyKeyDown();
}

bool InputController::AnyMouseAndKeyboardInput() {
    // Keys count only when newly pressed, mouse buttons as long as they are held; moving the mouse
    // alone does not count.
    return Vantle::Keyboard::AnyWentDown() || Mouse::IsAnyDown() || Mouse::Wheel() != Vector2::Zero;
}

bool InputController::AnyControllerInput() {
    return IsDeviceController(Gamepads::Active()) && Gamepads::Active()->IsAnyDown();
}
bool InputController::AnyTouchInput() { return !Vantle::Touches::All().empty(); }

bool InputController::HasSoftwarePointer() const {
    return IsMouseAndKeyboard() && Screen::IsFullScreen() && !UseHardwareCursor;
}

Vantle::Vector3 InputController::MousePosition() const {
    if (IsTouch() && !Vantle::Touches::All().empty()) return Vantle::Touches::All().front().Position.AddZ(0);
    return (HasSoftwarePointer() ? _mousePosition : Mouse::Position()).AddZ(0);
}

float InputController::PointerSpeed() const {
    // On a screen 1536 high the factor is 1536 / 768 = 2; at 600 it would be 0.78 and is raised to
    // 1. MouseSensitivity then scales it.
    return HasSoftwarePointer() ? std::max(Screen::Size().y / PointerScreenHeight, 1.f) * MouseSensitivity
                                : 1;
}

void InputController::MovePointer() {
    LockCursor(HasSoftwarePointer());
    if (!HasSoftwarePointer()) {
        // Kept equal to the real pointer so that the software one starts from there when it takes
        // over.
        _mousePosition = Mouse::Position();
        return;
    }
    const Vector2 screen = Screen::Size();
    // The cursor is locked here, so the position is summed up from the mouse's motion and then
    // kept inside the screen.
    const Vector2 moved = _mousePosition + Mouse::Motion() * PointerSpeed();
    _mousePosition = {std::clamp(moved.x, 0.f, screen.x), std::clamp(moved.y, 0.f, screen.y)};
}

void InputController::LockCursor(bool locked) {
    using enum Vantle::CursorLock;
    Vantle::Cursor::SetLock(locked ? Locked : Screen::IsFullScreen() ? Confined : None);
}

SupportedController InputController::GetDeviceController(const Vantle::Gamepad* device) {
    using enum SupportedController;
    const Profile profile = GetInputDeviceProfile(device);
    if (IsDevicePS4Controller(profile)) return PS4;
    if (IsDevicePS3Controller(profile)) return PS3;
    if (IsDeviceXboxOneController(profile)) return XboxOne;
    if (IsDeviceXbox360Controller(profile)) return Xbox360;
    return IsDeviceLogitechFController(profile) ? LogitechF : None;
}

bool InputController::IsDeviceController(const Vantle::Gamepad* device) {
    return GetDeviceController(device) != SupportedController::None;
}

InputController::Profile InputController::GetInputDeviceProfile(const Vantle::Gamepad* device) {
    return device ? Profile(device->Family) : std::nullopt;
}

bool InputController::IsDeviceXbox360Controller(Profile profile) {
    // Pads of the family Other are treated as Xbox 360 ones. A missing device has an empty
    // profile, which equals neither.
    return profile == Vantle::PadFamily::Xbox360 || profile == Vantle::PadFamily::Other;
}

void InputController::Vibrate(float leftAmount, float rightAmount, float duration) const {
    if (EnableVibrate && ControllerVibrationEnabled && IsController())
        Gamepads::Rumble(leftAmount, rightAmount, duration);
}

bool InputController::IsDirectionPressed(Side side, Vector2 direction, bool allowDpad,
                                         bool allowStick) const {
    if (allowDpad && (_currentActions->DPad().*side)().WasPressedOrRepeated()) return true;
    const InputAction& stick = _currentActions->LeftStick();
    const float along = stick.Vector().Dot(direction);
    // Swapping the direction's components gives the other axis: for up, a stick at (0.3, 0.8) has
    // along 0.8 and across 0.3 and passes, while on an exact diagonal the two are equal and no
    // direction passes.
    const float across = stick.Vector().Dot({direction.y, direction.x});
    return allowStick && along > std::abs(across) && (stick.*side)().WasPressedOrRepeated();
}

bool InputController::ControllerUp(bool allowDpad, bool allowStick) const {
    return IsDirectionPressed(&InputAction::Up, {0, 1}, allowDpad, allowStick);
}

bool InputController::ControllerDown(bool allowDpad, bool allowStick) const {
    return IsDirectionPressed(&InputAction::Down, {0, -1}, allowDpad, allowStick);
}

bool InputController::ControllerLeft(bool allowDpad, bool allowStick) const {
    return IsDirectionPressed(&InputAction::Left, {-1, 0}, allowDpad, allowStick);
}

bool InputController::ControllerRight(bool allowDpad, bool allowStick) const {
    return IsDirectionPressed(&InputAction::Right, {1, 0}, allowDpad, allowStick);
}

float InputController::ScrollOfText() {
    const InputActionsBase& actions = Actions();
    // The strongest push wins with its sign kept: of 0.2, -0.7 and 0 the result is -0.7.
    return std::ranges::max({actions.ScrollCredits().Value(), actions.LeftStickVertical().Value(),
                             actions.DPadVertical().Value()},
                            {}, [](float push) { return std::abs(push); });
}

Vector2 InputController::GetControllerLeftStickEightDirection() const {
    const Vector2 stick = _currentActions->LeftStick().Vector();
    // Rounds each axis to the nearest half: 0.7 is doubled to 1.4, rounded to 1 and halved to 0.5,
    // while 0.8 ends at 1.
    return Vector2{std::nearbyint(stick.x * 2), std::nearbyint(stick.y * 2)} / 2;
}

}  // namespace Veskaran::VantleCommon
