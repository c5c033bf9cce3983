#include "engine/quests/QuestAction.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Any chance at all is raised by so much.
constexpr float TestChanceBonus = 0.15f;

bool RollTest(const QuestInfo& questInfo, const BaseCreatureStats* stats) {
    const int strength = stats->GetStat(questInfo.TestStat) +
                         stats->BaseCreature()->BaseCreatureStatusEffectManager()->QuestBonus();
    float chance = float(strength) / float(std::max(1, QuestManager::Config().OutcomeRollDiceSides));
    if (chance > 0) chance += TestChanceBonus;
    return chance >= BaseGame::Instance()->GameplayRandom().NextFloat();
}

}  // namespace

const QuestOutcome QuestOutcome::DefaultQuestOutcome;

Card* QuestActionPrerequisite::GetRequiredCard(const Hero* hero) const {
    if (Type != QuestActionPrerequisiteType::EquippedCard) return nullptr;
    return Common::FindBy(hero->Creature()->EquippedCards(), CardAssetId, &Card::AssetId);
}

bool QuestActionPrerequisite::IsMet(const Hero* hero) const {
    return Type != QuestActionPrerequisiteType::EquippedCard || GetRequiredCard(hero);
}

void QuestAction::OnAfterDeserialize() {
    if (Type != QuestActionType::Test) return;
    DefaultOutcome.TestResult = QuestOutcomeTestResult::Failure;
    TestSuccessOutcome.TestResult = QuestOutcomeTestResult::Success;
}

bool QuestAction::IsAvailable(const Hero* hero) const {
    return Type != QuestActionType::Unlockable || Prerequisite.IsMet(hero);
}

bool QuestAction::CanAfford(const Hero* hero) const {
    return Type != QuestActionType::Unlockable || Cost.Type != QuestRewardType::Stat ||
           hero->Creature()->CreatureStats()->CanAfford(Cost.StatType, -Cost.StatValue);
}

const QuestOutcome* QuestAction::OutcomeOf(QuestOutcomeTestResult testResult) const {
    const bool isPassed = Type == QuestActionType::Test && testResult == QuestOutcomeTestResult::Success;
    return isPassed ? &TestSuccessOutcome : &DefaultOutcome;
}

const QuestOutcome* QuestAction::SelectQuestOutcome(const QuestInfo& questInfo,
                                                    const BaseCreatureStats* creatureStats) const {
    if (Type != QuestActionType::Test || RigType == QuestTestRigType::Fail) return &DefaultOutcome;
    const bool isPassed = RigType == QuestTestRigType::Succeed || RollTest(questInfo, creatureStats);
    return isPassed ? &TestSuccessOutcome : &DefaultOutcome;
}

SAVED_MEMBERS(QuestActionPrerequisite, Type, CardAssetId, OverrideSpriteName)
SAVED_MEMBERS(QuestOutcome, OutcomeText, JournalText, TestResult, AdditionalReward)
SAVED_MEMBERS(QuestAction, Type, Prerequisite, Cost, ActionText, OverrideChallengeLabelText, RigType,
              DefaultOutcome, TestSuccessOutcome)

}  // namespace Veskaran::QuorvelEngine
