/*
 * Checks the routes that the planner chooses, mostly by the direction of the first step on a
 * one-row board. Start builds a new match and places the walker, then a test may add a bane, a
 * goal or other stats before it asks for the path. The last test uses random boards instead and
 * checks only that each route is connected.
 */
#include "engine/ai/MovementPlanner.h"

#include "common/core/Random.h"
#include "engine/board/TileManager.h"
#include "tests/engine/ai/AITest.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The walker stands in the middle of a row; at its left end, out of reach, is the human's hero.
class MovementPlannerTest : public testing::Test {
protected:
    void Start(const char* row, TestMatch::Stats stats = {}) {
        // Assignment alone would build the new match before destroying the old one.
        Match.reset();  // there is one match at a time
        Match = std::make_unique<TestMatch>(TestMatch::Rows{row});
        Match->AddHero({0, 0});
        Walker = Match->AddHero({7, 0}, stats);
    }
    MovementPlanner& Planner() { return PlayerOf(Walker).MovementPlanner(); }
    // -1 to the left, 1 to the right, 0 nowhere.
    int FirstStep() {
        const std::vector<Pos> path = Planner().Path();
        return path.empty() ? 0 : path.front().x - Walker->MapPos().x;
    }

    // Walker points into this match and is replaced together with it on each Start.
    std::unique_ptr<TestMatch> Match;
    Creature* Walker = nullptr;
};

TEST_F(MovementPlannerTest, GoesWhereMostIsToBeGained) {
    struct Case {
        const char* Row;
        int Step;
        const char* Why;
    };
    // The walker is at column 7, so columns 5 and 9 are both two steps away. In the third row
    // settlement and dungeon are equally far, and only their worth decides.
    for (const Case& c : {
             Case{".........s.....", 1, "a settlement"},
             Case{".....s.........", -1, "a settlement"},
             Case{".....s...d.....", -1, "a settlement before a dungeon"},
             Case{".....d.........", -1, "a dungeon"},
             Case{"........cs.....", -1, "no way through a foreign castle"},
             Case{"......w........", 1, "away from the swamp"},
         }) {
        Start(c.Row);
        EXPECT_EQ(FirstStep(), c.Step) << c.Row << ": " << c.Why;
    }
}

TEST_F(MovementPlannerTest, SeeksFightsThatItWinsAndNoOthers) {
    struct Case {
        int OpponentFight;
        int OwnHealth;
        int Step;
    };
    // Fight 6 against 0 is worth a step to the right; against 20, or with a single heart left, the
    // walker turns away.
    for (const Case& c : {Case{0, 5, 1}, Case{20, 5, -1}, Case{0, 1, -1}}) {
        Start("...............", {{CreatureStatsType::Fight, 6}});
        Walker->CreatureStats()->SetStat(CreatureStatsType::Health, c.OwnHealth);
        Match->AddBane({8, 0}, {{CreatureStatsType::Fight, c.OpponentFight}});
        EXPECT_EQ(FirstStep(), c.Step) << c.OpponentFight << " against " << c.OwnHealth;
    }
}

TEST_F(MovementPlannerTest, TheGoalDrawsUntilItIsReached) {
    Start("...............");
    // Columns 10 and 4 are both three steps away on an empty row, so a higher score can come only
    // from the goal.
    Planner().SetMetaGoal({10, 0});
    EXPECT_EQ(FirstStep(), 1);
    EXPECT_GT(Planner().GetBestScore({10, 0}), Planner().GetBestScore({4, 0}));
    Planner().SetMetaGoal(Walker->MapPos());
    // Called for its side effect: planning while standing on the goal clears it.
    Planner().Path();
    EXPECT_EQ(Planner().MetaGoal(), Pos::InvalidPos);
    EXPECT_EQ(Planner().GetBestScore({99, 0}), 0) << "off the board";
}

TEST_F(MovementPlannerTest, WithoutActionPointsThereIsNoRoute) {
    Start(".....s.........",
          {{CreatureStatsType::RefillActionPoints, 0}, {CreatureStatsType::ActionPoints, 0}});
    EXPECT_TRUE(Planner().Path().empty());
}

// Also where steps cost more than the turn has left, and where a tile is authored without a cost.
TEST_F(MovementPlannerTest, RoutesAreWalkableOnAnyBoard) {
    // A fixed seed gives the same boards on each run, so the number in a failure message is enough
    // to find one again.
    Random random(1);
    for (int board = 0; board < 60; ++board) {
        std::vector<std::string> texts(7);
        for (size_t row = 0; row < texts.size(); ++row)
            for (size_t column = 0; column < 7 - row % 2; ++column) texts[row] += "..wfmmosd"[random.Next(9)];
        TestMatch match(TestMatch::Rows(texts.begin(), texts.end()));
        match.AddHero(match.At(0, 0));
        // The action points run from 1 to 4 as the boards go by.
        Creature* walker = match.AddHero(match.At(3, 3), {{CreatureStatsType::ActionPoints, 1 + board % 4}});
        TileConfig free{.Type = TileType::Forest, .Category = TileCategory::Base};
        free.MovementCost = 0;
        // Column 2 of row 3 is right beside the walker, so the tile without a cost is within reach
        // on each board.
        match.Tile(match.At(2, 3))->Setup(free);

        // The path leaves out the starting tile, so its first step is measured from where the
        // walker stands.
        Pos from = walker->MapPos();
        for (const Pos to : PlayerOf(walker).MovementPlanner().Path()) {
            ASSERT_EQ(Pos::HexDistance(from, to), 1) << "board " << board;
            from = to;
        }
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
