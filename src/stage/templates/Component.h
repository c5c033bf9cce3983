#pragma once

// All that the header of a component needs. Its fields are listed like the members of any saved record, and a
// template gives them their values:
//
//     class Lamp : public SceneBehaviour {
//         float _radius = 1;                  // "Radius": 2.5
//         WeakReference<Light> _light;        // "Light": "Glass/Flame", a path from this object
//         Prefab _smoke;                      // "Smoke": "fx/Smoke", another template
//         SAVED_RECORD(Lamp)
//     };
#include "common/saving/SavedMath.h"
#include "data/content/ContentColor.h"
#include "data/content/FieldReferences.h"
#include "data/content/Prefab.h"
#include "stage/templates/ComponentClass.h"
#include "vantle/scene/World.h"
