/*
 * Finds a frame in the parent's space, takes the point of it that Side names, adds the offset and
 * puts the object there. Arrange keeps the last place it worked out in _place and later moves the
 * object only by the difference, so a shift made by others survives. Reposition forgets that place
 * first, which makes Arrange set the position outright.
 */
#include "stage/ui/layout/UIAnchor.h"

#include <algorithm>

#include "stage/render/Renderer.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"

namespace Vantle {

SAVED_MEMBERS(UIAnchor, Side, _offset, Stretch, Margin, Share, Target, ToScreen)

void UIAnchor::SetOffset(Vector2 offset) {
    _offset = offset;
    Reposition();
}

void UIAnchor::Reposition() {
    _place.reset();
    Arrange();
}

void UIAnchor::OnEnable() {
    UILayout::OnEnable();
    Arrange();
}

// The frames of a target and of the screen may move without any widget changing.
void UIAnchor::OnLateUpdate() {
    if (Target || ToScreen) Arrange();
}

Bounds UIAnchor::Frame() const {
    const Bounds screen{{}, (UIRoot::VisibleSize() / 2).AddZ(0)};
    const Vantle::Transform* parent = Transform().Parent();
    if (!parent) return screen;
    if (Target)
        return TransformBounds(parent->WorldToLocal() * Target->Transform().LocalToWorld(),
                               Target->LocalBounds());
    if (const UIRoot* root = ToScreen ? SceneObject().ComponentAbove<UIRoot>() : nullptr)
        return TransformBounds(parent->WorldToLocal() * root->Transform().LocalToWorld(), screen);
    const UIWidget* widget = parent->SceneObject().Component<UIWidget>();
    return widget ? widget->LocalBounds() : screen;
}

void UIAnchor::Arrange() {
    const Bounds frame = Frame();
    Vector2 place = frame.Min().XY() + frame.Size().XY().Scaled(PivotOffset(Side));
    if (UIWidget* widget = Stretch == UIAxes::None ? nullptr : SceneObject().Component<UIWidget>()) {
        // A size of 0 would leave the choice to the widget.
        const Vector2 room = frame.Size().XY() * Share - 2 * Margin;
        // With Share 1 and Margin 10, a frame 300 wide leaves 300 - 20 = 280.
        const Vector2 size{std::max(room.x, 1.f), std::max(room.y, 1.f)};
        // The widget's pivot is placed so that its middle meets the frame's: 200 wide with its
        // pivot at the left edge, it goes 200 * (0 - .5) = 100 left of the center.
        const Vector2 pivot =
            frame.Center.XY() + size.Scaled(PivotOffset(widget->Pivot()) - Vector2{.5f, .5f});
        if (HasAny(Stretch, UIAxes::Horizontal)) {
            widget->SetWidth(size.x);
            place.x = pivot.x;
        }
        if (HasAny(Stretch, UIAxes::Vertical)) {
            widget->SetHeight(size.y);
            place.y = pivot.y;
        }
    }
    place += _offset;
    const auto before = std::exchange(_place, place);
    if (before == place) return;
    const Vector3 now = Transform().LocalPosition();
    // If the place goes from 10 to 30 while a tween holds the object at 15, it moves to 35. The
    // depth is kept either way.
    Transform().SetLocalPosition(before ? now + (place - *before).AddZ(0) : place.AddZ(now.z));
}

}  // namespace Vantle
