#pragma once

#include <optional>
#include <vector>

#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/MapAStar.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/stats/StatsConfig.h"
#include "engine/events/NetworkGameEvent.h"
#include "engine/quests/QuestEnums.h"

class Random;

namespace Veskaran::QuorvelEngine {

struct KingCardPlayInfo;

// Keeps the creatures that no player controls: what they start with, where and when they enter the board, and
// the ways that they take over it. It also carries out what the King plays.
class NPCManager : public Common::SavedObject {
public:
    void Init();
    // In this order when a match is set up.
    void Setup();
    void CalculateInfoFromTileManager();
    void Reset() { _messageRegister.Clear(); }

    int BanesPerNight() const { return _banesPerNight; }
    void SetBanesPerNight(int count) { _banesPerNight = count; }
    // The numbers of guards on patrol, once all are there.
    int WorldKingsGuardCount() const { return _worldKingsGuardCount; }
    void SetWorldKingsGuardCount(int count) { _worldKingsGuardCount = count; }
    int PalaceKingsGuardCount() const { return _palaceKingsGuardCount; }
    void SetPalaceKingsGuardCount(int count) { _palaceKingsGuardCount = count; }
    // The sight of guards that come from now on, in hexes.
    int KingsGuardSightRange() const { return _kingsGuardSightRange; }
    int BaneSightRange() const { return _baneSightRange; }
    // The stats of banes that come from now on.
    StatsConfig& BaneStatsConfig() { return _baneStatsConfig; }
    StatsConfig& KingsGuardStatsConfig() { return _kingsGuardStatsConfig; }

    // The event that brings the King, for the set-up to wait on.
    NetworkGameEventPtr SpawnKing();

    // Placing guards. A list of taken positions grows with every guard that is placed.
    // Returns where the guards come: among peers, they aren't there yet.
    std::vector<Pos> SpawnInitialKingsGuards();
    void SpawnDawnKingsGuards();
    void SpawnPalaceKingsGuard(std::vector<Pos>& takenPositions);
    // Finds the place for one more world guard and the settlement it sets out for, as an index into the world
    // patrol path. False, with Pos::InvalidPos and -1, when no palace tile is free.
    bool CalculateWorldKingsGuardSpawnInfo(Pos& spawnPos, int& nextPatrolTileIndex,
                                           const std::vector<Pos>& blockedPositions);

    // Ways over the board.
    std::vector<Tile*> GetPatrolTilePath(PatrolType patrolType) const;
    const std::vector<Tile*>& KingsGuardWorldPatrolPath() const { return _kingsGuardWorldPatrolPath; }
    const std::vector<Tile*>& KingsGuardPalacePatrolPath() const { return _palaceTiles; }
    int FindNextIndexOfNextSettlementInWorldPatrolPath(int nextPatrolTileIndex) const;
    std::vector<Tile*> CalculateNPCPath(NPC* npc, Tile* startTile, Tile* targetTile,
                                        const MapAStar::TileValidator& tileValidator);
    const std::vector<Tile*>& GetBlockedTiles(const NPC* npc) const;
    bool IsBlockedTile(const NPC* npc, const Tile* tile) const;

    // The dungeons from which tonight's banes come, in their order.
    const std::vector<Pos>& DungeonsForBaneSpawn() const { return _dungeonsForBaneSpawn; }

    void OnSaveGamePreSerialize() {}
    void OnSaveGameDeserialized() { CalculateInfoFromTileManager(); }

private:
    using Effects = std::vector<PrecalculatedEffect>;

    void OnTurnTakerEndTurn(ITurnTaker* turnTaker);
    void CalculateBaneSpawnForNight();
    void SpawnNightBane();
    Bane* SpawnBane(InstanceId instanceId, Pos pos);
    void CalculateKingsGuardWorldPath();
    // False for a match that was saved without it.
    bool RestoreKingsGuardWorldPath();

    // Placing a world guard.
    struct WorldSpawn;
    struct Route;
    std::optional<WorldSpawn> ChooseWorldSpawn(const std::vector<Pos>& takenPositions, Random& random);
    const Route* FindRouteAwayFrom(const std::vector<KingsGuard*>& guards, const std::vector<Route>& routes,
                                   Random& random);
    Tile* FindGuardTileAfter(const KingsGuard* guard, int actionPoints);

    void OnSetBaneSpawnDungeon(Pos spawnPos);
    void OnSpawnBane(InstanceId instanceId, Pos spawnPos, bool spawnOffTurn,
                     InstanceId controllingTileEncounterInstanceId);
    void OnSpawnKing(InstanceId instanceId, Pos spawnPos);
    void OnSpawnKingsGuard(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                           int nextPatrolTileIndex, bool lowBody);
    void AddKingsGuard(InstanceId instanceId, Pos spawnPos, PatrolType patrolType, int nextPatrolTileIndex,
                       bool lowBody);
    void OnBeginNightManeuvers();
    void OnEndNightManeuvers();
    void OnChooseNPCAction(InstanceId npcInstanceId);
    void OnNPCTauntAndEndTurn(InstanceId npcInstanceId, Pos targetTauntPos, TransactionPtr processed);

    // The King's card plays.
    void RegisterKingCardPlayEvents();
    void LayKingsPeril(Card* card, Tile* tile, InstanceId perilInstanceId, const TransactionPtr& processed);
    void PlayKingsCardOnCreature(Card* card, Creature* target, Effects precalculatedEffects,
                                 const TransactionPtr& processed);
    void OnKingPlayPeril(InstanceId cardInstanceId, Pos perilPos, InstanceId perilInstanceId,
                         TransactionPtr processed);
    void OnKingPlayTemporaryCardAsPeril(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                        Pos perilPos, InstanceId perilInstanceId, TransactionPtr processed);
    void OnKingPlayCardOnCreature(InstanceId cardInstanceId, InstanceId targetCreatureId,
                                  Effects precalculatedEffects, TransactionPtr processed);
    void OnKingPlayTemporaryCardOnCreature(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                           InstanceId targetInstanceId, Effects precalculatedEffects,
                                           TransactionPtr processed);
    void OnKingPlayTemporaryCardOnTile(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                       Pos tilePos, Effects precalculatedEffects, TransactionPtr processed);
    void OnKingShufflePlayerHands(std::vector<PlayerId> originalOrder, std::vector<PlayerId> shuffledOrder);
    void OnKingPlayCardsBegin(std::vector<KingCardPlayInfo> cardPlayInfo);
    void OnKingPlayCardsEnd(TransactionPtr processed);

    CreatureConfig _baneCreatureConfig;
    StatsConfig _baneStatsConfig;
    CreatureConfig _kingsGuardCreatureConfig;
    StatsConfig _kingsGuardStatsConfig;
    CreatureConfig _kingCreatureConfig;
    StatsConfig _kingStatsConfig;
    int _banesPerNight = 1;
    int _worldKingsGuardCount = 0;
    int _palaceKingsGuardCount = 0;
    int _banesSpawnedThisNight = 0;
    std::vector<Pos> _dungeonsForBaneSpawn;
    int _kingsGuardSightRange = 2;
    int _baneSightRange = 2;
    int _numBanesCreated = 0;
    int _numKingGuardsCreated = 0;
    std::vector<Pos> _worldPatrolPositions;  // of the path below

    std::vector<Tile*> _kingsGuardWorldPatrolPath;
    std::vector<Tile*> _dungeons;
    std::vector<Tile*> _settlements;  // clockwise
    std::vector<Tile*> _palaceTiles;  // anticlockwise
    std::vector<Tile*> _clanCastleTiles;
    std::vector<Tile*> _baneBlockedTiles;  // the palace and the castles; guards keep off the castles alone
    MapAStar _pathing;
    Common::MessageRegister _messageRegister;

    SAVED_CLASS(NPCManager)
};

}  // namespace Veskaran::QuorvelEngine
