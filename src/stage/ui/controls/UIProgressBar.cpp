/*
 * Turns a value from 0 to 1 into the place of a thumb and the size or fill of a foreground, and a
 * point back into a value. PointOf and ValueAt are inverses along the track, and Show lays out the
 * children from PointOf.
 */
#include "stage/ui/controls/UIProgressBar.h"

#include <algorithm>
#include <cmath>

#include "stage/ui/UISprite.h"

namespace Vantle {

SAVED_MEMBERS(UIProgressBar, _value, Foreground, Thumb, Inset, Steps, IsVertical)

void UIProgressBar::SetValue(float value) {
    const float before = _value;
    ShowValue(value);
    // Compared after clamping and rounding, so a change within one step raises nothing.
    if (_value != before) Changed.Raise(_value);
}

void UIProgressBar::ShowValue(float value) {
    _value = std::isnan(value) ? 0 : std::clamp(value, 0.f, 1.f);
    // With 5 steps, .3 becomes round(1.2) / 4 = .25.
    if (Steps > 1) _value = std::round(_value * float(Steps - 1)) / float(Steps - 1);
    Show();
}

// The track may have been stretched.
void UIProgressBar::OnLateUpdate() { Show(); }

Vector2 UIProgressBar::PointOf(float value) const {
    const Bounds track = _track ? _track->LocalBounds() : Bounds();
    // Vertical bars start at the top, hence the negative y. A track 200 wide with an inset of 10
    // runs from -90 to 90 about its center.
    const Vector2 half =
        IsVertical ? Vector2{0, Inset - track.Extents.y} : Vector2{track.Extents.x - Inset, 0};
    return track.Center.XY() + half * (2 * value - 1);
}

float UIProgressBar::ValueAt(Vector2 point) const {
    const Vector2 way = PointOf(1) - PointOf(0);
    // Projects the point onto the track; the result may lie outside 0 to 1. The minimum avoids
    // dividing by zero when the insets use up the track.
    return (point - PointOf(0)).Dot(way) / std::max(way.LengthSquared(), 1e-3f);
}

void UIProgressBar::Show() {
    if (!_track) _track = SceneObject().Component<UIWidget>();
    if (Thumb) Thumb->Transform().SetLocalPosition(PointOf(_value).AddZ(0));
    if (!Foreground || !_track) return;

    auto* sprite = dynamic_cast<UISprite*>(Foreground.Target());
    if (sprite && sprite->Type() == SpriteType::Filled) return sprite->SetFillAmount(_value);
    // Ends at the thumb's middle; without a thumb both insets are added, so that 1 covers the
    // whole track.
    const float length = Distance(PointOf(0), PointOf(_value)) + Inset * (Thumb ? 1 : 2);
    const Bounds track = _track->LocalBounds();
    Foreground->SetEnabled(_value > 0);
    Foreground->SetPivot(IsVertical ? UIPivot::Top : UIPivot::Left);
    Foreground->SetSize(IsVertical ? Vector2{track.Size().x, length} : Vector2{length, track.Size().y});
    Foreground->Transform().SetLocalPosition(IsVertical ? track.Center.WithY(track.Max().y)
                                                        : track.Center.WithX(track.Min().x));
}

}  // namespace Vantle
