#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

// Small scripts for those who put scenes together.
namespace Veskaran::QuorvelVantle {

// Turns its object about its own up axis, by 2π degrees in each Duration.
class Rotate : public Vantle::SceneBehaviour {
public:
    float Duration = 100;

protected:
    void OnUpdate() override;

    SAVED_RECORD(Rotate)
};

// Lets particles that follow a model look at it only every second frame, everywhere.
class SetSkinnedMeshUpdateRate : public Vantle::SceneBehaviour {
protected:
    void OnStart() override;
};

// Writes the frames per second of the last measuring period into the corner of the screen.
class ShowFPS : public Vantle::SceneBehaviour {
public:
    float FpsMeasuringDelta = 2;

    float FPS() const { return _fps; }

protected:
    void OnUpdate() override;
    void OnDrawGui(Vantle::ImmediateGui& gui) override;

private:
    float _timePassed = 0;
    int _frameCount = 0;
    float _fps = 0;

    SAVED_RECORD(ShowFPS)
};

// At each press of the space key, the particles take the places of the next snapshot.
class SnapshotToLocalPosition : public Vantle::SceneBehaviour {
public:
    // In the space of the transform point.
    std::vector<std::vector<Vantle::Vector3>> Snapshots;

    // How many of a snapshot's first particles are left out; negative for no mask.
    int Mask = -1;

    void LoadNext();

protected:
    void OnUpdate() override;

private:
    // Both are the object's own unless they are set.
    Vantle::WeakReference<Vantle::Transform> _transformPoint;
    Vantle::WeakReference<Vantle::ParticleSystem> _particles;
    size_t _snapshotToLoad = 1;

    SAVED_RECORD(SnapshotToLocalPosition)
};

}  // namespace Veskaran::QuorvelVantle
