/*
 * Checks how the tile manager builds and changes a board. The tests draw a small map as rows of
 * letters, let TestMatch turn it into a match, and then question the tiles through the manager.
 * Palace wiring, stone circle nights and flag matching are fixed properties, while the last two
 * tests also alter the board by adding a hero or switching a tile's type.
 */
#include "engine/board/TileManager.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/board/TileStateData.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

std::vector<TileType> TypesOf(const std::vector<Tile*>& tiles) {
    std::vector<TileType> types;
    for (const Tile* tile : tiles) types.push_back(tile->Type());
    return types;
}

TEST(TileManagerTest, WiresThePalaceAsARingAroundTheKing) {
    using enum TileType;
    TestMatch match({"....", ".N.", ".EW.", ".S.", "...."});
    const TileManager* tiles = match->TileManager();
    // The comparison includes order: the King lists North, South, East, West, unlike the loop
    // below.
    EXPECT_EQ(TypesOf(tiles->KingTile()->AdjacentTiles()),
              (std::vector{KingsPalaceNorth, KingsPalaceSouth, KingsPalaceEast, KingsPalaceWest}));
    // The King has to be the last neighbour of a palace tile, because back() is what gets
    // compared.
    for (const TileType type : {KingsPalaceNorth, KingsPalaceEast, KingsPalaceSouth, KingsPalaceWest})
        EXPECT_EQ(tiles->TilesByType(type)[0]->AdjacentTiles().back(), tiles->KingTile());
    // East and West stand side by side in the map text, yet they must not count as adjacent.
    EXPECT_FALSE(TileManager::IsAdjacent(tiles->TilesByType(KingsPalaceEast)[0],
                                         tiles->TilesByType(KingsPalaceWest)[0]));
    EXPECT_EQ(tiles->GetTile(Pos::KingPos), tiles->KingTile());
    EXPECT_EQ(tiles->GetTile(Pos::InvalidPos), nullptr);
    EXPECT_EQ(tiles->GetPalaceTiles(false).size(), 4u);
}

TEST(TileManagerTest, ChargesStoneCirclesInBothHalvesOfTheMatch) {
    TestMatch match({"ooo."});
    const int nightCount = match.Config().DefaultNightCount();
    // The halves expected below hold for four nights, so another default stops the test here.
    ASSERT_EQ(nightCount, 4);
    std::multiset<bool> isInFirstHalf;
    std::set<int> nights;
    for (const Tile* tile : match->TileManager()->TilesByType(TileType::StoneCircle)) {
        const int night = tile->StoneCircleStateData()->NightToSpawn;
        nights.insert(night);
        // With four nights, night 1 gives 2 < 4 and lies in the first half, while night 2 gives 4
        // < 4 and does not.
        isInFirstHalf.insert(night * 2 < nightCount);
    }
    EXPECT_EQ(nights.size(), 3u);
    EXPECT_EQ(isInFirstHalf, (std::multiset<bool>{false, true, true}));
}

TEST(TileManagerTest, MatchesTilesWithTheirFlags) {
    using enum TileTypeFlags;
    const std::tuple<TileType, TileTypeFlags, bool> cases[] = {
        {TileType::Forest, Forest, true},          {TileType::Forest, AnyWorldTile, true},
        {TileType::Forest, Swamp | Plains, false}, {TileType::ClanCastle, AnyWorldTile, false},
        {TileType::ClanCastle, ClanGrounds, true}, {TileType::King, Palace, true},
        {TileType::None, AnyWorldTile, false},     {TileType(99), AnyWorldTile, false}};
    for (const auto& [type, flags, expected] : cases)
        EXPECT_EQ(TileManager::TileTypeMatchesTileFlags(type, flags), expected) << NameOf(type);
}

TEST(TileManagerTest, FindsNearTilesAndLinkedOnes) {
    TestMatch match({"f.f.f", ".ff."});
    const TileManager* tiles = match->TileManager();
    Random& random = match->SyncRandom();
    const auto closest = [&](Pos from) {
        return tiles->GetClosestTileOfType(TileType::Forest, from, random, true);
    };
    EXPECT_EQ(closest({4, 0}), TestMatch::Tile({4, 0}));
    match.AddHero({4, 0});
    // The hero now blocks the tile he stands on. Forests at {2, 0} and {2, 1} are both two steps
    // away, so the test checks the distance and not which one was picked.
    EXPECT_EQ(Pos::HexDistance(closest({4, 0})->MapPos(), {4, 0}), 2);
    EXPECT_EQ(closest({0, 0}), TestMatch::Tile({0, 0}));
    // This is a copy of the generator. A search that finds nothing must not draw from it, or later
    // random results would shift.
    const Random before = random;
    EXPECT_EQ(tiles->GetClosestTileOfType(TileType::Swamp, {0, 0}, random, false), nullptr);
    EXPECT_EQ(random.SerializedData(), before.SerializedData());

    // The start tile comes first. The forests at {0, 0} and {4, 0} touch none of these and stay
    // out.
    const std::vector<Tile*> forest{TestMatch::Tile({2, 0}), TestMatch::Tile({2, 1}),
                                    TestMatch::Tile({1, 1})};
    EXPECT_EQ(tiles->GetLinkedTilesOfSameType(forest[0]), forest);
}

TEST(TileManagerTest, ChangesTheTypeOfATile) {
    TestMatch match({"s.s"});
    TileManager* tiles = match->TileManager();
    const Pos pos{0, 0};
    Tile* tile = TestMatch::Tile(pos);
    tiles->SwitchTileType(pos, TileType::Mountains);
    EXPECT_EQ(tile->SettlementStateData(), nullptr);
    EXPECT_EQ(tile->PreviousTileTypeHistory(), std::vector{TileType::Settlement});
    // Mountains cannot become a stone circle: the call leaves the type as it was.
    tiles->SwitchTileType(pos, TileType::StoneCircle);
    EXPECT_EQ(tile->Type(), TileType::Mountains);
    tiles->SwitchTileType(pos, TileType::Settlement);
    ASSERT_NE(tile->SettlementStateData(), nullptr);
    EXPECT_EQ(tiles->TilesByType(TileType::Settlement).front(), tile);  // in the order of the board
    EXPECT_EQ(tiles->TilesByType(TileType::Settlement).size(), 2u);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
