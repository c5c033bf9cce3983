#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"

#include <gtest/gtest.h>

#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/players/Player.h"
#include "tests/engine/CardPlaces.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

CardDefinition Copies(const char* name, CardType type, int count, bool excludeFromDeck = false) {
    CardDefinition definition;
    definition.AssetIdString = name;
    definition.Type = type;
    definition.DeckCount = count;
    definition.ExcludeFromDeck = excludeFromDeck;
    return definition;
}

class DeckManagerTest : public testing::Test {
protected:
    void SetupDecks(std::vector<CardDefinition> definitions) {
        std::vector<const Card*> cards;
        for (CardDefinition& definition : definitions)
            cards.push_back(Match.AddRecord(Card(std::move(definition))));
        Decks->Setup(cards, false, Match->SyncRandom());
    }
    static std::string NamesOf(const std::vector<Card*>& cards) {
        std::string names;
        for (const Card* card : cards) names += card->AssetIdString();
        return names;
    }

    TestMatch Match;
    Player* Owner = Match.AddHero({0, 0})->Hero()->Player();
    DeckManager* Decks = Match->DeckManager();
};

TEST_F(DeckManagerTest, CopiesLieInTheOrderOfTheListWithConsecutiveIds) {
    SetupDecks({Copies("A", CardType::Item, 2), Copies("B", CardType::Item, 1),
                Copies("X", CardType::Item, 3, true), Copies("P", CardType::PalacePeril, 0)});
    const Deck* items = Decks->ItemDeck();
    EXPECT_EQ(NamesOf(items->Cards()), "AAB");
    EXPECT_EQ(NamesOf(items->ExcludedPile()), "XXX");
    EXPECT_EQ(int32_t(items->Cards()[1]->InstanceId()) - int32_t(items->Cards()[0]->InstanceId()), 5);
    ExpectEveryCardInOnePlace();
}

TEST_F(DeckManagerTest, DrawingTheLastCardBringsTheDiscardPileBack) {
    SetupDecks({Copies("A", CardType::Spell, 1), Copies("B", CardType::Spell, 1)});
    const Deck* spells = Decks->SpellDeck();
    Owner->DrawNextCardFromDeckAsAuthority(CardType::Spell, CardSource::Draw, CardDisplayState::Idle);
    ASSERT_EQ(NamesOf(Owner->Cards()), "A");
    Owner->DiscardCard(Owner->Cards().front());
    EXPECT_EQ(NamesOf(spells->DiscardPile()), "A");

    Owner->DrawNextCardFromDeckAsAuthority(CardType::Spell, CardSource::Draw, CardDisplayState::Idle);
    EXPECT_EQ(NamesOf(Owner->Cards()), "B");
    EXPECT_EQ(NamesOf(spells->Cards()), "A");
    EXPECT_TRUE(spells->DiscardPile().empty());
    ExpectEveryCardInOnePlace();
}

// A deck that ran out while nothing was discarded waits for an explicit recycling.
TEST_F(DeckManagerTest, EmptyDeckStaysEmptyUntilItIsRecycled) {
    SetupDecks({Copies("A", CardType::Trickery, 1)});
    Owner->DrawNextCardFromDeckAsAuthority(CardType::Trickery, CardSource::Draw, CardDisplayState::Idle);
    Owner->DiscardCard(Owner->Cards().front());
    Owner->DrawNextCardFromDeckAsAuthority(CardType::Trickery, CardSource::Draw, CardDisplayState::Idle);
    EXPECT_TRUE(Owner->Cards().empty());

    Decks->RecycleDiscardPileSync(CardType::Trickery);
    EXPECT_EQ(NamesOf(Decks->TrickeryDeck()->Cards()), "A");
}

TEST_F(DeckManagerTest, SetAsideCardsComeBackUnlessTheyNeverMay) {
    SetupDecks({Copies("A", CardType::Follower, 2), Copies("X", CardType::Follower, 1, true)});
    Deck* followers = Decks->FollowerDeck();
    const InstanceId setAside = followers->PeekNextCard()->InstanceId();
    Decks->ExcludeCardAsAuthority(setAside, PlayerId::Player1);
    EXPECT_EQ(NamesOf(followers->ExcludedPile()), "XA");
    EXPECT_FALSE(followers->IncludeCard(followers->ExcludedPile().front()->InstanceId()));
    Decks->IncludeCardAsAuthority(setAside, PlayerId::Player1);
    EXPECT_EQ(NamesOf(followers->ExcludedPile()), "X");
    EXPECT_EQ(NamesOf(followers->Cards()), "AA");
}

TEST_F(DeckManagerTest, TemporaryCardsAreFoundButNeverEnterADeck) {
    SetupDecks({Copies("A", CardType::Item, 1)});
    Card* card = Decks->CreateTemporaryCard(GameDatabaseAssetId("A"), InstanceId(77));
    Decks->GiveDiscardedCard(card, PlayerId::Invalid);
    EXPECT_TRUE(Decks->ItemDeck()->DiscardPile().empty());
    EXPECT_EQ(Decks->GetCardByInstanceId(InstanceId(77)), card);
    EXPECT_EQ(Decks->CreateTemporaryCard(GameDatabaseAssetId("None"), InstanceId(78)), nullptr);
}

// Peers match cards by asset; what the authority doesn't name stays in front.
TEST_F(DeckManagerTest, PileTakesTheOrderAndIdsOfTheAuthority) {
    SetupDecks(
        {Copies("A", CardType::Item, 1), Copies("B", CardType::Item, 1), Copies("C", CardType::Item, 1)});
    Deck* items = Decks->ItemDeck();
    const auto info = [](const char* name, int id) {
        return CardNetworkInfo{GameDatabaseAssetId(name), InstanceId(id)};
    };
    items->SetupDeckFromNetworkInfo(Deck::PileOrder{info("C", 91), info("A", 92), info("D", 93)}, {}, false);
    EXPECT_EQ(NamesOf(items->Cards()), "BCA");
    EXPECT_EQ(items->Cards().back()->InstanceId(), InstanceId(92));
}

TEST_F(DeckManagerTest, ACardDiscardedSinceTheAuthorityRecycledStaysDiscarded) {
    SetupDecks({Copies("A", CardType::Item, 1), Copies("B", CardType::Item, 1)});
    Deck* items = Decks->ItemDeck();
    const std::vector<Card*> cards = items->Cards();
    for (Card* card : cards)
        items->AddToDiscardPile(items->DrawCardAsClient(card->InstanceId(), Owner->Info().Id));
    items->SetupDeckFromNetworkInfo(Deck::PileOrder{{cards[0]->AssetId, cards[0]->InstanceId()}}, {}, true);
    EXPECT_EQ(NamesOf(items->Cards()), "A");
    EXPECT_EQ(NamesOf(items->DiscardPile()), "B");
}

TEST_F(DeckManagerTest, CardsAndPilesSurviveSaving) {
    SetupDecks({Copies("A", CardType::Item, 3)});
    Card* changed = Decks->ItemDeck()->Cards()[1];
    changed->ChangeSymbolPermanently(DiceSymbol::Moon);
    const InstanceId changedId = changed->InstanceId();
    Decks->OnSaveGamePreSerialize();
    Decks->OnSaveGameDeserialized();
    const Card* restored = Decks->GetCardByInstanceId(changedId);
    ASSERT_TRUE(restored && restored != changed);
    EXPECT_EQ(restored->Symbol(), DiceSymbol::Moon);
    EXPECT_EQ(Decks->ItemDeck()->Cards()[1], restored);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
