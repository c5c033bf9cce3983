#include "engine/creatures/NPCManager.h"

#include <gtest/gtest.h>

#include <set>
#include <tuple>

#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/TurnManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

class NPCManagerTest : public testing::Test {
protected:
    explicit NPCManagerTest(const TestMatch::Rows& rows = {"s . . s . .",  //
                                                           " . N E . .",   //
                                                           "s . . s . ."})
        : _match(rows) {
        _match.AddHero(_match.At(0, 0));
        _npcs->Setup();
        _npcs->CalculateInfoFromTileManager();
    }

    TestMatch _match;
    NPCManager* _npcs = _match->NPCManager();
};

TEST_F(NPCManagerTest, ThePatrolVisitsEverySettlementAndComesBack) {
    const std::vector<Tile*>& path = _npcs->KingsGuardWorldPatrolPath();
    std::set<const Tile*> settlements;
    const Tile* previous = path.back();
    for (const Tile* tile : path) {
        EXPECT_TRUE(tile->IsAdjacentTo(previous));
        EXPECT_NE(tile->Category(), TileCategory::Palace);
        if (tile->Type() == TileType::Settlement) settlements.insert(tile);
        previous = tile;
    }
    EXPECT_EQ(settlements.size(), 4u);
    EXPECT_EQ(_npcs->FindNextIndexOfNextSettlementInWorldPatrolPath(int(path.size()) - 1),
              int(path.size()) - 1);
}

TEST_F(NPCManagerTest, GuardsComeWhereNobodyStands) {
    _npcs->SetWorldKingsGuardCount(2);
    _npcs->SetPalaceKingsGuardCount(3);
    _npcs->SpawnInitialKingsGuards();
    std::multiset<PatrolType> patrols;
    std::set<const Tile*> tiles;
    for (const KingsGuard* guard : _match->KingsGuards()) {
        patrols.insert(guard->PatrolType());
        tiles.insert(guard->GetTile());
        const std::vector<Tile*> path = _npcs->GetPatrolTilePath(guard->PatrolType());
        EXPECT_TRUE(path[size_t(guard->NextPatrolTileIndex())]->IsAdjacentTo(guard->MapPos()));
    }
    EXPECT_EQ(patrols,
              (std::multiset{PatrolType::World, PatrolType::World, PatrolType::Palace, PatrolType::Palace}))
        << "The palace has two tiles";
    EXPECT_EQ(tiles.size(), 4u);

    Pos pos;
    int index = 0;
    EXPECT_FALSE(_npcs->CalculateWorldKingsGuardSpawnInfo(pos, index, {})) << "No palace tile is free";
}

TEST_F(NPCManagerTest, NobodyComesUnderAnIdThatIsTaken) {
    const auto countAfterSpawnsAs = [&](InstanceId baneId, InstanceId guardId) {
        NetworkGameEvents::SpawnBaneAsAuthority::SendPeer(baneId, _match.At(2, 0), false,
                                                          InstanceId::Invalid);
        NetworkGameEvents::SpawnKingsGuardAsAuthority::SendPeer(guardId, _match.At(5, 0), PatrolType::World,
                                                                0, false);
        return _match->Creatures().size();
    };
    const InstanceId taken = _match->Creatures().front()->InstanceId();
    EXPECT_EQ(countAfterSpawnsAs(taken, taken), 1u);
    EXPECT_EQ(countAfterSpawnsAs(_match->GenerateInstanceId(), _match->GenerateInstanceId()), 3u);
}

TEST_F(NPCManagerTest, ANewWorldGuardSetsOutForASettlement) {
    _npcs->SetWorldKingsGuardCount(2);
    for (size_t guards = 1; guards <= 2; ++guards) {
        _npcs->SpawnDawnKingsGuards();
        ASSERT_EQ(_match->KingsGuards().size(), guards) << "One comes at each dawn";
        const KingsGuard* guard = _match->KingsGuards().back();
        EXPECT_EQ(guard->GetTile()->Category(), TileCategory::Palace);
        EXPECT_EQ(_npcs->KingsGuardWorldPatrolPath()[size_t(guard->NextPatrolTileIndex())]->Type(),
                  TileType::Settlement);
    }
    _npcs->SpawnDawnKingsGuards();
    EXPECT_EQ(_match->KingsGuards().size(), 2u);
}

class OpenCountryTest : public NPCManagerTest {
protected:
    OpenCountryTest() : NPCManagerTest({"s . . . s", " . . . .", ". . . . ."}) {}

    std::vector<Pos> Patrol() const {
        std::vector<Pos> positions;
        for (const Tile* tile : _match->NPCManager()->KingsGuardWorldPatrolPath())
            positions.push_back(tile->MapPos());
        return positions;
    }
};

// Guards keep their place on it by its number.
TEST_F(OpenCountryTest, ASavedMatchKeepsItsPatrolThoughTheGroundHasChanged) {
    const std::vector<Pos> patrol = Patrol();
    for (const int column : {1, 2, 3})
        _match->TileManager()->SwitchTileType(_match.At(column, 0), TileType::Mountains);
    const GameConfig* config = _match->Config();
    _match->TurnManager()->SetEnabled(true);  // as in any match that is saved
    const std::string saved = Game::SaveGameState();
    Game::Instance()->ClearAndReset();
    ASSERT_NE(Game::LoadGame(GameMode::SingleplayerMatch, config, nullptr, saved), nullptr);
    EXPECT_EQ(Patrol(), patrol);
}

class DungeonsTest : public NPCManagerTest {
protected:
    DungeonsTest() : NPCManagerTest({"d . d .", " . N . d", ". . . ."}) {}
};

TEST_F(DungeonsTest, BanesComeOnlyFromFreeDungeonsUnlessThereIsNone) {
    ITurnTaker* king = _match.AddKing();
    _match->TurnManager()->Setup();  // by day
    _npcs->SetBanesPerNight(4);
    // What is left after a bane has occupied one more.
    for (const auto& [column, row, chosen] : {std::tuple(2, 0, 2), {0, 0, 1}, {3, 1, 3}}) {
        _match.AddBane(_match.At(column, row));
        TurnManager::Message::TurnTakerEndTurn::Send(king);
        _match.Settle();
        EXPECT_EQ(int(_npcs->DungeonsForBaneSpawn().size()), chosen);
    }
}

class NoSettlementsTest : public NPCManagerTest {
protected:
    NoSettlementsTest() : NPCManagerTest({". . . .", " . N .", ". . . ."}) {}
};

TEST_F(NoSettlementsTest, NobodyPatrolsAWorldWithoutSettlements) {
    _npcs->SetWorldKingsGuardCount(2);
    _npcs->SpawnInitialKingsGuards();
    _npcs->SpawnDawnKingsGuards();
    EXPECT_TRUE(_match->KingsGuards().empty());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
