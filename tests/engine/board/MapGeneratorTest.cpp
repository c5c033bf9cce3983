/*
 * Generates whole boards from fixed seeds and checks the rules that they must keep. The fixture
 * turns the drawing in Layout into lists of positions per quadrant and hands them to a MapManager
 * of its own, and the match lends it the configuration and the random generators. Generate seeds
 * both generators before every run, so a board depends on its seed and not on the tests or runs
 * before it.
 */
#include <gtest/gtest.h>

#include "common/util/ListExtensions.h"
#include "engine/board/MapManager.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The full board: the quadrants 0 to 3, and "-" for castles, their neighbours and the palace.
const std::vector<std::string> Layout{"--3322--", "-33322-",  "33332222", "333-222", "300--221",
                                      "000-111",  "00001111", "-00111-",  "--0011--"};

class MapGeneratorTest : public testing::Test {
protected:
    TestMatch match{TestMatch::Rows(9, "........")};
    MapManager map;

    MapGeneratorTest() {
        MapManager::QuadrantPositions quadrants;
        quadrants[Quadrant::None];
        for (const Quadrant quadrant : AllQuadrants) quadrants[quadrant];
        for (int row = 0; row < int(Layout.size()); ++row)
            for (int column = 0; column < int(Layout[size_t(row)].size()); ++column) {
                const char sign = Layout[size_t(row)][size_t(column)];
                // A digit is the number of its quadrant, and a dash puts the place into the list
                // that belongs to none.
                quadrants[sign == '-' ? Quadrant::None : Quadrant(sign - '0')].push_back(
                    TestMatch::At(column, row));
            }
        // The limit has to be set before Init, which is handed the configurations.
        for (TileConfig& config : match.Config().TileConfigList)
            if (config.Category == TileCategory::Base) config.QuantityPerQuadrantMax = 2;
        map.Init({8, 9}, match.Config().TileConfigList, quadrants, {});
    }

    std::vector<TileInfo> Generate(int seed) {
        // Both generators are set, so the outcome doesn't hang on which of them a step of the
        // generation draws from.
        match->SyncRandom().Reinitialise(seed);
        match->GameplayRandom().Reinitialise(seed);
        return map.GenerateTiles();
    }

    // The list is in the order of the grid's indices, so a position is looked up through
    // PosToIndex.
    static TileType TypeAt(const std::vector<TileInfo>& tiles, Pos pos) {
        return tiles[size_t(HexGrid(8, 9).PosToIndex(pos))].TileType;
    }
};

TEST_F(MapGeneratorTest, PutsCastlesAndThePalaceInTheirPlaces) {
    const std::vector<TileInfo> tiles = Generate(7);
    // The board has 68 hexes, and the king's own tile follows them as the last entry.
    ASSERT_EQ(tiles.size(), 69u);
    for (const Pos castle : {Pos{-4, 8}, Pos{3, 8}, Pos{7, 0}, Pos{0, 0}})
        EXPECT_EQ(TypeAt(tiles, castle), TileType::ClanCastle);
    EXPECT_EQ(TypeAt(tiles, {2, 3}), TileType::KingsPalaceNorth);
    EXPECT_EQ(TypeAt(tiles, {1, 4}), TileType::KingsPalaceEast);
    EXPECT_EQ(TypeAt(tiles, {1, 5}), TileType::KingsPalaceSouth);
    EXPECT_EQ(TypeAt(tiles, {2, 4}), TileType::KingsPalaceWest);
    EXPECT_EQ(tiles.back().TileType, TileType::King);
    EXPECT_EQ(tiles.back().Pos, Pos::KingPos);
}

TEST_F(MapGeneratorTest, GivesEveryQuadrantFourFeaturesThatNeverTouch) {
    // One board could keep the rules by luck, so twenty are tried.
    for (int seed = 1; seed <= 20; ++seed) {
        const std::vector<TileInfo> tiles = Generate(seed);
        std::vector<Pos> features;
        std::vector<TileType> types[4];
        for (const TileInfo& tile : tiles) {
            EXPECT_NE(tile.TileType, TileType::None);
            // Base tiles, castles and the palace aren't features and are passed over. What remains
            // must lie in quadrants 0 to 3, as the quadrant is the index into types.
            if (map.GetTileConfig(tile.TileType)->Category != TileCategory::Feature) continue;
            features.push_back(tile.Pos);
            types[size_t(map.GetQuadrantOfPos(tile.Pos))].push_back(tile.TileType);
        }
        for (const auto& ofQuadrant : types) {
            // Three kinds are required among the four, which leaves one feature free to vary.
            EXPECT_EQ(ofQuadrant.size(), 4u);
            for (const TileType type : {TileType::StoneCircle, TileType::Settlement, TileType::Dungeon})
                EXPECT_TRUE(Common::Contains(ofQuadrant, type));
        }
        // A feature is also compared with itself, which does no harm, as that distance is 0 and
        // not 1.
        for (const Pos a : features)
            for (const Pos b : features) EXPECT_NE(Pos::HexDistance(a, b), 1);
    }
}

TEST_F(MapGeneratorTest, MakesTheSameBoardFromTheSameSeed) {
    const auto typesOf = [](const std::vector<TileInfo>& tiles) {
        std::vector<TileType> types;
        for (const TileInfo& tile : tiles) types.push_back(tile.TileType);
        return types;
    };
    // The same MapManager makes both boards, so this also shows that nothing of the first run
    // leaks into the second.
    EXPECT_EQ(typesOf(Generate(3)), typesOf(Generate(3)));
    EXPECT_NE(typesOf(Generate(3)), typesOf(Generate(4)));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
