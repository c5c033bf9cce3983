/*
 * Checks the search for ways across the board: what a way costs, which tiles it takes and which
 * tiles are within reach. Costs depend on the walker's stats as well as the tile, so each test
 * adds a creature just to have its stats. The walkers are added at InvalidPos, off the board.
 */
#include "engine/board/MapAStar.h"

#include <gtest/gtest.h>

#include "engine/board/TileStateData.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Positions = std::vector<Pos>;

Positions PositionsOf(const std::vector<Tile*>& tiles) {
    Positions positions;
    for (const Tile* tile : tiles) positions.push_back(tile->MapPos());
    return positions;
}

struct WayCase {
    const char* What;
    TestMatch::Rows Board;
    bool ByBane;
    int Cost;
    size_t Steps;
};

// From the left end of the lowest row to its right end.
TEST(MapAStarTest, CountsWaysInActionPoints) {
    // Mountains cost a hero 2 points and a bane 1. In the second case straight on costs 2 + 1 + 1
    // = 4, just like the four steps around. In the last, straight on costs 2 + 2 + 1 = 5 and is
    // still what is found, though the four plains around cost 4.
    const WayCase cases[] = {
        {"straight over plains", {"....", "..."}, false, 3, 3},
        {"through mountains, as any way around is as long", {".m..", "..."}, false, 4, 3},
        {"a bane doesn't mind mountains", {".mm.", "mmm"}, true, 3, 3},
        {"the way found isn't always the cheapest", {".mm.", "..."}, false, 5, 3},
    };
    for (const WayCase& c : cases) {
        SCOPED_TRACE(c.What);
        TestMatch match(c.Board);
        const Creature* walker = c.ByBane ? match.AddBane(Pos::InvalidPos) : match.AddHero(Pos::InvalidPos);
        Tile* start = TestMatch::Tile({0, 0});
        Tile* end = TestMatch::Tile({3, 0});
        MapAStar search;
        EXPECT_EQ(search.GetApCost(start, end, {}, walker->CreatureStats()), c.Cost);
        const std::vector<Tile*> path = search.GetPath(start, end, {}, walker->CreatureStats());
        // The path leaves out the start and includes the end, so its size is the number of steps.
        // A way to the start itself is therefore empty.
        ASSERT_EQ(path.size(), c.Steps);
        EXPECT_EQ(path.back(), end);
        EXPECT_TRUE(search.GetPath(start, start, {}, walker->CreatureStats()).empty());
    }
}

TEST(MapAStarTest, StopsAtBlockedAndRejectedTiles) {
    TestMatch match({"..."});
    const CreatureStats* stats = match.AddHero(Pos::InvalidPos)->CreatureStats();
    Tile* start = TestMatch::Tile({0, 0});
    Tile* middle = TestMatch::Tile({1, 0});
    Tile* end = TestMatch::Tile({2, 0});
    MapAStar search;
    EXPECT_TRUE(search.GetPath(start, end, {middle}, stats).empty());
    // A cost of 0 also means that there is no way, so callers can't tell that from standing still.
    EXPECT_EQ(search.GetApCost(start, end, {}, stats, [=](Tile* tile) { return tile != end; }), 0);
}

TEST(MapAStarTest, ReachesTheTilesThatThePointsSufficeFor) {
    TestMatch match({"...m", "s.."});
    const CreatureStats* stats = match.AddHero(Pos::InvalidPos)->CreatureStats();
    Tile* start = TestMatch::Tile({0, 0});
    MapAStar search;
    EXPECT_EQ(PositionsOf(search.GetTilesInApRange(start, 1, {}, stats)),
              (Positions{{0, 0}, {1, 0}, {0, 1}}));
    // The fortification makes the settlement dearer than 1 point but doesn't close it, as it is
    // among the six tiles within 3 points.
    TestMatch::Tile({0, 1})->SettlementStateData()->FortificationType =
        SettlementFortificationType::Permanent;
    EXPECT_EQ(PositionsOf(search.GetTilesInApRange(start, 1, {}, stats)), (Positions{{0, 0}, {1, 0}}));
    EXPECT_EQ(search.GetTilesInApRange(start, 3, {}, stats).size(), 6u);
    // The mountain is the seventh tile and costs 1 + 1 + 2 = 4 to reach.
    EXPECT_EQ(search.GetTilesInApRange(start, 4, {}, stats).size(), 7u);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
