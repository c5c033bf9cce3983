#include "client/hud/quests/QuestCard.h"

#include "client/fx/Dissolve.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/RewardLook.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "engine/quests/QuestInfo.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::InputController;

SAVED_MEMBERS(QuestCard, Body, Glow, Invitation, BonusLabel, BonusSprite, Rewards, NamesRewards, AppearAudio,
              HoverAudio, SelectAudio, AppearScale, AppearConfig, HoverConfig, MoveConfig, FloatHeight,
              HoverScale, SelectMoveDelay)

void QuestCard::Appear(const Vantle::Vector3& place) {
    SceneObject().SetActive(true);
    SetCollisionEnabled(false);
    AppearAudio.PlayOneShot();
    Transform().SetLocalPosition(place);
    Transform().SetLocalScale(AppearScale);
    AppearConfig.Play(&Transform()).Scale(1);
    if (FloatHeight > 0)
        Tween::To(Body, Random::Range(1.5f, 2.f))
            .LocalY(FloatHeight)
            .Ease(Vantle::EaseType::QuadInOut)
            .PingPong();
}

void QuestCard::DisableCardSelection() {
    _isSelectable = false;
    SetCollisionEnabled(false);
}

void QuestCard::SetCollisionEnabled(bool isEnabled) {
    isEnabled &= _isSelectable;
    if (!isEnabled) OnHover(false);
    _takesInput = isEnabled;
    for (auto* collider : SceneObject().ComponentsBelow<Vantle::PickCollider>())
        collider->SetEnabled(isEnabled);
}

void QuestCard::SelectCard(const Vantle::Vector3& place, Callback onComplete) {
    SetCollisionEnabled(false);
    // The chosen card passes over those that still burn.
    auto* panel = SceneObject().Component<Vantle::UIPanel>();
    panel->SetDepth(panel->Depth() + 1);
    Glow->Notify("OnShow");
    SelectAudio.PlayOneShot();
    MoveConfig.Play(&Transform())
        .Delay(SelectMoveDelay)
        .LocalPosition(place)
        .OnComplete(std::move(onComplete));
}

void QuestCard::BurnCard() {
    SetCollisionEnabled(false);
    const auto vanish = [this] {
        SceneObject().SetActive(false);
        Vantle::World::Destroy(SceneObject());
    };
    if (!SceneObject().ActiveSelf()) return vanish();
    SceneObject().ComponentBelow<Dissolve>()->StartDissolve(vanish);
}

void QuestCard::OnClick() {
    if (_takesInput && Clicked && Vantle::UIEvents::IsPrimary()) Clicked();
}

void QuestCard::OnHover(bool isOver) {
    if (!_takesInput || std::exchange(_isHovered, isOver) == isOver) return;
    HoverConfig.Play(Body).Scale(isOver ? HoverScale : 1);
    Glow->Notify(isOver ? "OnShow" : "OnHide");
    if (isOver) HoverAudio.PlayOneShot();
    if (Hovered) Hovered(isOver);
}

// A click selects too, and would leave the card lit for good.
void QuestCard::OnSelect(bool isSelected) {
    if (!InputController::Instance()->IsMouseAndKeyboard()) OnHover(isSelected);
}

void QuestCard::OnUpdate() {
    // A gamepad always has one selected, which the light then marks.
    Invitation->SetActive(_takesInput && _isHovered == InputController::Instance()->IsController());
    // A gamepad can't point at the bonus, so it has a button instead.
    const Vantle::InputAction& button = InputController::Actions().WorldEncounter();
    const bool isOver = _look.EndsLook(button) || !_isHovered;
    const bool isAsked = !isOver && _showsMoreInfo != button.WasPressed();
    if (std::exchange(_showsMoreInfo, isAsked) != isAsked && HasMoreInfo()) ShowMoreInfo(isAsked);
}

bool QuestCard::HasMoreInfo() const {
    return BonusLabel && BonusLabel->Text().find("[url=") != std::string::npos;
}

void QuestCard::ShowMoreInfo(bool isShown) {
    if (!isShown) return ToolTipController::ForceHide();
    for (auto* links : BonusLabel->SceneObject().ComponentsBelow<ToolTipURLController>())
        if (!links->FirstUrl().empty()) return links->ShowDefaultURL();
    auto* general = BonusLabel->SceneObject().Component<GeneralCardToolTipURLController>();
    if (general && general->CheckIsOver(false)) general->Show();
}

void QuestCard::ShowSprite(Vantle::UISprite& sprite, std::string_view name) {
    sprite.SceneObject().SetActive(!name.empty());
    if (!name.empty()) sprite.SetSprite(std::string(name));
}

void QuestCard::ShowBonus(const QuestRewardInfo& reward, InstanceId card, const std::string& phrase) {
    ShowSprite(*BonusSprite, RewardLook::Of(reward, card).Sprite);
    BonusLabel->SetText(phrase);
}

void QuestCard::SetupDefaultRewards(const QuestInfo& info, const QuestAction* action,
                                    QuestRewardInfo* bonus) {
    const auto isGain = [](const QuestRewardInfo& reward) {
        return reward.Type == QuestRewardType::Stat && reward.StatValue > 0;
    };
    std::vector<QuestRewardInfo> rewards;
    for (const QuestRewardInfo& reward : info.GetDefaultRewards(action)) {
        if (bonus && isGain(reward) && isGain(*bonus) && reward.StatType == bonus->StatType)
            bonus->StatValue += reward.StatValue;
        else
            rewards.push_back(reward);
    }
    for (size_t i = 0; i < Rewards.size(); ++i) {
        Rewards[i]->SetActive(i < rewards.size());
        if (i >= rewards.size()) continue;
        const QuestRewardInfo& reward = rewards[i];
        const bool isStat = reward.Type == QuestRewardType::Stat;
        ShowSprite(*Rewards[i]->ComponentBelow<Vantle::UISprite>(),
                   isStat ? RewardLook::SpriteOf(reward.StatType) : RewardLook::Of(reward).Sprite);
        const std::string amount =
            isStat ? Common::Format(reward.StatValue >= 1 ? "+{0}" : "{0}", reward.StatValue) : "";
        Rewards[i]->ComponentBelow<UILabel>()->SetText(
            isStat && NamesRewards ? QuestTexts::GetRewardString(reward, InstanceId::Invalid) : amount);
    }
}

}  // namespace Veskaran::QuorvelVantle
