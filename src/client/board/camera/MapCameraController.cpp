#include "client/board/camera/MapCameraController.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraInput.h"
#include "client/board/camera/MapCameraPostEffects.h"
#include "client/board/camera/SelectedTileMarker.h"
#include "client/fx/GameplayTime.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/session/options/GraphicsSettings.h"
#include "common/core/Time.h"
#include "engine/board/TileEncounter.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"
#include "stage/render/post/PostProcessingProfile.h"
#include "stage/tween/SmoothDamp.h"
#include "vantle/math/Plane.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using QuorvelEngine::Creature;
using QuorvelEngine::Pos;
using Vantle::Quaternion;
using Vantle::Vector3;
using State = CameraState;

namespace {

// Both limits are well below a pixel. Stopping there lets the renderer keep its picture of the scenery.
constexpr float RestingDistance = .004f, RestingSpeed = .08f;

// The place of the creature's fight, or the tile on which it is about to step, or else its own.
Pos PlaceOfAction(const Creature& creature) {
    const QuorvelEngine::Combat& combat = *BaseGame::Instance()->Combat();
    if (combat.IsInCombat(&creature)) return combat.CombatPos();
    const QuorvelEngine::TileEncounter* encounter = creature.CurrentTileEncounter();
    return encounter && encounter->PreparingToMove() ? encounter->EndPos() : creature.MapPos();
}

// The picture as it would be if the camera looked at another point of the ground: where on the screen a point
// would appear, and which look would bring a point to a given place of the screen.
struct Framing {
    const Vantle::Camera& Camera;
    Vector3 Centre;  // at which the camera looks now

    Vector3 LookToShowAt(const Vector3& point, Vantle::Vector2 place) const {
        const Vantle::Ray ray = Camera.ViewportPointToRay(place);
        return point - (MapCameraController::RayToGroundPlanePoint(ray) - Centre);
    }
    Vantle::Vector2 PlaceFrom(const Vector3& look, const Vector3& point) const {
        return Camera.WorldToViewportPoint(point - look + Centre).XY();
    }
};

// How far the panels over the board reach when they are largest, in parts of the screen from its lower left.
// The numbers stand here because a panel only knows how large it is now, and the board mustn't shift when one
// opens.
struct Corner {
    float Edge, Top;
};
constexpr Corner OwnHeroAndNotices{.36f, .52f}, Feed{.78f, .44f};
constexpr float HandTop = .26f;                       // and that of its hints
constexpr float PlaqueEnd = .26f, PlaqueFoot = .58f;  // which tells whose turn it is
constexpr float DialMiddle = .5f, DialReach = .11f;
constexpr float AdviceTop = .4f;  // in lessons
// The highest places at which the dial leaves free what is told above a figure, the sign of a goal, and
// whoever stands behind the hero.
constexpr float HighestTold = .62f, HighestGoal = .67f, HighestWithNeighbours = .7f;
constexpr float RightmostAsked = .58f;  // which leaves the tile free beside a question about it

float TileStep() {
    const MapController& map = *MapController::Instance();
    return Distance(map.MapPosToWorldPos({0, 0}), map.MapPosToWorldPos({1, 0}));
}

}  // namespace

SAVED_MEMBERS(MapCameraController, DistanceAccelerationMultiplier, MinimumAcceleration, SmoothingFactor,
              SmoothedMaxSpeed, EndGameLoopingRotateDuration, StopLoopingRotateDuration, EndGameZoomLevel,
              EndGameFieldOfView, EndGamePairFieldOfView, EndGameHeadroom, ZoomedOutBlur, ZoomDistance,
              ZoomRotation, ZoomCentring, ZoomHeadroom, PrologueZoomCentring,
              CameraLookAtDefaultScreenUnitOffset, CameraLookAtTopScreenUnitOffset, _dragSlowdownDefault,
              _dragSlowdownTouch, _selectedTileMarker)

void MapCameraController::InitSingletonInstance() {
    _camera = SceneObject().Component<Vantle::Camera>();
    _input = SceneObject().Component<MapCameraInput>();
    _fieldOfView = _camera->FieldOfView;

    const float seatYaw = MapController::Instance()->SeatRotation().EulerAngles().y;
    _initialCameraRotation = Quaternion::Euler(ZoomRotation.Evaluate(0), seatYaw + 180, 0);
    Transform().SetRotation(_initialCameraRotation);
    _initialCameraPosition = Transform().Position();
    _initialCameraPosition = PointToCameraPos(Vector3::Zero);
    Transform().SetPosition(_initialCameraPosition);
    if (BaseGame::Instance()->IsPrologue()) ZoomCentring = PrologueZoomCentring;
    SetZoomLevelNow(-1);
}

// The camera's state and its target.

void MapCameraController::SetCameraState(State state) {
    _cameraState = state;
    if (state == State::None || state == State::Dragging || state == State::DraggingCard)
        _followGameplay = false;
}

bool MapCameraController::IsEngaged() const {
    return _cameraState == State::LookAtPos || _cameraState == State::FollowingCreature;
}

void MapCameraController::Engage(State state) {
    if (!IsEngaged()) {
        _cameraVelocity = {};
        _cameraSpeed = 0;
    }
    _cameraState = state;
    _leavesAt = 0;
}

void MapCameraController::LookAt(const Vector3& target) {
    if (IsDebug) return;
    Engage(State::LookAtPos);
    _targetLookAtPos = target.ToGround();
}

void MapCameraController::LookAt(Pos pos) { LookAt(MapController::Instance()->GetWorldPos(pos)); }

void MapCameraController::FollowCreature(Creature* creature) {
    if (IsDebug || !creature) return;
    // An older target would lead it astray while the creature is hidden.
    if (!IsEngaged()) _targetLookAtPos = LookAtPos();
    Engage(State::FollowingCreature);
    _targetCreature = creature;
    if (const QuorvelEngine::ITurnTaker* current = BaseGame::Instance()->TurnManager()->Current())
        _followGameplay = current->Id() == creature->TurnTakerId();
}

bool MapCameraController::IsFollowingCreature(const Creature* creature) const {
    return _cameraState == State::FollowingCreature && _targetCreature == creature;
}

Vector3 MapCameraController::LookAtPos() const {
    Vantle::Vector2 place = _lookAtScreenOffset == CameraLookAtOffset::Top
                                ? CameraLookAtTopScreenUnitOffset
                                : CameraLookAtDefaultScreenUnitOffset;
    place.y -= std::max(_headroom, ZoomHeadroom.Evaluate(_zoomLevel));
    return RayToGroundPlanePoint(_camera->ViewportPointToRay(place));
}

void MapCameraController::SetLookAtPos(const Vector3& position) {
    if (!IsDebug) Move((position - LookAtPos()).ToGround());
}

Vector3 MapCameraController::Framed(const Vector3& point) const {
    constexpr float Closeness = .5f;  // from which the hero alone fills the picture
    const QuorvelEngine::Player* player = BaseGame::Instance()->LocalPlayer();
    const bool isOwnHero =
        player && player->Creature() && _zoomLevel < Closeness &&
        _lookAtScreenOffset == CameraLookAtOffset::Default &&
        point == MapController::Instance()->GetWorldPos(PlaceOfAction(*player->Creature())).ToGround();
    if (const std::optional<Vector3> goal = isOwnHero && Goal ? Goal() : std::nullopt)
        return FramedWith(point, *goal);
    // Lessons point at other places, but at home the hero would have half of the picture full of sea.
    const float share = isOwnHero && BaseGame::Instance()->IsPrologue() ? 2 : 1;
    const Vector3 inwards = point * (-share * ZoomCentring.Evaluate(_zoomLevel));
    if (_lookAtScreenOffset != CameraLookAtOffset::Top) {
        const Framing framing{*_camera, LookAtPos()};
        const Vantle::Vector2 place = framing.PlaceFrom(point + inwards, point),
                              kept{std::min(place.x, RightmostAsked), std::min(place.y, HighestTold)};
        return _zoomLevel >= Closeness || kept == place ? point + inwards : framing.LookToShowAt(point, kept);
    }
    // A card is shown at the left then: the point may only slide to the right and downwards on the screen.
    const Vector3 right = Transform().Right(), ahead = Transform().Forward().ToGround().Normalized();
    return point + right * std::min(inwards.Dot(right), 0.f) + ahead * std::max(inwards.Dot(ahead), 0.f);
}

Vector3 MapCameraController::BesidePanels(const Vector3& look, const Vector3& point) const {
    const Framing framing{*_camera, LookAtPos()};
    const Vantle::Vector2 place = framing.PlaceFrom(look, point);
    const Vector3 foot = point - Transform().Forward().ToGround().Normalized() * (TileStep() / 2);
    const float covered = std::max(HandTop - framing.PlaceFrom(look, foot).y, 0.f);
    Vantle::Vector2 kept{place.x, place.y + covered};
    if (kept.y < OwnHeroAndNotices.Top) kept.x = std::max(kept.x, OwnHeroAndNotices.Edge);
    if (kept.y < Feed.Top) kept.x = std::min(kept.x, Feed.Edge);
    return kept == place ? look : framing.LookToShowAt(point, kept);
}

// Shows hero and goal in the middle of the free part, with the goal's sign below the dial; if that is too
// small for both, the hero near its edge, with room for his neighbours.
Vector3 MapCameraController::FramedWith(const Vector3& hero, const Vector3& goal) const {
    const Framing framing{*_camera, LookAtPos()};
    const Vantle::Vector2 freeMin{.14f, BaseGame::Instance()->IsPrologue() ? AdviceTop : .32f},
        freeMax{Feed.Edge, .74f};
    Vector3 look = framing.LookToShowAt((hero + goal) / 2, (freeMin + freeMax) / 2);
    if (const Vantle::Vector2 sign = framing.PlaceFrom(look, goal); sign.y > HighestGoal)
        look = framing.LookToShowAt(goal, {sign.x, HighestGoal});
    const Vantle::Vector2 place = framing.PlaceFrom(look, hero);
    // Whoever and whatever is behind the hero shows below the dial, unless only that pushes the goal out at
    // the foot.
    const float withGoal = freeMin.y + place.y - framing.PlaceFrom(look, goal).y;
    const float highest =
        withGoal > freeMax.y ? HighestWithNeighbours : std::max(withGoal, HighestWithNeighbours);
    const float reach = framing.PlaceFrom(look, hero + Transform().Right() * TileStep()).x - place.x;
    const float rightmost = freeMax.x - reach;
    const auto leftmostAt = [&](float height) {
        return height < OwnHeroAndNotices.Top ? OwnHeroAndNotices.Edge + reach / 2
                                              : std::max(freeMin.x, 1.5f * reach);
    };
    Vantle::Vector2 kept{place.x, std::clamp(place.y, freeMin.y, highest)};
    kept.x = std::clamp(place.x, leftmostAt(kept.y), rightmost);
    // Neither the hero nor whoever stands beside him is below the plaque that tells whose turn it is.
    const float besidePlaque = PlaqueEnd + 1.5f * reach;
    if (kept.x < besidePlaque && kept.y > PlaqueFoot) {
        const float goalAside = framing.PlaceFrom(look, goal).x - place.x;
        if (besidePlaque + goalAside <= freeMax.x)
            kept.x = besidePlaque;
        else
            kept.y = PlaqueFoot;
    }
    if (kept != place) look = framing.LookToShowAt(hero, kept);
    // Where there is no room below the dial, the sign stands beside it.
    const Vantle::Vector2 sign = framing.PlaceFrom(look, goal);
    // The look that moves the sign there, unless it would take the hero's own room.
    const auto movedTo = [&](Vantle::Vector2 signPlace) -> std::optional<Vector3> {
        constexpr float Tolerance = .005f;
        const Vector3 moved = framing.LookToShowAt(goal, signPlace);
        const Vantle::Vector2 there = framing.PlaceFrom(moved, hero);
        const bool hasRoom = there.x >= leftmostAt(there.y + Tolerance) - Tolerance &&
                             there.x <= rightmost + Tolerance && there.y >= freeMin.y - Tolerance;
        return hasRoom ? std::optional(moved) : std::nullopt;
    };
    if (sign.x < PlaqueEnd && sign.y > PlaqueFoot)
        return movedTo({PlaqueEnd, sign.y}).value_or(movedTo({sign.x, PlaqueFoot}).value_or(look));
    const float aside = sign.x - DialMiddle;
    if (sign.y <= HighestGoal + .01f || std::abs(aside) >= DialReach) return look;
    // The sign rather goes to the side that brings more of the board into the picture.
    const float boardMiddle = framing.PlaceFrom(look, Vector3::Zero).x - aside;
    const float inwards = boardMiddle < DialMiddle ? DialReach : -DialReach;
    return movedTo({DialMiddle + inwards, sign.y})
        .value_or(movedTo({DialMiddle - inwards, sign.y}).value_or(look));
}

void MapCameraController::Pan(const Vector3& groundDelta) { Move(BoundedDragDelta(groundDelta)); }

Vector3 MapCameraController::BoundedDragDelta(const Vector3& groundDelta) const {
    const Vantle::Bounds& bounds = MapController::Instance()->MapBounds();
    const Vector3 from = LookAtPos(), min = bounds.Min(), max = bounds.Max();
    // From beyond the bounds the camera may come back, without a jump.
    const auto bounded = [&](float Vector3::*axis) {
        return std::clamp(groundDelta.*axis, std::min(min.*axis - from.*axis, 0.f),
                          std::max(max.*axis - from.*axis, 0.f));
    };
    return {bounded(&Vector3::x), 0, bounded(&Vector3::z)};
}

void MapCameraController::Move(const Vector3& delta) {
    if (delta != Vector3::Zero) Transform().SetPosition(Transform().Position() + delta);
}

// Zoom.

void MapCameraController::SetZoomLevel(float zoomLevel, float duration, float delay, bool linear) {
    _zoom.Start(zoomLevel, duration, delay, linear);
}

void MapCameraController::SetZoomLevelNow(float level) {
    _zoom.StopAt(level);
    SetZoomLevelCommon(level);
}

void MapCameraController::ZoomToLevel(float level, float duration, float delay) {
    SetZoomLevel(level, duration, delay, false);
    Vantle::StopRoutine(_delayedZoomOutCoroutine);
}

void MapCameraController::ZoomInOut(float zoomInDelay, float zoomInDuration, float zoomOutDelay,
                                    float zoomOutDuration) {
    ZoomIn(zoomInDuration, zoomInDelay);
    _delayedZoomOutCoroutine =
        StartRoutine(ZoomOutCoroutine(zoomInDelay + zoomInDuration, zoomOutDelay, zoomOutDuration));
}

Vantle::Routine MapCameraController::ZoomOutCoroutine(float wait, float zoomOutDelay, float zoomOutDuration) {
    co_await GameplayTime::WaitForSecondsExt(wait);
    SetZoomLevel(0, zoomOutDuration, zoomOutDelay, false);
}

void MapCameraController::SetZoomLevelCommon(float level) {
    _zoomLevel = level;
    if (_cameraState == State::CameraPath) return;
    const Vector3 centre = CameraPosToGroundPlanePoint(Transform().Position());
    const float height = _initialCameraPosition.y - ZoomDistance.Evaluate(level);
    Transform().SetRotation(
        Quaternion::Euler(ZoomRotation.Evaluate(level), Transform().Rotation().EulerAngles().y, 0));
    const Vector3 forward = Transform().Forward();
    Transform().SetPosition(centre + forward * (height / forward.y));
}

// The ground.

Vector3 MapCameraController::RayToGroundPlanePoint(const Vantle::Ray& ray) {
    const std::optional<float> distance = Vantle::Plane().Intersect(ray);
    return distance ? (ray.Origin + ray.Direction * *distance).ToGround() : Vector3::Zero;
}

Vector3 MapCameraController::ScreenPointToGroundPlanePoint(Vantle::Vector2 screenPoint) const {
    return RayToGroundPlanePoint(_camera->ScreenPointToRay(screenPoint));
}

Vector3 MapCameraController::CameraPosToGroundPlanePoint(const Vector3& mapCameraPos) const {
    return RayToGroundPlanePoint({mapCameraPos, Transform().Forward()});
}

Vector3 MapCameraController::PointToCameraPos(const Vector3& point) const {
    const Vector3 forward = Transform().Forward();
    return (point + forward * (Transform().Position().y / forward.y)).WithY(_initialCameraPosition.y);
}

// Shaking.

void MapCameraController::StartShake(const CameraShakeConfig& config) {
    StopShake();
    _shake.emplace(config);
    MapCameraPostEffects::Instance()->Profile().MotionBlur.Enabled = true;
}

void MapCameraController::StopShake() {
    _shake.reset();
    Move(-std::exchange(_cameraShake, {}));
    _camera->FieldOfView = _fieldOfView;
    MapCameraPostEffects::Instance()->Profile().MotionBlur.Enabled = false;
}

void MapCameraController::UpdateShake(float deltaTime) {
    if (!_shake) return;
    if (_shake->IsOver()) return StopShake();
    _shake->Step(deltaTime, GameplayTime::Scale());
    _cameraShake = Transform().Right() * _shake->Offset().x + Transform().Up() * _shake->Offset().y;
    Move(_cameraShake);
    _camera->FieldOfView = _fieldOfView * _shake->FieldOfViewFactor();
}

// The player's side.

bool MapCameraController::IsSelectedTileMarkerVisible() const { return _selectedTileMarker->IsVisible(); }

// A frame.

void MapCameraController::OnLateUpdate() {
    if (IsDebug != bool(_debugSticks))
        _debugSticks = IsDebug ? UIControllerSelection::SticksTaken.Take() : Vantle::Hold();
    const unsigned before = Transform().Version();
    if (BaseGame::HasInstance()) UpdateCamera(GameplayTime::GameplayDeltaTime());
    _isMoving = Transform().Version() != before;
}

void MapCameraController::UpdateCamera(float deltaTime) {
    Move(-std::exchange(_cameraShake, {}));
    if (_cameraState == State::FollowingCreature) TrackCreature();
    if (IsEngaged())
        ApproachTarget(deltaTime);
    else if (_cameraState != State::CameraPath)
        CoastOn(deltaTime);
    UpdateOrbit(deltaTime);
    if (_zoom.IsRunning() && deltaTime > 0) SetZoomLevelCommon(_zoom.Step(_zoomLevel, deltaTime));
    UpdatePostEffects();
    if (!IsDebug) _input->Steer();
    UpdateShake(deltaTime);
}

void MapCameraController::TrackCreature() {
    if (!_targetCreature || !_targetCreature->IsVisibleToLocalPlayer()) return;
    const Pos pos = PlaceOfAction(*_targetCreature);
    _targetLookAtPos = MapController::Instance()->GetWorldPos(pos);
    _selectedTileMarker->Select(pos);
}

void MapCameraController::ApproachTarget(float deltaTime) {
    if (deltaTime <= 0 || Time::ScaledTime() < _leavesAt) return;
    const Vector3 from = LookAtPos(), to = Framed(_targetLookAtPos);
    const float distance = Distance(from, to), speedBefore = _cameraVelocity.Length();
    if (distance < RestingDistance) {
        _cameraVelocity = {};
        return;
    }
    if (_cameraSpeed < SmoothedMaxSpeed)
        _cameraSpeed +=
            std::max(distance * distance * DistanceAccelerationMultiplier, MinimumAcceleration) * deltaTime;
    SetLookAtPos(SmoothDamp(from, to, _cameraVelocity, SmoothingFactor, _cameraSpeed, deltaTime));
    if (_cameraVelocity.Length() < speedBefore) _cameraSpeed = _cameraVelocity.Length();
}

float MapCameraController::DragSlowdown() const {
    return VantleCommon::InputController::Instance()->IsTouch() ? _dragSlowdownTouch : _dragSlowdownDefault;
}

void MapCameraController::CoastOn(float deltaTime) {
    if (_cameraVelocity.Length() < RestingSpeed) {
        _cameraVelocity = {};
        return;
    }
    _cameraVelocity *= 1 - Vantle::Clamp01(DragSlowdown() * deltaTime);
    Pan(LimitStep(_cameraVelocity * deltaTime));
}

void MapCameraController::UpdatePostEffects() const {
    MapCameraPostEffects& effects = *MapCameraPostEffects::Instance();
    const ViewOptions& options = ViewOptions::Current();
    effects.MapBlurAmount = options.FogSupported ? ZoomedOutBlur * std::max(-_zoomLevel, 0.f) : 0;
    Vantle::TiltShiftModel& tiltShift = effects.Profile().TiltShift;
    tiltShift.Enabled = _zoomLevel > 0 && options.TiltShiftSupported;
    if (!tiltShift.Enabled) return;
    const Vector3 eye = Transform().Position();
    tiltShift.Settings.BlurAmount = _zoomLevel;
    tiltShift.Settings.FocalPoint = Distance(eye, CameraPosToGroundPlanePoint(eye));
}

Vector3 MapCameraController::LimitStep(const Vector3& step) {
    return {std::clamp(step.x, -1.f, 1.f), 0, std::clamp(step.z, -1.f, 1.f)};
}

}  // namespace Veskaran::QuorvelVantle
