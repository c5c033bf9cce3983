#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// On a chest's model: how it rattles and bursts open.
class InventoryStateChestController : public Vantle::SceneBehaviour {
public:
    // At the keyhole, turned so that an upright key below it is in the lock.
    Vantle::Transform& KeyTarget();
    // "Excited", "Reset" or "Open".
    void PlayAnimation(std::string_view animTrigger) const;
    Vantle::Routine OpenChestCoroutine();

private:
    Vantle::WeakReference<Vantle::Transform> _keyTarget;
    Vantle::Prefab _openParticlePrefab;
    Vantle::Vector3 _openParticleOffset;
    float _openAnimationLength = 1, _openParticleDelay = 0;

    SAVED_RECORD(InventoryStateChestController)
};

}  // namespace Veskaran::QuorvelVantle
