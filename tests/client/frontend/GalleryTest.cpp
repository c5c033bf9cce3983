/*
 * Checks the card gallery and the deck builder, both as bare page arithmetic in CardPages and as
 * screens in a running game. The screen tests first set up their state, such as how often a card
 * came to hand or which deck exists, then call Open, press buttons through their events and let
 * seconds pass for the animations. Card assets carry the counts that decide whether a card is
 * unknown, new or known.
 */
#include <gtest/gtest.h>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "client/frontend/gallery/CardGalleryCardStates.h"
#include "client/frontend/gallery/CardGalleryHeaderItem.h"
#include "client/frontend/gallery/DeckBuilderSlotModifier.h"
#include "client/frontend/gallery/DeckBuilderState.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "client/hud/cards/UICardController.h"
#include "data/GameDatabase.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIToggle.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::World;

namespace {

class Gallery : public RunningGame {
protected:
    // A small scene with just the two screens and the navigation bar stands in for the whole front
    // end. It must be registered before StartProgram.
    Gallery() {
        Vantle::RegisterTemplateText("scenes/Frontend", R"({
            "Children": {"Screens": {
                "From": "kit/Root",
                "StateMachine": {"StatePrefabs": ["frontend/gallery/Gallery", "frontend/gallery/DeckBuilder"]},
                "Children": {"Navigation": {"From": "kit/NavigationBar"}}}}})");
        StartProgram();
    }

    // The frames at the beginning let the scene come up, as "Screens" must exist before it is
    // looked for. The second at the end lets the new screen settle.
    static void Open(std::string_view screen) {
        Frames();
        World::FindByName("Screens")->Component<VantleCommon::StateMachine>()->ChangeState(screen);
        Seconds(1);
    }
    // The result of the search isn't checked, so the open screen must have a tab of this category.
    static CardGalleryHeaderItem& Tab(CardCategory category) {
        const auto tabs = World::FindAll<CardGalleryHeaderItem>();
        return **std::ranges::find(tabs, category, &CardGalleryHeaderItem::Type);
    }
};

TEST_F(Gallery, EachCategoryBeginsOnItsOwnPageAndAnEmptyOneHasNone) {
    const CardAsset* card = CardPages::ByType(1).CardAt(0, 0);
    // With 9 slots to a page, 13 items fill page 0 and four slots of page 1, so slot 3 there is
    // the last. The empty category takes no page, and its first page is that of the next one, 2.
    // The 9 trickery cards fill page 2 exactly. The empty deck at the end thus points to page 3,
    // one past the last, where CardAt gives null.
    CardPages pages(9);
    pages.SetCards(CardCategory::Item, CardPages::Cards(13, card));
    pages.SetCards(CardCategory::Spell, {});
    pages.SetCards(CardCategory::Trickery, CardPages::Cards(9, card));
    pages.SetCards(CardCategory::PlayerDeck, {});

    EXPECT_EQ(pages.PageCount(), 3);
    EXPECT_EQ(pages.CardAt(1, 3), card);
    EXPECT_EQ(pages.CardAt(1, 4), nullptr);
    EXPECT_EQ(pages.FirstPage(CardCategory::Spell), 2);
    EXPECT_EQ(pages.CategoryAt(2), CardCategory::Trickery);
    EXPECT_EQ(pages.FirstPage(CardCategory::PlayerDeck), 3);
    EXPECT_EQ(pages.CardAt(3, 0), nullptr);
}

TEST_F(Gallery, PalacePerilsAreWithTheKingAndItemsThatAreUsedUpComeLast) {
    const CardPages pages = CardPages::ByType(12);
    EXPECT_TRUE(std::ranges::any_of(pages.CardsOf(CardCategory::KingTreasure), [](const CardAsset* card) {
        return card->CardData()->Type() == CardType::PalacePeril;
    }));
    // Partitioned means that no card which isn't Instant follows one that is.
    EXPECT_TRUE(std::ranges::is_partitioned(pages.CardsOf(CardCategory::Item), [](const CardAsset* card) {
        return card->CardData()->Action() != CardAction::Instant;
    }));
}

TEST_F(Gallery, ANewCardLiesFaceDownUntilItIsLookedAtEvenIfThatIsCutShort) {
    const CardAsset* asset = CardPages::ByType(1).CardAt(0, 0);
    // Having come to hand is what makes the card new to the gallery.
    for (int i = 0; i < 3; ++i) asset->IncrementAddToHandCount();
    Open("CardGalleryState");
    ASSERT_EQ(World::FindAll<UICardController>().size(), 1u) << "cards never held have no face";
    UICardController& card = *World::Find<UICardController>();
    // A negative z of the forward direction means face down, one near 1 face up.
    EXPECT_LT(card.Transform().Forward().z, 0);
    EXPECT_TRUE(Tab(CardCategory::Item).NewCardsSprite->ActiveSelf());

    card.CurrentState()->StateOnClick(true);
    Seconds(0.5f);
    // Half a second is still within the shaking, so the card doesn't count as looked at yet.
    EXPECT_EQ(asset->GetAddToHandCount(), 3);
    EXPECT_LT(card.Transform().Forward().z, 0) << "it still shakes";
    // Leaving the screen in the middle must finish the turning at once: the card lies face up, is
    // idle again and its tab loses the mark.
    World::Find<CardGalleryState>()->StateBack();
    Seconds(1);
    EXPECT_TRUE(card.IsIn<CardGalleryIdleState>());
    EXPECT_GT(card.Transform().Forward().z, 0.99f);
    EXPECT_FALSE(Tab(CardCategory::Item).NewCardsSprite->ActiveSelf());
}

TEST_F(Gallery, ANewCardTurnsOverAfterItsShakingWithItsPageAndAClickPutsItBack) {
    // With one card to a page, pages 0 and 1 give the first two cards, which then share a page on
    // the screen.
    for (int i : {0, 1}) CardPages::ByType(1).CardAt(i, 0)->IncrementAddToHandCount();
    Open("CardGalleryState");
    const auto cards = World::FindAll<UICardController>();
    ASSERT_EQ(cards.size(), 2u);
    const UICardController& neighbour = *cards[1];
    UICardController& card = *cards[0];
    card.CurrentState()->StateOnClick(true);
    // After 0.9 seconds the cards still shake; after 1.5 in all, both are turned.
    Seconds(0.9f);
    EXPECT_LT(card.Transform().Forward().z, 0);
    EXPECT_LT(neighbour.Transform().Forward().z, 0);
    Seconds(0.6f);
    EXPECT_GT(card.Transform().Forward().z, 0.99f);
    EXPECT_GT(neighbour.Transform().Forward().z, 0.99f);
    // The neighbour turned over along with its page, without a click of its own, and keeps its
    // count above zero.
    EXPECT_GT(neighbour.CardAsset()->GetAddToHandCount(), 0);
    EXPECT_TRUE(card.IsIn<CardGalleryFocusState>());

    card.CurrentState()->StateOnClick(true);
    EXPECT_TRUE(card.IsIn<CardGalleryIdleState>());
}

TEST_F(Gallery, ATabOpensAtTheFirstNewCardOrElseTheFirstKnownOne) {
    // Builds the pages afresh each time, so that the answer follows the counts as they are now.
    const auto opens = [] {
        const auto [page, slot] = CardPages::ByType(5).PlaceToOpen(CardCategory::Item);
        return std::pair(page, slot);
    };
    const CardPages pages = CardPages::ByType(5);
    EXPECT_EQ(opens(), std::pair(0, 0));
    pages.CardAt(2, 3)->IncrementAddToHandCount();
    EXPECT_EQ(opens(), std::pair(2, 3));
    pages.CardAt(2, 3)->RevealCardInGallery();
    pages.CardAt(3, 1)->IncrementAddToHandCount();
    // A new card wins over a known one even if it lies further back. Once both are known, the
    // earlier place, page 2 slot 3, is chosen again.
    EXPECT_EQ(opens(), std::pair(3, 1));
    pages.CardAt(3, 1)->RevealCardInGallery();
    EXPECT_EQ(opens(), std::pair(2, 3));
}

TEST_F(Gallery, TheArrowsShowWhichWayTheOpenTabsNewCardsLie) {
    // Page 1, slot 0 is the 13th card, so the only new one lies on the tab's second page.
    CardPages::ByType(12).CardAt(1, 0)->IncrementAddToHandCount();
    Open("CardGalleryState");
    // The gallery opened at the new card, so one step back leads to the first page, from where the
    // card lies ahead.
    World::Find<CardGalleryState>()->PreviousButton->Clicked.Raise();
    Seconds(1);
    const auto& gallery = *World::Find<CardGalleryState>();
    const auto shown = [&] {
        return std::pair(gallery.NewBefore->ActiveSelf(), gallery.NewAfter->ActiveSelf());
    };
    EXPECT_EQ(shown(), std::pair(false, true));
    EXPECT_TRUE(gallery.ContentsLabel->Text().ends_with("are on other pages."));
    gallery.NextButton->Clicked.Raise();
    Seconds(1);
    EXPECT_EQ(shown(), std::pair(false, false));
    EXPECT_TRUE(gallery.ContentsLabel->Text().starts_with("Every card"));
    gallery.NextButton->Clicked.Raise();
    EXPECT_EQ(shown(), std::pair(false, false)) << "it is another tab's";
}

TEST_F(Gallery, TheDeckBuilderOnlyBrowsesWhileNoDecksAreBuilt) {
    // Having a deck must not be enough to bring up the buttons for adding and removing. The test
    // below sets IsFrontEndDeckBuilder for that.
    PlayerDeckBuilder::Instance().GetDeck("A");
    Open("DeckBuilderState");
    EXPECT_EQ(World::FindAll<CardGalleryHeaderItem>().size(), 6u);
    EXPECT_TRUE(Tab(CardCategory::Item).Button->Value());
    EXPECT_TRUE(World::FindAll<DeckBuilderSlotModifier>().empty());
}

TEST_F(Gallery, ADeckTakesCardsUpToTheirOwnLimitAndTheHerosForTheirSymbol) {
    PlayerDeck& deck = PlayerDeckBuilder::Instance().GetDeck("A");
    EXPECT_EQ(&PlayerDeckBuilder::Instance().GetDeck("A"), &deck);
    // Has to be set before the screen opens.
    PlayerDeckBuilder::Instance().IsFrontEndDeckBuilder = true;
    Open("DeckBuilderState");
    const auto counters = World::FindAll<DeckBuilderSlotModifier>();
    ASSERT_FALSE(counters.empty());
    counters[0]->ButtonAdd->Clicked.Raise();
    EXPECT_EQ(deck.Count(), 0) << "without a hero no symbol is allowed";

    constexpr int limit = 5;
    HeroAsset& hero = *GameDatabase::Instance()->GetAssets<HeroAsset>()[0];
    // Changes the hero in the game's own database, so the screen works with this limit.
    hero.DeckConfig.Sword = limit;
    deck.HeroId = hero.AssetId();
    // Clicks far more often than allowed, so that only the limits can stop the deck at 5: the
    // hero's for the symbol and each card's own number of copies.
    for (int i = 0; i < 9; ++i)
        for (const auto* counter : counters) counter->ButtonAdd->Clicked.Raise();
    EXPECT_EQ(deck.Count(), limit);
    for (const auto& [card, count] : deck.CardAssets()) EXPECT_LE(count, card->CardData()->PlayerDeckCount());
    EXPECT_EQ(Tab(CardCategory::Sword).SectionUnlockTotalsLabel->Text(), "5/5");

    Tab(CardCategory::PlayerDeck).Button->SetValue(true);
    Tab(CardCategory::PlayerDeck).Button->Clicked.Raise();
    Seconds(2);
    // Several copies of a card share one place, so different cards are counted here, not copies.
    EXPECT_EQ(World::FindAll<UICardController>().size(), deck.CardAssets().size());
    // The counters are searched again in every round, because the ones found earlier belong to the
    // other tab and cards leave the deck as they are removed.
    for (int i = 0; i < 9; ++i)
        for (const auto* counter : World::FindAll<DeckBuilderSlotModifier>())
            counter->ButtonRemove->Clicked.Raise();
    EXPECT_TRUE(deck.CardAssets().empty());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
