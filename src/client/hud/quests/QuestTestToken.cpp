#include "client/hud/quests/QuestTestToken.h"

#include "client/fx/ParticleSystemController.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "engine/quests/QuestAction.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(QuestTestToken, Disc, OutcomeSprite, Cross, Caption, PuffParticles, QuestFailedAudio,
              DisappearTweenDuration, PulseDuration, PulseScale)

void QuestTestToken::SetFace(std::string_view sprite, bool isWin) {
    Disc->SetSprite(isWin ? "kit/token-win" : "kit/token-lose");
    Cross->SetActive(!isWin && !sprite.empty());
    OutcomeSprite->SetSprite(!sprite.empty() ? std::string(sprite) : isWin ? "icons/yes" : "icons/no");
}

void QuestTestToken::SetVisualAssets(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId,
                                     const Hero& hero) {
    _look = RewardLook::Of(reward, rewardCardInstanceId);
    SetFace(_look.Sprite,
            QuestOutcome ? QuestOutcome->TestResult == QuestOutcomeTestResult::Success : !_look.IsSetback);
    Caption->SetText(reward.Type == QuestRewardType::None
                         ? "QUEST_TOKEN_NOTHING"
                         : QuestTexts::GetComingString(reward, rewardCardInstanceId, hero));
}

void QuestTestToken::TellReason(bool hasWonTest) {
    if (_look.IsSetback) return;
    Caption->SetText(VantleCommon::StringTable::Text(
        hasWonTest ? "UI_QUEST_REWARD_FOR_WINNING" : "UI_QUEST_REWARD_FOR_CHOICE", Caption->Text()));
}

void QuestTestToken::StartShaking() {
    _pulse = Tween::To(&Disc->Transform(), PulseDuration)
                 .Scale(PulseScale)
                 .Delay(Random::Range(0.f, PulseDuration))
                 .PingPong();
}

void QuestTestToken::StopShaking() {
    _pulse.Stop();
    Disc->Transform().SetLocalScale(Vantle::Vector3::One);
}

void QuestTestToken::NotSelected() {
    ParticleSystemController::PlayOnce(PuffParticles, Transform().Parent());
    Tween::To(&Transform(), DisappearTweenDuration).Scale(0).Ease(Vantle::EaseType::BackIn);
}

void QuestTestToken::ShowCaption() { Caption->SceneObject().Notify("OnShow"); }
void QuestTestToken::HideCaption() { Caption->SceneObject().Notify("OnHide"); }

void QuestTestToken::PlayJuiceParticles() {
    if (_look.IsSetback) QuestFailedAudio.PlayOneShot();
    ParticleSystemController::PlayOnce(Vantle::Prefab(std::string(_look.Juice)), &Transform());
}

}  // namespace Veskaran::QuorvelVantle
