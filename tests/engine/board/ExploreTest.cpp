/*
 * Checks how explore tables are turned into a pool of outcomes, and what a hero gets when he walks
 * into a dungeon. TableFor and Infos build the two halves that ExploreManager's Init needs: how
 * often an outcome comes up, and what it does. The later tests put one outcome into all 20 places,
 * so the result is certain although it is drawn.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/board/ExploreManager.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Outcome = ExploreOutcomeType;
using Chances = std::vector<ExploreOutcomeChance>;

// The chances are counts of places in the pool. An adjustment may have negative ones, which take
// places away from the base table.
ExploreTable TableFor(TileType tileType, bool adjustment, Chances chances) {
    ExploreTable table;
    table.Source = adjustment ? ExploreOutcomeSource::Amulet : ExploreOutcomeSource::Base;
    table.Adjustment = adjustment;
    table.Requirements.push_back({.Type = ExploreTableRequirementType::TileType, .TileType = tileType});
    table.ExploreOutcomeChanceMap = std::move(chances);
    return table;
}

// Nothing, Bane and Treasure are left out on purpose, so that a test can draw an outcome without
// an entry here.
std::vector<ExploreOutcomeInfo> Infos() {
    std::vector<ExploreOutcomeInfo> infos(3);
    infos[0].ExploreOutcome = Outcome::GoldSmall;
    infos[0].ExploreResolutionType = ExploreResolutionType::Resource;
    infos[0].RewardStatType = CreatureStatsType::Gold;
    // Equal bounds make the reward exactly 3.
    infos[0].RewardAmountMin = infos[0].RewardAmountMax = 3;
    infos[1].ExploreOutcome = Outcome::Portal;
    infos[1].ExploreResolutionType = ExploreResolutionType::Portal;
    infos[2].ExploreOutcome = Outcome::SpiritStone;
    infos[2].ExploreResolutionType = ExploreResolutionType::SpiritStone;
    return infos;
}

TEST(ExploreTest, FillsThePoolFromOneBaseTableAndItsAdjustments) {
    TestMatch match({"d."});
    ExploreManager* explore = match->ExploreManager();
    // The first dungeon table gives 12 Nothing and 8 GoldSmall, and the second base table is not
    // added. The adjustment takes 10 from GoldSmall, which stops at 0 and not at -2, and adds 8
    // Treasure. That makes 12 + 8 = 20 places.
    explore->Init({TableFor(TileType::Dungeon, false, {{Outcome::Nothing, 12}, {Outcome::GoldSmall, 8}}),
                   TableFor(TileType::Dungeon, false, {{Outcome::Bane, 20}}),
                   TableFor(TileType::Dungeon, true, {{Outcome::GoldSmall, -10}, {Outcome::Treasure, 8}}),
                   TableFor(TileType::Forest, true, {{Outcome::Treasure, 20}})},
                  Infos());
    const Hero* hero = match.AddHero({1, 0})->Hero();
    const auto pool = explore->GenerateExploreOutcomes(TileType::Dungeon, PhaseType::Day, hero);
    const auto countOf = [&](ExploreOutcomeType type) {
        return std::count_if(pool.begin(), pool.end(),
                             [=](const ExploreOutcome& outcome) { return outcome.Outcome == type; });
    };
    EXPECT_EQ(pool.size(), 20u);
    EXPECT_EQ(countOf(Outcome::Nothing), 12);
    EXPECT_EQ(countOf(Outcome::Treasure), 8);
    // The forest has an adjustment but no base table to adjust, so its pool is empty.
    EXPECT_TRUE(explore->GenerateExploreOutcomes(TileType::Forest, PhaseType::Day, hero).empty());
}

// Each case gives the table's outcomes, then where the hero ends up and what he owns. In the last
// two there is no reward, yet the encounter must still come to its end.
struct ExploreCase {
    const char* What;
    Chances Outcomes;
    Pos End;
    int Gold;
    int SpiritStones;
};

// A hero enters the dungeon beside it; there is another one further on.
const ExploreCase Explorations[] = {
    {"gold", {{Outcome::GoldSmall, 20}}, {1, 0}, 3, 0},
    {"a spirit stone", {{Outcome::SpiritStone, 20}}, {1, 0}, 0, 1},
    {"a way to the other dungeon", {{Outcome::Portal, 20}}, {4, 0}, 0, 0},
    {"an outcome that nothing is known of", {{Outcome::Treasure, 20}}, {1, 0}, 0, 0},
    {"an empty table", {}, {1, 0}, 0, 0},
};

TEST(ExploreTest, RewardsAHeroWhoEntersADungeon) {
    for (const ExploreCase& c : Explorations) {
        SCOPED_TRACE(c.What);
        TestMatch match({".d..d"});
        match->ExploreManager()->Init({TableFor(TileType::Dungeon, false, c.Outcomes)}, Infos());
        Creature* hero = match.AddHero({0, 0});
        match.GiveTurn(hero);
        match.MoveTo(hero, {1, 0});
        EXPECT_EQ(hero->MapPos(), c.End);
        EXPECT_EQ(hero->CreatureStats()->Gold(), c.Gold);
        EXPECT_EQ(hero->CreatureStats()->SpiritStones(), c.SpiritStones);
        // An encounter left open here would keep the hero busy after an outcome that can't be
        // resolved.
        EXPECT_EQ(hero->CurrentTileEncounter(), nullptr);
        EXPECT_TRUE(hero->IsIdle());
    }
}

TEST(ExploreTest, LeadsNobodyToAClosedDungeon) {
    TestMatch match({".d..d"});
    match->ExploreManager()->Init({TableFor(TileType::Dungeon, false, {{Outcome::Portal, 20}})}, Infos());
    StatusEffectConfig hedge;
    hedge.Type = PersistentEffectType::SimpleEffect;
    hedge.SimpleEffectType = SimplePersistentEffectType::BlockTile;
    // The blocked tile is the only other dungeon. With the same table and no hedge the hero ends
    // at {4, 0}, so staying at {1, 0} is due to the effect alone.
    match.Tile({4, 0})->AddStatusEffect(hedge);
    Creature* hero = match.AddHero({0, 0});
    match.GiveTurn(hero);
    match.MoveTo(hero, {1, 0});
    EXPECT_EQ(hero->MapPos(), (Pos{1, 0}));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
