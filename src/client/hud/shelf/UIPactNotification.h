#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UISprite;
}

namespace Veskaran::QuorvelEngine {
class Hero;
class PactEffect;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

// The picture in a pact's banner: the two heroes meet, part, or stand with what the pact has brought them.
// Below it stands what that is to the local player.
class UIPactNotification : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Portrait, PartnerPortrait, StatChangeIcon, PartnerStatChangeIcon;
    Vantle::WeakReference<UILabel> Meaning, PactLabel, StatChangeLabel, PartnerStatChangeLabel;
    Vantle::WeakReference<Vantle::SceneObject> StatChange, PartnerStatChange;
    Vantle::WeakReference<Vantle::Transform> PactBreakParticleParent, Scroll;
    Vantle::Prefab PactBreakParticles;
    float PortraitSlideAmount = 20;
    FMODAudioEvent CommenceAudio, EndAudio, PortraitAudio, ScrollAudio;

    void AnimatePactStartedEvent(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                                 QuorvelEngine::PactEffect* pact);
    void AnimatePactEndedEvent(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                               QuorvelEngine::PactEffect* pact);
    void AnimatePactEffectAppliedEvent(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                                       QuorvelEngine::PactEffect* pact);
    void OnNotificationStart() { CommenceAudio.PlayOneShot(); }
    void OnNotificationEnd() { CommenceAudio.PlayOneShot(); }

private:
    void Initialise(const QuorvelEngine::Hero& initiator, const QuorvelEngine::Hero& target,
                    const QuorvelEngine::PactEffect& pact);

    std::optional<std::pair<Vantle::Vector3, Vantle::Vector3>> _restingPositions;

    SAVED_RECORD(UIPactNotification)
};

}  // namespace Veskaran::QuorvelVantle
