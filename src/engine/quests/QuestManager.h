#pragma once

#include <optional>
#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestEventRecords.h"

namespace Veskaran::QuorvelEngine {

class Hero;
class NetworkGameEvent;
class Player;
class Quest;
class Rumour;
class SecretQuestEncounterManager;
class Tile;
struct PlayerQuestData;
struct QuestInfo;

// The match's quests: what each player may still be offered, the rumours on offer, the quests on the board
// and the one that is being encountered.
class QuestManager : public Common::SavedObject {
public:
    struct Message {
        struct SpawnQuest : Common::IMessage<SpawnQuest, void(Quest* quest, TransactionPtr transaction)> {};
        struct SpawnQuestFailed
            : Common::IMessage<SpawnQuestFailed,
                               void(Player* player, GameDatabaseAssetId questAssetId, Tile* tile)> {};
        struct EncounterQuest : Common::IMessage<EncounterQuest, void(Quest* quest)> {};
        struct AbortQuestEncounter : Common::IMessage<AbortQuestEncounter, void(Quest* quest)> {};
        struct ResolveQuest : Common::IMessage<ResolveQuest, void(Quest* quest)> {};
        struct CompleteQuest : Common::IMessage<CompleteQuest, void(Quest* quest)> {};
        struct CancelQuest : Common::IMessage<CancelQuest, void(Quest* quest)> {};
        struct NewRumoursGenerated : Common::IMessage<NewRumoursGenerated, void(PlayerId playerId)> {};
    };

    QuestManager();

    // The configuration of the running match.
    static const QuestManagerConfig& Config();

    void Init(const QuestManagerConfig& questManagerConfig,
              const SecretQuestEncounterConfig& secretQuestEncounterConfig);
    void Reset();
    void SetupQuestData(const std::vector<const QuestInfo*>& questList);

    PlayerQuestData* GetPlayerQuestData(const Player* player) const;
    PlayerQuestData* GetPlayerQuestDataForHero(const Hero* hero) const;
    Quest* GetPlayerActiveQuest(const Player* player) const;
    QuestInfo* GetQuestInfoByInstanceId(InstanceId instanceId) const;
    Quest* EncounteringQuest() const { return _encounteringQuest; }
    // What the local player has asked for and not yet got.
    Rumour* LocalPlayerRequestedRumour() const { return _localPlayerRequestedRumour; }

    // Quests on the board.
    Quest* CheckTileForClanQuest(const Tile* tile, const Hero* hero) const;
    Quest* CheckTileForClanQuest(const Tile* tile, InstanceId heroInstanceId) const;
    Quest* CheckTileForValidSecretQuestForPlayer(const Player* player, const Tile* tile) const;
    Quest* CheckTileForSecretQuest(const Tile* tile) const;
    void RequestSelectRumour(Player* player, Rumour* rumour);
    bool SpawnQuest(Player* player, GameDatabaseAssetId questAssetId, Tile* questTile,
                    TransactionPtr onCompleteTransaction);
    void EncounterQuest(Hero* hero, Quest* quest, GameFlowTransactionPtr questTransaction);
    // Tells every peer which action was chosen and how it went.
    void CompleteActiveQuest();

    // Rumours.
    void GenerateInitialRumours();
    bool PlayerShouldCalculateRumours(const Player* player) const;
    void CalculateRumoursForPlayer(const Player* player);
    bool PlayerShouldSelectRumour(const Player* player) const;

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    SecretQuestEncounterManager* _secretQuestEncounterManager = nullptr;
    std::vector<PlayerQuestData*> _playerQuestData;  // in the order of the players
    Common::MessageRegister _messageRegister;
    Quest* _encounteringQuest = nullptr;
    Rumour* _localPlayerRequestedRumour = nullptr;
    GameFlowTransactionPtr _gameFlowTransaction;
    std::optional<Common::OrderedMap<InstanceId, GameDatabaseAssetId>> _serializedQuestInfoDictionary;
    std::vector<QuestInfo*> _questInfoList;

    SAVED_CLASS(QuestManager)
};

}  // namespace Veskaran::QuorvelEngine
