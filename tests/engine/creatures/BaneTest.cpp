#include "engine/creatures/Bane.h"

#include <gtest/gtest.h>

#include "engine/core/SimpleTransaction.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

TEST(BaneTest, HuntsWhatIsNearest) {
    struct Case {
        const char* Row;  // of tiles, with the bane on the fourth
        int HeroColumn;   // -1 for none
        int TargetColumn;
        const char* Why;
    };
    for (const Case& c : {
             Case{"s....s..", -1, 5, "the nearest settlement"},
             Case{".s...s..", -1, 5, "the later one of two equally near"},
             Case{"s.......", 5, 5, "an enemy nearer than the settlement"},
             Case{".s......", 5, 1, "a settlement as near as the enemy"},
             Case{".s......", 1, 1, "the enemy on the settlement"},
             Case{"........", 6, -1, "nothing: the enemy is out of sight"},
             Case{"....o...", 4, -1, "nothing: the enemy stands on a stone circle"},
         }) {
        TestMatch match({c.Row});
        Bane* bane = match.AddBane(match.At(3, 0));
        if (c.HeroColumn != -1) match.AddHero(match.At(c.HeroColumn, 0));
        const Placeable* target = bane->FindTarget();
        EXPECT_EQ(target ? target->MapPos().x : -1, c.TargetColumn) << c.Row << ": " << c.Why;
    }
}

TEST(BaneTest, LeavesOtherBanesToTheirSettlements) {
    TestMatch match({"s....s.."});
    const Bane* bane = match.AddBane(match.At(3, 0));
    match.AddBane(match.At(5, 0));
    match.AddBane(match.At(4, 0));
    EXPECT_EQ(bane->FindTarget(), match.Tile(match.At(0, 0)));
}

TEST(BaneTest, ScriptedStepsComeFirstAndRunOut) {
    TestMatch match;
    Bane* bane = match.AddBane(match.At(0, 0));
    bane->SetPresetPath({match.At(1, 0), match.At(2, 0)});
    Random random(1);
    EXPECT_EQ(bane->GetRetreatPos(Pos::InvalidPos, random), match.At(1, 0));
    EXPECT_EQ(bane->GetRetreatPos(Pos::InvalidPos, random), match.At(2, 0));
    EXPECT_FALSE(bane->HasPresetPath());
}

TEST(NPCTest, ASpawnEndsForEverybodyWhoWaitsForIt) {
    TestMatch match;
    Bane* bane = match.AddBane(match.At(0, 0));
    bane->SetSpawned(false);
    EXPECT_FALSE(bane->Interactable());
    int ended = 0;
    const TransactionPtr spawn = SimpleTransaction::Create();
    bane->BeginSpawn(true, spawn);
    bane->SetSpawnCompleteTransaction(SimpleTransaction::Create([&] { ++ended; }));
    EXPECT_EQ(ended, 0);
    spawn->Complete();
    bane->SetSpawnCompleteTransaction(SimpleTransaction::Create([&] { ++ended; }));
    EXPECT_EQ(ended, 2);
    EXPECT_TRUE(bane->Interactable());
}

TEST(NPCTest, StaysToTheEndOfItsTurnWhenItsLastCombatIsAborted) {
    TestMatch match;
    Bane* bane = match.AddBane(match.At(0, 0));
    match.GiveTurn(bane);
    bane->CreatureStats()->SetStat(
        CreatureStatsType::Health, 0,
        {.HealthSource = CreatureHealthChangeSource::Combat, .TriggersDeath = false});
    bane->AbortCombat();
    EXPECT_EQ(match->Banes().size(), 1u);
    bane->EndTurn(SimpleTransaction::Create());
    EXPECT_TRUE(match->Banes().empty());
}

TEST(NPCTest, LeavesTheMatchWhenItDies) {
    TestMatch match;
    Bane* bane = match.AddBane(match.At(0, 0));
    bane->BeginDeath(false, nullptr, CreatureHealthChangeSource::Card);
    EXPECT_EQ(match->Banes().size(), 1u) << "Its death is still to be shown";
    bool ended = false;
    bane->EndDeath([&] { ended = true; });
    EXPECT_TRUE(ended);
    EXPECT_TRUE(match->Banes().empty() && match->Creatures().empty());
    EXPECT_EQ(match->GetTurnTaker(bane->Id()), nullptr);
    EXPECT_FALSE(match.Tile(match.At(0, 0))->IsOccupied());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
