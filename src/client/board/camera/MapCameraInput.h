#pragma once

#include <optional>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::QuorvelVantle {

class SelectedTileMarker;
enum class CameraState : int;

// The local player's hand, which is found in the scene.
class IHand {
public:
    // Whether a dragged card is still among the others; such a card doesn't scroll the board.
    virtual bool IsInFan(const QuorvelEngine::Card* card) const = 0;

protected:
    ~IHand() = default;
};

// Steers the board's camera for the player: by dragging, wheel and pinch, at the screen's edges, by keys and
// by gamepad.
class MapCameraInput : public Vantle::SceneBehaviour {
public:
    // The zones in which a dragged card scrolls, in pixels.
    float CardDragLeft = 128, CardDragRight = 128, CardDragTop = 128, CardDragBottom = 128;
    float ScrollSpeed = 1000;  // pixels a second, on a screen of 720 rows
    float ManualZoomDelay = 0, ManualZoomDuration = .1f;
    float TouchZoomDelay = 0, TouchZoomDuration = .1f;
    float ZoomPerNotch = .25f, ZoomPerPinchedPixel = .01f, StickZoomPerSecond = 3;

    void SetInputMessageRegisterEnabled(bool inputEnabled);
    // Once a frame, after the camera's own motion.
    void Steer();

protected:
    void OnStart() override;

private:
    using Card = QuorvelEngine::Card;
    using Vector2 = Vantle::Vector2;

    void OnDragStart(Vantle::SceneObject* object);
    void OnDrag(Vantle::SceneObject* object);
    void OnDragEnd(Vantle::SceneObject* object);
    void OnPress(Vantle::SceneObject* object, bool isDown);
    void OnPinchMove(Vector2, Vector2, float delta);
    void OnMouseScroll(Vantle::SceneObject* object, float delta);
    void MeasureDrag();

    void OnDragCardStart(Card* card);
    void OnDragCardEnd();
    void OnFocusCardStart();
    void OnFocusCardEnd();

    void TakeForCard(CameraState state);
    void ReturnFromCard(CameraState state);

    void SteerByGamepad();
    void UpdateSideOfScreenMovement(Vector2 pointer);
    void UpdateCardDraggingMovement(Vector2 pointer);
    // Scrolls along a way on the screen, of a length up to about 1. Without one, scrolling comes to rest.
    void Scroll(Vector2 way);

    Vantle::WeakReference<SelectedTileMarker> _selectedTileMarker;
    Vantle::Vector3 _initialWorldPos;  // the point of the ground that is grabbed
    Vantle::Vector3 _draggedThisFrame, _dragVelocity;
    Vector2 _scroll;  // eases after the way that is asked for
    Card* _followCard = nullptr;
    struct Course {
        CameraState State;
        bool FollowsGameplay;
        bool IsLeft = false;  // for a place that was out of the picture
    };
    std::optional<Course> _interruptedCourse;  // which a card has interrupted
    Common::MessageRegister _messageRegister, _inputMessageRegister;

    SAVED_RECORD(MapCameraInput)
};

}  // namespace Veskaran::QuorvelVantle
