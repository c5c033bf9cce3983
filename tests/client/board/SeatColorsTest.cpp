/*
 * Checks the colours of a quick match's heroes, whose clans may repeat while their colours may
 * not.
 */
#include "client/board/SeatColors.h"

#include <set>

#include "assets/CreatureAssets.h"
#include "engine/creatures/Hero.h"
#include "tests/client/board/WatchedBoard.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

using SeatColorsTest = WatchedBoard;

TEST_F(SeatColorsTest, TheFirstOfAClanWearsItsColourAndNoTwoSeatsShareOne) {
    Hub().StartQuickMatch(2);
    ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    std::set<GameDatabaseAssetId> clans, colours;
    for (const Hero* hero : Match().Heroes()) {
        const GameDatabaseAssetId colour = SeatColorClan(*hero)->AssetId();
        // The insertion succeeds just for the first hero of a clan, and exactly then the colour
        // must be the clan's own.
        EXPECT_EQ(colour == hero->ClanAssetId(), clans.insert(hero->ClanAssetId()).second);
        EXPECT_TRUE(colours.insert(colour).second);
    }
    // Without a repeated clan the test would prove nothing about substitutes.
    EXPECT_LT(clans.size(), colours.size()) << "this seed must seat two heroes of one clan";
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
