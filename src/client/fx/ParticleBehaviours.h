#pragma once

#include <vector>

#include "stage/templates/Component.h"

// Small scripts that shape the particle system on their object.
namespace Veskaran::QuorvelVantle {

// Steers every particle towards a target, while there is one.
class ParticleAttractor : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Transform> Target;
    float Speed = 5;       // in the units of the particles' space
    float SmoothTime = 1;  // the share of the turn that is made in a second

protected:
    void OnUpdate() override;

    SAVED_RECORD(ParticleAttractor)
};

// Steers every particle so that it reaches a target as its life ends.
class ParticleLifetimeAttractor : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Transform> Target;

protected:
    void OnUpdate() override;

    SAVED_RECORD(ParticleLifetimeAttractor)
};

// Spins its object about its forward axis, a quarter turn a second.
class ParticleRotate : public Vantle::SceneBehaviour {
protected:
    void OnUpdate() override;
};

struct AspectRatioClipRange {
    Vantle::Vector2 AspectRatio;  // such as 16 and 9
    Vantle::Vector2 ClipRange;

    SAVED_RECORD(AspectRatioClipRange)
};

// Shows particles only around the middle of the screen, within a range that depends on the screen's shape.
// A range of 1 reaches the screen's edge; one of 0 clips nothing.
class ParticleClipping : public Vantle::SceneBehaviour {
public:
    Vantle::Vector2 ClipSharpness{1000, 1000};
    Vantle::Vector2 ClipRangeDefault;
    std::vector<AspectRatioClipRange> ClipRanges;

protected:
    void OnUpdate() override;

    SAVED_RECORD(ParticleClipping)
};

// Lets the particles' pictures roll with their object, and grow with its largest scale or with each axis of
// it.
class ParticleScaling : public Vantle::SceneBehaviour {
public:
    bool NonUniformScaling = false;

protected:
    void OnLateUpdate() override;

    SAVED_RECORD(ParticleScaling)
};

}  // namespace Veskaran::QuorvelVantle
