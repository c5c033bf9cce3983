#include <gtest/gtest.h>

#include "client/board/MapDraw.h"
#include "client/board/highlights/TilePerimeter.h"
#include "client/board/tiles/TileMeasurements.h"
#include "common/core/KdTree.h"
#include "common/core/Random.h"
#include "engine/board/HexGrid.h"
#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using Vantle::Vector3;

TEST(BoardGeometryTest, EvenRowsLieHalfAColumnFurtherLeft) {
    const BoardLayout layout(TileMeasurements({1, 1}), 2, 2);
    EXPECT_FLOAT_EQ(layout.WorldPos({0, 0}).x, -0.5f);
    EXPECT_FLOAT_EQ(layout.WorldPos({0, 1}).x, 0);
}

TEST(BoardGeometryTest, TheOutlineIsOneClosedLoopWithoutInnerSides) {
    const BoardLayout layout(TileMeasurements({1.7320508f, 2}), 8, 9);
    const HexGrid grid(8, 9);
    TilePerimeter perimeter;
    for (const Pos pos : grid.Grid()) perimeter.AddTile(pos, layout.WorldPos(pos));

    const std::pair<std::vector<Pos>, size_t> sides[] = {
        {{{2, 2}}, 6},
        {{{2, 2}, {2, 2}, Pos::KingPos}, 6},
        {{{2, 2}, {3, 2}}, 10},
        {grid.CalculateAdjacentPositionsInBounds({2, 2}), 18},  // around a hole
    };
    for (const auto& [positions, count] : sides) {
        const std::vector<Vector3> points = perimeter.Around(positions);
        ASSERT_EQ(points.size(), count + 1);
        EXPECT_EQ(points.front(), points.back());
        for (size_t i = 0; i < count; ++i) EXPECT_NEAR(Distance(points[i], points[i + 1]), 1, 0.001f);
    }
    EXPECT_TRUE(perimeter.Around({}).empty());
}

TEST(BoardGeometryTest, TheTreeFindsWhatASearchOfAllPointsFinds) {
    Common::KdTree tree;
    EXPECT_FALSE(tree.Nearest({}));

    Random random(7);
    const auto anywhere = [&] {
        return Vector3{random.Next(-9.f, 9.f), random.NextFloat(), random.Next(-9.f, 9.f)};
    };
    std::vector<Vector3> points;
    std::vector<int> ids;
    for (int id = 0; id < 70; ++id) points.push_back(anywhere()), ids.push_back(id);
    tree.Build(points, ids);
    for (int query = 0; query < 200; ++query) {
        const Vector3 point = anywhere();
        EXPECT_EQ(tree.Nearest(point),
                  std::ranges::min(ids, {}, [&](int id) { return Distance(points[id], point); }));
    }
}

TEST(BoardGeometryTest, EveryNumberDrawsAMap) {
    const std::vector<RandomMapConfig> maps(4, {{}, 0.5f});
    const std::pair<float, int> draws[] = {{0, 0}, {0.25f, 0}, {0.26f, 1}, {1, 3}, {1.0001f, 3}};
    for (const auto& [number, entry] : draws)
        EXPECT_EQ(MapDraw::Weighted(maps, number), &maps[entry]) << number;
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
