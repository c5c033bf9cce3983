// Orbits and scripted paths of the board's camera.
#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/camera/SelectedTileMarker.h"
#include "client/fx/GameplayTime.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/animation/CameraPathAnimator.h"
#include "stage/render/Camera.h"
#include "stage/tween/Tween.h"
#include "vantle/math/Angles.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Quaternion;
using Vantle::Vector3;

namespace {

// In degrees about the vertical.
float Bearing(const Vector3& direction) {
    return std::atan2(direction.x, direction.z) * Vantle::DegreesPerRadian;
}

// Part of the shorter way from one direction to the other, along the ground.
Vector3 Turned(const Vector3& from, const Vector3& to, float fraction) {
    const float turn = Vantle::DeltaAngle(Bearing(from), Bearing(to));
    return Quaternion::Euler(0, turn * Vantle::Clamp01(fraction), 0) * from;
}

}  // namespace

void MapCameraController::PlayIntro(bool newGame, TransactionPtr introTransaction) {
    SceneObject().Component<ICameraIntro>()->PlayIntro(newGame, std::move(introTransaction));
}

// Orbits.

void MapCameraController::RotateAround(const Vector3& startDirection, const Vector3& endDirection,
                                       float rotateTime, float slerpTime,
                                       TransactionPtr onCompleteTransaction) {
    _rotation.Hold(std::move(onCompleteTransaction));
    if (rotateTime <= 0) {
        _rotateAroundConfig.reset();
        ViewFrom(endDirection);
        _rotation.Complete();
        return;
    }
    _rotateAroundConfig = {
        .SlerpStartDirection = (Transform().Position() - LookAtPos()).ToGround().Normalized(),
        .StartDirection = startDirection,
        .EndDirection = endDirection,
        .SlerpTime = slerpTime,
        .RotateTime = rotateTime};
}

void MapCameraController::LoopingRotateAroundPoint(const Vector3& targetPoint, float fullRotationDuration) {
    _continueRotateAroundConfig = {fullRotationDuration > 0 ? 360 / fullRotationDuration : 0, targetPoint};
}

Vantle::Routine MapCameraController::StopLoopingRotate() {
    const Vantle::WeakReference<MapCameraController> camera =
        this;  // the routine is another's, and may outlive it
    while (camera && _rotateAroundConfig) co_await Vantle::NextFrame();
    if (!camera || !_continueRotateAroundConfig) co_return;

    const float fullSpeed = _continueRotateAroundConfig->DegreesPerSecond;
    for (float left = StopLoopingRotateDuration; left > 0; left -= GameplayTime::GameplayDeltaTime()) {
        _continueRotateAroundConfig->DegreesPerSecond = fullSpeed * left / StopLoopingRotateDuration;
        co_await Vantle::NextFrame();
        if (!camera || !_continueRotateAroundConfig) co_return;
    }
    _continueRotateAroundConfig.reset();
}

void MapCameraController::RotateZoomAroundToFrontOfTargetCreature(const Vantle::Transform* figure,
                                                                  float moveToStartDuration,
                                                                  float rotateAroundFrontDuration) {
    ZoomToLevel(EndGameZoomLevel, moveToStartDuration, 0);
    if (!figure) return;
    const Vector3 front = figure->Forward(), centre = figure->Position();
    auto thenOrbit = QuorvelEngine::SimpleTransaction::Create(
        [camera = Vantle::WeakReference<MapCameraController>(this), centre] {
            if (camera) camera->LoopingRotateAroundPoint(centre, camera->EndGameLoopingRotateDuration);
        });
    RotateAround(Quaternion::Euler(0, -45, 0) * front, Quaternion::Euler(0, 45, 0) * front,
                 moveToStartDuration + rotateAroundFrontDuration, moveToStartDuration, std::move(thenOrbit));
}

void MapCameraController::MakePortraitOf(const Vector3& one, const Vector3& other, float duration) {
    const Vector3 line = other - one;
    Vector3 side{line.z, 0, -line.x};
    if (side.Dot(Transform().Position() - one) < 0) side = -side;
    LookAt((one + other) / 2);
    RotateAround(side, side, duration, duration);
    ZoomToLevel(EndGameZoomLevel, duration, 0);
    ChangeLens(EndGamePairFieldOfView, duration);
}

void MapCameraController::ChangeLens(float fieldOfView, float duration) {
    const float lens = _fieldOfView, headroom = _headroom;
    Vantle::Tween::To(this, duration).Ease(Vantle::EaseType::CubicInOut).Value(0, 1, [=, this](float part) {
        _headroom = Vantle::Lerp(headroom, EndGameHeadroom, part);
        _camera->FieldOfView = _fieldOfView = Vantle::Lerp(lens, fieldOfView, part);
    });
}

void MapCameraController::UpdateOrbit(float deltaTime) {
    if (_rotateAroundConfig) {
        RotateAroundConfig& orbit = *_rotateAroundConfig;
        orbit.Timer += deltaTime;
        const Vector3 swept =
            Turned(orbit.StartDirection, orbit.EndDirection, orbit.Timer / orbit.RotateTime);
        const float joined = orbit.SlerpTime > 0 ? Vantle::Clamp01(orbit.Timer / orbit.SlerpTime) : 1;
        // The camera begins beside the sweep, and closes what is left of that gap on the way. So it never
        // changes sides halfway.
        const float gap =
            Vantle::DeltaAngle(Bearing(orbit.StartDirection), Bearing(orbit.SlerpStartDirection));
        ViewFrom(Quaternion::Euler(0, EaseInOutCubic(gap, 0, joined), 0) * swept);
        if (orbit.Timer < orbit.RotateTime) return;
        _rotateAroundConfig.reset();
        _rotation.Complete();
    } else if (_continueRotateAroundConfig) {
        TurnAround(_continueRotateAroundConfig->RotateArountPoint,
                   _continueRotateAroundConfig->DegreesPerSecond * deltaTime);
    }
}

void MapCameraController::ViewFrom(const Vector3& direction) {
    const Vector3 centre = LookAtPos();
    TurnAround(centre, Bearing(direction) - Bearing(Transform().Position() - centre));
}

void MapCameraController::TurnAround(const Vector3& point, float degrees) {
    const Quaternion turn = Quaternion::Euler(0, degrees, 0);
    Transform().SetPosition(point + turn * (Transform().Position() - point));
    Transform().SetRotation((turn * Transform().Rotation()).Normalized());
}

// Paths.

void MapCameraController::PlayCameraSequence(Vantle::CameraPathAnimator& cameraPathAnimator,
                                             TransactionPtr completeTransaction) {
    if (_cameraPathAnimator) _cameraPathAnimator->Pause();
    OnCameraPathFinished();
    _cameraPathAnimator = &cameraPathAnimator;
    _cameraPath.Hold(std::move(completeTransaction));
    SetCameraState(CameraState::CameraPath);
    cameraPathAnimator.AnimatedObject = &Transform();
    cameraPathAnimator.Seek(0);
    cameraPathAnimator.Finished.Add(this, &MapCameraController::OnCameraPathFinished);
    cameraPathAnimator.Play();
}

void MapCameraController::OnCameraPathFinished() {
    if (Vantle::CameraPathAnimator* animator = std::exchange(_cameraPathAnimator, nullptr))
        animator->Finished.Remove(this, &MapCameraController::OnCameraPathFinished);
    _cameraPath.Complete();
}

void MapCameraController::SetToCameraSequenceStart(Vantle::CameraPathAnimator& cameraPathAnimator) {
    const auto own = std::exchange(cameraPathAnimator.AnimatedObject, &Transform());
    cameraPathAnimator.Seek(0);
    cameraPathAnimator.AnimatedObject = own;
    SetCameraState(CameraState::CameraPath);
}

void MapCameraController::ActivateGameplayCamera(QuorvelEngine::Pos activatePos, float pathTransitionDuration,
                                                 bool followGameplay) {
    if (_cameraState == CameraState::CameraPath) {
        const Vector3 goal = MapController::Instance()->GetWorldPos(activatePos) + _initialCameraPosition;
        SetZoomLevelNow(0);  // the level of the goal
        _cameraVelocity = {};
        if (pathTransitionDuration <= 0) {
            Transform().SetPosition(goal);
            Transform().SetRotation(_initialCameraRotation);
        } else {
            Vantle::Tween::To(&Transform(), pathTransitionDuration)
                .Position(goal)
                .Rotation(_initialCameraRotation)
                .Ease(Vantle::EaseType::SineInOut)
                .OnComplete([this] { _cameraState = CameraState::None; });
        }
    } else {
        LookAt(activatePos);
    }
    _selectedTileMarker->Select(activatePos);
    _followGameplay = followGameplay;
}

}  // namespace Veskaran::QuorvelVantle
