#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Smoke or bubbles around a card that is held over what would consume it.
class UICardSmokeController : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab HoverSmokePrefab;
    // Otherwise the last puffs stay behind when the card moves on.
    bool KeepParticleParentOnStop = false;

    // The depth is a final one. Smoke that is rising already goes on.
    void StartHoverSmoke(int depth);
    void StopHoverSmoke();

private:
    Vantle::WeakReference<ParticleSystemController> _hoverSmoke;

    SAVED_RECORD(UICardSmokeController)
};

}  // namespace Veskaran::QuorvelVantle
