#include "engine/quests/QuestEventRecords.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(QuestResolution, CardRewardList, TemporaryCardRewardList, StatChangeDictionary,
              RemovePerilPosList)
SAVED_MEMBERS(RumourNetworkInfo, Pos, QuestAssetId, RewardCardInstanceId)

}  // namespace Veskaran::QuorvelEngine
