#include <gtest/gtest.h>

#include "engine/cards/PerilChallenge.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(PerilChallengeTest, GoesAwayOnceItIsFaced) {
    TestMatch match;
    Creature* hero = match.AddHero(match.At(0, 0), {{CreatureStatsType::Wits, 40}});
    CardDefinition definition;
    definition.Type = CardType::Trickery;
    definition.PerilStat = CreatureStatsType::Wits;
    definition.PerilSymbols = {DiceSymbol::Sun};
    Card* card = match.AddCard(definition);
    Tile* tile = match.Tile(match.At(1, 0));
    tile->AddPeril(card, hero->TurnTaker(), match->GenerateSyncInstanceId(), {});
    Common::MessageLog<PerilChallenge::Message::Start, PerilChallenge::Message::Resolve,
                       PerilChallenge::Message::End>
        log;
    match.GiveTurn(hero);
    match.MoveTo(hero, match.At(1, 0));

    EXPECT_EQ(log.Names, (std::vector<std::string>{"Start", "Resolve", "End"}));
    EXPECT_FALSE(tile->HasPeril());
    EXPECT_EQ(match->ActivePerilChallenge(), nullptr);
    EXPECT_EQ(hero->MapPos(), match.At(1, 0));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
