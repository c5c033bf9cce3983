#pragma once

#include <optional>

#include "client/input/InputActionSets.h"
#include "client/input/InputEnums.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "common/weak/WeakEvent.h"
#include "stage/input/Gestures.h"
#include "vantle/core/Hold.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::VantleCommon {

// Tells the client what the player does. The control scheme follows the device that was last used. Screen
// places are pixels from the bottom left.
class InputController : public Common::SceneBehaviourSingleton<InputController> {
public:
    // Goes from subscriber to subscriber, the oldest first: if (!event.Consume()) return;
    struct InputEvent {
        bool Consumed = false;
        // True for the first subscriber who asks.
        bool Consume() { return !std::exchange(Consumed, true); }
    };
    struct BackButtonEvent : InputEvent {};
    struct ReturnKeyEvent : InputEvent {};
    struct SwipeEvent : InputEvent {
        Vantle::Vector2 StartPos;
        Vantle::SwipeDirection Direction = Vantle::SwipeDirection::None;
        float Velocity = 0;
        Vantle::SceneObject* StartGameObj = nullptr;
    };

    struct Events {
        inline static Common::WeakEvent<SwipeEvent&> Swipe;
        // Before the frame's updates. A press that is consumed presses no action.
        inline static Common::WeakEvent<BackButtonEvent&> OnBackPressed;
        // Return gives the answer where there is only one.
        inline static Common::WeakEvent<ReturnKeyEvent&> OnReturnPressed;
    };

    struct Message {
        using Object = Vantle::SceneObject;
        using Vector2 = Vantle::Vector2;
        struct ControlSchemesChanged
            : Common::IMessage<ControlSchemesChanged, void(InputControlScheme schemes)> {};
        struct ControllerChanged : Common::IMessage<ControllerChanged, void(SupportedController controller)> {
        };
        // The player has given some action another key or button.
        struct BindingsChanged : Common::IMessage<BindingsChanged, void()> {};
        // The object is null where the pointer is over nothing.
        struct DragStart : Common::IMessage<DragStart, void(Object* object)> {};
        struct Drag : Common::IMessage<Drag, void(Object* object, Vector2 delta)> {};
        struct DragEnd : Common::IMessage<DragEnd, void(Object* object)> {};
        struct Press : Common::IMessage<Press, void(Object* object, bool isDown)> {};
        struct LongPress : Common::IMessage<LongPress, void(Object* object)> {};
        struct MouseScroll : Common::IMessage<MouseScroll, void(Object* object, float delta)> {};
        struct PinchBegin : Common::IMessage<PinchBegin, void(Vector2 finger1, Vector2 finger2)> {};
        struct PinchMove : Common::IMessage<PinchMove, void(Vector2 finger1, Vector2 finger2, float delta)> {
        };
        struct PinchEnd : Common::IMessage<PinchEnd, void(Vector2 finger1, Vector2 finger2)> {};
        struct TwoFingerLongPress : Common::IMessage<TwoFingerLongPress, void(Vector2 position)> {};
    };

    static constexpr int MaxControllers = 1;
    static constexpr Vantle::Key BackKey = Vantle::Key::Escape;
    inline static bool EnableVibrate = true;

    // Short for the current set of the instance.
    static const InputActionsBase& Actions() { return *Instance()->CurrentActions(); }
    bool ShouldAutoBootstrap() const override { return true; }

    // The player's options.
    bool ControllerVibrationEnabled = true;
    float MouseSensitivity = 1;
    bool UseHardwareCursor = true;

    // Schemes.
    InputControlScheme ControlSchemes() const { return _controlSchemes; }
    bool IsMouseAndKeyboard() const { return HasAny(_controlSchemes, InputControlScheme::MouseAndKeyboard); }
    bool IsTouch() const { return HasAny(_controlSchemes, InputControlScheme::Touch); }
    bool IsController() const { return HasAny(_controlSchemes, InputControlScheme::Controller); }
    void UpdateControlSchemeNow();
    // In the next frame.
    void UpdateControlScheme();
    void SetDefaultControlScheme() { UpdateControlSchemeNow(); }

    // Actions. Those of the sets that aren't current read as idle.
    InputActionsBase* CurrentActions() const { return _currentActions; }
    void SetCurrentActions(InputActionsBase& actions);
    InputActionsMouseAndKeyboard& MouseAndKeyboardActions() { return *_mouseAndKeyboardActions; }
    InputActionsController& ControllerActions() { return *_controllerActions; }
    InputActionsTouch& TouchActions() { return *_touchActions; }

    // While keys are off, or a text field has them, they press no action. The calls count: two that disable
    // need two that enable.
    bool KeysEnabled() const { return _keysEnabled >= 0; }
    void SetKeysEnabled(bool enabled);
    [[nodiscard]] Vantle::Hold DisableKeys();

    // Whether any input of the current scheme was given in this frame.
    bool AnyInput() const;
    static bool AnyMouseAndKeyboardInput();
    static bool AnyControllerInput();
    static bool AnyTouchInput();

    // The pointer.
    Vantle::Vector3 MousePosition() const;
    // The pixels that the pointer moves for each pixel of the mouse's way. Only in full screen does the game
    // draw a pointer with a speed of its own.
    float PointerSpeed() const;
    bool CursorVisible() const { return IsMouseAndKeyboard() && _cursorVisible; }
    void SetCursorVisible(bool visible) { _cursorVisible = visible; }
    static void LockCursor(bool locked);

    // What the gamepad has selected, or else what the pointer is over.
    Vantle::SceneObject* SelectedSceneObject() const;
    Vantle::Vector3 SelectedScreenPos() const {
        return IsController() ? _selectionScreenPos : MousePosition();
    }
    // Only with a gamepad.
    void SetSelection(Vantle::SceneObject* object, const Vantle::Vector3& screenPos = {});
    // Clicks, presses and releases the object, as a button of the gamepad that stands for it does.
    static void Click(Vantle::SceneObject& object);

    // The gamepad. One of no known family counts as the commonest.
    SupportedController CurrentController() const { return _currentController; }
    static SupportedController GetDeviceController(const Vantle::Gamepad* device);
    static bool IsDeviceController(const Vantle::Gamepad* device);
    using Profile = std::optional<Vantle::PadFamily>;  // none for no device
    static Profile GetInputDeviceProfile(const Vantle::Gamepad* device);
    static bool IsDevicePS4Controller(Profile profile) { return profile == Vantle::PadFamily::PS4; }
    static bool IsDevicePS3Controller(Profile profile) { return profile == Vantle::PadFamily::PS3; }
    static bool IsDeviceXboxOneController(Profile profile) { return profile == Vantle::PadFamily::XboxOne; }
    static bool IsDeviceXbox360Controller(Profile profile);
    static bool IsDeviceLogitechFController(Profile profile) {
        return profile == Vantle::PadFamily::LogitechF;
    }
    bool IsPS4Controller() const { return _currentController == SupportedController::PS4; }
    bool IsPS3Controller() const { return _currentController == SupportedController::PS3; }
    bool IsXboxOneController() const { return _currentController == SupportedController::XboxOne; }
    bool IsXbox360Controller() const { return _currentController == SupportedController::Xbox360; }
    bool IsLogitechFController() const { return _currentController == SupportedController::LogitechF; }
    bool IsRemoteVita() const { return _controllerActions->IsRemoteVita; }
    void SetIsRemoteVita(bool isRemoteVita) { _controllerActions->IsRemoteVita = isRemoteVita; }
    bool HasVibration() const { return _currentController != SupportedController::None; }
    // Only a pad that is being played with rumbles. The amounts are from 0 to 1.
    void Vibrate(float leftAmount, float rightAmount, float duration) const;

    // Pressed or repeated in this frame.
    bool ControllerUp(bool allowDpad = true, bool allowStick = true) const;
    bool ControllerDown(bool allowDpad = true, bool allowStick = true) const;
    bool ControllerLeft(bool allowDpad = true, bool allowStick = true) const;
    bool ControllerRight(bool allowDpad = true, bool allowStick = true) const;
    // Through a long text that needs no stick or cross for anything else.
    static float ScrollOfText();
    // Each axis of the stick is rounded to a half.
    Vantle::Vector2 GetControllerLeftStickEightDirection() const;

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnLateUpdate() override { RefreshKeys(); }

private:
    using Side = const Vantle::InputAction& (Vantle::InputAction::*)() const;

    void OnInputArrived();
    void FollowLastDevice();
    void MovePointer();
    template <class KeyEvent>
    void Raise(const Common::WeakEvent<KeyEvent&>& event, Vantle::Key key);
    void RefreshKeys();
    bool HasSoftwarePointer() const;
    bool IsDirectionPressed(Side side, Vantle::Vector2 direction, bool allowDpad, bool allowStick) const;

    // The event system and the gestures: InputControllerPointers.cpp.
    void ConnectPointers();
    void DisconnectPointers();
    void SwitchPointers() const;
    bool TactrelGlobalFilter(Vantle::Vector2 position);
    void OnSwipe(Vantle::Vector2 startPos, Vantle::SwipeDirection direction, float velocity);
    template <class TMessage, class... Payload>
    void Forward(Common::WeakEvent<Payload...>& event);
    template <class TMessage, class... Payload>
    void Send(Payload... payload) {
        TMessage::Send(payload..., LogTag::InputManager);
    }

    InputControlScheme _controlSchemes = InputControlScheme::MouseAndKeyboard;
    SupportedController _currentController = SupportedController::None;
    // Made with the service, not with its template.
    std::optional<InputActionsMouseAndKeyboard> _mouseAndKeyboardActions;
    std::optional<InputActionsController> _controllerActions;
    std::optional<InputActionsTouch> _touchActions;
    InputActionsBase* _currentActions = nullptr;
    Vantle::WeakReference<Vantle::SceneObject> _gestureBeginQuery;  // what the latest touch hit
    Vantle::Vector3 _selectionScreenPos;
    Vantle::Vector2 _mousePosition;  // of the software pointer
    int _keysEnabled = 0;
    bool _isTyping = false;
    bool _cursorVisible = true;
};

}  // namespace Veskaran::VantleCommon
