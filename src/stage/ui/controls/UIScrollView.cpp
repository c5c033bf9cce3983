/*
 * Slides a content transform behind a clipping panel by changing its local position. Measure works
 * out the range of positions, _lowest to _highest, on which clamping, progress and the bar depend.
 * Direct moves go straight to MoveTo, while gliding ones set _goal, which OnUpdate approaches
 * frame by frame. A drag holds _grip instead, and its release becomes a goal carried on by the
 * speed. Until something moves it, the content is put back at its start on every Arrange.
 */
#include "stage/ui/controls/UIScrollView.h"

#include <algorithm>
#include <cmath>

#include "stage/ui/UIPanel.h"
#include "stage/ui/UITree.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/controls/UISlider.h"
#include "vantle/core/Clock.h"

namespace Vantle {
namespace {

constexpr float SpringRate = 14;     // per second
constexpr float GlideSeconds = .2f;  // a drag's speed carries it on for so long
constexpr float Resistance = .35f;   // the part of a drag that the content follows beyond its ends
constexpr float ShortestThumb = 28;

}  // namespace

SAVED_MEMBERS(UIScrollView, Content, Bar, Movement, ContentPivot, WheelStep)

void UIScrollView::OnWake() {
    // These events tell of every object, since a drag or the wheel usually meets something inside
    // the content; Holds picks out what belongs to this view.
    UIEvents::Pressed.Add(this, &UIScrollView::OnAnyPress);
    UIEvents::Dragged.Add(this, &UIScrollView::OnAnyDrag);
    UIEvents::Scrolled.Add(this, &UIScrollView::OnAnyScroll);
    if (Bar) Bar->Changed.Add(this, &UIScrollView::OnBarMoved);
}

void UIScrollView::OnDisable() {
    UILayout::OnDisable();
    _grip.reset();
}

Bounds UIScrollView::ContentBounds() const {
    // Without content or widgets, an empty box at the content's position.
    const Bounds none{Position().AddZ(0), {}};
    return Content ? UITree::WidgetBounds(*Content, Transform()).value_or(none) : none;
}

Bounds UIScrollView::ViewBounds() const {
    const UIPanel* panel = SceneObject().Component<UIPanel>();
    if (!panel) return {};
    const Bounds region = panel->ClipRegion();
    // The soft edge is taken off at both ends, so an item brought into view isn't left half faded.
    return {region.Center, region.Extents - panel->ClipSoftness.AddZ(0)};
}

Vector2 UIScrollView::Position() const { return Content ? Content->LocalPosition().XY() : Vector2(); }

void UIScrollView::Measure() {
    const Bounds content = ContentBounds(), view = ViewBounds();
    const Vector2 position = Position();
    // At _lowest the top and right edges of content and view meet, at _highest the bottom and left
    // ones. For a view 300 high and content 1000 high that starts at y = 0, y runs from 0 to 700.
    _lowest = position + (view.Max() - content.Max()).XY();
    _highest = position + (view.Min() - content.Min()).XY();
    const Vector2 resting = _highest + (_lowest - _highest).Scaled(PivotOffset(ContentPivot));
    const auto limit = [&](float Vector2::*axis, UIAxes flag) {
        // An axis that may not move is pinned where it is. On one where the content fits, the two
        // ends come out in reverse order and collapse to the place that ContentPivot gives, so
        // Clamped always gets a valid range.
        if (!HasAny(Movement, flag))
            _lowest.*axis = _highest.*axis = position.*axis;
        else if (_lowest.*axis > _highest.*axis)
            _lowest.*axis = _highest.*axis = resting.*axis;
    };
    limit(&Vector2::x, UIAxes::Horizontal);
    limit(&Vector2::y, UIAxes::Vertical);
}

void UIScrollView::Arrange() {
    Measure();
    const Vector2 pivot = PivotOffset(ContentPivot);
    // Otherwise, if the content shrank and left its position out of range, the position itself
    // becomes the goal; OnUpdate clamps it and so springs back.
    if (_restsAtStart)
        MoveTo(PositionAt({pivot.x, 1 - pivot.y}));
    else if (!_goal && !_grip && Clamped(Position()) != Position())
        _goal = Position();
    ShowBar();
}

bool UIScrollView::CanMove() const { return Distance(_lowest, _highest) > .5f; }

Vector2 UIScrollView::Clamped(Vector2 position) const {
    return {std::clamp(position.x, _lowest.x, _highest.x), std::clamp(position.y, _lowest.y, _highest.y)};
}

Vector2 UIScrollView::PositionAt(Vector2 progress) const {
    // x is mirrored, because the content moves left as progress goes right.
    return _lowest + (_highest - _lowest).Scaled({1 - progress.x, progress.y});
}

Vector2 UIScrollView::Progress() const {
    const Vector2 range = _highest - _lowest, at = Clamped(Position());
    return {range.x > 0 ? (_highest.x - at.x) / range.x : 0, range.y > 0 ? (at.y - _lowest.y) / range.y : 0};
}

void UIScrollView::SetProgress(Vector2 progress) {
    // The content may have changed since the last Arrange, and PositionAt needs current ends.
    Measure();
    MoveRelative(PositionAt(progress) - Position());
}

void UIScrollView::ResetPosition() {
    _goal.reset();
    _restsAtStart = true;
    Arrange();
}

void UIScrollView::MoveRelative(Vector2 way) {
    _goal.reset();
    _restsAtStart = false;
    MoveTo(Clamped(Position() + way));
}

void UIScrollView::SpringTo(Vector2 contentPosition) {
    _restsAtStart = false;
    _goal = contentPosition;
}

void UIScrollView::Scroll(float notches) {
    const Vector2 way = Movement == UIAxes::Horizontal ? Vector2::Right : -Vector2::Up;
    // Counts from the goal of a glide under way, so quick notches add up: two of -1 lead 144 up,
    // not 72. Clamping it first keeps notches beyond an end from piling up.
    SpringTo(Clamped(_goal.value_or(Position())) + way * (notches * WheelStep));
}

void UIScrollView::CenterOn(const Vantle::Transform& item) {
    if (const std::optional<Bounds> bounds = UITree::WidgetBounds(item, Transform()))
        SpringTo(Position() + (ViewBounds().Center - bounds->Center).XY());
}

void UIScrollView::ScrollIntoView(const Vantle::Transform& item) {
    const std::optional<Bounds> bounds = UITree::WidgetBounds(item, Transform());
    if (!bounds) return;
    // The shifts that bring the item's lower left and upper right corners to those of the view.
    // Seen from -150 to 150, an item from -200 to -160 gives 50 and 310 in y, so it moves up by
    // 50. One already in view stays; of one too large, the top left is shown.
    const Vector3 least = ViewBounds().Min() - bounds->Min(), most = ViewBounds().Max() - bounds->Max();
    SpringTo(Position() +
             Vector2{std::max(least.x, std::min(most.x, 0.f)), std::min(most.y, std::max(least.y, 0.f))});
}

void UIScrollView::MoveTo(Vector2 position) {
    if (!Content || Distance(position, Position()) < 1e-3f) return;
    Content->SetLocalPosition(position.AddZ(Content->LocalPosition().z));
    // ShowValue, not SetValue: Changed would come back through OnBarMoved and end the glide.
    if (Bar) Bar->ShowValue(Bar->IsVertical ? Progress().y : Progress().x);
    Moved.Raise();
}

void UIScrollView::ShowBar() const {
    const UIWidget* track = Bar ? Bar->SceneObject().Component<UIWidget>() : nullptr;
    if (!track) return;
    Bar->SceneObject().SetActive(CanMove());
    if (!CanMove() || !Bar->Thumb) return;
    float Vector2::*axis = Bar->IsVertical ? &Vector2::y : &Vector2::x;
    const float view = ViewBounds().Size().XY().*axis;
    Vector2 size = Bar->Thumb->Size();
    // The thumb takes the view's share of the whole: on a track of 200, a view of 300 with 700 to
    // go gives 60.
    size.*axis =
        std::max(std::round(track->Size().*axis * view / (view + (_highest - _lowest).*axis)), ShortestThumb);
    Bar->Thumb->SetSize(size);
    // Half the thumb, so that its ends stop at the track's. It must be set before ShowValue, which
    // places the thumb by it.
    Bar->Inset = size.*axis / 2;
    Bar->ShowValue(Progress().*axis);
}

void UIScrollView::OnUpdate() {
    FollowSelection();
    // The exponential makes the glide equally fast at any frame rate; at 60 frames a second it
    // covers about a fifth of the remaining way each frame. Unscaled time keeps it going while the
    // game's time stands still.
    const float seconds = Clock::UnscaledDeltaTime(), part = 1 - std::exp(-SpringRate * seconds);
    if (_grip && seconds > 0) _velocity = Lerp(_velocity, (Position() - _lastPosition) / seconds, part);
    _lastPosition = Position();
    if (!_goal) return;
    // Clamped anew each frame, since the ends may move during a glide.
    const Vector2 goal = Clamped(*_goal);
    if (Distance(Position(), goal) < .25f) _goal.reset();
    MoveTo(_goal ? Lerp(Position(), goal, part) : goal);
}

void UIScrollView::FollowSelection() {
    Vantle::SceneObject* selected =
        UIEvents::Scheme == PointerScheme::Controller ? UIEvents::Selected() : nullptr;
    // Acts once for each new selection, so the player can scroll away from it afterwards.
    if (std::exchange(_followed, selected) != selected && Holds(selected))
        ScrollIntoView(selected->Transform());
}

bool UIScrollView::Holds(const Vantle::SceneObject* object) const {
    // An object whose view above is another one is left to that view, so nested views don't move
    // together.
    return object && IsActiveAndEnabled() && object->ComponentAbove<UIScrollView>() == this;
}

void UIScrollView::OnAnyPress(Vantle::SceneObject*, bool isDown) {
    // A release anywhere ends the drag. At a speed of 500 per second the goal lies 100 further on.
    if (!isDown && std::exchange(_grip, std::nullopt)) SpringTo(Position() + _velocity * GlideSeconds);
}

void UIScrollView::OnAnyDrag(Vantle::SceneObject* object) {
    // Sliders and fields have their own use for a drag.
    if (!Holds(object) || !CanMove() || !UIEvents::IsPrimary() || object->Component<UISlider>() ||
        object->Component<UIInput>())
        return;
    const Vector2 pointer = UIEvents::PointOn(Transform());
    // Taken at the first drag rather than at the press, so the content doesn't jump to the
    // pointer.
    if (!_grip) {
        _grip = pointer - Position();
        _velocity = {};
    }
    _goal.reset();
    _restsAtStart = false;
    const Vector2 wanted = pointer - *_grip, allowed = Clamped(wanted);
    // Pulled 100 beyond an end, the content follows by 35; an axis without range doesn't give at
    // all.
    const Vector2 give{_highest.x > _lowest.x ? Resistance : 0, _highest.y > _lowest.y ? Resistance : 0};
    MoveTo(allowed + (wanted - allowed).Scaled(give));
}

void UIScrollView::OnAnyScroll(Vantle::SceneObject* object, float notches) {
    if (Holds(object) || (Bar && object == &Bar->SceneObject())) Scroll(notches);
}

}  // namespace Vantle
