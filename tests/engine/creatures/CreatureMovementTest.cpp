#include <gtest/gtest.h>

#include "engine/board/TileManager.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Positions = std::vector<Pos>;
using enum CreatureStatsType;

struct RetreatCase {
    const char* What;
    TestMatch::Rows Board;
    bool HasPreference;
    bool IsPreferredTaken;
    Positions Best;
};

// A hero in the middle of the second row that would like to go to the left end of the row.
const RetreatCase Retreats[] = {
    {"anywhere", {"....", "...", "...."}, false, false, {{2, 1}, {1, 2}, {2, 0}, {0, 1}, {1, 0}, {0, 2}}},
    {"the preferred tile, even a swamp", {"....", "w..", "...."}, true, false, {{0, 1}}},
    {"next to it", {"....", "...", "...."}, true, true, {{1, 0}, {0, 2}}},
    {"next to it, but not into a swamp", {".w..", "...", "...."}, true, true, {{0, 2}}},
    {"into a swamp next to it before anywhere else", {".w..", "...", ".w.."}, true, true, {{1, 0}, {0, 2}}},
};

TEST(CreatureMovementTest, RetreatsToTheBestTile) {
    for (const RetreatCase& c : Retreats) {
        SCOPED_TRACE(c.What);
        TestMatch match(c.Board);
        const Creature* hero = match.AddHero({1, 1});
        const Pos preferred{0, 1};
        if (c.IsPreferredTaken) match.AddBane(preferred);
        const Positions best =
            hero->GetBestMatchRetreatPositions(match->TileManager()->GetAdjacentPositions({1, 1}),
                                               c.HasPreference ? preferred : Pos::InvalidPos);
        EXPECT_EQ(best, c.Best);
    }
}

TEST(CreatureMovementTest, IsPushedOrRouted) {
    TestMatch match({"...", ".."});
    Creature* hero = match.AddHero({0, 0}, {{Health, 1}});
    EXPECT_TRUE(hero->PushbackSync({{1, 0}}, nullptr, true, CreatureMoveType::Move));
    match.Settle();
    EXPECT_EQ(hero->MapPos(), (Pos{1, 0}));
    EXPECT_EQ(hero->LastPos(), (Pos{0, 0}));

    // With nowhere to go, only a rout takes it away from here.
    match.AddBane({2, 0});
    EXPECT_FALSE(hero->PushbackSync({{2, 0}}, nullptr, false, CreatureMoveType::Move));
    EXPECT_FALSE(hero->CombatPushbackSync({{2, 0}}, nullptr, true, CreatureMoveType::Move));
    match.Settle();
    EXPECT_EQ(hero->MapPos(), (Pos{1, 0}));
    EXPECT_FALSE(hero->PushbackSync({{2, 0}}, nullptr, true, CreatureMoveType::Move));
    match.Settle();
    EXPECT_EQ(hero->MapPos(), hero->Hero()->CastlePos());
    EXPECT_FALSE(hero->CreatureStats()->IsDead());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
