/*
 * Works out where objects lie on the screen and what the pointer would hit there. PlaceOf projects
 * an object's bounds to a rectangle of pixels, and FindPoint tries points in that rectangle with
 * the interface's own picking. PointToHit and Clickables differ in which hits they accept. Texts
 * asks for the place alone and does no picking.
 */
#include "stage/ui/UISurvey.h"

#include "stage/render/Camera.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/drawing/UIDrawOrder.h"
#include "stage/ui/events/PickCollider.h"

namespace Vantle {
namespace {

// The points at which a place is tried, as fractions of its size, the middle first.
constexpr Vector2 TrialPoints[] = {{.5f, .5f},  {.5f, .75f}, {.5f, .25f}, {.25f, .5f}, {.75f, .5f},
                                   {.5f, .92f}, {.08f, .5f}, {.92f, .5f}, {.5f, .08f}, {.1f, .9f},
                                   {.9f, .9f},  {.1f, .1f},  {.9f, .1f}};

// Returns the first trial point whose hit is wanted. Nothing means that no trial point succeeded;
// a spot between them may still be reachable.
template <class Test>
std::optional<Vector2> FindPoint(const SceneObject& object, Test isWanted) {
    const std::optional<Rect> place = UISurvey::PlaceOf(object);
    if (!place) return std::nullopt;
    const Hold order = UIDrawOrder::Keep();
    for (const Vector2 fraction : TrialPoints) {
        // A place at (100, 200) of 40 by 20 pixels, tried at (.5, .75), gives the point (120,
        // 215).
        const Vector2 point = place->Min() + place->Size().Scaled(fraction);
        const PickHit hit = UIEventCamera::Pick(point);
        if (hit && isWanted(*hit.Object)) return point;
    }
    return std::nullopt;
}

// An object counts as within itself.
bool IsWithin(const SceneObject& object, const SceneObject& ancestor) {
    for (const Transform* node = &object.Transform(); node; node = node->Parent())
        if (node == &ancestor.Transform()) return true;
    return false;
}

bool IsReadable(const UIText& text) { return !text.Text().empty() && text.IsVisible(); }

}  // namespace

std::optional<Rect> UISurvey::PlaceOf(const SceneObject& object) {
    const UIEventCamera* picker = UIEventCamera::ForLayer(object.Layer());
    const Camera* camera = picker ? picker->Camera() : Camera::ForLayer(object.Layer());
    if (!camera || !object.ActiveInHierarchy()) return std::nullopt;
    const PickCollider* collider = object.Component<PickCollider>();
    const UIWidget* widget = object.Component<UIWidget>();
    // With neither collider nor widget the bounds are empty, and all eight corners fall on the
    // object's position.
    const Bounds bounds = collider ? collider->LocalBounds() : widget ? widget->LocalBounds() : Bounds();

    std::optional<Rect> place;
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the number choose the sides: corner 5 is (1, 0, 1).
        const Vector3 side{float(corner & 1), float(corner >> 1 & 1), float(corner >> 2)};
        const Vector3 point = camera->WorldToScreenPoint(
            object.Transform().TransformPoint(bounds.Min() + bounds.Size().Scaled(side)));
        // One corner in front of the near plane rules out the whole object, as its projection
        // could not be relied on to bound the rest.
        if (point.z < camera->Near) return std::nullopt;
        const Rect dot{point.x, point.y, 0, 0};
        place = place ? place->Union(dot) : dot;
    }
    // A place without area would be lost in the intersection below, so its lower left point is
    // tested instead.
    if (place->IsEmpty()) return camera->PixelRect().Contains(place->Min()) ? place : std::nullopt;
    place = place->Intersection(camera->PixelRect());
    return place->IsEmpty() ? std::nullopt : place;
}

std::optional<Vector2> UISurvey::PointToHit(const SceneObject& object) {
    // A label often has no collider itself and is hit through that of the button above it, which
    // is why that object is accepted too.
    const PickCollider* own = object.ComponentAbove<PickCollider>();
    return FindPoint(object, [&](const SceneObject& hit) {
        return IsWithin(hit, object) || (own && &hit == &own->SceneObject());
    });
}

std::vector<UISurvey::Sight> UISurvey::Texts() {
    std::vector<Sight> sights;
    for (const UIText* text : World::FindAll<UIText>()) {
        const std::optional<Rect> place = IsReadable(*text) ? PlaceOf(text->SceneObject()) : std::nullopt;
        if (place && !place->IsEmpty()) sights.push_back({&text->SceneObject(), text->PlainText(), *place});
    }
    return sights;
}

std::vector<UISurvey::Sight> UISurvey::Clickables() {
    const Hold order = UIDrawOrder::Keep();
    std::vector<Sight> sights;
    for (const PickCollider* collider : PickCollider::All()) {
        SceneObject& object = collider->SceneObject();
        // Here the hit must be the object itself; one that is covered at all trial points is left
        // out.
        if (!FindPoint(object, [&](const SceneObject& hit) { return &hit == &object; })) continue;
        const UIButton* button = object.Component<UIButton>();
        // PlaceOf can be dereferenced because FindPoint finds a point only where there is a place.
        // A collider without a button counts as enabled.
        Sight& sight =
            sights.emplace_back(Sight{&object, "", *PlaceOf(object), !button || button->IsInteractive()});
        // A text below a nested collider belongs to that one, so its label is not taken for this
        // object.
        for (const UIText* text : object.ComponentsBelow<UIText>())
            if (sight.Text.empty() && IsReadable(*text) &&
                text->SceneObject().ComponentAbove<PickCollider>() == collider)
                sight.Text = text->PlainText();
    }
    return sights;
}

}  // namespace Vantle
