/*
 * Turns the findings of the UI survey into Sightings, and leads from paths to objects and from
 * objects to the places where they show or take a click. PathOf and Named both spell names by
 * NameOf, so a path from the one can be given to the other. Describe puts Texts and Clickables
 * together into a report and leaves out the texts that a clickable already bears.
 */
#include "piloting/Sight.h"

#include <algorithm>
#include <set>

#include "common/text/Format.h"
#include "stage/render/Renderer.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISurvey.h"
#include "stage/ui/UITree.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/drawing/UIDrawOrder.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEventCamera.h"
#include "stage/window/Screen.h"

namespace Piloting::Sight {

using namespace Vantle;
using Veskaran::Common::Format;

namespace {

// Whether it gives its object something to be seen or hit by.
bool IsApparent(const SceneBehaviour* component) {
    // Panels don't count. A widget is judged by its own visibility alone, while colliders and
    // renderers depend on the final alpha of their transform.
    if (!component->IsActiveAndEnabled() || dynamic_cast<const UIPanel*>(component)) return false;
    if (const auto* widget = dynamic_cast<const UIWidget*>(component)) return widget->IsVisible();
    return (dynamic_cast<const PickCollider*>(component) || dynamic_cast<const Renderer*>(component)) &&
           UITree::FinalAlpha(component->Transform()) > UITree::InvisibleAlpha;
}

std::string OnOneLine(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    return text;
}

// A script's words end at blanks, so a name is written without them.
std::string NameOf(const SceneObject& object) {
    std::string name = object.Name();
    std::ranges::replace(name, ' ', '_');
    return name;
}

// The end of a path is enough to aim with.
std::string ShortPathOf(SceneObject& object) {
    std::string path = object.Name();
    const Transform* above = object.Transform().Parent();
    // The count starts at one for the object itself, so at most two names from above are added: d
    // in a/b/c/d gives "b/c/d".
    for (int names = 1; above && names < 3; ++names, above = above->Parent())
        path = above->SceneObject().Name() + "/" + path;
    return path;
}

}  // namespace

std::vector<Sighting> Texts() {
    std::vector<Sighting> texts;
    for (const UISurvey::Sight& text : UISurvey::Texts())
        texts.push_back({text.Object, OnOneLine(text.Text), text.Place.Center()});
    return texts;
}

std::vector<Sighting> Clickables() {
    // The hold lives until the return, and so spans the survey and all calls of PointToHit below.
    // A thing without a point to hit is listed at its centre.
    const Hold order = UIDrawOrder::Keep();
    std::vector<Sighting> clickables;
    for (const UISurvey::Sight& thing : UISurvey::Clickables())
        clickables.push_back({thing.Object, OnOneLine(thing.Text),
                              UISurvey::PointToHit(*thing.Object).value_or(thing.Place.Center())});
    return clickables;
}

// Climbs from each component's object towards the top and stops at the first object already asked,
// since those above it were asked then. Parents without components of their own are thus found
// too, and no object twice. The leading slash makes whole names match: "Button" finds Menu/Button
// but not Menu/BigButton. The object's own name is compared first, which spares building most
// paths. Blanks in the wanted path have to be written as underscores.
std::vector<SceneObject*> Named(std::string_view path) {
    const std::string ending = "/" + std::string(path);
    std::vector<SceneObject*> found;
    std::set<const SceneObject*> asked;
    for (const SceneBehaviour* component : World::FindAll<SceneBehaviour>())
        for (Transform* at = &component->Transform(); at && asked.insert(&at->SceneObject()).second;
             at = at->Parent())
            if (SceneObject& object = at->SceneObject();
                ending.ends_with(NameOf(object)) && ("/" + PathOf(object)).ends_with(ending))
                found.push_back(&object);
    return found;
}

SceneObject* HitAt(Vector2 place) { return UIEventCamera::Pick(place).Object; }

// False for null and for an object without a button, too.
bool IsGreyedOut(const SceneObject* object) {
    const UIButton* button = object ? object->Component<UIButton>() : nullptr;
    return button && !button->IsInteractive();
}

// An apparent component for which the survey has no place is passed over, and the next one is
// tried.
std::optional<Vector2> PlaceOf(SceneObject& object) {
    for (const SceneBehaviour* component : object.ComponentsBelow<SceneBehaviour>())
        if (IsApparent(component))
            if (const auto place = UISurvey::PlaceOf(component->SceneObject())) return place->Center();
    return std::nullopt;
}

// An object must show before it can be clicked. Its own point is tried first, then those of the
// colliders below it, in their order.
std::optional<Vector2> PlaceToClick(SceneObject& object) {
    if (!PlaceOf(object)) return std::nullopt;
    if (const auto place = UISurvey::PointToHit(object)) return place;
    for (const PickCollider* collider : object.ComponentsBelow<PickCollider>())
        if (const auto place = UISurvey::PointToHit(collider->SceneObject())) return place;
    return std::nullopt;
}

std::string PathOf(SceneObject& object) {
    const Transform* parent = object.Transform().Parent();
    return parent ? PathOf(parent->SceneObject()) + "/" + NameOf(object) : NameOf(object);
}

std::string Describe() {
    std::string lines = "scene " + World::ActiveScene();
    const auto describe = [&](std::string_view kind, const Sighting& sighting) {
        // Pointer places count from the bottom, pictures from the top: on a screen 1080 pixels
        // high, a y of 1000 is written as 80.
        lines += Format("\n{0,-6} at {1,4} {2,4}  {3}{4}", kind, int(sighting.Place.x),
                        Screen::Height() - int(sighting.Place.y), ShortPathOf(*sighting.Object),
                        sighting.Text.empty() ? "" : "  \"" + sighting.Text + "\"");
    };
    const std::vector<Sighting> clickables = Clickables();
    for (const Sighting& text : Texts()) {
        const PickCollider* owner = text.Object->ComponentAbove<PickCollider>();
        // It looks into the owner without a check, so the test for null has to stay to the left of
        // none_of.
        const auto bearsIt = [&](const Sighting& each) {
            return each.Object == &owner->SceneObject() && each.Text == text.Text;
        };
        if (!owner || std::ranges::none_of(clickables, bearsIt)) describe("text", text);
    }
    for (const Sighting& clickable : clickables)
        describe(IsGreyedOut(clickable.Object) ? "greyed" : "click", clickable);
    return lines;
}

}  // namespace Piloting::Sight
