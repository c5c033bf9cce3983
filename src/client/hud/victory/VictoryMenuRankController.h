#pragma once

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/session/economy/VictoryServices.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class UIRankBadge;

// Plays a ranked match's result on the badge, star by star: a full row rises a rank, an empty one falls.
class VictoryMenuRankController : public Vantle::SceneBehaviour {
public:
    // Without a rank of at least 1 that the content has, nothing is shown.
    void Initialise(RankProgress progress);
    void Show();
    void Hide();
    int Rank() const { return _rank; }

private:
    struct EarnedStar {
        BonusType Type;
        const QuorvelEngine::Hero* Hero = nullptr;
        bool RestsAfterRankUp = false;
    };

    std::vector<EarnedStar> EarnedStars() const;
    int StarsAgainstLoss() const;
    int RowLength() const;
    bool CanRankUp() const;
    bool CanRankDown() const;

    Vantle::Routine ShowSequence();
    Vantle::Routine LoseStars(int count);
    Vantle::Routine GainStars(std::vector<EarnedStar> stars);
    Vantle::Routine RankUp();
    Vantle::Routine RankDown();
    void BeginRankChange(int step);
    void ShowRankLabels() const;
    void FadeRankLabels(float target) const;

    Vantle::WeakReference<Vantle::SceneObject> _page;
    Vantle::WeakReference<UIRankBadge> _rankBadge;
    Vantle::WeakReference<UILabel> _rankTitle, _rankLevel;
    float _delayBetweenStars = 0.3f;
    FMODAudioEvent _rankUpBuildUpAudio;

    RankProgress _progress;
    const QuorvelEngine::RankAsset* _rankForProgress = nullptr;
    int _rank = 0, _litStars = 0;
    Vantle::RoutineHandle _showSequence;

    SAVED_RECORD(VictoryMenuRankController)
};

}  // namespace Veskaran::QuorvelVantle
