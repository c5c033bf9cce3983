#pragma once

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

}  // namespace Veskaran::QuorvelVantle
