#include "client/input/InputController.h"

namespace Veskaran::VantleCommon {

using Vantle::Gestures;
using Vantle::Vector2;

void InputController::ConnectPointers() {
    Gestures::PinchBegin.Add(this, &InputController::Forward<Message::PinchBegin, Vector2, Vector2>);
    Gestures::PinchMove.Add(this, &InputController::Forward<Message::PinchMove, Vector2, Vector2, float>);
    Gestures::PinchEnd.Add(this, &InputController::Forward<Message::PinchEnd, Vector2, Vector2>);
    Gestures::TwoFingerLongPress.Add(this, &InputController::Forward<Message::TwoFingerLongPress, Vector2>);
    Gestures::Swipe.Add(this, &InputController::OnSwipe);
}

void InputController::OnSwipe(Vector2 startPos, Vantle::SwipeDirection direction, float velocity) {
    SwipeEvent event{{}, startPos, direction, velocity, _gestureBeginObject};
    Events::Swipe.Raise(event);
}

// The stage has no event system yet: nothing is pressed or selected.
void InputController::DisconnectPointers() {}
void InputController::SwitchPointers() const {}
Vantle::SceneObject* InputController::SelectedSceneObject() const { return nullptr; }
void InputController::SetSelection(Vantle::SceneObject*, const Vantle::Vector3&) {}

}  // namespace Veskaran::VantleCommon
