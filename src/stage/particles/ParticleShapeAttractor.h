#pragma once

#include "stage/templates/Component.h"

namespace Vantle {

// Draws the particles of its object's system onto a model, each to a point of its own, where it arrives as
// its life ends.
class ParticleShapeAttractor : public SceneBehaviour {
public:
    // The frames from one look at where the model stands to the next.
    inline static int SkinnedUpdateRate = 1;

    WeakReference<Vantle::SceneObject> Target;  // with a model at or below it; otherwise its position counts
    float Strength = 3;                         // the greater, the sooner they arrive

protected:
    void OnUpdate() override;

private:
    Matrix4 _modelToWorld;
    int _framesUntilNextLook = 0;

    SAVED_RECORD(ParticleShapeAttractor)
};

}  // namespace Vantle
