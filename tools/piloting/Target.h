#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "vantle/math/Vector2.h"

namespace Vantle {
class SceneObject;
}

namespace Piloting {

class Step;

// What a step aims at. It is looked for afresh at each question.
class Target {
public:
    // Whole texts are preferred to those that only hold it; letter case doesn't count.
    static Target Text(std::string text);
    // By its name, or by the end of its path: "Menu/Play".
    static Target Named(std::string path);
    static Target Object(Vantle::SceneObject& object);
    static Target Tile(int x, int y);
    // In the pointer's pixels.
    static Target At(Vantle::Vector2 place);
    // "a text", a name or path, tile X Y, or at X Y in the pixels of a picture of the screen.
    static Target Read(Step& step);

    const std::string& Description() const { return _description; }
    // A mere place takes whatever is there.
    bool IsMerePlace() const { return _fixedPlace.has_value(); }
    // What the target stands for now; nothing for a mere place.
    std::vector<Vantle::SceneObject*> Objects() const { return _find ? _find() : Found(); }
    // Where it shows, if it does.
    std::optional<Vantle::Vector2> Place() const;
    // Where a click reaches it, if there is such a place.
    std::optional<Vantle::Vector2> PlaceToClick() const;

private:
    using Found = std::vector<Vantle::SceneObject*>;

    Target(std::string description, std::function<Found()> find)
        : _description(std::move(description)), _find(std::move(find)) {}

    std::optional<Vantle::Vector2> FirstPlace(
        std::optional<Vantle::Vector2> (*placeOf)(Vantle::SceneObject&)) const;

    std::string _description;
    std::function<Found()> _find;
    std::optional<Vantle::Vector2> _fixedPlace;
};

}  // namespace Piloting
