#include "engine/quests/QuestManager.h"

#include "engine/core/GameFlowTransaction.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/Rumour.h"
#include "engine/quests/SecretQuestEncounterManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

QuestManagerConfig questManagerConfig;

}  // namespace

QuestManager::QuestManager() = default;

const QuestManagerConfig& QuestManager::Config() { return questManagerConfig; }

void QuestManager::Init(const QuestManagerConfig& config, const SecretQuestEncounterConfig&) {
    questManagerConfig = config;
}

void QuestManager::Reset() { _messageRegister.Clear(); }

void QuestManager::SetupQuestData(const std::vector<const QuestInfo*>&) {}

PlayerQuestData* QuestManager::GetPlayerQuestData(const Player*) const { return nullptr; }

PlayerQuestData* QuestManager::GetPlayerQuestDataForHero(const Hero*) const { return nullptr; }

Quest* QuestManager::GetPlayerActiveQuest(const Player*) const { return nullptr; }

QuestInfo* QuestManager::GetQuestInfoByInstanceId(InstanceId) const { return nullptr; }

Quest* QuestManager::CheckTileForClanQuest(const Tile*, const Hero*) const { return nullptr; }

Quest* QuestManager::CheckTileForClanQuest(const Tile*, InstanceId) const { return nullptr; }

Quest* QuestManager::CheckTileForValidSecretQuestForPlayer(const Player*, const Tile*) const {
    return nullptr;
}

Quest* QuestManager::CheckTileForSecretQuest(const Tile*) const { return nullptr; }

void QuestManager::RequestSelectRumour(Player*, Rumour*) {}

bool QuestManager::SpawnQuest(Player*, GameDatabaseAssetId, Tile*, TransactionPtr) { return false; }

void QuestManager::EncounterQuest(Hero*, Quest*, GameFlowTransactionPtr questTransaction) {
    questTransaction->AcceptAndComplete();
}

void QuestManager::CompleteActiveQuest() {}

void QuestManager::GenerateInitialRumours() {}

bool QuestManager::PlayerShouldCalculateRumours(const Player*) const { return false; }

void QuestManager::CalculateRumoursForPlayer(const Player*) {}

bool QuestManager::PlayerShouldSelectRumour(const Player*) const { return false; }

void QuestManager::OnSaveGamePreSerialize() {}

void QuestManager::OnSaveGameDeserialized() {}

SAVED_MEMBERS(QuestManager, _secretQuestEncounterManager, _playerQuestData, _serializedQuestInfoDictionary)

}  // namespace Veskaran::QuorvelEngine
