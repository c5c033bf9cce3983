#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelEngine {

InstanceId QuestRewardInfo::ChooseAndExcludeRewardCard() const { return InstanceId::Invalid; }

void QuestRewardInfo::IncludeReservedCard(InstanceId, PlayerId) {}

void QuestRewardInfo::ApplyLoadoutItemToCreature(Creature*) const {}

SAVED_MEMBERS(QuestRewardInfo, Type, CardType, StatType, StatValue, CardAssetId, LoadoutItemAssetId,
              RewardEffectConfig)

}  // namespace Veskaran::QuorvelEngine
