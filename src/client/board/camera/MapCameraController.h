#pragma once

#include <functional>
#include <optional>

#include "client/board/camera/CameraShake.h"
#include "client/board/camera/ZoomAnimation.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"
#include "vantle/math/Ray.h"

namespace Veskaran::QuorvelVantle {

class MapCameraInput;
class SelectedTileMarker;

ENUM(CameraState, int, None, LookAtPos, FollowingCreature, Dragging, DraggingCard, FocusedCard, CameraPath)
// The part of the screen in which the camera shows its target.
ENUM(CameraLookAtOffset, int, Default, Top)

// Shows the board when a match begins. The component stands beside the camera.
class ICameraIntro {
public:
    virtual void PlayIntro(bool newGame, QuorvelEngine::TransactionPtr introTransaction) = 0;

protected:
    ~ICameraIntro() = default;
};

// Moves the camera above the board: it follows, coasts, zooms, orbits and shakes, and comes wholly to rest in
// between. Beside it, MapCameraInput steers it for the player and MapCameraDirector for the match. Times are
// seconds of gameplay.
class MapCameraController : public Common::SceneBehaviourSingleton<MapCameraController> {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;
    using Vector3 = Vantle::Vector3;

    // Whether the mouse scrolls at the edge of a full screen.
    inline static bool EnableSideScrolling = true;
    // Leaves the camera to a developer's tools.
    inline static bool IsDebug = false;

    float DistanceAccelerationMultiplier = 4;
    float MinimumAcceleration = 10;
    float SmoothingFactor = .2f;
    float SmoothedMaxSpeed = 20;
    float EndGameLoopingRotateDuration = 24;
    float StopLoopingRotateDuration = 5;
    float EndGameZoomLevel = .75f;
    // The lenses for the end of the match, and how far they sink their subject, so that the head has room
    // too.
    float EndGameFieldOfView = 16, EndGamePairFieldOfView = 20, EndGameHeadroom = .17f;
    float ZoomedOutBlur = .7f;
    // By zoom level: how far below its first height the camera is, its pitch, and the share of the way by
    // which it looks past its target towards the middle of the board, to show land in place of sea.
    Vantle::AnimationCurve ZoomDistance{{0, 0}, {1, 10}};
    Vantle::AnimationCurve ZoomRotation{{-1, 60}, {0, 45}, {1, 45}};
    Vantle::AnimationCurve ZoomCentring;
    // Also by zoom level: how far it sinks its target, whose head would be behind the dial from close by.
    Vantle::AnimationCurve ZoomHeadroom;
    // Lessons cover the lower part of the screen, and point at what is in its middle.
    Vantle::AnimationCurve PrologueZoomCentring;
    Vantle::Vector2 CameraLookAtDefaultScreenUnitOffset{.5f, .5f};
    Vantle::Vector2 CameraLookAtTopScreenUnitOffset{.5f, .667f};

    Vantle::Camera& Camera() const { return *_camera; }
    QuorvelVantle::CameraState CameraState() const { return _cameraState; }
    void SetCameraState(QuorvelVantle::CameraState state);
    bool IsEngaged() const;
    // Whether the last frame has moved the camera.
    bool IsMoving() const { return _isMoving; }
    // Whether the camera goes to each turn taker as its turn starts. That ends when the player takes the
    // camera.
    bool FollowsGameplay() const { return _followGameplay; }
    void SetFollowsGameplay(bool follows) { _followGameplay = follows; }

    // The target: a point, a tile or a creature.
    void LookAt(const Vector3& target);
    void LookAt(QuorvelEngine::Pos pos);
    // Null changes nothing.
    void FollowCreature(QuorvelEngine::Creature* creature);
    // Keeps what is in the picture until then, in Time::ScaledTime, or until the camera is sent elsewhere.
    void StayUntil(double time) { _leavesAt = time; }
    bool IsFollowingCreature(const QuorvelEngine::Creature* creature) const;
    QuorvelEngine::Creature* TargetCreature() const { return _targetCreature; }
    void SetTargetCreature(QuorvelEngine::Creature* creature) { _targetCreature = creature; }
    CameraLookAtOffset LookAtScreenOffset() const { return _lookAtScreenOffset; }
    void SetLookAtScreenOffset(CameraLookAtOffset offset) { _lookAtScreenOffset = offset; }
    Vector3 LookAtPos() const;
    void SetLookAtPos(const Vector3& position);
    // The point at which the camera looks in order to show this one. If the local hero is there, his goal
    // comes into the picture as well.
    Vector3 Framed(const Vector3& point) const;
    // The given look, moved as far as it takes to have the point out from under the panels of the lower
    // corners, and its tile above the hand.
    Vector3 BesidePanels(const Vector3& look, const Vector3& point) const;
    // Finds the place to which the local hero is on his way, if there is one.
    inline static std::function<std::optional<Vector3>()> Goal;
    // Moves the look along the ground, as far as the board reaches.
    void Pan(const Vector3& groundDelta);
    // The part of a step that one frame of dragging or coasting may cover: a unit along each axis.
    static Vector3 LimitStep(const Vector3& step);
    // Sets the velocity with which the camera glides on while it is free.
    void Coast(const Vector3& velocity) { _cameraVelocity = velocity; }

    // Zoom: -1 shows the whole board, 0 is the usual view and 1 the closest.
    float ZoomLevel() const { return _zoomLevel; }
    float TargetZoomLevel() const { return _zoom.Target(); }
    void SetZoomLevel(float zoomLevel, float duration, float delay, bool linear);
    void SetZoomLevelNow(float level);
    void ZoomToLevel(float level, float duration, float delay);
    void ZoomIn(float duration, float delay) { ZoomToLevel(1, duration, delay); }
    void ZoomOut(float duration, float delay) { ZoomToLevel(0, duration, delay); }
    void ZoomInOut(float zoomInDelay, float zoomInDuration, float zoomOutDelay, float zoomOutDuration);

    // The ground. A ray that misses it gives the origin.
    static Vector3 RayToGroundPlanePoint(const Vantle::Ray& ray);
    Vector3 ScreenPointToGroundPlanePoint(Vantle::Vector2 screenPoint) const;
    Vector3 CameraPosToGroundPlanePoint(const Vector3& mapCameraPos) const;
    Vector3 PointToCameraPos(const Vector3& point) const;

    void StartShake(const CameraShakeConfig& config);
    void StopShake();

    // The player's side.
    bool IsSelectedTileMarkerVisible() const;

    // Cinematics, in MapCameraCinematics.cpp. Each accepts its transaction, if there is one, and completes
    // it.
    void PlayIntro(bool newGame, TransactionPtr introTransaction);
    // The directions lead from what it looks at to the camera.
    void RotateAround(const Vector3& startDirection, const Vector3& endDirection, float rotateTime,
                      float slerpTime, TransactionPtr onCompleteTransaction = nullptr);
    void LoopingRotateAroundPoint(const Vector3& targetPoint, float fullRotationDuration);
    // For the caller to run.
    Vantle::Routine StopLoopingRotate();
    // The figure is the target's; without one the camera only comes closer.
    void RotateZoomAroundToFrontOfTargetCreature(const Vantle::Transform* figure, float moveToStartDuration,
                                                 float rotateAroundFrontDuration);
    // Narrows the lens until the target fills the picture. There is no way back.
    void MakePortrait(float duration) { ChangeLens(EndGameFieldOfView, duration); }
    // Makes a portrait of two figures, seen from where they stand side by side.
    void MakePortraitOf(const Vector3& one, const Vector3& other, float duration);
    void PlayCameraSequence(Vantle::CameraPathAnimator& cameraPathAnimator,
                            TransactionPtr completeTransaction);
    void SetToCameraSequenceStart(Vantle::CameraPathAnimator& cameraPathAnimator);
    void ActivateGameplayCamera(QuorvelEngine::Pos activatePos, float pathTransitionDuration,
                                bool followGameplay);

protected:
    void InitSingletonInstance() override;
    void OnLateUpdate() override;

private:
    // A sweep around what the camera looks at, into which it eases from where it was.
    struct RotateAroundConfig {
        float Timer = 0;
        Vector3 SlerpStartDirection, StartDirection, EndDirection;
        float SlerpTime = 0, RotateTime = 0;
    };
    // An orbit without end.
    struct ContinueRotateAroundConfig {
        float DegreesPerSecond = 0;
        Vector3 RotateArountPoint;
    };

    Vector3 FramedWith(const Vector3& hero, const Vector3& goal) const;
    void Move(const Vector3& delta);
    Vector3 BoundedDragDelta(const Vector3& groundDelta) const;
    void Engage(QuorvelVantle::CameraState state);
    void SetZoomLevelCommon(float level);
    Vantle::Routine ZoomOutCoroutine(float wait, float zoomOutDelay, float zoomOutDuration);
    float DragSlowdown() const;

    // The steps of a frame, in their order.
    void UpdateCamera(float deltaTime);
    void TrackCreature();
    void ApproachTarget(float deltaTime);
    void CoastOn(float deltaTime);
    void UpdateOrbit(float deltaTime);
    void UpdatePostEffects() const;
    void UpdateShake(float deltaTime);

    void ChangeLens(float fieldOfView, float duration);
    void ViewFrom(const Vector3& direction);
    void TurnAround(const Vector3& point, float degrees);
    void OnCameraPathFinished();

    float _dragSlowdownDefault = 10, _dragSlowdownTouch = 6;
    Vantle::WeakReference<Vantle::Camera> _camera;
    Vantle::WeakReference<MapCameraInput> _input;
    Vantle::WeakReference<SelectedTileMarker> _selectedTileMarker;

    QuorvelVantle::CameraState _cameraState = QuorvelVantle::CameraState::None;
    CameraLookAtOffset _lookAtScreenOffset = CameraLookAtOffset::Default;
    float _headroom = 0;
    QuorvelEngine::Creature* _targetCreature = nullptr;
    bool _followGameplay = false;
    bool _isMoving = false;
    Vector3 _targetLookAtPos, _cameraVelocity;
    float _cameraSpeed = 0;  // the limit for following, which builds up on the way
    double _leavesAt = 0;

    float _zoomLevel = 0;
    ZoomAnimation _zoom;
    Vantle::RoutineHandle _delayedZoomOutCoroutine;

    // Above the middle of the board, at zoom level 0.
    Vector3 _initialCameraPosition;
    Vantle::Quaternion _initialCameraRotation;
    float _fieldOfView = 0;

    std::optional<CameraShake> _shake;
    Vector3 _cameraShake;  // by how much it is out of its place now

    std::optional<RotateAroundConfig> _rotateAroundConfig;
    std::optional<ContinueRotateAroundConfig> _continueRotateAroundConfig;
    QuorvelEngine::HeldTransaction _rotation, _cameraPath;
    Vantle::WeakReference<Vantle::CameraPathAnimator> _cameraPathAnimator;
    Vantle::Hold _debugSticks;

    SAVED_RECORD(MapCameraController)
};

}  // namespace Veskaran::QuorvelVantle
