#include <gtest/gtest.h>

#include "engine/cards/Combat.h"
#include "engine/cards/CombatResult.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(CombatTest, TheStrongerFighterTakesTheTile) {
    TestMatch match;
    Creature* hero = match.AddHero(match.At(0, 0), {{CreatureStatsType::Fight, 40}});
    Creature* bane = match.AddBane(match.At(1, 0), {{CreatureStatsType::Fight, 1}});
    Common::MessageLog<Creature::Message::CombatBegin, Combat::Message::Start, Combat::Message::End,
                       Creature::Message::CombatEnd>
        log;
    match.GiveTurn(hero);
    match.MoveTo(hero, match.At(1, 0));

    EXPECT_FALSE(match->Combat()->InCombat());
    EXPECT_EQ(log.Names, (std::vector<std::string>{"CombatBegin", "CombatBegin", "Start", "End", "CombatEnd",
                                                   "CombatEnd"}));
    EXPECT_TRUE(bane->CreatureStats()->IsDead());
    EXPECT_EQ(hero->MapPos(), match.At(1, 0));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
