/*
 * Makes the album serve two ends: browsing, which it leaves to the base class, and building a
 * deck, for which it lays out the cards by symbol with the chosen deck behind them. The selector
 * list holds the decks, and its current item decides the hero, the counts and the deck's own
 * pages. Slots report changes through static events, which bring the tabs up to date.
 */
#include "client/frontend/gallery/DeckBuilderState.h"

#include "assets/CreatureAssets.h"
#include "client/frontend/gallery/CardGalleryHeaderItem.h"
#include "client/frontend/gallery/DeckBuilderSlotModifier.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "client/frontend/heroes/ChooseHeroIcon.h"
#include "client/frontend/heroes/ChooseHeroPanels.h"
#include "client/ui/menus/UISideScrollingList.h"
#include "common/text/Format.h"
#include "engine/combat/DiceSymbol.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using Common::Format;
using QuorvelEngine::DiceSymbol;

SAVED_MEMBERS_OF(DeckBuilderState, CardGalleryState, DeckSelectorList, DeckBuilderInfo, DeckBuilderPortrait,
                 DeckBuilderHeroPower, CompleteColor, TooSmallColor)

void DeckBuilderState::StateAwake() {
    using Counter = DeckBuilderSlotModifier;
    CardGalleryState::StateAwake();
    DeckSelectorList->OnSelectPrevious.Add(this, &DeckBuilderState::OnDeckSelectorChangedLeft);
    DeckSelectorList->OnSelectNext.Add(this, &DeckBuilderState::OnDeckSelectorChangedRight);
    // The events belong to the class, so one subscription hears the counters of all slots,
    // whenever they are made.
    for (auto* event : {&Counter::EventAdd, &Counter::EventAddFailed})
        event->Add(this, &DeckBuilderState::OnSymbolAdd);
    for (auto* event : {&Counter::EventRemove, &Counter::EventRemoveFailed})
        event->Add(this, &DeckBuilderState::OnSymbolRemove);
}

bool DeckBuilderState::IsDeckBuilder() const { return PlayerDeckBuilder::Instance().IsFrontEndDeckBuilder; }

PlayerDeck* DeckBuilderState::CurrentDeck() const {
    return IsDeckBuilder() ? DeckSelectorList->GetCurrentItemValue<PlayerDeck*>() : nullptr;
}

CardPages DeckBuilderState::SetupCards() {
    DeckSelectorList->SceneObject().SetActive(IsDeckBuilder());
    DeckBuilderInfo->SceneObject().SetActive(IsDeckBuilder());
    // This runs at each entry, so the items of the last visit go first. The list must be filled
    // before ShowHero and ChosenCards, which ask it for the current deck.
    DeckSelectorList->ClearItems();
    for (const auto& deck : PlayerDeckBuilder::Instance().Decks())
        DeckSelectorList->AddItem(deck->Name(), deck.get());
    DeckSelectorList->SetCurrentIndex(0);
    ShowHero();
    if (!IsDeckBuilder()) return CardGalleryState::SetupCards();
    CardPages pages = CardPages::BySymbol(SlotCount());
    // Added last, so a deck that grows or shrinks doesn't move the pages of the symbols.
    pages.SetCards(CardCategory::PlayerDeck, ChosenCards());
    return pages;
}

CardPages::Cards DeckBuilderState::ChosenCards() const {
    CardPages::Cards cards;
    if (const PlayerDeck* deck = CurrentDeck())
        for (const PlayerDeck::Entry& entry : deck->CardAssets()) cards.push_back(entry.Card);
    return cards;
}

void DeckBuilderState::LoadCategory(CardCategory category, PageTransitionType transitionType) {
    // Adding and removing copies changes the deck but not _pages, so its cards are gathered anew
    // when the tab is opened. It must happen before the base class reckons the page.
    if (category == CardCategory::PlayerDeck) _pages.SetCards(category, ChosenCards());
    CardGalleryState::LoadCategory(category, transitionType);
}

void DeckBuilderState::ShowHero() const {
    const QuorvelEngine::HeroAsset* hero = CurrentDeck() ? CurrentDeck()->HeroAsset() : nullptr;
    // Without a deck or a hero, both panels are hidden and keep their old contents.
    DeckBuilderPortrait->SceneObject().SetActive(hero);
    DeckBuilderHeroPower->SceneObject().SetActive(hero);
    if (!hero) return;
    DeckBuilderPortrait->ConfigureForHero(*hero, hero->GetDefaultSkinAssetId());
    DeckBuilderHeroPower->UpdateHeroPower(*DeckBuilderPortrait);
}

void DeckBuilderState::UpdateActiveDeck(PageTransitionType transitionType) {
    ShowHero();
    // The new deck's cards must be in _pages before the page is loaded. The page number stays the
    // same, so the load has to be forced to make the slots again for the other deck.
    _pages.SetCards(CardCategory::PlayerDeck, ChosenCards());
    UpdateCardTypeUnlockCounts();
    LoadPage(_pageIndex, transitionType, true);
}

void DeckBuilderState::UpdateCardTypeButtonLabel(const CardGalleryHeaderItem& tab) const {
    if (!IsDeckBuilder()) return CardGalleryState::UpdateCardTypeButtonLabel(tab);
    const PlayerDeck* deck = CurrentDeck();
    if (!deck) return;
    Vantle::UIText& label = *tab.SectionUnlockTotalsLabel;
    // A tab with a symbol shows that symbol's cards against its limit and is done. The deck's tab
    // matches no symbol and goes on below.
    for (DiceSymbol symbol : GetValues<DiceSymbol>())
        if (CategoryOf(symbol) == tab.Type)
            return label.SetText(
                Format("{0}/{1}", deck->GetCardSymbolCount(symbol), deck->GetMaxCardSymbol(symbol)));

    // Zero or less means that the deck is large enough. With 3 cards too few, the label takes
    // TooSmallColor and the text announces 3 random cards.
    const int missing = PlayerDeckBuilder::MinCards - deck->Count();
    label.SetText(Format("Deck: {0}/{1}", deck->Count(), PlayerDeckBuilder::MinCards));
    label.SetColor(missing > 0 ? TooSmallColor : CompleteColor);
    DeckBuilderInfo->SetText(
        missing > 0 ? Format("{0} random cards will be added to meet the minimum deck size", missing)
                    : "Deck complete");
}

// The counts are renewed for all tabs, as the deck's total changes along with the symbol's, but
// just the symbol's tab pulses.
void DeckBuilderState::Answer(DiceSymbol symbol, float pulse) const {
    UpdateCardTypeUnlockCounts();
    for (const CardGalleryHeaderItem* tab : _headerItems)
        if (tab->Type == CategoryOf(symbol)) tab->Pulse(pulse);
}

}  // namespace Veskaran::QuorvelVantle
