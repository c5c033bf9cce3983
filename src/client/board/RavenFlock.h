#pragma once

#include <limits>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "stage/particles/ParticleSettings.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Glides in from afar and then circles its parent, on a course of its own; now it flaps and now it soars.
class Raven : public Vantle::SceneBehaviour {
public:
    Vantle::RandomRange Radius = 2, Height = 2.5f;
    Vantle::RandomRange Speed = 1;        // units a second
    Vantle::RandomRange FlapSeconds = 5;  // between changes of mind
    float ArrivalSeconds = 3, Bank = 20;  // degrees into the turn

    void Leave() { _leavesAt = _age; }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::Vector3 PlaceAt(double age) const;
    float FarnessAt(double age) const;
    Vantle::Routine AnimateBirdFlapping();

    float _radius = 0, _height = 0, _radiansPerSecond = 0, _startAngle = 0, _size = 1;
    double _age = 0, _leavesAt = std::numeric_limits<double>::infinity();

    SAVED_RECORD(Raven)
};

// The ravens above the palace, and their cawing.
class RavenFlock : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab BirdPrefab;
    FMODAudioEvent BirdAudio;
    int LoudestCount = 27;

    void SpawnBirds(int spawnCount);
    void Scatter();
    void Clear();
    int Count() const { return int(_birds.size()); }

private:
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _birds;
    Vantle::WeakReference<FMODAudioSource> _birdsAudioSource;

    SAVED_RECORD(RavenFlock)
};

}  // namespace Veskaran::QuorvelVantle
