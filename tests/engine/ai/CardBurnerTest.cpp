/*
 * Checks how many cards a computer-played hero burns for a battle or a peril. Each test builds a
 * fresh match with the human's hero first, puts the tested hero at (1, 0) and an opponent or a
 * peril on (2, 0), and deals a hand. The hero then walks onto that tile while a log collects the
 * burn messages, so the hand has to be complete before the walk.
 */
#include "engine/ai/CardBurner.h"

#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/ai/AITest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// Counts the cards that the hero burns while it enters the tile beside it.
int CountBurntCards(TestMatch& match, Creature* hero) {
    // Created before the turn is given, so that a burn at any point of it is counted.
    Common::MessageLog<Player::Message::BurnCard> log;
    match.GiveTurn(hero);
    match.MoveTo(hero, match.At(2, 0));
    return int(log.Names.size());
}

// The name matters only where an AIConfig list refers to the card by its asset id; otherwise the
// symbol alone decides whether it is worth burning.
void Deal(TestMatch& match, const Creature* hero, DiceSymbol symbol, const char* name = "") {
    CardDefinition definition;
    definition.AssetIdString = name;
    definition.OriginalSymbol = symbol;
    match.AddCard(definition, hero);
}

TEST(CardBurnerTest, ABattleTakesTheCardsThatMatter) {
    struct Case {
        DiceSymbol Symbol;
        int OwnFight;
        int OpponentFight;
        int BurntCount;
        const char* Why;
    };
    // Four equal cards are in hand each time, so a lower count is the player's choice and not a
    // lack of cards: with Fight 2 it burns two of the four swords and keeps the rest.
    for (const Case& c : {Case{DiceSymbol::Sword, 2, 1, 2, "as many as there are dice"},
                          Case{DiceSymbol::Rot, 3, 3, 0, "misses help nobody"},
                          Case{DiceSymbol::Shield, 3, 10, 1, "as many blocks as save its life"}}) {
        TestMatch match;
        match.AddHero(match.At(0, 3));
        Creature* hero = match.AddHero(match.At(1, 0), {{Fight, c.OwnFight}});
        match.AddBane(match.At(2, 0), {{Fight, c.OpponentFight}});
        for (int i = 0; i < 4; ++i) Deal(match, hero, c.Symbol);
        EXPECT_EQ(CountBurntCards(match, hero), c.BurntCount) << c.Why;
    }
}

// The opponent may roll while the hero still burns cards.
TEST(CardBurnerTest, DiceStolenMeanwhileAreRolled) {
    // Lives outside the loop and so outlives the registrations that point to it.
    struct Thief {
        void OnBurnCard(Player* player, Card*) {
            player->Creature()->CurrentDiceRollConfig()->AddDice(DiceSource::Stolen,
                                                                 CombatantType::PrimaryCombatant, 1);
        }
    } thief;
    for (const bool steals : {false, true}) {
        TestMatch match;
        match.AddHero(match.At(0, 3));
        Creature* hero = match.AddHero(match.At(1, 0), {{Fight, 1}});
        match.AddBane(match.At(2, 0), {{Fight, 1}});
        for (int i = 0; i < 2; ++i) Deal(match, hero, DiceSymbol::Sword);
        Common::MessageRegister messages;
        if (steals) messages.Add<Player::Message::BurnCard>(&thief, &Thief::OnBurnCard);
        Common::MessageLog<AIPlayer::Message::PrepareToRollDiceEarly> log;
        // The second sword stays in hand in both rounds, also when the first burn has brought
        // another die into the roll.
        EXPECT_EQ(CountBurntCards(match, hero), 1);
        EXPECT_EQ(log.Names.size(), size_t(steals));
    }
}

TEST(CardBurnerTest, PreferredCardsAreKept) {
    TestMatch match;
    AIConfig config = TestAIConfig();
    // Without this list a sword would be worth burning, as the battle test shows, so the zero
    // below comes from the preference.
    config.PreferredItemCards.CardAssetIDs = {GameDatabaseAssetId("Loved")};
    match.AddRecord(config);
    match.AddHero(match.At(0, 3));
    Creature* hero = match.AddHero(match.At(1, 0));
    match.AddBane(match.At(2, 0));
    Deal(match, hero, DiceSymbol::Sword, "Loved");
    EXPECT_EQ(CountBurntCards(match, hero), 0);
}

// The hero has two dice for its Wits.
TEST(CardBurnerTest, APerilTakesWhatTheDiceProbablyFallShortOf) {
    struct Case {
        std::vector<DiceSymbol> Slots, Hand;
        int BurntCount;
        const char* Why;
    };
    using enum DiceSymbol;
    // In the second case two dice and one Sun give three chances for two slots, and the Moon fits
    // neither. In the third, two dice and one card fill at most three of four slots, so burning
    // would be a waste.
    for (const Case& c : {Case{{Sun}, {Sun}, 0, "two dice are enough for one slot"},
                          Case{{Sun, Sun}, {Moon, Sun, Sun}, 1, "one card makes up for it"},
                          Case{{Sun, Sun, Sun, Moon}, {Moon}, 0, "all is lost anyway"}}) {
        TestMatch match;
        match.AddHero(match.At(0, 3));
        Creature* hero = match.AddHero(match.At(1, 0));
        CardDefinition peril;
        peril.AssetIdString = "Peril";
        peril.Action = CardAction::Peril;
        peril.PerilStat = Wits;
        peril.PerilSymbols = c.Slots;
        // The temporary card is created from an asset id, so a record of the peril has to exist
        // first.
        const Card* record = match.AddRecord(Card(peril));
        Card* card = match->DeckManager()->CreateTemporaryCard(record->AssetId, match->GenerateInstanceId());
        match.Tile(match.At(2, 0))->AddPeril(card, match->LocalPlayer(), match->GenerateInstanceId(), {});
        for (const DiceSymbol symbol : c.Hand) Deal(match, hero, symbol);
        EXPECT_EQ(CountBurntCards(match, hero), c.BurntCount) << c.Why;
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
