#include "engine/quests/QuestConfigs.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(TierSettings, DesiredDistance)
SAVED_MEMBERS(QuestManagerConfig, OutcomeRollDiceSides, QuestTierCount, DefaultQuestRewards, TierSettings)
SAVED_MEMBERS(SecretQuestEncounterConfig, DoctorQuestKey, DoctorCardAssetId)

}  // namespace Veskaran::QuorvelEngine
