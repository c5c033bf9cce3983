#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class VideoAsset;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Stands for one video, and is locked until an act of the prologue is completed. Its screen takes the
// presses.
class UIPlayVideoButton : public Vantle::SceneBehaviour {
public:
    // Null when there is no such asset.
    const QuorvelEngine::VideoAsset* Video() const;
    QuorvelEngine::PrologueAct ActRequired() const { return actRequiredUnlock; }
    bool AutoPlayOnUnlock() const { return autoPlayOnUnlock; }

    // Locks or unlocks the button by the player's progress. It takes input while its lock still shakes.
    void Setup(bool showUnlockAnim);
    void SetTakesInput(bool takesInput);

private:
    void BreakLock();

    QuorvelEngine::GameDatabaseAssetId video;
    QuorvelEngine::PrologueAct actRequiredUnlock = QuorvelEngine::PrologueAct::None;
    bool autoPlayOnUnlock = false;
    Vantle::WeakReference<Vantle::UISprite> lockSprite;
    Vantle::WeakReference<ParticleSystemController> lockBreakParticleSystem;
    FMODAudioEvent lockShakeAudio;
    FMODAudioEvent lockBreakAudio;
    float unlockShakeDuration = 1;
    float unlockShakeMagnitude = 1;  // degrees

    SAVED_RECORD(UIPlayVideoButton)
};

}  // namespace Veskaran::QuorvelVantle
