/*
 * Checks the arithmetic of the hex board: indices, corners, neighbours, distances and cut-out
 * regions. Rows are staggered, so x shifts by one to the left with every second row, and column 0
 * of row 8 is at x = -4. The tests share one constant board and don't change it.
 */
#include "engine/board/HexGrid.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelEngine {
namespace {

using Positions = std::vector<Pos>;

// Even rows have 8 places and odd ones 7, which makes 5 * 8 + 4 * 7 = 68.
const HexGrid Board(8, 9);

TEST(HexGridTest, FindsTheIndexOfEveryPlaceAndBack) {
    ASSERT_EQ(Board.NumHexes(), 68);
    for (int index = 0; index < Board.NumHexes(); ++index) {
        const Pos pos = Board.IndexToPos(index);
        EXPECT_TRUE(Board.IsInBounds(pos));
        EXPECT_EQ(Board.PosToIndex(pos), index);
        EXPECT_EQ(Board.Grid()[size_t(index)], pos);
    }
    // The king's place is off the grid and gets the index just after the last hex, while other
    // places outside give -1.
    EXPECT_EQ(Board.PosToIndex(Pos::KingPos), 68);
    // Off the board, left and right of the lowest, a middle and the highest row, above and below.
    for (const Pos pos :
         Positions{{-1, -1}, {8, 0}, {-1, 1}, {7, 1}, {-2, 2}, {-5, 8}, {4, 8}, {-4, 9}, {0, -1}})
        EXPECT_EQ(Board.PosToIndex(pos), -1) << pos.ToString();
}

TEST(HexGridTest, KnowsItsCornersAndItsMiddle) {
    EXPECT_EQ(Board.BottomLeftPos(), (Pos{0, 0}));
    EXPECT_EQ(Board.BottomRightPos(), (Pos{7, 0}));
    EXPECT_EQ(Board.TopLeftPos(), (Pos{-4, 8}));
    EXPECT_EQ(Board.TopRightPos(), (Pos{3, 8}));
    EXPECT_EQ(Board.MiddlePos(), (Pos{1, 4}));
    EXPECT_EQ(HexGrid(4, 4).TopRightPos(), (Pos{1, 3}));
}

TEST(HexGridTest, VisitsNeighboursInAFixedOrder) {
    EXPECT_EQ(Board.CalculateAdjacentPositionsInBounds({0, 0}), (Positions{{1, 0}, {0, 1}}));
    EXPECT_EQ(HexGrid::Adjacent({2, 3}),
              (std::array<Pos, 6>{{{3, 3}, {2, 4}, {3, 2}, {1, 3}, {2, 2}, {1, 4}}}));
    // The place straight ahead comes second, between its two neighbours. A direction that isn't a
    // single step gives an empty list.
    EXPECT_EQ(HexGrid::CalculateAdjacentPositionsInDirection({2, 3}, {1, 0}),
              (Positions{{2, 4}, {3, 3}, {3, 2}}));
    EXPECT_EQ(HexGrid::CalculateAdjacentPositionsInDirection({0, 0}, {-1, 1}),
              (Positions{{-1, 0}, {-1, 1}, {0, 1}}));
    for (const Pos noStep : Positions{{2, 0}, {0, 0}, {1, 1}})
        EXPECT_TRUE(HexGrid::CalculateAdjacentPositionsInDirection({2, 3}, noStep).empty());
}

TEST(HexGridTest, CountsStepsBetweenPlaces) {
    const std::tuple<Pos, Pos, int> cases[] = {{{3, 3}, {3, 3}, 0},
                                               {{0, 0}, {1, -1}, 1},
                                               {{0, 0}, {1, 1}, 2},
                                               {{0, 0}, {-4, 8}, 8},
                                               {{7, 0}, {-4, 8}, 11}};
    // The distance is the largest of |dx|, |dy| and |dx + dy|. From {7, 0} to {-4, 8} these are
    // 11, 8 and 3, so 11 steps.
    for (const auto& [from, to, steps] : cases) {
        EXPECT_EQ(Pos::HexDistance(from, to), steps);
        EXPECT_EQ(Pos::HexDistance(to, from), steps);
    }
}

TEST(HexGridTest, CutsRowsAndRegionsOut) {
    // The corner is given as column and row: column 1 of row 2 is at x = 1 - 2 / 2 = 0. On the
    // board, a region that sticks out loses the places beyond the edge.
    EXPECT_EQ(HexGrid::Region({1, 2}, 2, 2), (Positions{{0, 2}, {1, 2}, {0, 3}, {1, 3}}));
    EXPECT_EQ(Board.RegionInBounds({6, 0}, 3, 2), (Positions{{6, 0}, {7, 0}, {6, 1}}));
    EXPECT_EQ(HexGrid::EvenRow({0, 0}, 4), (Positions{{0, 0}, {2, 0}}));
    EXPECT_EQ(HexGrid::OddRow({0, 0}, 4), (Positions{{1, 0}, {3, 0}}));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
