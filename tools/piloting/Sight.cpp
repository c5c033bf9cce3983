#include "piloting/Sight.h"

#include "vantle/scene/SceneObject.h"

namespace Piloting::Sight {

// The stage has no widgets yet, so nothing is seen.
std::vector<Sighting> All() { return {}; }
Vantle::SceneObject* HitAt(Vantle::Vector2) { return nullptr; }
std::optional<Vantle::Vector2> PlaceOf(Vantle::SceneObject&) { return std::nullopt; }
std::optional<Vantle::Vector2> PlaceToClick(Vantle::SceneObject&) { return std::nullopt; }
std::string PathOf(Vantle::SceneObject& object) { return object.Name(); }
std::string Describe() { return "nothing"; }

}  // namespace Piloting::Sight
