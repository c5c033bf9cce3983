#include "engine/king/KingsGuard.h"

#include <gtest/gtest.h>

#include "tests/engine/king/KingMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Guards see two tiles far.
TEST(KingsGuardTest, FightsWhomTheKingHasAQuarrelWith) {
    struct Case {
        PatrolType Patrol;
        int GuardColumn, HeroColumn;
        BountyLevel Bounty;
        bool IsHostile;
        const char* Why;
    };
    for (const Case& c : {
             Case{PatrolType::World, 3, 5, BountyLevel::None, false, "no bounty"},
             Case{PatrolType::World, 3, 5, BountyLevel::Wanted, true, "wanted and in sight"},
             Case{PatrolType::World, 3, 6, BountyLevel::Fugitive, false, "out of sight"},
             Case{PatrolType::World, 3, 6, BountyLevel::Traitor, true, "a traitor is seen from further off"},
             Case{PatrolType::Palace, 0, 2, BountyLevel::Traitor, false, "outside the palace"},
             Case{PatrolType::Palace, 0, 1, BountyLevel::Wanted, true, "in the palace"},
             Case{PatrolType::Palace, 2, 1, BountyLevel::None, true,
                  "in the palace while the guard is outside"},
             Case{PatrolType::PrologueAct1KillPlayer, 0, 7, BountyLevel::None, true, "hunts any hero"},
         }) {
        KingMatch match({"N E . . . . . ."});
        Creature* hero = match.AddHero({c.HeroColumn, 0});
        if (c.Bounty != BountyLevel::None) hero->Hero()->ApplyBounty(c.Bounty);
        KingsGuard* guard = match.AddKingsGuard({c.GuardColumn, 0});
        guard->SetPatrolType(c.Patrol);
        EXPECT_EQ(guard->IsHostileTo(hero), c.IsHostile) << c.Why;
    }
}

TEST(KingsGuardTest, MarchesOnASettlementUnderMartialLaw) {
    KingMatch match({"s . . . . s", " . . . . ."});
    KingsGuard* guard = match.AddKingsGuard({0, 0});
    guard->BeginMartialLaw(match.At(2, 1));
    EXPECT_FALSE(guard->MartialLaw()) << "No settlement of its patrol";
    guard->BeginMartialLaw(match.At(0, 0));
    match.Settle();
    EXPECT_FALSE(guard->MartialLaw());
    EXPECT_TRUE(match.Tile({0, 0})->IsSettlementTerrorised()) << "It stands there already";
    guard->BeginMartialLaw(match.At(5, 0));
    EXPECT_TRUE(guard->MartialLaw() && guard->ShouldTerroriseSettlements());
    EXPECT_EQ(guard->FocusTile(), match.Tile({5, 0}));
}

TEST(KingsGuardTest, ReturnsToThePalaceWhenRecalled) {
    KingMatch match({"N E . . ."});
    KingsGuard* guard = match.AddKingsGuard({4, 0});
    guard->RecallToPalace();
    EXPECT_EQ(guard->PatrolType(), PatrolType::Palace);
    EXPECT_TRUE(guard->RecalledToPalace());
    guard->SetRecalledToPalace(false);
    guard->RecallToPalace();
    EXPECT_FALSE(guard->RecalledToPalace()) << "It patrols there already";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
