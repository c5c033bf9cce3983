#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/quests/RewardLook.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// One chance of a test, or one reward.
class QuestTestToken : public Vantle::SceneBehaviour {
public:
    const QuorvelEngine::QuestOutcome* QuestOutcome = nullptr;  // of a test's token

    Vantle::WeakReference<Vantle::UISprite> Disc, OutcomeSprite;
    Vantle::WeakReference<Vantle::SceneObject> Cross;  // tells a loss from a gain of the same thing
    Vantle::WeakReference<UILabel> Caption;
    Vantle::Prefab PuffParticles;
    FMODAudioEvent QuestFailedAudio;
    float DisappearTweenDuration = 0.3f, PulseDuration = 0.08f, PulseScale = 1.15f;

    // Without a sprite it shows a tick or a cross.
    void SetFace(std::string_view sprite, bool isWin);
    // The token's words say what reaches the hero.
    void SetVisualAssets(const QuorvelEngine::QuestRewardInfo& reward,
                         QuorvelEngine::InstanceId rewardCardInstanceId, const QuorvelEngine::Hero& hero);
    // Tells that the story itself gives the reward, beyond what the rumour has promised.
    void TellReason(bool hasWonTest);
    void StartShaking();
    void StopShaking();
    void NotSelected();
    void ShowCaption();
    void HideCaption();
    void PlayJuiceParticles();

private:
    RewardLook _look;
    Vantle::Tween _pulse;

    SAVED_RECORD(QuestTestToken)
};

}  // namespace Veskaran::QuorvelVantle
