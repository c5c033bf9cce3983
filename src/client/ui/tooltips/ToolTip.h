#pragma once

#include <span>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/math/Rect.h"
#include "vantle/math/Vector2.h"

namespace Veskaran::QuorvelVantle {

class ToolTipController;
class UILabel;

// The panel of a tooltip, which lives while it is shown. It fades in and opens from the pointer towards the
// middle of the screen. Subclasses fill it first and call this Show last, since it measures the result.
class ToolTip : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Transform> Anchor;  // carries all that is seen, to its upper right
    Vantle::WeakReference<Vantle::UIWidget> BackgroundSprite;
    float AppearSpeed = 10;        // per real second
    float SmoothDampTime = 0.05f;  // how far it lags behind the pointer
    Vantle::Vector2 PointerGap{8, 8};
    Vantle::Vector2 TurningPoint{.5f, .5f};  // of the viewport; past it, it opens to the left and down
    float CursorWidth = 20;                  // kept free to the right of the pointer

    // Hangs the tooltip below the foremost camera of the interface; false without one.
    bool SetCamera();
    // A tooltip that declines stays transparent.
    virtual bool Show(ToolTipController& controller);
    virtual void Hide() {}
    void SetAlpha(float alpha);
    // The tooltip's local position at the pointer. With updatePivot it also chooses the side to which it
    // opens.
    Vantle::Vector3 UpdatePosition(bool updatePivot);
    // Stays at a point of the screen from now on, for a player without a pointer.
    // It leaves so many units free beside the point.
    void OpenAt(Vantle::Vector2 viewportPoint, float clearance = 0);
    // The same below the heroes' flags, and above the own hero and his cards.
    void OpenOverBoard(Vantle::Vector2 viewportPoint, float clearance);

protected:
    void OnWake() override { SetAlpha(0); }
    void OnUpdate() override;
    // After its size has changed.
    void KeepPivot();
    // At the pointer the tooltip opens to the side where it covers the least of these parts of the interface.
    void OpenClearOf(std::span<const Vantle::Rect> places);
    // A label without a text takes no room.
    static void Fill(UILabel* label, std::string_view text);

private:
    // Above or below that widget, or to its left or right: on the side of the screen's middle, and flush with
    // its outer edge. Where there is no room for the one, it tries the other.
    void StandBeside(const Vantle::Transform& anchor, bool atSide);
    Vantle::Vector3 PositionBesideNeighbour();
    Vantle::Vector3 PositionAt(Vantle::Vector2 viewportPoint, bool updatePivot);
    void PlaceAnchor();

    Vantle::WeakReference<Vantle::Camera> _uiCamera;
    float _targetAlpha = 0, _currentAlpha = 0;
    Vantle::Vector3 _smoothVelocity;
    bool _trackMouse = false;
    bool _opensLeft = false, _opensDown = false;
    Vantle::WeakReference<const Vantle::UIWidget> _neighbour;
    bool _isAtSide = false;  // of its neighbour

    SAVED_RECORD(ToolTip)
};

// A heading and a body.
class GenericToolTip : public ToolTip {
public:
    Vantle::WeakReference<UILabel> HeadingLabel, BodyLabel;

    bool Show(ToolTipController& controller) override;

protected:
    void OnWake() override;

    SAVED_RECORD(GenericToolTip)
};

}  // namespace Veskaran::QuorvelVantle
