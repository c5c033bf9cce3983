#include "engine/quests/PlayerQuestData.h"

#include "engine/quests/Quest.h"
#include "engine/quests/Rumour.h"

namespace Veskaran::QuorvelEngine {

PlayerQuestData::PlayerQuestData(const QuorvelEngine::Player*) {}

QuorvelEngine::Player* PlayerQuestData::Player() const { return nullptr; }

void PlayerQuestData::OnSaveGamePreSerialize() {}

void PlayerQuestData::OnSaveGameDeserialized() {}

SAVED_MEMBERS(PlayerQuestData, _playerId, _serializedPotentialQuestInfoInstanceIdList,
              _serializedPotentialRotQuestInfoInstanceIdList, CurrentRumours, ActiveQuest, CompletedQuests,
              CurrentTier, PreviousCompletedStatType, PreviousQuestPos, PreviousQuestCompletedOnPlayerTurn)

}  // namespace Veskaran::QuorvelEngine
