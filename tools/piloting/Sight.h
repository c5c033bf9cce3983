#pragma once

#include <optional>
#include <string>
#include <vector>

#include "vantle/math/Vector2.h"

namespace Vantle {
class SceneObject;
}

namespace Piloting {

// A text that can be read, or something that takes clicks. Good until the next frame.
struct Sighting {
    Vantle::SceneObject* Object = nullptr;
    std::string Text;  // without markup, on one line; empty for what only takes clicks
    Vantle::Vector2 Place;
};

// What a player sees. Places are the pointer's: pixels from the bottom left.
namespace Sight {

std::vector<Sighting> Texts();
// The objects that the pointer can reach, each with the text that it bears.
std::vector<Sighting> Clickables();
// The active objects whose paths end so.
std::vector<Vantle::SceneObject*> Named(std::string_view path);

// What would take a click there, or null.
Vantle::SceneObject* HitAt(Vantle::Vector2 place);
bool IsGreyedOut(const Vantle::SceneObject* object);
// Where the object, or else the first thing below it, shows.
std::optional<Vantle::Vector2> PlaceOf(Vantle::SceneObject& object);
// A place at which a click reaches the object, something below it, or the control that it is part of.
std::optional<Vantle::Vector2> PlaceToClick(Vantle::SceneObject& object);

// The names from the topmost object down, with slashes between them.
std::string PathOf(Vantle::SceneObject& object);
// A line for each sighting, with its place as a picture of the screen has it.
std::string Describe();

}  // namespace Sight
}  // namespace Piloting
