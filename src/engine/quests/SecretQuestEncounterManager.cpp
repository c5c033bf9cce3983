#include "engine/quests/SecretQuestEncounterManager.h"

#include "engine/quests/Quest.h"

namespace Veskaran::QuorvelEngine {

void SecretQuestEncounterManager::Init(const SecretQuestEncounterConfig& config) { _config = config; }

void SecretQuestEncounterManager::AddSecretQuestEncounterInfo(QuestInfo* questInfo) {
    _questInfoList.push_back(questInfo);
}

Quest* SecretQuestEncounterManager::CheckTileForQuest(const Tile*) const { return nullptr; }

Quest* SecretQuestEncounterManager::CheckTileForValidQuestForPlayer(const Player*, const Tile*) const {
    return nullptr;
}

void SecretQuestEncounterManager::QuestCompleted(Quest*) {}

void SecretQuestEncounterManager::QuestCancelled(Quest*) {}

void SecretQuestEncounterManager::OnSaveGamePreSerialize() {}

void SecretQuestEncounterManager::OnSaveGameDeserialized() {}

SAVED_MEMBERS(SecretQuestEncounterManager, _serializedQuestInfoInstanceIdList, _currentQuestList,
              _encounterAppearancesRemaining)

}  // namespace Veskaran::QuorvelEngine
