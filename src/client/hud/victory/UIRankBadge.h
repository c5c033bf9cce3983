#pragma once

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/session/economy/VictoryServices.h"
#include "services/ranks/RankSteps.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class RankConfigAsset;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UIRankBadgeFrame;

using VantleCommon::FindRankAsset;

// A rank's picture in the frame of its tier, amid its stars; or a stand-in for a seat without a rank.
class UIRankBadge : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(BadgeType, int, None, Empty, AI, NoRank, Rank)

    // Both refuse a rank that there isn't. The first shows no stars.
    void SetRank(int rank);
    void SetRank(int rank, int progress);
    void SetEmptyBadge() { SetNonRankBadgeType(BadgeType::Empty); }
    void SetAIBadge() { SetNonRankBadgeType(BadgeType::AI); }
    void SetNoRankBadge() { SetNonRankBadgeType(BadgeType::NoRank); }
    // Turns the badge over; the new stars are all lit or all dark.
    Vantle::Routine SetBadge(int rank, bool starsStartActive, bool rankUp);

    void Show();
    void Hide(bool tween);
    void ShowCurrentStars(bool show);

    // An index outside the set of stars is ignored.
    void ActivateStar(int index, BonusType bonus, int audioLevel, const QuorvelEngine::Hero* defeatedHero);
    void DeactivateStar(int index);
    void PlayRankUpEffects();

    BadgeType CurrentBadgeType() const { return _currentBadgeType; }
    // -1 for a stand-in.
    int CurrentRank() const { return _currentRank; }
    const QuorvelEngine::RankAsset* CurrentVisualRankAsset() const { return FindRankAsset(_currentRank); }
    int ActiveStars() const;

protected:
    void OnWake() override;

private:
    bool TakeRank(int rank);
    void SetNonRankBadgeType(BadgeType badgeType);
    void SetBadgeSprites();
    // Tiers count from 1; 0 is the empty frame.
    void CreateBorder(int tier);
    void SetStarsToUse(bool startActive, bool tween);
    void HideStars() const;
    // Null outside the set.
    Vantle::Transform* Star(int index) const;
    void PlayParticle(const Vantle::Prefab& particle, const Vantle::Transform& place);

    Vantle::WeakReference<Vantle::UISprite> _badge;
    bool _useSmallSprite = false;
    // Each child of a container is a socket, and its first child the star. All that follow are optional.
    Vantle::WeakReference<Vantle::Transform> _starsContainer4, _starsContainer8, _starsContainer16, _banner;
    Vantle::WeakReference<ParticleSystemController> _badgeGlintParticle;
    Vantle::Prefab _indicatorPrefab, _flipParticle, _starRevealParticle, _starRemoveParticle, _bannerParticle;
    std::map<BonusType, Vantle::Prefab> _bonusRevealParticles;
    std::vector<Vantle::Prefab> _rankUpParticles;
    float _badgeFlipTime = 0.4f;
    FMODAudioEvent _badgeAppearAudio, _starAppearAudio, _starDisappearAudio, _rankUpAudio, _rankDownAudio,
        _badgeSpinAudio;

    BadgeType _currentBadgeType = BadgeType::None;
    int _currentRank = -1;
    Vantle::WeakReference<UIRankBadgeFrame> _badgeFrame;
    Vantle::WeakReference<Vantle::Transform> _starContainer;
    Vantle::RoutineHandle _appearSequence;

    SAVED_RECORD(UIRankBadge)
};

}  // namespace Veskaran::QuorvelVantle
