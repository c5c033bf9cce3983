#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/victory/VictoryServices.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UISprite;
}

namespace Veskaran::QuorvelEngine {
class RankAsset;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

// The record of a rank. Beyond the last kind of badge they begin again. Null where the content has none.
const QuorvelEngine::RankAsset* FindRankAsset(int rank);

// A rank's emblem over its row of stars, with a line that says what the last star was given for.
class UIRankBadge : public Vantle::SceneBehaviour {
public:
    void SetRank(int rank, int progress);
    // Turns the emblem over; the new row is all lit or all dark.
    Vantle::Routine SetBadge(int rank, bool starsStartActive);
    void Show();
    void Hide(bool tween);
    // An index outside the row is ignored.
    void ActivateStar(int index, BonusType bonus, int audioLevel, const QuorvelEngine::Hero* defeatedHero);
    void DeactivateStar(int index);
    void PlayRankUpEffects();

    const QuorvelEngine::RankAsset* CurrentVisualRankAsset() const { return _rankAsset; }
    int ActiveStars() const;

private:
    // Null outside the row.
    Vantle::UISprite* Star(int index) const;

    Vantle::WeakReference<Vantle::UISprite> _emblem;
    std::vector<Vantle::WeakReference<Vantle::UISprite>> _stars;  // enough for the longest row
    Vantle::WeakReference<UILabel> _reasonLabel;
    std::map<BonusType, std::string> _reasons;
    std::string _litStar, _darkStar;
    Vantle::Prefab _starEffect, _rankUpEffect;
    FMODAudioEvent _starAudio, _starLostAudio, _rankUpAudio;
    float _turnSeconds = 0.2f;

    const QuorvelEngine::RankAsset* _rankAsset = nullptr;

    SAVED_RECORD(UIRankBadge)
};

}  // namespace Veskaran::QuorvelVantle
