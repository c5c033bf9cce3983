#include "client/board/camera/MapCameraInput.h"

#include <algorithm>
#include <cmath>

#include "client/board/camera/FocusKeys.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/camera/SelectedTileMarker.h"
#include "client/board/highlights/TileHighlightController.h"
#include "client/fx/Layer.h"
#include "client/input/InputController.h"
#include "client/match/HudPanels.h"
#include "client/match/PlayerInput.h"
#include "common/core/Time.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/window/Screen.h"
#include "stage/window/Window.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Screen;
using Vantle::Vector2;
using Vantle::Vector3;
using VantleCommon::InputController;

namespace {

// In seconds: how long a drag's velocity is remembered, and how long scrolling takes to start and to stop.
constexpr float DragMemory = .04f, ScrollInertia = .07f;
constexpr float LeastScroll = .01f;

MapCameraController& Steered() { return *MapCameraController::Instance(); }
bool IsDraggingBoard() { return Steered().CameraState() == CameraState::Dragging; }
bool IsInterface(const Vantle::SceneObject* object) { return object && Layer::IsUILayer(object->Layer()); }

// The board doesn't slide away from under a card that may be let go.
bool IsOverGoodTarget() {
    const auto* marks = Vantle::World::Find<TileHighlightController>();
    return marks && marks->DropHighlight && marks->DropHighlight->State == TileHighlightState::ValidSelected;
}

// This frame's share of the way for something that lags by so many seconds.
float CatchUp(float lag) { return 1 - std::exp(-Vantle::Clock::UnscaledDeltaTime() / lag); }

// From -1 at the low edge to 1 at the high one, and 0 between the two zones.
float DepthInZones(float place, float size, float lowZone, float highZone) {
    return Vantle::InverseLerp(size - highZone, size, place) - Vantle::InverseLerp(lowZone, 0, place);
}

}  // namespace

SAVED_MEMBERS(MapCameraInput, CardDragLeft, CardDragRight, CardDragTop, CardDragBottom, ScrollSpeed,
              ManualZoomDelay, ManualZoomDuration, TouchZoomDelay, TouchZoomDuration, ZoomPerNotch,
              ZoomPerPinchedPixel, StickZoomPerSecond, _selectedTileMarker)

void MapCameraInput::OnStart() {
    using Message = PlayerInput::Message;
    _messageRegister.Add<Message::CameraInputStateChanged>(this,
                                                           &MapCameraInput::SetInputMessageRegisterEnabled);
    _messageRegister.Add<Message::DragCardStart>(this, &MapCameraInput::OnDragCardStart);
    _messageRegister.Add<Message::DragCardEnd>(this, &MapCameraInput::OnDragCardEnd);
    _messageRegister.Add<Message::FocusCard>(this, &MapCameraInput::OnFocusCardStart);
    _messageRegister.Add<Message::UnfocusCard>(this, &MapCameraInput::OnFocusCardEnd);
    SetInputMessageRegisterEnabled(PlayerInput::Instance()->CameraInputEnabled());
}

void MapCameraInput::SetInputMessageRegisterEnabled(bool inputEnabled) {
    _inputMessageRegister.Clear();
    if (!inputEnabled) {
        // Nobody would hear the end of this drag.
        if (MapCameraController::HasInstance()) OnPress(nullptr, false);
        _scroll = {};
        return;
    }
    using Message = InputController::Message;
    _inputMessageRegister.Add<Message::DragStart>(this, &MapCameraInput::OnDragStart);
    _inputMessageRegister.Add<Message::Drag>(this, &MapCameraInput::OnDrag);
    _inputMessageRegister.Add<Message::DragEnd>(this, &MapCameraInput::OnDragEnd);
    _inputMessageRegister.Add<Message::Press>(this, &MapCameraInput::OnPress);
    _inputMessageRegister.Add<Message::PinchMove>(this, &MapCameraInput::OnPinchMove);
    _inputMessageRegister.Add<Message::MouseScroll>(this, &MapCameraInput::OnMouseScroll);
}

// The pointer.

void MapCameraInput::OnDragStart(Vantle::SceneObject* object) {
    const Vector2 pointer = Vantle::UIEvents::LastPosition();
    const bool isOnScreen =
        pointer.x >= 0 && pointer.y >= 0 && pointer.x < Screen::Size().x && pointer.y < Screen::Size().y;
    if (IsInterface(object) || IsDraggingBoard() || !isOnScreen) return;
    Steered().SetCameraState(CameraState::Dragging);
    Steered().Coast({});
    _dragVelocity = _draggedThisFrame = {};
    _initialWorldPos = Steered().ScreenPointToGroundPlanePoint(pointer);
}

void MapCameraInput::OnDrag(Vantle::SceneObject* object) {
    if (IsInterface(object) || !IsDraggingBoard()) return;
    const Vector3 underPointer = Steered().ScreenPointToGroundPlanePoint(Vantle::UIEvents::LastPosition());
    const Vector3 before = Transform().Position();
    Steered().Pan(MapCameraController::LimitStep(_initialWorldPos - underPointer));
    _draggedThisFrame += Transform().Position() - before;
}

void MapCameraInput::OnDragEnd(Vantle::SceneObject* object) {
    if (IsInterface(object) || !IsDraggingBoard()) return;
    Steered().SetCameraState(CameraState::None);
    Steered().Coast(_dragVelocity);
}

void MapCameraInput::OnPress(Vantle::SceneObject* object, bool isDown) {
    if (!isDown && !IsInterface(object) && IsDraggingBoard()) Steered().SetCameraState(CameraState::None);
}

// Over a few frames, since a mouse doesn't report in step with them.
void MapCameraInput::MeasureDrag() {
    const float seconds = Vantle::Clock::UnscaledDeltaTime();
    if (seconds > 0)
        _dragVelocity =
            Lerp(_dragVelocity, std::exchange(_draggedThisFrame, {}) / seconds, CatchUp(DragMemory));
}

void MapCameraInput::OnPinchMove(Vector2, Vector2, float delta) {
    Steered().SetZoomLevel(Steered().TargetZoomLevel() + delta * ZoomPerPinchedPixel, TouchZoomDuration,
                           TouchZoomDelay, false);
}

void MapCameraInput::OnMouseScroll(Vantle::SceneObject* object, float delta) {
    const auto* log = Vantle::World::Find<IStatusFeed>();
    if (IsInterface(object) || (log && log->TakesWheel())) return;
    Steered().SetZoomLevel(Steered().TargetZoomLevel() + delta * ZoomPerNotch, ManualZoomDuration,
                           ManualZoomDelay, true);
}

// Cards.

void MapCameraInput::OnDragCardStart(Card* card) {
    if (QuorvelEngine::BaseGame::Instance()->LocalPlayerInEncounter() || card->GoesIntoSlot()) return;
    _followCard = card;
    TakeForCard(CameraState::DraggingCard);
}

void MapCameraInput::OnDragCardEnd() {
    if (std::exchange(_followCard, nullptr)) ReturnFromCard(CameraState::DraggingCard);
}

void MapCameraInput::OnFocusCardStart() {
    if (!QuorvelEngine::BaseGame::Instance()->LocalPlayerInEncounter()) TakeForCard(CameraState::FocusedCard);
}

void MapCameraInput::OnFocusCardEnd() { ReturnFromCard(CameraState::FocusedCard); }

// A card that was being read may be taken up at once.
void MapCameraInput::TakeForCard(CameraState state) {
    const MapCameraController& camera = Steered();
    if (camera.IsEngaged())
        _interruptedCourse = {camera.CameraState(), camera.FollowsGameplay()};
    else if (camera.CameraState() != CameraState::FocusedCard)
        _interruptedCourse.reset();
    Steered().SetCameraState(state);
}

// A card only borrows the camera, which goes back to where it was sent; from afar, after a look at what the
// card does there. With a gamepad the player has aimed by it.
void MapCameraInput::ReturnFromCard(CameraState state) {
    constexpr float SecondsToSee = 1.6f;
    if (Steered().CameraState() != state) return;
    const std::optional<Course> course = std::exchange(_interruptedCourse, std::nullopt);
    if (!course || InputController::Instance()->IsController())
        return Steered().SetCameraState(CameraState::None);
    Steered().SetCameraState(course->State);
    Steered().SetFollowsGameplay(course->FollowsGameplay);
    if (course->IsLeft) Steered().StayUntil(Time::ScaledTime() + SecondsToSee);
}

// Keys, edges and sticks.

void MapCameraInput::Steer() {
    if (IsDraggingBoard()) MeasureDrag();
    if (!Vantle::Window::HasFocus() || !PlayerInput::Instance()->CameraInputEnabled()) return;
    const InputController& input = *InputController::Instance();
    if (input.IsController()) SteerByGamepad();
    if (!input.IsMouseAndKeyboard()) return;

    FocusByKeyboard(Steered());
    if (const Vector2 keys = InputController::Actions().ScrollMap().Vector(); keys != Vector2::Zero)
        Scroll(keys.Normalized());
    else if (Steered().CameraState() == CameraState::DraggingCard)
        UpdateCardDraggingMovement(input.MousePosition().XY());
    else
        UpdateSideOfScreenMovement(input.MousePosition().XY());
}

void MapCameraInput::SteerByGamepad() {
    const VantleCommon::InputActionsBase& actions = InputController::Actions();
    // Zooming and the pace of others' turns share a stick: the stronger direction counts.
    if (const float zoom = actions.CameraZoom().Value();
        std::abs(zoom) > std::abs(actions.ScaleOffTurnTimeSpeed().Value())) {
        const float level = Steered().ZoomLevel() - zoom * StickZoomPerSecond * Vantle::Clock::DeltaTime();
        Steered().SetZoomLevelNow(std::clamp(level, -1.f, 1.f));
    }
    if (PlayerInput::Instance()->MoveActionInputEnabled() && actions.FocusLocalPlayer().WasPressed())
        _selectedTileMarker->StopScrollMapRepeat();
    if (!FocusByGamepad(Steered())) _selectedTileMarker->ReadStick();
    _selectedTileMarker->LeadCamera();
}

void MapCameraInput::UpdateSideOfScreenMovement(Vector2 pointer) {
    const Vector2 size = Screen::Size();
    const bool mayScroll =
        MapCameraController::EnableSideScrolling && Screen::IsFullScreen() && !IsDraggingBoard();
    const bool isOnBorder =
        pointer.x <= .5f || pointer.y <= .5f || pointer.x >= size.x - 1.5f || pointer.y >= size.y - 1.5f;
    Scroll(mayScroll && isOnBorder ? (pointer - size / 2).Normalized() : Vector2::Zero);
}

void MapCameraInput::UpdateCardDraggingMovement(Vector2 pointer) {
    const auto* hand = Vantle::World::Find<IHand>();
    if ((hand && hand->IsInFan(_followCard)) || IsOverGoodTarget()) return Scroll({});
    const Vector2 size = Screen::Size();
    const float sideScale = 768 / size.y;
    Scroll({DepthInZones(pointer.x, size.x, CardDragLeft * sideScale, CardDragRight * sideScale),
            DepthInZones(pointer.y, size.y, CardDragBottom, CardDragTop)});
}

void MapCameraInput::Scroll(Vector2 way) {
    MapCameraController& camera = Steered();
    if (way != Vector2::Zero && _interruptedCourse) _interruptedCourse->IsLeft = true;
    if (way != Vector2::Zero && camera.CameraState() != CameraState::DraggingCard) {
        camera.SetCameraState(CameraState::None);
        camera.Coast({});
    }
    _scroll = Lerp(_scroll, way, CatchUp(ScrollInertia));
    if (way == Vector2::Zero && (camera.IsEngaged() || _scroll.Length() < LeastScroll)) _scroll = {};
    if (_scroll == Vector2::Zero) return;

    const Vector2 centre = Screen::Size() / 2;
    const Vector2 pixels = _scroll * (ScrollSpeed * Screen::Size().y / 720 * Vantle::Clock::DeltaTime());
    camera.Pan(camera.ScreenPointToGroundPlanePoint(centre + pixels) -
               camera.ScreenPointToGroundPlanePoint(centre));
}

}  // namespace Veskaran::QuorvelVantle
