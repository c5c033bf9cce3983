#include "tests/engine/TestMatch.h"

#include "data/EngineDataManager.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/HexGrid.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/Game.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/events/NetworkGameEventManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr StatsConfig DefaultStats{.Fight = 3, .Health = 5, .Body = 5, .RefillActionPoints = 3};
constexpr int KingMaxTier = 8;
constexpr int SightRange = 2;

struct Letter {
    char Sign;
    TileConfig Config;
};

TileConfig Base(TileType type) { return {.Type = type, .Category = TileCategory::Base}; }
TileConfig Feature(TileType type) { return {.Type = type, .Category = TileCategory::Feature}; }
TileConfig Palace(TileType type) { return {.Type = type, .Category = TileCategory::Palace}; }

const std::vector<Letter>& Letters() {
    static const std::vector<Letter> letters = [] {
        std::vector<Letter> all{{'.', Base(TileType::Plains)},
                                {'w', Base(TileType::Swamp)},
                                {'f', Base(TileType::Forest)},
                                {'m', Base(TileType::Mountains)},
                                {'o', Feature(TileType::StoneCircle)},
                                {'s', Feature(TileType::Settlement)},
                                {'d', Feature(TileType::Dungeon)},
                                {'c', {.Type = TileType::ClanCastle, .Category = TileCategory::ClanCastle}},
                                {'N', Palace(TileType::KingsPalaceNorth)},
                                {'E', Palace(TileType::KingsPalaceEast)},
                                {'S', Palace(TileType::KingsPalaceSouth)},
                                {'W', Palace(TileType::KingsPalaceWest)},
                                {'K', Palace(TileType::King)}};
        all[1].Config.EnterDamage = 1;
        all[3].Config.MovementCost = 2;
        all[4].Config.EnterHealth = 1;
        all[7].Config.HasSanctifiedWards = true;
        return all;
    }();
    return letters;
}

TileType TypeOfLetter(char sign) {
    for (const Letter& letter : Letters())
        if (letter.Sign == sign) return letter.Config.Type;
    return TileType::None;
}

std::string WithoutBlanks(std::string_view row) {
    std::string signs(row);
    std::erase(signs, ' ');
    return signs;
}

// Authored records that every match of the tests shares.
struct Records {
    CreatureConfig Creature;
    HeroConfig Hero;

    Records() {
        Creature.AssetId = Hero.AssetId = GameDatabaseAssetId("TestCreature");
        Creature.AssetIdString = "TestCreature";
        Hero.StatsConfig = DefaultStats;
        Hero.StatsConfig.ShouldLoseAllAPOnPalaceTiles = true;
        Hero.Wits = Hero.Spirit = 2;
    }
};

const Records& SharedRecords() {
    static const Records records;
    return records;
}

void SetStats(Creature* creature, TestMatch::Stats stats) {
    for (const auto& [type, value] : stats) creature->CreatureStats()->InitializeStat(type, value);
}

}  // namespace

TestMatch::TestMatch(const Rows& rows, const PrologueConfig* prologue) {
    RegisterRecords();
    const CreatureConfig* creature = &SharedRecords().Creature;
    _config.NumXTiles = int(WithoutBlanks(rows.front()).size());
    _config.NumYTiles = int(rows.size());
    for (const Letter& letter : Letters()) _config.TileConfigList.push_back(letter.Config);
    _config.BaneCreatureConfig = _config.KingsGuardCreatureConfig = _config.KingCreatureConfig = creature;
    _config.BaneStatsConfig = _config.KingsGuardStatsConfig = _config.KingStatsConfig = DefaultStats;

    Game* game = Game::Create(prologue ? GameMode::Prologue : GameMode::SingleplayerMatch,
                              GameLobbyType::None, &_config, prologue, "test");
    game->SyncRandom().Reinitialise(1);
    game->GameplayRandom().Reinitialise(1);
    game->SetLocalPlayerId(PlayerId::Player1);
    game->SeedInstanceIdGeneratorOnLocalPlayerId();
    SetupBoard(rows);
    game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    game->NetworkGameEventManager()->BeginProcessing();
}

TestMatch::~TestMatch() { Game::Instance()->ClearAndReset(); }

void TestMatch::RegisterRecords() const {
    const Records& shared = SharedRecords();
    std::vector<const EngineData*> records{&shared.Creature, &shared.Hero};
    for (const auto& record : _records) records.push_back(record.get());
    EngineDataManager::Initialize(records, {{shared.Creature.AssetId, shared.Creature.AssetIdString}});
}

void TestMatch::SetupBoard(const Rows& rows) {
    Game* game = Game::Instance();
    std::vector<TileInfo> tiles;
    const auto add = [&](char sign) {
        TileInfo tile;
        tile.InstanceId = game->GenerateSyncInstanceId();
        tile.TileType = TypeOfLetter(sign);
        tiles.push_back(tile);
    };
    for (const std::string_view row : rows)
        for (const char sign : WithoutBlanks(row)) add(sign);
    add('K');
    game->TileManager()->SetupTiles(tiles, 1, game->SyncRandom());
}

Pos TestMatch::At(int column, int row) { return HexGrid::ZigZagToSlant({column, row}); }

Tile* TestMatch::Tile(Pos pos) { return Game::Instance()->TileManager()->GetTile(pos); }

Player* TestMatch::AddPlayer() {
    PlayerManager* players = Game::Instance()->PlayerManager();
    const PlayerId seat = PlayerId(players->Players().size() + 1);
    if (seat != PlayerId::Player1) return players->InitAIPlayer(seat);
    PlayerConfig config;
    config.Name = "Tester";
    config.PlayerId = config.HostPlayerId = seat;
    return players->InitLocalPlayer(config);
}

Creature* TestMatch::AddHero(Pos pos, Stats stats) {
    Game* game = Game::Instance();
    Player* player = AddPlayer();
    const Records& records = SharedRecords();
    Hero* hero = game->Objects().New<Hero>(&records.Creature, game->GenerateSyncInstanceId(), pos, pos,
                                           Pos::InvalidPos, player, records.Hero, GameDatabaseAssetId());
    Creature* creature = hero->Creature();
    creature->Setup();
    player->Setup(hero);
    game->CreatureManager()->AddHero(creature);
    SetStats(creature, stats);
    return creature;
}

template <class TCreature>
TCreature* TestMatch::Join(TCreature* npc, Stats stats) {
    Game::Instance()->CreatureManager()->AddNPC(npc);
    npc->Setup();
    npc->SetSpawned(true);
    SetStats(npc, stats);
    return npc;
}

Bane* TestMatch::AddBane(Pos pos, Stats stats) {
    Game* game = Game::Instance();
    return Join(game->Objects().New<Bane>(_config.BaneCreatureConfig, game->GenerateSyncInstanceId(),
                                          _config.BaneStatsConfig, pos, int(game->Banes().size()) + 1,
                                          SightRange, GameDatabaseAssetId()),
                stats);
}

KingsGuard* TestMatch::AddKingsGuard(Pos pos, Stats stats) {
    Game* game = Game::Instance();
    return Join(game->Objects().New<KingsGuard>(
                    _config.KingsGuardCreatureConfig, game->GenerateSyncInstanceId(),
                    _config.KingsGuardStatsConfig, pos, int(game->KingsGuards().size()) + 1, SightRange,
                    PatrolType::World, 0, std::vector{PhaseType::Day}, GameDatabaseAssetId()),
                stats);
}

King* TestMatch::AddKing(Stats stats) {
    Game* game = Game::Instance();
    return Join(game->Objects().New<King>(
                    _config.KingCreatureConfig, game->GenerateSyncInstanceId(), _config.KingStatsConfig,
                    Pos::KingPos, std::vector{PhaseType::Night}, KingMaxTier, 1, GameDatabaseAssetId()),
                stats);
}

Card* TestMatch::AddCard(const CardDefinition& definition, const Creature* holder) {
    Card* card = Game::Instance()->Objects().New<Card>(Card(definition), true);
    if (holder) holder->Hero()->Player()->AddCard(card, CardSource::Draw, CardDisplayState::Idle);
    return card;
}

void TestMatch::GiveTurn(Creature* creature) {
    Game::Instance()->TurnManager()->SetCurrent(creature->TurnTaker());
    creature->SetTurnState(TurnState::TakingTurn);
}

void TestMatch::MoveTo(Creature* creature, Pos pos) {
    creature->StartTileEncounterAction(Tile(pos));
    Settle();
}

void TestMatch::Settle() {
    while (_pump.RunNext()) {
    }
}

}  // namespace Veskaran::QuorvelEngine
