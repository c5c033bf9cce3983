#include "client/frontend/heroes/StripLayout.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelVantle {
namespace {

TEST(StripLayoutTest, RowsInterlockAroundTheMiddleOfTheSecond) {
    for (const int count : {6, 7})
        for (int index = 0; index < count; ++index) {
            const Vantle::Vector2 expected{-150 + 50 * float(index), index % 2 ? -60.f : 0.f};
            EXPECT_EQ(StripLayout::PlaceOnTwoRows(index, count, {100, -60}), expected)
                << index << " of " << count;
        }
}

TEST(StripLayoutTest, StepsWrapWithinARowAndCrossToTheOther) {
    const struct {
        int From, Count, X, Y, To;
    } cases[] = {{0, 9, -1, 0, 8}, {1, 9, -1, 0, 7}, {0, 10, -1, 0, 8}, {1, 10, -1, 0, 9}, {8, 9, 1, 0, 0},
                 {7, 9, 1, 0, 1},  {6, 9, 1, 0, 8},  {3, 9, 1, 1, 4},   {4, 9, -1, -1, 3}, {0, 9, -1, -1, 0},
                 {2, 9, 0, -1, 3}, {3, 9, 0, 1, 2},  {2, 9, 0, 1, 2},   {8, 9, 0, -1, 8},  {0, 1, -1, 0, 0}};
    for (const auto& step : cases)
        EXPECT_EQ(StripLayout::Neighbour(step.From, step.Count, step.X, step.Y), step.To)
            << step.From << " of " << step.Count << " by " << step.X << ", " << step.Y;
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
