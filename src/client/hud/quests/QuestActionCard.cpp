#include "client/hud/quests/QuestActionCard.h"

#include "assets/CardAssets.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/quests/QuestTestToken.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/RewardLook.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/core/players/Player.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(QuestActionCard, QuestCard, Description, ExplodeParticles, ExplodeConfig)
SAVED_MEMBERS_OF(QuestTestActionCard, QuestActionCard, StatTestLabel, StatTestOddsLabel, RiskLabel,
                 StatTestSprite, RiskSprite, SurplusLabel, SurplusSprite, OddsRow, OddsTokenTemplate,
                 StatTestParticles)
SAVED_MEMBERS_OF(QuestUnlockableActionCard, QuestActionCard, PrerequisiteSprite, ChallengeLabel, Kept)

void QuestActionCard::Populate(const QuestAction& action, const Quest& quest) {
    _action = &action;
    Description->SetText(QuestTexts::GenerateActionText(action, quest));
    QuestRewardInfo bonus = action.DefaultOutcome.AdditionalReward;
    SetupDefaultRewards(*quest.QuestInfo(), &action, action.Type == QuestActionType::Test ? nullptr : &bonus);
    const InstanceId card = quest.AdditionalRewardCardInstanceId(&action.DefaultOutcome);
    const Hero& hero = *quest.Player()->Hero();
    ShowBonus(bonus, card,
              action.CanAfford(&hero) ? QuestTexts::GetComingString(bonus, card, hero)
                                      : StringTable::Text("QUEST_CANT_AFFORD"));
}

void QuestActionCard::HideCard(Callback onComplete) {
    SetCollisionEnabled(false);
    AppearConfig.Play(&Transform()).Scale(AppearScale);
    After(AppearConfig.Duration + SelectMoveDelay, [this, onComplete = std::move(onComplete)] {
        if (onComplete) onComplete();
        SceneObject().SetActive(false);
    });
}

void QuestActionCard::Explode(Callback onComplete) {
    ParticleSystemController::PlayOnce(ExplodeParticles, Transform().Parent(), Transform().LocalPosition());
    ExplodeConfig.Play(&Transform()).Scale(AppearScale).OnComplete([this, onComplete] {
        Vantle::World::Destroy(SceneObject());
        if (onComplete) onComplete();
    });
}

void QuestTestActionCard::Populate(const QuestAction& action, const Quest& quest) {
    QuestActionCard::Populate(action, quest);
    const QuestInfo& info = *quest.QuestInfo();
    const Hero& hero = *quest.Player()->Hero();
    const InstanceId prize = quest.TestRewardCardInstanceId();
    ShowBonus(info.TestReward, prize, QuestTexts::GetBonusString(info.TestReward, prize, true));
    StatTestLabel->SetText(QuestTexts::GetChallengeString(info));
    StatTestOddsLabel->SetText(QuestTexts::GetStatTestOdds(info.TestStat, hero));
    ShowSprite(*StatTestSprite, RewardLook::SpriteOf(info.TestStat));
    const QuestRewardInfo& loss = action.DefaultOutcome.AdditionalReward;
    const bool isRisky = loss.Type != QuestRewardType::None && !QuestTexts::ChangesNothing(loss, hero);
    RiskLabel->SetText(isRisky ? QuestTexts::GetDefaultOutcomeRewardString(action, quest)
                               : StringTable::Text("STAT_NONE"));
    ShowSprite(*RiskSprite, isRisky ? RewardLook::Of(loss).Sprite : "");

    const QuestOutcome& success = action.TestSuccessOutcome;
    SurplusLabel->SetText(QuestTexts::GetComingString(success.AdditionalReward,
                                                      quest.AdditionalRewardCardInstanceId(&success), hero));
    ShowSprite(*SurplusSprite, RewardLook::Of(success.AdditionalReward).Sprite);
    if (success.AdditionalReward.Type == QuestRewardType::None) {  // the prize has the place of both
        Vantle::Transform& row = *BonusLabel->Transform().Parent();
        row.SetLocalPosition(row.LocalPosition().WithY(RiskLabel->Transform().Parent()->LocalPosition().y));
    }

    const int winners = QuestTexts::WinningTokenCount(info.TestStat, hero);
    for (int i = 0; i < QuestTexts::TestTokenCount; ++i)
        OddsTokenTemplate.Create<QuestTestToken>(OddsRow)->SetFace(
            i < winners ? RewardLook::SpriteOf(info.TestStat) : "", i < winners);
}

void QuestTestActionCard::PlayStatTestParticles() {
    ParticleSystemController::PlayOnce(StatTestParticles, &StatTestSprite->Transform());
}

void QuestUnlockableActionCard::Populate(const QuestAction& action, const Quest& quest) {
    QuestActionCard::Populate(action, quest);
    const Hero& hero = *quest.Player()->Hero();
    SetPrerequisiteSprite(action, hero);
    if (!action.OverrideChallengeLabelText.empty())
        ChallengeLabel->SetText(action.OverrideChallengeLabelText);
    else if (const Card* required = action.Prerequisite.GetRequiredCard(&hero))
        ChallengeLabel->SetText(GameDatabase::Lookup<CardAsset>(required->AssetId)->LocalizedName());
    // A purchase asks for no card.
    const bool isThanksToCard = action.Prerequisite.GetRequiredCard(&hero) != nullptr;
    Kept->SetActive(isThanksToCard);
    SceneObject().Component<ToolTipHoverController>()->SetEnabled(isThanksToCard);
}

void QuestUnlockableActionCard::SetPrerequisiteSprite(const QuestAction& action, const Hero& hero) {
    if (!action.Prerequisite.OverrideSpriteName.empty())
        PrerequisiteSprite->SetSprite(action.Prerequisite.OverrideSpriteName);
    else if (const Card* required = action.Prerequisite.GetRequiredCard(&hero))
        PrerequisiteSprite->SetSprite(GameDatabase::Lookup<CardAsset>(required->AssetId)->GetAtlasName(-1));
}

}  // namespace Veskaran::QuorvelVantle
