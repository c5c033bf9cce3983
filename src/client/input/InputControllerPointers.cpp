/*
 * Passes what the UI event system and the gestures report on to the client as messages, and tells
 * the event system which of mouse, touch and gamepad is in use. ConnectPointers hooks everything
 * up, and DisconnectPointers takes back the callbacks that were set as lambdas. The gesture filter
 * notes the object under a touch in _gestureBeginQuery, which OnSwipe later reads as the place
 * where the swipe began. Selection follows the scheme: the gamepad has a selected object, the
 * other devices have what the pointer is over.
 */
#include "client/input/ITactrelReceiver.h"
#include "client/input/InputController.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::VantleCommon {

using Vantle::Gestures;
using Vantle::UIEvents;
using Vantle::Vector2;

namespace {

// Climbs from the object itself to the root. A receiver that declines doesn't end the search,
// since one further up may still accept.
bool HierarchyHasComponentAcceptingTactrel(const Vantle::SceneObject& object) {
    for (const Vantle::Transform* at = &object.Transform(); at; at = at->Parent())
        for (const auto& component : at->SceneObject().Components())
            if (auto* receiver = dynamic_cast<ITactrelReceiver*>(component.get());
                receiver && receiver->AcceptsTactrel())
                return true;
    return false;
}

}  // namespace

template <class TMessage, class... Payload>
void InputController::Forward(Common::WeakEvent<Payload...>& event) {
    // The payload types are deduced from the event, so a caller names only the message.
    event.Add(this, &InputController::Send<TMessage, Payload...>);
}

void InputController::ConnectPointers() {
    Forward<Message::DragStart>(UIEvents::DragStarted);
    Forward<Message::Drag>(UIEvents::Dragged);
    Forward<Message::DragEnd>(UIEvents::DragEnded);
    Forward<Message::Press>(UIEvents::Pressed);
    Forward<Message::LongPress>(UIEvents::LongPressed);
    Forward<Message::MouseScroll>(UIEvents::Scrolled);
    UIEvents::MousePosition = [this] { return MousePosition().XY(); };

    Forward<Message::PinchBegin>(Gestures::PinchBegin);
    Forward<Message::PinchMove>(Gestures::PinchMove);
    Forward<Message::PinchEnd>(Gestures::PinchEnd);
    Forward<Message::TwoFingerLongPress>(Gestures::TwoFingerLongPress);
    Gestures::Swipe.Add(this, &InputController::OnSwipe);
    Gestures::SetFilter([this](int, Vector2 position) { return TactrelGlobalFilter(position); });
}

void InputController::DisconnectPointers() {
    // Both callbacks captured this, so they must be gone before the instance is.
    UIEvents::MousePosition = nullptr;
    Gestures::SetFilter(nullptr);
}

void InputController::SwitchPointers() const {
    using enum Vantle::PointerScheme;
    UIEvents::UseMouse = IsMouseAndKeyboard();
    UIEvents::UseTouch = IsTouch();
    // The selection ends when the player takes up the gamepad or puts it down, so that nothing looks chosen
    // that isn't. A field can still be typed into.
    if ((UIEvents::Scheme == Controller) != IsController() && !Vantle::UIInput::Focused())
        UIEvents::SetSelected(nullptr);
    // With several flags set, the gamepad wins over the mouse and the mouse over touch; with none,
    // the last scheme stays. This comes after the test above, which needs the old scheme to notice
    // a change.
    UIEvents::Scheme = IsController()         ? Controller
                       : IsMouseAndKeyboard() ? Mouse
                       : IsTouch()            ? Touch
                                              : UIEvents::Scheme;
}

bool InputController::TactrelGlobalFilter(Vector2 position) {
    const Vantle::PickHit hit = Vantle::UIEventCamera::Pick(position);
    _gestureBeginQuery = hit.Object;
    // True for a hit outside the UI, or for UI with an accepting receiver on it or above it. The
    // object is dereferenced only for a UI hit.
    return !hit.IsUi || HierarchyHasComponentAcceptingTactrel(*hit.Object);
}

void InputController::OnSwipe(Vector2 startPos, Vantle::SwipeDirection direction, float velocity) {
    SwipeEvent event{{}, startPos, direction, velocity, _gestureBeginQuery};
    Events::Swipe.Raise(event);
}

Vantle::SceneObject* InputController::SelectedSceneObject() const {
    if (IsController()) return UIEvents::Selected();
    return UIEvents::CurrentPointer() ? UIEvents::CurrentPointer()->Over.Target() : nullptr;
}

void InputController::SetSelection(Vantle::SceneObject* object, const Vantle::Vector3& screenPos) {
    if (!IsController()) return;
    _selectionScreenPos = screenPos;
    // The release of a button that is still down goes to the next one.
    Vantle::SceneObject* left = SelectedSceneObject();
    // Selecting the same object again sends no release, so a press held on it goes on.
    if (left && left != object && Actions().Select().IsPressed())
        left->Notify("OnPress", Vantle::Reach::Own, false);
    UIEvents::SetSelected(object);
}

void InputController::Click(Vantle::SceneObject& object) {
    object.Notify("OnClick");
    for (const bool isDown : {true, false}) object.Notify("OnPress", Vantle::Reach::Own, isDown);
}

}  // namespace Veskaran::VantleCommon
