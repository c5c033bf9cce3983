/*
 * Turns mouse and finger input into events and notices for the objects under the pointers. In
 * Update, MoveTo picks what lies beneath a pointer, then Follow compares its button with the last
 * frame and calls Hold, Press or Release, which may end in Click. The state between frames lives
 * in eventState. Handlers run in the midst of this and may change hover or selection, so both are
 * stored before anyone is told and checked again afterwards. Long presses and tooltips come due
 * only while Update keeps being called.
 */
#include "stage/ui/events/UIEvents.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <list>

#include "stage/input/Touches.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/events/PickCollider.h"
#include "vantle/core/Clock.h"

namespace Vantle {
namespace {

// In units of the interface: from where a press is a drag, and from where it is no click any more.
constexpr float MouseDragDistance = 4, FingerDragDistance = 12, ClickDistance = 20;
constexpr float DoubleClickSeconds = .35f;
constexpr float RestingPickSeconds = .1f;  // things move under a pointer that doesn't

struct EventState {
    std::array<UIPointer, 3> MouseButtons;
    // A list, since Current points at an element while others are added.
    std::list<UIPointer> Fingers;
    UIPointer* Current = nullptr;

    Vector2 LastPosition;
    Vector3 LastHitPoint;
    WeakReference<UIEventCamera> LastCamera;
    bool IsOverUi = false;
    double PickTime = 0;

    WeakReference<SceneObject> Hovered, Selected, Explained, Clicked;
    std::vector<WeakReference<SceneObject>> LeftWhileHidden;
    bool IsHoverSet = false;  // by code, not by the mouse
    std::optional<double> TooltipTime;
    // So that a first click at time 0 isn't taken for a quick second one.
    double ClickTime = -DoubleClickSeconds;
    Vector2 ClickPosition;
    bool HasLeft = false;            // that place
    int Clicks = 0;                  // in quick succession
    WeakReference<SceneObject> Met;  // by the mouse, since a time
    double MetTime = 0;
} eventState;

// Where nothing was hit, the fall-through object takes the notices; if that is null too, Tell
// drops them.
SceneObject* Receiver(SceneObject* hit) { return hit ? hit : UIEvents::FallThrough.Target(); }

template <class... T>
void Tell(SceneObject* object, std::string_view notice, const T&... argument) {
    if (object) object->Notify(Notice(notice, argument...), Reach::Own);
}

void HideTooltip() {
    eventState.TooltipTime.reset();
    Tell(std::exchange(eventState.Explained, nullptr), "OnTooltip", false);
}

void Hover(SceneObject* object) {
    if (eventState.Hovered == object) return;
    HideTooltip();
    eventState.TooltipTime = Clock::UnscaledTime() + UIEvents::TooltipSeconds;
    SceneObject* left = std::exchange(eventState.Hovered, object);
    if (left && !left->ActiveInHierarchy()) eventState.LeftWhileHidden.emplace_back(left);
    Tell(left, "OnHover", false);
    // The object that was left may have moved the hover elsewhere when it was told.
    if (eventState.Hovered == object) Tell(object, "OnHover", true);
}

// An object that was hidden under the pointer hears that the pointer has left once it shows again.
void CatchUpOnLeaving() {
    auto& waiting = eventState.LeftWhileHidden;
    // By index, since a notice may lead back to Hover, which appends to this list.
    for (size_t i = 0; i < waiting.size();) {
        SceneObject* object = waiting[i];
        if (object && !object->ActiveInHierarchy()) {
            ++i;
            continue;
        }
        waiting.erase(waiting.begin() + ptrdiff_t(i));
        if (eventState.Hovered != object) Tell(object, "OnHover", false);
    }
}

}  // namespace

const UIPointer* UIEvents::CurrentPointer() { return eventState.Current; }

const UIPointer& UIEvents::MousePointer(MouseButton button) {
    return eventState.MouseButtons[size_t(button)];
}

bool UIEvents::IsInterrupted() { return eventState.Current && eventState.Current->IsInterrupted; }

// This only marks the pointers. The next Follow releases them as interrupted, without a click or
// drop, and ignores the button until it has come up.
void UIEvents::LetGo() {
    for (UIPointer& pointer : eventState.MouseButtons) pointer._isLetGo |= pointer.IsDown;
    for (UIPointer& finger : eventState.Fingers) finger._isLetGo = true;
}

// Outside Update there is no current pointer, which counts as primary.
bool UIEvents::IsPrimary() { return !eventState.Current || eventState.Current->Button == MouseButton::Left; }

Vector2 UIEvents::LastPosition() { return eventState.LastPosition; }

Vector3 UIEvents::LastHitPoint() { return eventState.LastHitPoint; }

bool UIEvents::IsOverUi() { return eventState.IsOverUi; }

SceneObject* UIEvents::Hovered() { return eventState.Hovered; }

SceneObject* UIEvents::Selected() { return eventState.Selected; }

Vector2 UIEvents::PointOn(const Transform& transform) {
    const UIEventCamera* camera = UIEventCamera::ForLayer(transform.SceneObject().Layer());
    if (!camera) return {};
    const Ray ray = camera->Camera()->ScreenPointToRay(LastPosition());
    const Matrix4 toLocal = transform.WorldToLocal();
    const Vector3 origin = toLocal.TransformPoint(ray.Origin), way = toLocal.TransformVector(ray.Direction);
    // Follows the ray to z = 0 in the object's space: from z = -10 with way.z = 2 it goes 5 steps.
    // A ray along that plane keeps its origin.
    return (std::abs(way.z) > 1e-6f ? origin - way * (origin.z / way.z) : origin).XY();
}

void UIEvents::SetHovered(SceneObject* object) {
    // Holds until the mouse moves; null gives the hover back to the mouse at the next update.
    eventState.IsHoverSet = object != nullptr;
    Hover(object);
}

void UIEvents::SetSelected(SceneObject* object) {
    if (eventState.Selected == object) return;
    Tell(std::exchange(eventState.Selected, object), "OnSelect", false);
    if (eventState.Selected == object) Tell(object, "OnSelect", true);
}

bool UIEvents::IsHighlighted(const SceneObject& object) {
    return Hovered() == &object || (Scheme == PointerScheme::Controller && Selected() == &object);
}

// Nobody is told: pressed objects hear no release and hovered ones no leaving.
void UIEvents::Reset() {
    eventState = {};
    UseMouse = UseTouch = true;
    Scheme = PointerScheme::Mouse;
    MousePosition = nullptr;
}

void UIEvents::Update() {
    CatchUpOnLeaving();
    UpdateMouse();
    // After the mouse, so that while fingers touch, LastPosition and IsOverUi come from the last
    // of them.
    UpdateFingers();
    eventState.Current = nullptr;
    UpdateTooltip();
}

void UIEvents::UpdateMouse() {
    UIPointer& left = eventState.MouseButtons[0];
    eventState.Current = &left;
    // A held button keeps the mouse present outside the window, so that a drag goes on there.
    const bool isPresent = UseMouse && (Mouse::IsOverWindow() || Mouse::IsAnyDown());
    const Vector2 position = MousePosition ? MousePosition() : Mouse::Position();
    const bool hasMoved = position != left.Position;
    const float wheel = Mouse::Wheel().y;
    if (isPresent) {
        // A pick tests the colliders anew, so a resting mouse does it only once in
        // RestingPickSeconds.
        const bool isResting = !hasMoved && wheel == 0 && !Mouse::IsAnyDown() && !left.IsDown;
        MoveTo(left, position,
               !isResting || Clock::UnscaledTime() >= eventState.PickTime + RestingPickSeconds);
        if (hasMoved) eventState.IsHoverSet = false;
    } else {
        left.Over = nullptr;
        left.Delta = {};
    }
    // While something is held, nothing else lights up.
    if (!eventState.IsHoverSet && !left.IsDown) Hover(left.Over);

    // The pick for the left button serves all three; the others take over its place and target.
    for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
        UIPointer& pointer = eventState.MouseButtons[size_t(button)];
        pointer.Button = button;
        pointer.Position = left.Position;
        pointer.Delta = left.Delta;
        pointer.Over = left.Over;
        pointer.IsOverUi = left.IsOverUi;
        pointer.IsInterrupted = !UseMouse || Mouse::WasInterrupted();
        // Turning UseMouse off reads as up, so held buttons are released, and as interrupted,
        // without a click.
        Follow(pointer, UseMouse && Mouse::IsDown(button));
    }

    eventState.Current = &left;
    if (!isPresent || wheel == 0) return;
    Scrolled.Raise(Receiver(left.Over), wheel);
    Tell(Receiver(left.Over), "OnScroll", wheel);
}

void UIEvents::UpdateFingers() {
    std::list<UIPointer>& fingers = eventState.Fingers;
    for (const Touch& touch : Touches::All())
        if (UseTouch && touch.Phase == TouchPhase::Began) {
            fingers.emplace_back().Finger = touch.Finger;
            fingers.back().Position = touch.Position;
        }
    for (UIPointer& finger : fingers) {
        const auto touch = std::ranges::find(Touches::All(), *finger.Finger, &Touch::Finger);
        const bool isKnown = touch != Touches::All().end();
        eventState.Current = &finger;
        MoveTo(finger, isKnown ? touch->Position : finger.Position, true);
        Follow(finger, isKnown && touch->Phase != TouchPhase::Ended);
    }
    // A finger that was let go is dropped here too. Since only a touch that begins adds one, it
    // stays ignored until it touches again.
    fingers.remove_if([](const UIPointer& finger) { return !finger.IsDown; });
}

void UIEvents::UpdateTooltip() {
    if (!eventState.TooltipTime || Clock::UnscaledTime() < *eventState.TooltipTime) return;
    // Cleared so that the tooltip is announced once; Hover sets the next time.
    eventState.TooltipTime.reset();
    eventState.Explained = eventState.Hovered;
    Tell(eventState.Explained, "OnTooltip", true);
}

void UIEvents::MoveTo(UIPointer& pointer, Vector2 position, bool mustPick) {
    pointer.Delta = position - std::exchange(pointer.Position, position);
    if (!mustPick) return;
    const PickHit hit = UIEventCamera::Pick(position);
    eventState.PickTime = Clock::UnscaledTime();
    eventState.LastPosition = position;
    eventState.LastCamera = hit.Camera;
    eventState.IsOverUi = pointer.IsOverUi = hit.IsUi;
    if (hit) eventState.LastHitPoint = hit.Point;

    // IsMeant needs to know since when the mouse has met this object.
    if (!pointer.Finger && std::exchange(eventState.Met, hit.Object) != hit.Object)
        eventState.MetTime = eventState.PickTime;
    // Stays set until the next click, even if the pointer comes back.
    eventState.HasLeft |=
        Distance(position, eventState.ClickPosition) / UIRoot::PixelsPerUnit() >= MouseDragDistance;
    SceneObject* before = std::exchange(pointer.Over, hit.Object);
    if (!pointer.IsDragging || before == hit.Object) return;
    Tell(before, "OnDragOut", pointer.Pressed.Target());
    Tell(hit.Object, "OnDragOver", pointer.Pressed.Target());
}

void UIEvents::Follow(UIPointer& pointer, bool isDown) {
    eventState.Current = &pointer;
    const bool isLetGo = pointer._isLetGo;
    // The mark lasts as long as the button is really down.
    pointer._isLetGo &= isDown;
    pointer.IsInterrupted |= isLetGo;
    isDown &= !isLetGo;
    // Before the release, so that the last movement still counts towards a drag.
    if (pointer.IsDown && !isLetGo) Hold(pointer);
    if (isDown && !pointer.IsDown) Press(pointer);
    if (!isDown && pointer.IsDown) Release(pointer);
}

void UIEvents::Press(UIPointer& pointer) {
    Scheme = pointer.Finger ? PointerScheme::Touch : PointerScheme::Mouse;
    pointer.IsDown = pointer._mayClick = pointer._mayLongPress = true;
    pointer._pressTime = Clock::UnscaledTime();
    pointer.TotalDelta = {};
    pointer.Pressed = Receiver(pointer.Over);
    pointer.Camera = eventState.LastCamera;
    HideTooltip();
    // Over and not Pressed: a press on nothing clears the selection, though the fall-through
    // object hears of the press.
    if (IsPrimary()) SetSelected(pointer.Over);
    Pressed.Raise(pointer.Pressed, true);
    Tell(pointer.Pressed, "OnPress", true);
}

void UIEvents::Hold(UIPointer& pointer) {
    // The straight way from the press, not the path: 10 right and 10 left make 0.
    pointer.TotalDelta += pointer.Delta;
    const float distance = pointer.TotalDelta.Length() / UIRoot::PixelsPerUnit();
    // Stays false even if the pointer comes back. A mouse that has moved 10 units is dragging but
    // may still click.
    if (distance > ClickDistance) pointer._mayClick = false;
    if (!pointer.IsDragging && distance > (pointer.Finger ? FingerDragDistance : MouseDragDistance)) {
        pointer.IsDragging = true;
        pointer._mayLongPress = false;
        // The first OnDrag makes up for the way before the threshold: at one pixel a unit, mouse
        // steps of 3 and 2 are reported as 5.
        pointer.Delta = pointer.TotalDelta;
        DragStarted.Raise(pointer.Pressed);
        Tell(pointer.Pressed, "OnDragStart");
        Tell(pointer.Over, "OnDragOver", pointer.Pressed.Target());
    }
    if (pointer.IsDragging && pointer.Delta != Vector2::Zero) {
        Dragged.Raise(pointer.Pressed, pointer.Delta);
        Tell(pointer.Pressed, "OnDrag", pointer.Delta);
    }
    if (pointer._mayLongPress && Clock::UnscaledTime() >= pointer._pressTime + LongPressSeconds) {
        pointer._mayLongPress = false;
        // A finger has no other way to ask about something; with a mouse, a slow click is still a click.
        if (pointer.Finger) pointer._mayClick = false;
        LongPressed.Raise(pointer.Pressed);
        Tell(pointer.Pressed, "OnLongPress");
    }
}

void UIEvents::Release(UIPointer& pointer) {
    SceneObject* pressed = pointer.Pressed;
    pointer.IsDown = false;
    if (pointer.IsDragging) {
        Tell(pointer.Over, "OnDragOut", pressed);
        DragEnded.Raise(pressed);
        Tell(pressed, "OnDragEnd");
    }
    Pressed.Raise(pressed, false);
    Tell(pressed, "OnPress", false);
    // A click goes before a drop, so a short drag that ends over its own object is a click. An
    // interrupted press ends with neither.
    if (pointer._mayClick && !pointer.IsInterrupted && Receiver(pointer.Over) == pressed)
        Click(pressed);
    else if (pointer.IsDragging && !pointer.IsInterrupted)
        Tell(Receiver(pointer.Over), "OnDrop", pressed);
    pointer.IsDragging = false;
    pointer.Pressed = nullptr;
}

// Who clicks on in one place can't mean what has just come there.
bool UIEvents::IsMeant(const SceneObject* object) {
    const auto* collider = object ? object->Component<PickCollider>() : nullptr;
    // With SecondsToRead at .5, an object met at 10 ignores a click at 10.3 and takes one at 10.5.
    // Clicking the same object again, using a finger or having moved away skips the wait.
    return !collider || eventState.Clicked == object || eventState.Current->Finger || eventState.HasLeft ||
           Clock::UnscaledTime() >= eventState.MetTime + collider->SecondsToRead;
}

void UIEvents::Click(SceneObject* object) {
    const double now = Clock::UnscaledTime();
    if (!IsMeant(object)) return;
    const bool isQuick = now < eventState.ClickTime + DoubleClickSeconds;
    // Quick clicks on one object count on: the second and fourth are double clicks, the third
    // isn't. OnClick comes each time.
    eventState.Clicks = isQuick && eventState.Clicked == object ? eventState.Clicks + 1 : 1;
    eventState.Clicked = object;
    eventState.ClickTime = now;
    eventState.ClickPosition = eventState.LastPosition;
    eventState.HasLeft = false;
    Clicked.Raise(object);
    Tell(object, "OnClick");
    if (eventState.Clicks % 2 == 0) Tell(object, "OnDoubleClick");
}

}  // namespace Vantle
