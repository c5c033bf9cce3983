#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// The quests that nobody is given in advance: they appear by chance, at the start of a phase or under a
// hero's feet, and are open to whoever reaches them.
class SecretQuestEncounterManager : public Common::SavedObject {
public:
    struct Message {
        struct SecretQuestSpawned : Common::IMessage<SecretQuestSpawned, void(Quest* quest)> {};
        struct SecretQuestEncountered : Common::IMessage<SecretQuestEncountered, void(Quest* quest)> {};
        struct SecretQuestRemoved : Common::IMessage<SecretQuestRemoved, void(Quest* quest)> {};
    };

    void Init();
    void Reset() { _messageRegister.Clear(); }
    void AddSecretQuestEncounterInfo(const QuestInfo* questInfo);

    Quest* CheckTileForQuest(const Tile* tile) const;
    // Only a quest that the player hasn't met yet.
    Quest* CheckTileForValidQuestForPlayer(const Player* player, const Tile* tile) const;

    void QuestCompleted(Quest* quest);
    void QuestCancelled(Quest* quest) { RemoveSecretQuest(quest); }

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    void OnSpawnSecretQuest(GameDatabaseAssetId questAssetId, Pos questTilePos);
    void HandlePhaseStarted(PhaseType phase, bool applyGameplayEffects);
    void HandleTileEncounterStarted(TileEncounter* encounter);
    void HandleTileEncounterFinished();
    void HandleSettlementTerrorised(Tile* tile);
    void HandleSecretQuestEncountered(Quest* quest);

    // Every peer works out the quest's tile with the same chance.
    void SpawnOnRandomTile(const QuestInfo* questInfo) const;
    bool CanAppearAgain(const QuestInfo* questInfo) const;
    bool IsDoctorWithoutCard(const QuestInfo* questInfo) const;

    template <class Condition>
    void RemoveQuestsIf(Condition condition);
    void RemoveSecretQuest(Quest* quest);

    Common::MessageRegister _messageRegister;
    std::vector<InstanceId> _serializedQuestInfoInstanceIdList;
    std::vector<const QuestInfo*> _questInfoList;
    std::vector<Quest*> _currentQuestList;
    // How often a hero may still meet each quest.
    Common::OrderedMap<GameDatabaseAssetId, int> _encounterAppearancesRemaining;

    SAVED_CLASS(SecretQuestEncounterManager)
};

}  // namespace Veskaran::QuorvelEngine
