#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class InventoryItemModel;
class ParticleSystemController;

// The crucible, above which the ingredients circle ever faster until they fall in.
class TransmogrifyVortex : public Vantle::SceneBehaviour {
public:
    Vantle::Routine Swallow(std::vector<InventoryItemModel*> ingredients);
    // Sparks gather into the shape of the result, and the crucible goes. The shape itself is never seen.
    Vantle::Routine Reveal(InventoryItemModel* shape);

private:
    Vantle::WeakReference<Vantle::Transform> _crucible, _orbit;
    Vantle::WeakReference<ParticleSystemController> _vortex, _vortexExplode, _itemReveal;
    float _orbitRadius = 0.7f, _orbitTurns = 4, _ingredientScale = 0.36f;
    float _vortexAnimationLength = 2.6f, _waitBeforeDiceEnterVortex = 0.3f,
          _waitBetweenDiceEnterVortex = 0.15f;
    float _resultDiceAppearDelay = 1.2f;

    SAVED_RECORD(TransmogrifyVortex)
};

}  // namespace Veskaran::QuorvelVantle
