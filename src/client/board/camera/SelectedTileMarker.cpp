#include "client/board/camera/SelectedTileMarker.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/camera/StickAim.h"
#include "client/board/tiles/TileController.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/SmoothDamp.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Pos;
using Vantle::Vector3;
using VantleCommon::InputController;

namespace {

constexpr float PushedStick = .65f;
constexpr float TrailSeconds = .1f, TrailTolerance = .004f;

bool HasGamepad() { return InputController::Instance()->IsController(); }
Vantle::Vector2 MapStick() { return InputController::Actions().ScrollMap().Vector(); }
bool IsStickPushed() { return MapStick().Length() > PushedStick; }

// The place of the own hero while the marker stands beside him, since a step there leads from him.
std::optional<Pos> HeroBeside(Pos marked) {
    const QuorvelEngine::Player* player = QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    if (!player || !player->Creature() || Pos::HexDistance(marked, player->Creature()->MapPos()) != 1)
        return std::nullopt;
    return player->Creature()->MapPos();
}

// A rival may be shown in the own turn, or a goal that somebody has spoken of. Steps start at the own hero.
std::optional<Pos> OwnPlaceWhileAnotherIsShown() {
    const QuorvelEngine::Player* player = QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    const MapCameraController& camera = *MapCameraController::Instance();
    if (!player || !player->Creature() || !player->IsOnTurn() || !camera.IsEngaged() ||
        camera.IsFollowingCreature(player->Creature()))
        return std::nullopt;
    return player->Creature()->MapPos();
}

}  // namespace

SAVED_MEMBERS(SelectedTileMarker, HoldSeconds, GlideSpeed, FastMovementSpeed, _ring, _arrow, _pin)

void SelectedTileMarker::OnStart() {
    for (const TileController* tile : MapController::Instance()->TileControllers())
        _tileBounds = _tileBounds.Including(tile->Transform().Position());
    ShowOnSelectedTile();
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &SelectedTileMarker::OnInputControlSchemesChanged);
}

void SelectedTileMarker::OnInputControlSchemesChanged() {
    if (!HasGamepad() || !MapCameraController::HasInstance()) return;
    MapCameraController& camera = *MapCameraController::Instance();
    const Vector3 middle = camera.RayToGroundPlanePoint(camera.Camera().ViewportPointToRay({0.5f, 0.5f}));
    if (const TileController* view = MapController::Instance()->GetClosestTileControllerToWorldPos(middle))
        PlayerInput::Instance()->SetSelectedTilePos(view->Tile()->MapPos());
    ShowOnSelectedTile();
}

void SelectedTileMarker::OnUpdate() {
    const float alpha = Alpha();
    const bool points = alpha > 0 && MapStick() != Vantle::Vector2::Zero;
    _ring->SetAlpha(alpha);
    _arrow->SetAlpha(points ? alpha : 0);
    if (points)
        _arrow->Transform().Parent()->SetRotation(
            Vantle::Quaternion::LookRotation(StickDirectionAt(Transform().Position())));
    PlacePin(_isGliding && HasGamepad() ? 1 : alpha);
    if (!HasGamepad() || !PlayerInput::Instance()->CameraInputEnabled()) StopScrollMapRepeat();
}

// Low over the ground, so that it isn't taken for a mark on the tile behind, but over the head of whoever
// stands there. The own hero needs none.
void SelectedTileMarker::PlacePin(float alpha) {
    constexpr float OverGround = .1f, OverHead = 1.9f, OverTheKing = 2.5f;
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    const Pos marked = PlayerInput::Instance()->SelectedTilePos();
    const QuorvelEngine::Tile* tile = game.TileManager()->GetTile(marked);
    const QuorvelEngine::Creature* figure = tile ? tile->GetCreature() : nullptr;
    if (figure && !figure->IsVisibleToLocalPlayer()) figure = nullptr;
    const bool isOwn = figure && figure == game.LocalPlayer()->Creature();
    const bool isLed = MapCameraController::Instance()->IsEngaged() && !game.LocalPlayer()->IsOnTurn();
    _pin->SetAlpha(isOwn || isLed || alpha == 0 ? 0 : 1);
    Vantle::Transform& place = *_pin->Transform().Parent();
    place.SetLocalPosition(Vector3::Up * (!figure ? OverGround : figure->IsKing() ? OverTheKing : OverHead));
    if (const Vantle::Camera* board = Vantle::Camera::Main())
        place.SetRotation(Vantle::Quaternion::LookRotation(-board->Transform().Forward()));
}

float SelectedTileMarker::Alpha() const {
    if (!HasGamepad() || _isGliding || !PlayerInput::Instance()->CameraInputEnabled()) return 0;
    return MapCameraController::Instance()->IsEngaged() ? .5f : 1;
}

void SelectedTileMarker::Select(Pos pos) {
    if (!HasGamepad()) return;
    PlayerInput::Instance()->SetSelectedTilePos(pos);
    ShowOnSelectedTile();
}

void SelectedTileMarker::ShowOnSelectedTile() {
    _isGliding = false;
    Transform().SetPosition(
        MapController::Instance()->GetWorldPos(PlayerInput::Instance()->SelectedTilePos()));
}

void SelectedTileMarker::ReadStick() {
    const VantleCommon::InputActionsBase& actions = InputController::Actions();
    MapCameraController& camera = *MapCameraController::Instance();
    if (actions.ScrollMap().WasPressed()) {
        if (const std::optional<Pos> own = OwnPlaceWhileAnotherIsShown()) Select(*own);
        camera.SetCameraState(CameraState::None);
    }

    const bool isFast =
        actions.FastMovement().IsPressed() && camera.CameraState() != CameraState::FocusedCard;
    if (isFast || actions.ScrollMap().WasPressed() || actions.ScrollMap().WasReleased())
        StopScrollMapRepeat();
    if (!isFast && actions.ScrollMap().WasPressed())
        _scrollMapRepeatCoroutine = StartRoutine(ScrollMapRepeat());
}

void SelectedTileMarker::LeadCamera() {
    MapCameraController& camera = *MapCameraController::Instance();
    if (camera.IsEngaged() || camera.CameraState() == CameraState::CameraPath) return;
    const Vantle::InputAction& fastMovement = InputController::Actions().FastMovement();
    if (fastMovement.IsPressed() || fastMovement.WasReleased()) {
        camera.SetCameraState(CameraState::None);
        fastMovement.IsPressed() ? UpdateFastMovement(FastMovementSpeed) : ShowOnSelectedTile();
    }
    const std::optional<Pos> hero =
        _isGliding ? std::nullopt : HeroBeside(PlayerInput::Instance()->SelectedTilePos());
    const Vector3 shown = hero ? MapController::Instance()->GetWorldPos(*hero) : Transform().Position();
    const Vector3 from = camera.LookAtPos(),
                  to = camera.BesidePanels(camera.Framed(shown.ToGround()), Transform().Position());
    if (!Approx(from, to, TrailTolerance) && Vantle::Clock::DeltaTime() > 0)
        camera.SetLookAtPos(SmoothDamp(from, to, _smoothVelocity, TrailSeconds * Vantle::Clock::TimeScale()));
}

void SelectedTileMarker::StopScrollMapRepeat() {
    if (!_scrollMapRepeatCoroutine) return;
    Vantle::StopRoutine(_scrollMapRepeatCoroutine);
    ShowOnSelectedTile();
}

Vantle::Routine SelectedTileMarker::ScrollMapRepeat() {
    while (true) {
        ShowOnSelectedTile();
        while (!IsStickPushed()) co_await Vantle::NextFrame();
        if (const auto* next = NeighbourTowardsStick(PlayerInput::Instance()->SelectedTilePos()))
            Select(next->MapPos());
        co_await Vantle::RealSeconds(HoldSeconds);
        while (IsStickPushed()) {
            UpdateFastMovement(GlideSpeed);
            co_await Vantle::NextFrame();
        }
    }
}

void SelectedTileMarker::UpdateFastMovement(float speed) {
    _isGliding = true;
    if (MapStick() == Vantle::Vector2::Zero) return;
    const Vector3 wanted = Transform().Position() +
                           StickDirectionAt(Transform().Position()) * (speed * Vantle::Clock::DeltaTime());
    const Vector3 min = _tileBounds.Min(), max = _tileBounds.Max();
    Transform().SetPosition({std::clamp(wanted.x, min.x, max.x), 0, std::clamp(wanted.z, min.z, max.z)});
    if (const TileController* nearest =
            MapController::Instance()->GetClosestTileControllerToWorldPos(Transform().Position()))
        PlayerInput::Instance()->SetSelectedTilePos(nearest->Tile()->MapPos());
}

}  // namespace Veskaran::QuorvelVantle
