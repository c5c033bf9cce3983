#include "engine/quests/QuestInfo.h"

#include "common/logging/Log.h"
#include "engine/cards/CardType.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

bool QuestInfo::IsPermanent() const {
    return Type == QuestType::ClanQuest || Type == QuestType::RotQuest || Type == QuestType::PrologueQuest;
}

QuestTestRewardType QuestInfo::TestRewardType() const {
    if (TestReward.IsCard()) {
        if (TestReward.CardType == CardType::Follower) return QuestTestRewardType::Follower;
        if (TestReward.CardType == CardType::Treasure) return QuestTestRewardType::Treasure;
    } else if (TestReward.Type == QuestRewardType::Stat) {
        if (TestReward.StatType == CreatureStatsType::SpiritStones) return QuestTestRewardType::SpiritStone;
        if (TestReward.StatType == CreatureStatsType::Rot) return QuestTestRewardType::Rot;
    } else if (TestReward.Type == QuestRewardType::PalaceEntry) {
        return QuestTestRewardType::PalaceEntry;
    }
    Log::Error("Invalid quest test reward type '{0}'", TestReward.Type);
    return QuestTestRewardType::Follower;
}

std::vector<const QuestAction*> QuestInfo::ActionsOfType(QuestActionType actionType) const {
    std::vector<const QuestAction*> actions;
    for (const QuestAction& action : Actions)
        if (action.Type == actionType) actions.push_back(&action);
    return actions;
}

std::vector<QuestRewardInfo> QuestInfo::GetDefaultRewards(const QuestAction* action) const {
    std::vector<QuestRewardInfo> rewards;
    if (IsPermanent()) {
        rewards = QuestManager::Config().DefaultQuestRewards;
        if (TestStat != CreatureStatsType::None) {
            QuestRewardInfo training;
            training.Type = QuestRewardType::Stat;
            training.StatType = TestStat;
            training.StatValue = 1;
            rewards.insert(rewards.begin(), training);
        }
    }
    if (action && action->Type == QuestActionType::Unlockable && action->Cost.Type == QuestRewardType::Stat)
        rewards.push_back(action->Cost);
    return rewards;
}

SAVED_MEMBERS(QuestInfo, Type, ClanAssetId, PrologueSpawnPos, Tier, WorldVisualisationPrefab, EncounterAnim,
              TooltipText, AppearanceRequirement, EncounterDisappearConditions, EncounterAchievementAssetId,
              TestStat, TestReward, TileType, Title, RumourText, JournalRumourText, EncounterText,
              JournalEncounterText, StatusFeedEncounterOverrideStringId, Actions)

}  // namespace Veskaran::QuorvelEngine
