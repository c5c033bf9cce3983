// Hands on what the player does with a card to its current state.
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UIHandController.h"
#include "client/hud/cards/states/CardState.h"
#include "stage/input/Mouse.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using Vantle::SwipeDirection;
using Vantle::UIEvents;

// States hear of clicks beside the card too, as StateOnClick(false), so that they can react to
// being left. OnClick reports those on the card with true.
void UICardController::OnUpdate() {
    const bool isClickElsewhere =
        !_isHoverOver && Vantle::Mouse::WentDown() && CardState::IsMouseAndKeyboard();
    if (isClickElsewhere && CurrentState()) CurrentState()->StateOnClick(false);
}

// The pointer hasn't left the card when it goes on to one of its parts. A gamepad that takes over from it has
// a selection of its own.
void UICardController::OnHover(bool isOver) {
    const Vantle::SceneObject* hovered = UIEvents::Hovered();
    // Moving from the card to a label on it reports a leave, but the label lies below the card, so
    // the leave is dropped and _isHoverOver stays true.
    if (!isOver && hovered && hovered->Transform().IsBelow(Transform())) return;
    // Kept even without a state, as OnUpdate reads it later.
    _isHoverOver = isOver;
    if (!CurrentState()) return;
    CurrentState()->StateOnHover(isOver);
    if (_handController && !CardState::IsController()) _handController->SetSelectedCardController(this);
}

void UICardController::OnSelect(bool isSelected) {
    if (CurrentState()) CurrentState()->StateOnSelect(isSelected);
}

void UICardController::OnPress(bool isDown) {
    if (UIEvents::IsPrimary() && CurrentState()) CurrentState()->StateOnPress(isDown);
}

void UICardController::OnClick() {
    if (!UIEvents::IsPrimary()) return;
    if (CurrentState()) CurrentState()->StateOnClick(true);
    // Listeners come after the state, and hear of the click even if there is no state.
    OnClickEvent.Raise();
}

// Only a finger flicks. What a mouse pulls comes along at once.
bool UICardController::IsInFlickWindow() const {
    const CardState* state = CurrentState();
    return !CardState::IsMouseAndKeyboard() && _dragStartTime && state->UsesFlickDetectThreshold() &&
           Vantle::Clock::UnscaledTime() - *_dragStartTime <= state->FlickDetectThresholdSeconds();
}

void UICardController::OnDrag(Vantle::Vector2 delta) {
    if (!UIEvents::IsPrimary() || !CurrentState()) return;
    if (!_dragStartTime) _dragStartTime = Vantle::Clock::UnscaledTime();
    _dragAccumulator += delta;
    if (IsInFlickWindow()) return;
    // Hands over all that was held back in one go: after (3, 0) and (4, 1) inside the window, a
    // movement of (2, 0) behind it arrives as (9, 1), and the card catches up with the finger.
    CurrentState()->StateOnDrag(std::exchange(_dragAccumulator, {}));
    if (_handController) _handController->OnUICardControllerDragged(this);
}

void UICardController::OnDragEnd() {
    if (!UIEvents::IsPrimary()) return;
    // A drag that ends inside the window is dropped without an end for the state or the hand, and
    // its held back movement is thrown away below. It is left to HandleSwipe to make a flick of
    // it.
    if (CurrentState() && !IsInFlickWindow()) {
        CurrentState()->StateOnDragEnd();
        if (_handController) _handController->OnUICardControllerDragEnd(this);
    }
    _dragStartTime.reset();
    _dragAccumulator = {};
}

void UICardController::HandleSwipe(VantleCommon::InputController::SwipeEvent& swipe) {
    constexpr std::pair<SwipeDirection, bool (CardState::*)()> Flicks[] = {
        {SwipeDirection::Up, &CardState::StateOnFlickUp},
        {SwipeDirection::Down, &CardState::StateOnFlickDown},
        {SwipeDirection::Left, &CardState::StateOnFlickLeft},
        {SwipeDirection::Right, &CardState::StateOnFlickRight}};

    if (swipe.Consumed || !CurrentState()) return;
    // Other cards hear of the same swipe; only the one it began on goes on.
    if (!swipe.StartGameObj || !swipe.StartGameObj->Transform().IsBelow(Transform())) return;
    // The first match in the table wins: a swipe both up and left counts as up, and left isn't
    // tried even if the state declines. The state's answer decides whether the swipe is used up.
    for (const auto& [direction, flick] : Flicks) {
        if (!HasAny(swipe.Direction, direction)) continue;
        swipe.Consumed = (CurrentState()->*flick)();
        return;
    }
}

}  // namespace Veskaran::QuorvelVantle
