#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "data/EngineData.h"
#include "engine/board/Pos.h"
#include "engine/quests/EncounterAppearanceRequirement.h"
#include "engine/quests/QuestAction.h"

namespace Veskaran::QuorvelEngine {

// The authored description of a quest. Each match works on copies that have an instance id of their own.
struct QuestInfo : EngineData {
    QuorvelEngine::InstanceId InstanceId;  // of a match's copy
    QuestType Type = QuestType::ClanQuest;
    GameDatabaseAssetId ClanAssetId;
    Pos PrologueSpawnPos = Pos::InvalidPos;
    int Tier = 0;
    std::string WorldVisualisationPrefab;  // a template of the views
    std::string EncounterAnim;             // a template of the views
    std::string TooltipText;
    EncounterAppearanceRequirement AppearanceRequirement;
    EncounterDisappearCondition EncounterDisappearConditions = EncounterDisappearCondition::None;
    GameDatabaseAssetId EncounterAchievementAssetId;
    CreatureStatsType TestStat = CreatureStatsType::None;
    QuestRewardInfo TestReward;
    QuorvelEngine::TileType TileType = QuorvelEngine::TileType::None;  // None: any tile
    std::string Title;
    std::string RumourText;
    std::string JournalRumourText;
    std::string EncounterText;
    std::string JournalEncounterText;
    std::string StatusFeedEncounterOverrideStringId;
    std::vector<QuestAction> Actions;

    // Given in advance to one player, unlike the secret encounters.
    bool IsPermanent() const;
    bool HasTestReward() const { return TestReward.Type != QuestRewardType::None; }
    QuestTestRewardType TestRewardType() const;
    std::vector<const QuestAction*> ActionsOfType(QuestActionType actionType) const;
    // The rewards of the quest whatever its outcome. With an action, they include what that action costs.
    std::vector<QuestRewardInfo> GetDefaultRewards(const QuestAction* action) const;

    SAVED_RECORD(QuestInfo)
};

}  // namespace Veskaran::QuorvelEngine
