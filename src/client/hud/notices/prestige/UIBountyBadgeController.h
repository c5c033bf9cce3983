#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "engine/Forward.h"
#include "engine/effects/EffectEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// The badge of a hero on whose head there is a price, with the tooltip that says how high it is.
class UIBountyBadgeController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> BountyBadge;
    FMODAudioEvent CoinAudio;
    float FadeDuration = 0.5f, CoinTurnDuration = 0.24f;

    // None unless the bounty is active.
    static QuorvelEngine::BountyLevel LevelOf(const QuorvelEngine::Hero& hero);
    static std::string GetBountyLevelSpriteName(QuorvelEngine::BountyLevel bountyLevel);

    // That the badge shows.
    QuorvelEngine::BountyLevel Level() const { return _level; }
    void UpdateBounty(QuorvelEngine::BountyLevel bountyLevel, bool fade = false, float animationDelay = 0);
    void SetAlpha(float alpha);

private:
    void TurnCoin(float delay);
    void UpdateToolTip(QuorvelEngine::BountyLevel bountyLevel);

    QuorvelEngine::BountyLevel _level = QuorvelEngine::BountyLevel::None;
    Vantle::Tween _fadeTween, _coinTween;

    SAVED_RECORD(UIBountyBadgeController)
};

}  // namespace Veskaran::QuorvelVantle
