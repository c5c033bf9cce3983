#pragma once

#include <string>

#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

// Creates the model that a record names: a copy of the template with that path, or else an object that shows
// the model of that name. All its models wear the coat, if they have it. Null for an empty name.
Vantle::SceneObject* CreateModel(const std::string& name, Vantle::Transform* parent,
                                 std::string_view coat = {});

// Changes all models at and below the object.
void SetModelAlpha(Vantle::SceneObject& object, float alpha);

// Null is fine.
void DestroyObject(Vantle::SceneObject* object);

}  // namespace Veskaran::QuorvelVantle
