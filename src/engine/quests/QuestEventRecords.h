#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/board/Pos.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// Everything that one resolved quest gives, decided on one peer and applied by all.
struct QuestResolution {
    std::vector<InstanceId> CardRewardList;                                       // cards that exist already
    Common::OrderedMap<InstanceId, GameDatabaseAssetId> TemporaryCardRewardList;  // cards to be made
    Common::OrderedMap<CreatureStatsType, int> StatChangeDictionary;
    std::vector<Pos> RemovePerilPosList;

    SAVED_RECORD(QuestResolution)
};

// One rumour as it travels between peers.
struct RumourNetworkInfo {
    QuorvelEngine::Pos Pos;
    GameDatabaseAssetId QuestAssetId;
    InstanceId RewardCardInstanceId;  // the card reserved as the test's reward, if any

    SAVED_RECORD(RumourNetworkInfo)
};

}  // namespace Veskaran::QuorvelEngine
