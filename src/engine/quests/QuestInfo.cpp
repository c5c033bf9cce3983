#include "engine/quests/QuestInfo.h"

namespace Veskaran::QuorvelEngine {

bool QuestInfo::IsPermanent() const {
    return Type == QuestType::ClanQuest || Type == QuestType::RotQuest || Type == QuestType::PrologueQuest;
}

QuestTestRewardType QuestInfo::TestRewardType() const { return QuestTestRewardType::Follower; }

std::vector<const QuestAction*> QuestInfo::ActionsOfType(QuestActionType) const { return {}; }

std::vector<QuestRewardInfo> QuestInfo::GetDefaultRewards(const QuestAction*) const { return {}; }

SAVED_MEMBERS(QuestInfo, Type, ClanAssetId, PrologueSpawnPos, Tier, WorldVisualisationPrefab, EncounterAnim,
              TooltipText, AppearanceRequirement, EncounterDisappearConditions, EncounterAchievementAssetId,
              TestStat, TestReward, TileType, Title, RumourText, JournalRumourText, EncounterText,
              JournalEncounterText, StatusFeedEncounterOverrideStringId, Actions)

}  // namespace Veskaran::QuorvelEngine
