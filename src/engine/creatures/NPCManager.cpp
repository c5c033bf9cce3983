/*
 * Brings the King, his guards and the banes onto the board and supplies the paths they walk. A
 * spawn takes two steps: one method decides and issues a network event, and the handler that Init
 * registered for that event builds the creature and hands it to the CreatureManager. Setup copies
 * the configs that later spawns read, and CalculateInfoFromTileManager derives the tile lists and
 * the guards' world path from the board. Ends of turns drive the banes: when the King ends a day
 * turn the night's dungeons are drawn, and at night the ends of his and the banes' turns use them
 * up one by one.
 */
#include "engine/creatures/NPCManager.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/MapManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SharedChance.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Of two creatures with one id, events would reach only the first, and the other's fights never end.
bool IsNew(InstanceId instanceId) {
    const Creature* namesake = BaseGame::Instance()->GetCreatureByInstanceId(instanceId);
    // The result of the check is the answer, so a taken id is logged and the caller leaves out the
    // spawn.
    return Log::CheckWarn(LogTag::AI, !namesake, "No creature can spawn as {0}: that is {1}", instanceId,
                          namesake);
}

}  // namespace

// The tile lists are absent because they hold pointers; CalculateInfoFromTileManager rebuilds them
// after a load. The world path is saved as positions instead. The two creation counters are saved
// so that numbering goes on where it stopped.
SAVED_MEMBERS(NPCManager, _baneCreatureConfig, _baneStatsConfig, _kingsGuardCreatureConfig,
              _kingsGuardStatsConfig, _kingCreatureConfig, _kingStatsConfig, _banesPerNight,
              _worldKingsGuardCount, _palaceKingsGuardCount, _banesSpawnedThisNight, _dungeonsForBaneSpawn,
              _kingsGuardSightRange, _baneSightRange, _numBanesCreated, _numKingGuardsCreated,
              _worldPatrolPositions)

void NPCManager::Init() {
    _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this, &NPCManager::OnTurnTakerEndTurn);

    using namespace NetworkGameEvents;
    SetBaneSpawnDungeon::RegisterCallback(this, &NPCManager::OnSetBaneSpawnDungeon);
    // Qualified, since inside this class a plain SpawnBane or SpawnKing would find the method of
    // that name and not the event.
    NetworkGameEvents::SpawnBane::RegisterCallback(this, &NPCManager::OnSpawnBane);
    SpawnBaneAsAuthority::RegisterCallback(this, &NPCManager::OnSpawnBane);
    NetworkGameEvents::SpawnKing::RegisterCallback(this, &NPCManager::OnSpawnKing);
    SpawnKingsGuard::RegisterCallback(this, &NPCManager::OnSpawnKingsGuard);
    SpawnKingsGuardAsAuthority::RegisterCallback(this, &NPCManager::OnSpawnKingsGuard);
    BeginNightManeuvers::RegisterCallback(this, &NPCManager::OnBeginNightManeuvers);
    EndNightManeuvers::RegisterCallback(this, &NPCManager::OnEndNightManeuvers);
    ChooseNPCAction::RegisterCallback(this, &NPCManager::OnChooseNPCAction);
    NPCTauntAndEndTurn::RegisterCallback(this, &NPCManager::OnNPCTauntAndEndTurn);
    RegisterKingCardPlayEvents();
}

void NPCManager::Setup() {
    const BaseGame* game = BaseGame::Instance();
    const GameConfig* config = game->Config();
    // Everything is copied afresh before the modifiers are added below, so the shared config stays
    // as it is and a second call doesn't add the same modifier twice.
    _baneCreatureConfig = *config->BaneCreatureConfig;
    _baneStatsConfig = config->BaneStatsConfig;
    _kingsGuardCreatureConfig = *config->KingsGuardCreatureConfig;
    _kingsGuardStatsConfig = config->KingsGuardStatsConfig;
    _kingCreatureConfig = *config->KingCreatureConfig;
    _kingStatsConfig = config->KingStatsConfig;

    // Modifiers add up in the stats of their creature type. This has to happen before the world
    // path is calculated, because that search uses the guards' stats.
    for (const auto* modifier :
         game->GetAllActiveGameplayModifiersOfType<GameplayModifierCreatureConfigEngineData>()) {
        if (modifier->CreatureType == CreatureType::Bane)
            _baneStatsConfig.AddGameplayModifierChanges(*modifier);
        if (modifier->CreatureType == CreatureType::KingsGuard)
            _kingsGuardStatsConfig.AddGameplayModifierChanges(*modifier);
        if (modifier->CreatureType == CreatureType::King)
            _kingStatsConfig.AddGameplayModifierChanges(*modifier);
    }
}

void NPCManager::CalculateInfoFromTileManager() {
    const TileManager* tiles = BaseGame::Instance()->TileManager();
    _dungeons = tiles->TilesByType(TileType::Dungeon);
    _settlements = tiles->TilesByType(TileType::Settlement);
    _palaceTiles = tiles->GetPalaceTiles(false);
    _clanCastleTiles = tiles->TilesByCategory(TileCategory::ClanCastle);
    _baneBlockedTiles = _palaceTiles;
    _baneBlockedTiles.insert(_baneBlockedTiles.end(), _clanCastleTiles.begin(), _clanCastleTiles.end());

    const MapManager* map = BaseGame::Instance()->MapManager();
    // The order of this list is the order of the world patrol, so it must be sorted before the
    // path is built from it below. The stable sort leaves tiles that compare equal in the order in
    // which they came.
    std::ranges::stable_sort(_settlements, [map](const Tile* a, const Tile* b) {
        return map->CompareClockwise(a->MapPos(), b->MapPos()) < 0;
    });
    std::ranges::stable_sort(_palaceTiles, [map](const Tile* a, const Tile* b) {
        return map->CompareAntiClockwise(a->MapPos(), b->MapPos()) < 0;
    });
    const bool isLoading = BaseGame::Instance()->LoadState() == GameLoadState::Loading;
    // Restoring is tried only during a load. When it fails, the path is worked out anew, just as
    // for a new match.
    if (!isLoading || !RestoreKingsGuardWorldPath()) CalculateKingsGuardWorldPath();
}

// From each settlement to the next and back to the first, so that it closes on itself.
void NPCManager::CalculateKingsGuardWorldPath() {
    _kingsGuardWorldPatrolPath.clear();
    // A lone settlement has no next one, so the path is that single tile and the loop below
    // doesn't run. With no settlement the path stays empty.
    if (_settlements.size() == 1) _kingsGuardWorldPatrolPath = _settlements;

    // No guard need exist yet: the search takes stats made straight from the config.
    const CreatureStats stats(_kingsGuardStatsConfig);
    for (size_t i = 0; _settlements.size() > 1 && i < _settlements.size(); ++i) {
        // The remainder closes the ring: with three settlements the legs are 0 to 1, 1 to 2 and,
        // as (2 + 1) % 3 is 0, 2 to 0.
        Tile* next = _settlements[(i + 1) % _settlements.size()];
        // The route keeps off the palace as well as the castles, although a guard's own paths are
        // barred from the castles alone.
        const std::vector<Tile*> path = _pathing.GetPath(_settlements[i], next, _baneBlockedTiles, &stats);
        _kingsGuardWorldPatrolPath.insert(_kingsGuardWorldPatrolPath.end(), path.begin(), path.end());
    }

    // Keeps the positions in step with the path, since only they are saved.
    _worldPatrolPositions.clear();
    for (const Tile* tile : _kingsGuardWorldPatrolPath) _worldPatrolPositions.push_back(tile->MapPos());
    // A loaded match was compared before it was saved, and an event now would cost it a draw.
    if (BaseGame::Instance()->LoadState() != GameLoadState::Loading)
        NetworkGameEvents::AssertKingsGuardWorldPatrolPath::SyncExact(_worldPatrolPositions);
}

// Walls and new ground would lead the patrol another way now than the one that its guards are on.
bool NPCManager::RestoreKingsGuardWorldPath() {
    _kingsGuardWorldPatrolPath.clear();
    for (const Pos pos : _worldPatrolPositions)
        if (Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos))
            _kingsGuardWorldPatrolPath.push_back(tile);
    // A position without a tile was skipped above, so the sizes then differ: 12 positions but 11
    // tiles give false. The caller recalculates, which clears the partial path. An empty list also
    // counts as a failure, although both sizes are 0.
    return !_worldPatrolPositions.empty() &&
           _kingsGuardWorldPatrolPath.size() == _worldPatrolPositions.size();
}

int NPCManager::FindNextIndexOfNextSettlementInWorldPatrolPath(int nextPatrolTileIndex) const {
    const int length = int(_kingsGuardWorldPatrolPath.size());
    // The search begins with the given tile itself and goes round once. With 10 tiles, a start at
    // 8 and the only settlement at 1, it tries 8, 9, 0 and 1, and returns 1. The start must not be
    // negative, because the remainder would keep its sign.
    for (int i = 0; i < length; ++i) {
        const int index = (nextPatrolTileIndex + i) % length;
        if (_kingsGuardWorldPatrolPath[size_t(index)]->Type() == TileType::Settlement) return index;
    }
    // Also the answer for an empty path, so 0 doesn't prove that a settlement is there.
    return 0;
}

std::vector<Tile*> NPCManager::GetPatrolTilePath(PatrolType patrolType) const {
    const BaseGame* game = BaseGame::Instance();
    if (game->IsPrologue()) {
        // The board must hold a tile of the type asked for, as front() needs a list that isn't
        // empty.
        const auto firstOf = [game](TileType type) { return game->TileManager()->TilesByType(type).front(); };
        const PrologueAct act = game->PrologueConfig()->PrologueAct;
        // In this act the patrol type doesn't matter: each guard gets the same single tile. Cases
        // that neither act covers fall through to the normal paths.
        if (act == PrologueAct::Act1) return {firstOf(TileType::KingsPalaceWest)};
        if (act == PrologueAct::Act4 && patrolType == PatrolType::Palace)
            return {firstOf(TileType::KingsPalaceSouth), firstOf(TileType::KingsPalaceWest)};
    }
    if (patrolType == PatrolType::World) return _kingsGuardWorldPatrolPath;
    if (patrolType == PatrolType::Palace) return _palaceTiles;
    return {};
}

std::vector<Tile*> NPCManager::CalculateNPCPath(NPC* npc, Tile* startTile, Tile* targetTile,
                                                const MapAStar::TileValidator& tileValidator) {
    return _pathing.GetPath(startTile, targetTile, GetBlockedTiles(npc), npc->CreatureStats(), tileValidator);
}

const std::vector<Tile*>& NPCManager::GetBlockedTiles(const NPC* npc) const {
    // The function returns a reference, so the empty list has to outlive the call. It serves the
    // King, for example, whom no tile is barred to.
    static const std::vector<Tile*> none;
    if (npc->IsBane()) return _baneBlockedTiles;
    return npc->IsKingsGuard() ? _clanCastleTiles : none;
}

bool NPCManager::IsBlockedTile(const NPC* npc, const Tile* tile) const {
    return Common::Contains(GetBlockedTiles(npc), tile);
}

// The King and his guards.

NetworkGameEventPtr NPCManager::SpawnKing() {
    return NetworkGameEvents::SpawnKing::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(),
                                                   Pos::KingPos);
}

void NPCManager::OnSpawnKing(InstanceId instanceId, Pos spawnPos) {
    BaseGame* game = BaseGame::Instance();
    const PrologueConfig* prologue = game->IsPrologue() ? game->PrologueConfig() : nullptr;
    // Outside the prologue the King is active by day and by night, while AddKingsGuard gives his
    // guards the day alone.
    const std::vector<PhaseType> activePhases =
        prologue ? prologue->KingInitialActivePhases : std::vector{PhaseType::Day, PhaseType::Night};
    auto* king = game->Objects().New<King>(&_kingCreatureConfig, instanceId, _kingStatsConfig, spawnPos,
                                           activePhases, game->Config()->KingMaxTier,
                                           game->Config()->KingRotPerTier, game->Config()->KingSkinAssetId);
    king->Setup();
    if (prologue) king->CreatureStats()->InitializeStat(CreatureStatsType::Rot, prologue->KingStartingRot);
    king->SetDeclaring(!prologue || prologue->KingDeclaring);
    // Comes last, so that the CreatureManager receives a King whose Rot and declaring are already
    // set.
    game->CreatureManager()->AddNPC(king);
}

void NPCManager::OnSpawnKingsGuard(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                                   int nextPatrolTileIndex, bool lowBody) {
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(spawnPos);
    const int patrolLength = int(GetPatrolTilePath(patrolType).size());
    // A path of 8 tiles allows 0 to 7. An empty path counts as length 1, so that 0 is still
    // accepted for a guard with nowhere to patrol.
    const bool isOnPath = nextPatrolTileIndex >= 0 && nextPatrolTileIndex < std::max(patrolLength, 1);
    // Only the first ones are on their way already.
    const bool isInPlace =
        tile && (tile->Category() == TileCategory::Palace || !BaseGame::Instance()->IsMultiplayer() ||
                 !BaseGame::Instance()->TurnManager()->Current());
    // In multiplayer, once somebody has the turn, a guard may come only onto a palace tile; before
    // that, or in single player, any existing tile will do. A missing tile ends here too, which
    // lets the next branch use the pointer.
    if (!isInPlace || !isOnPath || !IsMember(patrolType))
        Log::Error(LogTag::AI, "A King's Guard can't spawn at {0} with patrol tile {1}", spawnPos,
                   nextPatrolTileIndex);
    else if (const Creature* occupant = tile->GetCreature())
        Log::Error(LogTag::AI,
                   "Attempting to spawn a King's Guard on top of another creature. Pos: {0}, Creature: {1}",
                   spawnPos, occupant);
    else if (IsNew(instanceId))
        AddKingsGuard(instanceId, spawnPos, patrolType, nextPatrolTileIndex, lowBody);
}

void NPCManager::AddKingsGuard(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                               int nextPatrolTileIndex, bool lowBody) {
    BaseGame* game = BaseGame::Instance();
    const std::vector<PhaseType> activePhases = game->IsPrologue()
                                                    ? game->PrologueConfig()->KingsGuardInitialActivePhases
                                                    : std::vector{PhaseType::Day};
    // The counter goes up before it is passed, so the first guard gets number 1.
    auto* guard = game->Objects().New<KingsGuard>(&_kingsGuardCreatureConfig, instanceId,
                                                  _kingsGuardStatsConfig, spawnPos, ++_numKingGuardsCreated,
                                                  _kingsGuardSightRange, patrolType, nextPatrolTileIndex,
                                                  activePhases, game->Config()->KingsGuardSkinAssetId);
    guard->Setup();
    if (lowBody) guard->CreatureStats()->InitializeStat(CreatureStatsType::Health, 1);
    game->CreatureManager()->AddNPC(guard);
    guard->SetSpawned(true);
}

void NPCManager::OnBeginNightManeuvers() {
    for (KingsGuard* guard : BaseGame::Instance()->KingsGuards()) guard->SetNightManeuversActive(true);
}

void NPCManager::OnEndNightManeuvers() {
    for (KingsGuard* guard : BaseGame::Instance()->KingsGuards()) guard->SetNightManeuversActive(false);
}

void NPCManager::OnChooseNPCAction(InstanceId npcInstanceId) {
    // Must be a named local: it then lives until the function returns and so spans ChooseAction.
    const SharedChance chance;
    // The cast gives null both for an unknown id and for a creature that is no NPC, and then
    // nothing is chosen.
    if (auto* npc = dynamic_cast<NPC*>(BaseGame::Instance()->GetCreatureByInstanceId(npcInstanceId)))
        npc->ChooseAction();
}

void NPCManager::OnNPCTauntAndEndTurn(InstanceId npcInstanceId, Pos targetTauntPos,
                                      TransactionPtr processed) {
    if (auto* npc = dynamic_cast<NPC*>(BaseGame::Instance()->GetCreatureByInstanceId(npcInstanceId))) {
        // Added before the taunt starts, so that the turn's end is already attached if the taunt
        // completes the transaction at once.
        processed->InsertCompleteAction([npc] { npc->PrepareToEndTurn(); });
        npc->Taunt(targetTauntPos, processed);
    }
    // Reached without an NPC too, so the transaction is dealt with on either path.
    CompleteUnlessAccepted(processed);
}

// Banes. Every peer chooses and spawns them alike.

void NPCManager::OnTurnTakerEndTurn(ITurnTaker* turnTaker) {
    const BaseGame* game = BaseGame::Instance();
    const Creature* creature = turnTaker->Creature();
    if (!creature) return;
    if (game->TurnManager()->CurrentPhase() == PhaseType::Day) {
        // The draw happens once a day, when the King's turn ends, and it also resets the count
        // that the night branch below compares.
        if (creature->IsKing()) CalculateBaneSpawnForNight();
        return;
    }
    const ITurnTaker* next = game->TurnManager()->GetNextInTurnList();
    const bool nextIsBane = next && next->Creature() && next->Creature()->IsBane();
    // A new bane waits until the banes already in line have had their turns. With two per night
    // and an old bane right after the King, the King's end brings nothing; the old bane's end, if
    // no other bane follows, brings the first and the count goes from 0 to 1.
    if (_banesSpawnedThisNight < _banesPerNight && (creature->IsKing() || creature->IsBane()) && !nextIsBane)
        SpawnNightBane();
}

void NPCManager::CalculateBaneSpawnForNight() {
    BaseGame* game = BaseGame::Instance();
    const TileManager* tiles = game->TileManager();
    Log::CheckWarn(LogTag::AI, _dungeonsForBaneSpawn.empty(),
                   "CalculateBaneSpawnForNight: Dungeons calculated for previous night weren't all used!");
    // Marks left on unused dungeons are taken off before the list is cleared, as the list is what
    // tells where they are.
    for (Pos pos : _dungeonsForBaneSpawn)
        if (Tile* dungeon = tiles->GetTile(pos)) dungeon->SetBaneSpawn(false);
    _dungeonsForBaneSpawn.clear();
    _banesSpawnedThisNight = 0;

    // A dungeon that a bane occupies is chosen only when there is no other.
    std::vector<Tile*> candidates = _dungeons;
    std::erase_if(candidates, [game](const Tile* dungeon) {
        return game->CreatureManager()->FindFirstPlaceable<Bane>(dungeon->MapPos());
    });
    if (candidates.empty()) candidates = _dungeons;
    // Stops early when the dungeons run out. With three banes per night and two free dungeons only
    // two are chosen, because the occupied ones come in only if none at all is free.
    for (int i = 0; i < _banesPerNight && !candidates.empty(); ++i) {
        Tile* chosen = game->SyncRandom().Pick(candidates);
        // Taken out after the draw, so no dungeon is chosen twice for one night.
        std::erase(candidates, chosen);
        NetworkGameEvents::SetBaneSpawnDungeon::SyncExact(chosen->MapPos());
    }
}

void NPCManager::OnSetBaneSpawnDungeon(Pos spawnPos) {
    if (Tile* dungeon = BaseGame::Instance()->TileManager()->GetTile(spawnPos)) {
        // Only positions with a tile enter the list, and SpawnNightBane relies on that when it
        // uses the tile unchecked. The order of the events is the order in which the banes come.
        _dungeonsForBaneSpawn.push_back(spawnPos);
        dungeon->SetBaneSpawn(true);
    } else {
        Log::Warn(LogTag::AI, "No bane can come from {0}: there is no tile", spawnPos);
    }
}

void NPCManager::SpawnNightBane() {
    // Counted before the list is looked at, so an attempt without a dungeon uses up its share of
    // the night and isn't repeated at every later turn's end.
    ++_banesSpawnedThisNight;
    if (_dungeonsForBaneSpawn.empty()) {
        Log::Warn(LogTag::AI, "SpawnNightBane: Trying to spawn night Bane but out of valid dungeons!");
        return;
    }
    const Pos pos = _dungeonsForBaneSpawn.front();
    _dungeonsForBaneSpawn.erase(_dungeonsForBaneSpawn.begin());
    // The mark goes as soon as the position leaves the list, so that the two keep agreeing.
    BaseGame::Instance()->TileManager()->GetTile(pos)->SetBaneSpawn(false);
    NetworkGameEvents::SpawnBane::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(), pos, false,
                                            InstanceId::Invalid);
}

void NPCManager::OnSpawnBane(InstanceId instanceId, Pos spawnPos, bool spawnOffTurn,
                             InstanceId controllingTileEncounterInstanceId) {
    if (!BaseGame::Instance()->TileManager()->GetTile(spawnPos)) {
        Log::Warn(LogTag::AI, "No bane can spawn at {0}: there is no tile", spawnPos);
    } else if (IsNew(instanceId)) {
        // The bane has to exist first, since the encounter event below refers to it by its id.
        const Bane* bane = SpawnBane(instanceId, spawnPos);
        // A bane that spawns on turn comes onto the board as that turn begins.
        if (spawnOffTurn)
            NetworkGameEvents::StartTileEncounterSpawnOffTurn::SyncExact(
                BaseGame::Instance()->GenerateSyncInstanceId(), bane->InstanceId(),
                controllingTileEncounterInstanceId);
    }
}

Bane* NPCManager::SpawnBane(InstanceId instanceId, Pos pos) {
    BaseGame* game = BaseGame::Instance();
    // The config is passed by address but the stats by name, and the sight range is the one in
    // force now. Numbering starts at 1, as for the guards.
    auto* bane =
        game->Objects().New<Bane>(&_baneCreatureConfig, instanceId, _baneStatsConfig, pos, ++_numBanesCreated,
                                  _baneSightRange, game->Config()->BaneSkinAssetId);
    bane->Setup();
    game->CreatureManager()->AddNPC(bane);
    return bane;
}

}  // namespace Veskaran::QuorvelEngine
