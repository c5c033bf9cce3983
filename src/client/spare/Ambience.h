#pragma once

#include <vector>

#include "stage/templates/Component.h"

// Small scripts that make a scene live.
namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Lets the camera on its object draw with or without the fog of its post effects, whatever others have set.
class DisableFogCamera : public Vantle::SceneBehaviour {
public:
    bool EnableFog = false;

protected:
    void OnWake() override;

private:
    void OnBeforeRender();
    void OnAfterRender();

    bool _revertFogState = false;

    SAVED_RECORD(DisableFogCamera)
};

// A ring of effects that turns around a hero.
class HeroRotatingParticles : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab EffectPrefab;
    float RotationDegreesPerSecond = 0;
    float DistanceFromHero = 0;

    // The object of the hero's view.
    void Init(Vantle::Transform& hero) { _hero = &hero; }
    void SetParticleCount(int count);
    void SetVisibility(bool visible);

protected:
    void OnUpdate() override;

private:
    void CreateParticles();
    void ClearParticles();

    Vantle::WeakReference<Vantle::Transform> _hero;
    std::vector<Vantle::WeakReference<ParticleSystemController>> _activeEffects;
    int _activeParticleCount = 0;
    bool _visible = true;

    SAVED_RECORD(HeroRotatingParticles)
};

// Removes its object as soon as it starts.
class BirdPathing : public Vantle::SceneBehaviour {
protected:
    void OnStart() override;
};

}  // namespace Veskaran::QuorvelVantle
