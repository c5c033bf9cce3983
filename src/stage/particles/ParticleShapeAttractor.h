#pragma once

#include "stage/templates/Component.h"

namespace Vantle {

// Draws the particles of its object's system onto a model, each to a point of its own, where it arrives as
// its life ends.
class ParticleShapeAttractor : public SceneBehaviour {
public:
    WeakReference<Vantle::SceneObject> Target;  // with a model at or below it; otherwise its position counts
    float Strength = 3;                         // the greater, the sooner they arrive

protected:
    void OnUpdate() override;

    SAVED_RECORD(ParticleShapeAttractor)
};

}  // namespace Vantle
