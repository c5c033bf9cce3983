#pragma once

#include <optional>

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/ui/UIPivot.h"
#include "stage/ui/layout/UILayout.h"
#include "vantle/math/Bounds.h"

namespace Vantle {

// Moves its content behind the clipping panel of its object: by the wheel or a drag on anything inside it, by
// its bar, and to what a gamepad chooses. It glides on after a drag, and springs back from beyond its ends.
class UIScrollView : public UILayout {
public:
    // Whenever the content has moved.
    Veskaran::Common::WeakEvent<> Moved;

    WeakReference<Vantle::Transform> Content;  // a child
    WeakReference<UISlider> Bar;               // hidden while everything fits
    UIAxes Movement = UIAxes::Vertical;
    UIPivot ContentPivot = UIPivot::TopLeft;  // where it starts, and where content that fits stays
    float WheelStep = 72;

    // In this object's space.
    Bounds ContentBounds() const;
    Bounds ViewBounds() const;
    bool CanMove() const;
    bool IsDragging() const { return _grip.has_value(); }
    bool IsGliding() const { return _goal.has_value(); }
    // From (0, 0) at the top left to (1, 1) at the bottom right.
    Vector2 Progress() const;
    void SetProgress(Vector2 progress);

    // At once.
    void ResetPosition();
    void MoveRelative(Vector2 way);
    // The moves below glide, and stop at the ends.
    void SpringTo(Vector2 contentPosition);
    void Scroll(float notches);
    void CenterOn(const Vantle::Transform& item);
    void ScrollIntoView(const Vantle::Transform& item);

protected:
    void Arrange() override;
    void OnWake() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void OnAnyPress(Vantle::SceneObject* object, bool isDown);
    void OnAnyDrag(Vantle::SceneObject* object);
    void OnAnyScroll(Vantle::SceneObject* object, float notches);
    void OnBarMoved(float value) { SetProgress({value, value}); }
    bool Holds(const Vantle::SceneObject* object) const;
    void FollowSelection();

    void Measure();
    Vector2 Position() const;
    Vector2 Clamped(Vector2 position) const;
    Vector2 PositionAt(Vector2 progress) const;
    void MoveTo(Vector2 position);
    void ShowBar() const;

    Vector2 _lowest, _highest;  // the content's positions at the ends
    std::optional<Vector2> _goal;
    std::optional<Vector2> _grip;  // from the content to the pointer
    Vector2 _lastPosition, _velocity;
    bool _restsAtStart = true;  // so it stays there while the content is being filled
    WeakReference<Vantle::SceneObject> _followed;

    SAVED_RECORD(UIScrollView)
};

}  // namespace Vantle
