#pragma once

#include <optional>

#include "stage/Forward.h"
#include "stage/ui/UIPivot.h"
#include "stage/ui/layout/UILayout.h"
#include "vantle/math/Bounds.h"

namespace Vantle {

// Keeps its object at a side of a frame, and may stretch its widget across that frame. The frame is the
// Target; else its parent's widget; else a rectangle of the screen's size around its parent, so that a whole
// screen can slide in. With ToScreen it is the screen itself, wherever the parent is. What has been moved
// away from its place stays as far away when the frame changes.
class UIAnchor : public UILayout {
public:
    UIPivot Side = UIPivot::Center;
    UIAxes Stretch = UIAxes::None;
    Vector2 Margin;   // left free at both ends of a stretched axis; below 0 the widget overhangs
    float Share = 1;  // the part of the frame that is stretched across
    WeakReference<UIWidget> Target;
    bool ToScreen = false;

    Vector2 Offset() const { return _offset; }
    void SetOffset(Vector2 offset);
    // Puts the object at its place now, even if it has been moved.
    void Reposition();

protected:
    void Arrange() override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    // In the parent's space.
    Bounds Frame() const;

    Vector2 _offset;
    std::optional<Vector2> _place;

    SAVED_RECORD(UIAnchor)
};

}  // namespace Vantle
