#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// What a card's lasting effect puts on a tile, switched on and off through its animator.
class TileModificationEffect : public Vantle::SceneBehaviour {
public:
    std::string ActiveParamName = "Active";
    std::string ActiveInstantParamName = "ActiveInstant";
    std::string CompleteStateName = "SettlementStonesNone";  // reached when it has gone
    Vantle::Prefab ActivateParticles, DeactivateParticles;
    FMODAudioEvent ActivateAudio, DeactivateAudio;

    // An instant one is there at once, and silently.
    void Activate(bool instant);
    void Deactivate(bool destroyOnComplete);

private:
    Vantle::Routine DestroyWhenComplete();

    Vantle::WeakReference<Vantle::Animator> _animator;

    SAVED_RECORD(TileModificationEffect)
};

}  // namespace Veskaran::QuorvelVantle
