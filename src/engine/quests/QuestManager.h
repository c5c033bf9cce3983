#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/quests/QuestEnums.h"
#include "engine/quests/QuestEventRecords.h"

namespace Veskaran::QuorvelEngine {

class SecretQuestEncounterManager;
struct QuestManagerConfig;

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

    // The configuration of the running match.
    static const QuestManagerConfig& Config();

    void Init();
    void Reset();
    // Gives every player copies of the quests that are open to its hero.
    void SetupQuestData(const std::vector<const QuestInfo*>& questList);

    PlayerQuestData* GetPlayerQuestData(const Player* player) const;
    PlayerQuestData* GetPlayerQuestDataForHero(const Hero* hero) const;
    Quest* GetPlayerActiveQuest(const Player* player) const;
    const QuestInfo* GetQuestInfoByInstanceId(InstanceId instanceId) const;
    Quest* EncounteringQuest() const { return _encounteringQuest; }
    // The rumour that the local player has asked for and not yet got.
    Rumour* LocalPlayerRequestedRumour() const { return _localPlayerRequestedRumour; }

    // Quests on the board.

    bool TileHasQuestOrRumour(const Tile* tile) const;
    Quest* CheckTileForClanQuest(const Tile* tile, const Hero* hero) const;
    Quest* CheckTileForClanQuest(const Tile* tile, InstanceId heroInstanceId) const;
    Quest* CheckTileForValidSecretQuestForPlayer(const Player* player, const Tile* tile) const;
    Quest* CheckTileForSecretQuest(const Tile* tile) const;
    void RequestSelectRumour(Player* player, Rumour* rumour);
    // A rumour's quest stands where the rumour says, any other one on the given tile.
    bool SpawnQuest(Player* player, GameDatabaseAssetId questAssetId, Tile* questTile,
                    TransactionPtr onCompleteTransaction);
    void EncounterQuest(Hero* hero, Quest* quest, GameFlowTransactionPtr questTransaction);
    // Tells every peer which action was chosen and how it went.
    void CompleteActiveQuest();

    // Rumours. Only the authority makes them; its match event brings them to every peer.

    void GenerateInitialRumours();
    bool PlayerShouldCalculateRumours(const Player* player) const;
    void CalculateRumoursForPlayer(const Player* player);
    void GenerateRumourForPlayerInQuadrant(const Player* player, Quadrant quadrant);
    bool PlayerShouldSelectRumour(const Player* player) const;

    void OnSaveGamePreSerialize();
    // Takes out of a save that has been read the quests that have left the content since, and adds their ids.
    void DropGoneQuests(std::vector<InstanceId>& gone);
    void OnSaveGameDeserialized();

private:
    // The match's own copy of an authored record.
    const QuestInfo* AddQuestInfo(const QuestInfo* authored, InstanceId instanceId);

    // Spawning.
    void OnSpawnQuestRequest(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos questTilePos,
                             TransactionPtr transaction);
    void OnSpawnQuestComplete(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos questTilePos,
                              bool success);
    // Both give null when the quest can't be had.
    Quest* CreateQuest(Player* player, GameDatabaseAssetId questAssetId, Tile* questTile) const;
    Quest* CreateQuestFromRumour(const PlayerQuestData& questData, GameDatabaseAssetId questAssetId) const;

    // Encounters.
    void AbortActiveQuestEncounter();
    void OnResolveQuest(const QuestResolution& questResolution);
    void OnCompleteActiveQuest(int actionIndex, QuestOutcomeTestResult testResult,
                               TransactionPtr transaction);

    // Rumours.
    void OnPlayerNewRumoursGenerated(PlayerId playerId,
                                     const std::vector<RumourNetworkInfo>& rumourNetworkInfoArray);
    void OnPlayerRumourMoved(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos currentPos, Pos newPos);
    void OnTileSwitched(Tile* tile);
    void OnTurnTakerStartTurn();
    bool IsPromisedAsReward(InstanceId card) const;
    void CancelActiveQuest(PlayerQuestData* questData);
    void MoveRumours(const PlayerQuestData& questData, const Tile* tile) const;

    SecretQuestEncounterManager* _secretQuestEncounterManager = nullptr;
    std::vector<PlayerQuestData*> _playerQuestData;  // in the order of the players
    Common::MessageRegister _messageRegister;
    Quest* _encounteringQuest = nullptr;
    Rumour* _localPlayerRequestedRumour = nullptr;
    GameFlowTransactionPtr _gameFlowTransaction;
    Common::OrderedMap<InstanceId, GameDatabaseAssetId> _serializedQuestInfoDictionary;
    std::vector<const QuestInfo*> _questInfoList;

    SAVED_CLASS(QuestManager)
};

}  // namespace Veskaran::QuorvelEngine
