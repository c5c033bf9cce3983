/*
 * Builds each kind of target as a description with either a search to run or a fixed place. Read
 * picks the kind from a step's next words and hands over to the matching factory. The search runs
 * anew at each question, so nothing that was found is kept between calls. Place and PlaceToClick
 * share FirstPlace and differ only in the Sight function they pass to it.
 */
#include "piloting/Target.h"

#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "piloting/MatchHooks.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"
#include "stage/window/Screen.h"
#include "vantle/scene/World.h"

namespace Piloting {

using Vantle::SceneObject;
using Vantle::Vector2;
using Veskaran::Common::Format;

Target Target::Text(std::string text) {
    return {"\"" + text + "\"", [wanted = Veskaran::Common::ToLower(text)] {
                Found whole, inPart;
                for (const Sighting& sighting : Sight::Texts()) {
                    const std::string shown = Veskaran::Common::ToLower(sighting.Text);
                    if (!shown.empty() && shown.find(wanted) != shown.npos)
                        (shown == wanted ? whole : inPart).push_back(sighting.Object);
                }
                // With "Play" and "Play again" on the screen, "play" finds only the first, while
                // "again" has no whole match and finds the second.
                return whole.empty() ? inPart : whole;
            }};
}

Target Target::Named(std::string path) {
    return {path, [path] { return Sight::Named(path); }};
}

Target Target::Object(SceneObject& object) {
    // The weak reference lets an object that has since been destroyed give an empty list.
    return {Sight::PathOf(object),
            [weak = Vantle::WeakReference(&object)] { return weak ? Found{weak.Target()} : Found{}; }};
}

Target Target::Tile(int x, int y) {
    return {Format("tile {0} {1}", x, y), [x, y] {
                SceneObject* view = MatchHooks::TileView(x, y);
                return view ? Found{view} : Found{};
            }};
}

Target Target::At(Vector2 place) {
    // Y is described from the top, as Read takes it: on a screen 1080 high, a place at 980 reads
    // as 100.
    Target target(Format("at {0} {1}", int(place.x), Vantle::Screen::Height() - int(place.y)), nullptr);
    target._fixedPlace = place;
    return target;
}

Target Target::Read(Step& step) {
    if (step.IsQuoteNext()) return Text(step.Word("The text"));
    const bool isTile = step.Take("tile");
    if (!isTile && !step.Take("at")) return Named(step.Word("The target"));
    const int x = step.Integer("X");
    const int y = step.Integer("Y");
    return isTile ? Tile(x, y) : At({float(x), float(Vantle::Screen::Height() - y)});
}

std::optional<Vector2> Target::Place() const { return FirstPlace(Sight::PlaceOf); }
std::optional<Vector2> Target::PlaceToClick() const { return FirstPlace(Sight::PlaceToClick); }

std::optional<Vector2> Target::FirstPlace(std::optional<Vector2> (*placeOf)(SceneObject&)) const {
    // This must come first: a fixed place has no search, and calling an empty std::function
    // throws.
    if (_fixedPlace) return _fixedPlace;
    for (SceneObject* object : _find())
        if (const auto place = placeOf(*object)) return place;
    return std::nullopt;
}

}  // namespace Piloting
