#include "client/hud/notices/icons/StatusItemTweenController.h"

#include "client/fx/GameplayTime.h"
#include "engine/quests/QuestManager.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(IconTweenConfig, Delay, Duration, EaseType, ToPos, ToScale, ToAlpha)
SAVED_MEMBERS(StatusItemTweenController, IconSprite, Label, TweenShowConfig, TweenHideConfig,
              SpeedUpMultiplier)

Tween IconTweenConfig::Play(Vantle::SceneObject& target) const {
    return Tween::To(target, Duration)
        .LocalPosition(ToPos)
        .Scale(ToScale)
        .Alpha(ToAlpha)
        .Ease(EaseType)
        .Delay(Delay);
}

void StatusItemTweenController::PlayShowTweenChain() {
    _tweenChain = TweenShowConfig.Play(SceneObject()).OnComplete([this] { OnShowTweenComplete(); });
}

void StatusItemTweenController::OnUpdate() {
    if (_showTweenComplete && ShouldStartHideTween()) StartHideTween();
    _tweenChain.TimeScale(GameplayTime::Scale() * (_spedUp ? SpeedUpMultiplier : 1));
}

std::vector<Vantle::UISprite*> StatusItemTweenController::Strips() const {
    std::vector<Vantle::UISprite*> strips;
    for (const Vantle::Transform* part : Transform().Children())
        if (auto* strip = part->SceneObject().Component<Vantle::UISprite>()) strips.push_back(strip);
    return strips;
}

void StatusItemTweenController::Rise(float height) {
    const Vantle::Vector3 way{0, height, 0};
    Transform().SetLocalPosition(Transform().LocalPosition() + way);
    TweenShowConfig.ToPos += way;
    TweenHideConfig.ToPos += way;
}

void StatusItemTweenController::StartHideTween() {
    constexpr float ShareUntilClear = 0.2f;
    _showTweenComplete = false;
    if (_spedUp && Strips().empty()) TweenHideConfig.Delay = 0;
    _tweenChain =
        TweenHideConfig.Play(SceneObject())
            .OnBegin([this] {
                After(ShareUntilClear * TweenHideConfig.Duration, [this] { _clearedActiveArea = true; });
            })
            .OnComplete([this] { CompleteTween(); });
}

void StatusItemTweenController::CompleteTween() {
    _tweenChain.Stop();
    _messageRegister.Clear();
    _showTweenComplete = false;
    Vantle::World::Destroy(SceneObject());
}

void HeroQuestingItemTweenController::OnWake() {
    _isWaiting = true;
    _messageRegister.Add<QuestManager::Message::CompleteQuest>(this,
                                                               &HeroQuestingItemTweenController::StopWaiting);
}

}  // namespace Veskaran::QuorvelVantle
