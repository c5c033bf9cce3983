#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// The picture in a pact's banner: the two heroes meet, part, or stand with what the pact has brought them.
// Below it stands in words what that means, for whom, and until when.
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
    // Another pact of the same news: what else the card does, or what else is over.
    void Add(const QuorvelEngine::PactEffect& pact);
    void OnNotificationStart() { CommenceAudio.PlayOneShot(); }
    void OnNotificationEnd() { CommenceAudio.PlayOneShot(); }

protected:
    void OnLateUpdate() override;

private:
    enum class News { Started, Ended, EffectApplied };

    void Initialise(const QuorvelEngine::Hero& initiator, const QuorvelEngine::Hero& target,
                    const QuorvelEngine::PactEffect& pact, News news);
    void Write();

    News _news = News::Started;
    bool _isFirst = false;  // that the player ever sees: it says what a pact is
    std::vector<const QuorvelEngine::PactEffect*> _pacts;
    std::optional<std::pair<Vantle::Vector3, Vantle::Vector3>> _restingPositions;

    SAVED_RECORD(UIPactNotification)
};

}  // namespace Veskaran::QuorvelVantle
