#pragma once

#include <vector>

#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelEngine {

struct TierSettings {
    int DesiredDistance = 0;  // of a rumour from the player's last quest, in action points

    SAVED_RECORD(TierSettings)
};

// The part of a match's configuration that concerns quests.
struct QuestManagerConfig {
    int OutcomeRollDiceSides = 10;
    int QuestTierCount = 5;  // the last tier is the palace quest
    std::vector<QuestRewardInfo> DefaultQuestRewards;
    std::vector<QuorvelEngine::TierSettings> TierSettings;  // entry t - 1 belongs to tier t

    SAVED_RECORD(QuestManagerConfig)
};

struct SecretQuestEncounterConfig {
    GameDatabaseAssetId DoctorQuestKey;  // appears only while its card is set aside
    GameDatabaseAssetId DoctorCardAssetId;

    SAVED_RECORD(SecretQuestEncounterConfig)
};

}  // namespace Veskaran::QuorvelEngine
