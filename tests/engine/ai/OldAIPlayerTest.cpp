#include "engine/ai/OldAIPlayer.h"

#include "engine/ai/BotPlayer.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/ai/AITest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// An item, unless its name says otherwise.
Card* MakeCard(TestMatch& match, const std::string& name, const Creature* holder = nullptr) {
    CardDefinition definition;
    definition.AssetIdString = name;
    definition.Type = name == "Friend"     ? CardType::Follower
                      : name == "Treasure" ? CardType::Treasure
                                           : CardType::Item;
    definition.Action = name == "Friend" ? CardAction::Follower : CardAction::Equip;
    return match.AddCard(definition, holder);
}

TEST(OldAIPlayerTest, PlaysForTheVictoryThatLiesNearest) {
    struct Case {
        TestMatch::Stats Stats;
        int LeaderPrestige;
        VictoryType Strategy;
    };
    for (const Case& c :
         {Case{{}, 5, VictoryType::DefeatKing}, Case{{{Rot, 4}}, 5, VictoryType::Rot},
          Case{{{SpiritStones, 2}}, 5, VictoryType::BanishKing},
          Case{{{Prestige, 7}}, 5, VictoryType::Prestige},
          Case{{{Prestige, 7}, {Rot, 9}}, 5, VictoryType::Rot}, Case{{}, 0, VictoryType::DefeatKing}}) {
        TestMatch match;
        match.AddKing({{Rot, 2}});
        match.AddHero(match.At(0, 0), {{Prestige, c.LeaderPrestige}});
        const Creature* hero = match.AddHero(match.At(3, 0), c.Stats);
        const bool isLeading = hero->CreatureStats()->Prestige() > c.LeaderPrestige;
        match->SetPlayerPrestigeRanking(isLeading ? std::vector{PlayerId::Player2, PlayerId::Player1}
                                                  : std::vector{PlayerId::Player1, PlayerId::Player2});
        OldAIPlayer::StrategyWeights weights;
        EXPECT_EQ(OldAIPlayer::GetStrategy(PlayerOf(hero), weights), c.Strategy) << NameOf(c.Strategy);
    }
}

TEST(OldAIPlayerTest, EquipsFreeSlotsFirstAndThenWhatItLikesBetter) {
    struct Case {
        std::vector<const char*> Equipped, Hand, EquippedAfter;
    };
    for (const Case& c : {Case{{}, {"Plain", "Hated", "Plain", "Friend"}, {"Friend", "Plain", "Plain"}},
                          Case{{"Plain", "Plain", "Plain"}, {"Plain", "Loved"}, {"Plain", "Plain", "Loved"}},
                          Case{{"Loved", "Loved", "Loved"}, {"Plain", "Loved"}, {"Loved", "Loved", "Loved"}},
                          Case{{"Loved", "Plain", "Loved"}, {"Treasure"}, {"Loved", "Loved", "Treasure"}}}) {
        TestMatch match;
        AIConfig config = TestAIConfig();
        config.PreferredItemCards.CardAssetIDs = {GameDatabaseAssetId("Loved")};
        config.DoNotUseItemCards.CardAssetIDs = {GameDatabaseAssetId("Hated")};
        match.AddRecord(config);
        match.AddHero(match.At(0, 0));
        Creature* hero = match.AddHero(match.At(3, 0));
        match.GiveTurn(hero);
        for (const char* name : c.Equipped)
            hero->EquipCard(MakeCard(match, name), {}, {}, -1, SimpleTransaction::Create());
        for (const char* name : c.Hand) MakeCard(match, name, hero);

        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
        match.Settle();
        std::multiset<std::string> equipped;
        for (const Card* card : hero->EquippedCards()) equipped.insert(card->AssetIdString());
        EXPECT_EQ(equipped, std::multiset<std::string>(c.EquippedAfter.begin(), c.EquippedAfter.end()));
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
