#include "client/dice/DiceFlickListener.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "client/dice/DiceController.h"
#include "client/dice/DiceFlickArrow.h"
#include "client/dice/DiceTray.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "stage/render/Camera.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector2;
using Vantle::Vector3;
using VantleCommon::InputController;

namespace {

// Cards and buttons use a press. A thing that only explains itself doesn't, nor does the board behind the
// fight.
bool HasUseForPress(const Vantle::SceneObject* object) {
    if (!object || object == Vantle::UIEvents::FallThrough.Target()) return false;
    for (const Vantle::Transform* at = &object->Transform(); at; at = at->Parent())
        for (const auto& component : at->SceneObject().Components())
            if (dynamic_cast<const Vantle::UIPointerBehaviour*>(component.get()) &&
                !dynamic_cast<const ToolTipController*>(component.get()))
                return true;
    return false;
}

// In a menu, or with a card in hand that may still be burnt.
bool IsPlayerBusy() {
    return PlayerInput::HasInstance() &&
           (PlayerInput::Instance()->IsCovered() || PlayerInput::Instance()->IsDraggingCard());
}

}  // namespace

SAVED_MEMBERS(DiceFlickListener, SelectionRadius, MaxFlickDistance, MaxFlickSpeed, ControllerTriggerRadius,
              MinForce, MaxForce, UpAngleDegrees, _flickAudio)

void DiceFlickListener::SetArrow(DiceFlickArrow* arrow) {
    if (_arrow) _arrow->RollChosen.Remove(this, &DiceFlickListener::RollAutomatically);
    _arrow = arrow;
    if (_arrow) _arrow->RollChosen.Add(this, &DiceFlickListener::RollAutomatically);
}

void DiceFlickListener::EnableRoll(bool activateBurndownTimer) {
    DisableRoll();
    DiceRoller::EnableRoll(activateBurndownTimer);
    _isStickFree = false;
    _readySince = Vantle::Clock::UnscaledTime();
    _messageRegister.Add<InputController::Message::Press>(this, &DiceFlickListener::HandlePress);
    _messageRegister.Add<InputController::Message::Drag>(this, &DiceFlickListener::HandleDragMove);
    _messageRegister.Add<InputController::Message::DragEnd>(this, &DiceFlickListener::HandleDragEnd);
    InputController::Events::OnBackPressed.Add(this, &DiceFlickListener::OnBack);
    if (activateBurndownTimer)
        _countdown = TimerManager::Limit(TimerType::Burndown, [this](bool) { RollAutomatically(); });
}

void DiceFlickListener::DisableRoll() {
    DiceRoller::DisableRoll();
    Deselect();
    CoverDice(false);
    _countdown.Release();
    _messageRegister.Clear();
    InputController::Events::OnBackPressed.Remove(this, &DiceFlickListener::OnBack);
    if (_arrow) _arrow->Disappear();
}

void DiceFlickListener::LaunchDice(const Vector3& force) {
    Deselect();
    DiceRoller::LaunchDice(force);
}

void DiceFlickListener::OnUpdate() {
    if (!ReadyToRoll()) return;
    CoverDice(true);
    if (IsPlayerBusy()) return;
    const auto& actions = InputController::Actions();
    if (_state == State::Unselected && actions.AutoRollDice().WasPressed()) return RollAutomatically();
    const bool hasStick = InputController::Instance()->IsController();
    if (hasStick && !_isHeldByPointer) FollowStick(actions.LeftStick().Vector());
    if (_arrow && !_arrow->IsVisible() && ReadyToRoll() && (!hasStick || _isStickFree)) _arrow->Appear();
}

// The pointer's collider reaches over all waiting dice.
void DiceFlickListener::CoverDice(bool canBeHeld) const {
    constexpr float Margin = 1.6f;
    auto* collider = SceneObject().Component<Vantle::BoxPickCollider>();
    if (!collider) return;
    const Vector3 first = DiceGrid().DiePosition(0),
                  last = DiceGrid().DiePosition(std::max(DiceGrid().Count() - 1, 0));
    collider->Center = (first + last) / 2;
    collider->Size = (last - first).Abs() + Vector3::One * Margin;
    collider->SetEnabled(canBeHeld);
}

// The pointer.

Vector3 DiceFlickListener::WorldPosition(Vector2 screenPosition) const {
    const Vantle::Camera& camera = *DiceController::Instance()->DiceCamera;
    return camera.ScreenToWorldPoint(
        screenPosition.AddZ(camera.Transform().Position().y - Transform().Position().y));
}

bool DiceFlickListener::InSelectionRange(Vector2 screenPosition) const {
    return Distance(_heldAt, WorldPosition(screenPosition)) < SelectionRadius;
}

// The dice are also taken hold of beside them and on fixed ones, and a drag that began elsewhere takes them
// along.
void DiceFlickListener::TakeHold(const Vantle::SceneObject* pressed) {
    if (!_mayTakeHold || _state != State::Unselected || IsPlayerBusy()) return;
    const Vector3 point = WorldPosition(Vantle::UIEvents::LastPosition());
    const auto* tray = SceneObject().ComponentAbove<DiceTray>();
    if (pressed != &SceneObject() && (!tray || !tray->Covers(point))) return;
    Select();
    _isHeldByPointer = true;
    _heldAt = point;
}

void DiceFlickListener::HandlePress(Vantle::SceneObject* object, bool isDown) {
    _mayTakeHold = isDown && !HasUseForPress(object);
    if (isDown)
        TakeHold(object);
    else if (_isHeldByPointer && _state == State::Selected)
        Deselect();
}

void DiceFlickListener::HandleDragMove(Vantle::SceneObject* object, Vector2 delta) {
    TakeHold(object);
    if (!_isHeldByPointer) return;
    _totalDragVector += WorldPosition(delta) - WorldPosition({});
    if (InSelectionRange(Vantle::UIEvents::LastPosition()))
        _state = State::Selected;
    else if (_state == State::Selected)
        StartFlick();
}

void DiceFlickListener::HandleDragEnd() {
    if (_state == State::Flicking && !Vantle::UIEvents::IsInterrupted()) return LaunchDiceUsingInputValues();
    Deselect();
}

// The dice lie down again, and the button that still holds them does nothing more.
void DiceFlickListener::OnBack(InputController::BackButtonEvent& event) {
    if (_isHeldByPointer && !ModalInput::IsBlocking() && event.Consume()) Vantle::UIEvents::LetGo();
}

// The stick.

// A player who was choosing his next step with the stick wants to read first what he has walked into.
void DiceFlickListener::FollowStick(Vector2 stick) {
    constexpr float SecondsToRead = .8f;
    if (!_isStickFree) {
        _isStickFree = stick == Vector2() && Vantle::Clock::UnscaledTime() - _readySince > SecondsToRead;
        _previousStickLocation = stick;
        return;
    }
    constexpr float RestingSpeed = .05f, FlickingSpeed = .1f;  // of the stick, a frame
    const Vector2 delta = stick - std::exchange(_previousStickLocation, stick);
    if (_state == State::Unselected) {
        if (stick != Vector2()) Select();
        return;
    }
    auto& ring = _previousStickVelocities;
    ring[_nextStickVelocityIndex++ % ring.size()] = delta;
    const float speed = std::accumulate(ring.begin(), ring.end(), Vector2()).Length() / float(ring.size());
    const bool isPushed = stick.Length() >= ControllerTriggerRadius;
    if (_state == State::Flicking) {
        _totalDragVector += delta.AddY(0);
        if (!isPushed && speed < RestingSpeed) {
            _state = State::Selected;
        } else if (speed > FlickingSpeed) {
            LeanInwards(_totalDragVector);
            LaunchDiceUsingInputValues();
        }
    } else if (stick == Vector2() && delta == Vector2()) {
        Deselect();
    } else if (isPushed) {
        StartFlick();
        _totalDragVector += delta.AddY(0);
    }
}

// The dice wait near the table's edge, and a thumb that just pushes up would heap them there.
void DiceFlickListener::LeanInwards(Vector3& throwing) const {
    const float inwards = Side == QuorvelEngine::Side::Left ? 1 : -1;
    throwing.x = std::max(throwing.x * inwards, throwing.Length()) * inwards;
}

// Holding and throwing.

void DiceFlickListener::Select() {
    _state = State::Selected;
    _totalDragVector = {};
    _previousStickVelocities = {};
    SceneObject().Notify("OnDiceSelected", Vantle::Reach::Own, DiceGrid().All());
}

void DiceFlickListener::Deselect() {
    _isHeldByPointer = false;
    if (std::exchange(_state, State::Unselected) != State::Unselected)
        SceneObject().Notify("OnDiceDeselected", Vantle::Reach::Own, DiceGrid().All());
}

void DiceFlickListener::StartFlick() {
    _state = State::Flicking;
    _flickStartTime = Vantle::Clock::ScaledTime();
    _flickAudio.PlayOneShot();
}

void DiceFlickListener::LaunchDiceUsingInputValues() {
    LaunchDice(FlickForce(_totalDragVector, Vantle::Clock::ScaledTime() - _flickStartTime));
}

Vector3 DiceFlickListener::FlickForce(const Vector3& drag, float seconds) const {
    const float distance = std::min(drag.Length(), MaxFlickDistance);
    const float vigour = seconds > 0 ? Vantle::Clamp01(distance / seconds / MaxFlickSpeed) : 1;
    const float lift = std::sin(UpAngleDegrees * std::numbers::pi_v<float> / 180);
    return drag.Normalized().WithY(lift) * Vantle::Lerp(MinForce, MaxForce, vigour);
}

}  // namespace Veskaran::QuorvelVantle
