#pragma once

#include <functional>
#include <optional>

#include "common/core/Enum.h"
#include "common/weak/WeakEvent.h"
#include "stage/input/Mouse.h"
#include "stage/ui/events/UIEventCamera.h"

namespace Vantle {

ENUM(PointerScheme, int, Mouse, Touch, Controller)

// A button of the mouse, or a finger. Places are pixels from the lower left of the window.
struct UIPointer {
    MouseButton Button = MouseButton::Left;  // a finger counts as the left one
    std::optional<int> Finger;
    Vector2 Position, Delta;
    Vector2 TotalDelta;  // since the press
    bool IsDown = false, IsDragging = false, IsOverUi = false;
    bool IsInterrupted = false;  // while it is released, but not by the player: nothing is clicked or dropped
    WeakReference<SceneObject> Over, Pressed;
    WeakReference<UIEventCamera> Camera;  // through which it was pressed

private:
    friend class UIEvents;

    double _pressTime = 0;
    bool _mayClick = false, _mayLongPress = false;
    bool _isLetGo = false;  // though the player still holds it
};

// Turns mouse and fingers into notices to the objects whose colliders they hit, before each frame's updates:
//
//     OnHover(bool)   OnTooltip(bool)   OnSelect(bool)   OnScroll(float, in notches)
//     OnPress(bool)   OnClick   OnDoubleClick   OnLongPress
//     OnDragStart   OnDrag(Vector2, in pixels)   OnDragEnd
//     OnDragOver, OnDragOut and OnDrop(SceneObject*, what is dragged) to what lies below the pointer
//
// Drags and the release go to the object that was pressed, whatever has become of its collider. Derive from
// UIPointerBehaviour to get the notices as calls, or subscribe to another object's UIEventListener.
class UIEvents {
public:
    template <class... T>
    using Event = Veskaran::Common::WeakEvent<SceneObject*, T...>;

    static constexpr float TooltipSeconds = .35f, LongPressSeconds = .55f;

    // For all objects, before the object's own notice. The object is null where nothing was hit.
    inline static Event<bool> Pressed;
    inline static Event<> Clicked, LongPressed, DragStarted, DragEnded;
    inline static Event<Vector2> Dragged;
    inline static Event<float> Scrolled;

    inline static bool UseMouse = true, UseTouch = true;
    inline static PointerScheme Scheme = PointerScheme::Mouse;  // follows the last press unless it is set
    inline static WeakReference<SceneObject> FallThrough;       // gets the notices that hit nothing
    inline static std::function<Vector2()> MousePosition;       // in place of the mouse's own

    // The one that a notice is about while it is delivered; otherwise null.
    static const UIPointer* CurrentPointer();
    static const UIPointer& MousePointer(MouseButton button = MouseButton::Left);
    // Whether the current pointer was interrupted.
    static bool IsInterrupted();
    // Releases, as interrupted, whatever is held. It counts as up until the player presses it anew.
    static void LetGo();
    // False only during notices about the right or the middle button.
    static bool IsPrimary();
    // The place of the current pointer, or of the last one that was used.
    static Vector2 LastPosition();
    // In the world.
    static Vector3 LastHitPoint();
    // The point at which the pointer meets the plane of an object, in the object's space.
    static Vector2 PointOn(const Transform& transform);
    static bool IsOverUi();

    // Null over nothing. What is set holds until the mouse moves.
    static SceneObject* Hovered();
    static void SetHovered(SceneObject* object);
    // The object that was last pressed, or that a gamepad has chosen.
    static SceneObject* Selected();
    static void SetSelected(SceneObject* object);
    // Hovered, or selected by a gamepad.
    static bool IsHighlighted(const SceneObject& object);

    static void Update();
    static void Reset();

private:
    static void UpdateMouse();
    static void UpdateFingers();
    static void UpdateTooltip();
    static void MoveTo(UIPointer& pointer, Vector2 position, bool mustPick);
    static void Follow(UIPointer& pointer, bool isDown);
    static void Press(UIPointer& pointer);
    static void Hold(UIPointer& pointer);
    static void Release(UIPointer& pointer);
    static bool IsMeant(const SceneObject* object);
    static void Click(SceneObject* object);
};

}  // namespace Vantle
