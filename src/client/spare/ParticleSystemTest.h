#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Plays an effect and shows its counters, for those who author it.
class ParticleSystemTest : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab Controller;
    bool StopAndDestroy = false;  // a request, which is taken back once it has been carried out

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnDrawGui(Vantle::ImmediateGui& gui) override;

private:
    Vantle::WeakReference<ParticleSystemController> _shown;

    SAVED_RECORD(ParticleSystemTest)
};

}  // namespace Veskaran::QuorvelVantle
