#pragma once

#include "client/frontend/gallery/CardGalleryState.h"

namespace Veskaran::QuorvelVantle {

class ChooseHeroIcon;
class ChooseHeroPowerDetailsPanel;
class UISideScrollingList;

// The gallery as a workbench: the cards that a deck may hold, by symbol, and last those that it does hold.
// While the front end builds no decks, it is in browse mode and does as the gallery does.
class DeckBuilderState : public CardGalleryState {
public:
    Vantle::WeakReference<UISideScrollingList> DeckSelectorList;
    Vantle::WeakReference<Vantle::UIText> DeckBuilderInfo;
    Vantle::WeakReference<ChooseHeroIcon> DeckBuilderPortrait;
    Vantle::WeakReference<ChooseHeroPowerDetailsPanel> DeckBuilderHeroPower;
    Vantle::Color CompleteColor, TooSmallColor;

    void StateAwake() override;

protected:
    bool IsDeckBuilder() const override;
    PlayerDeck* CurrentDeck() const override;
    CardPages SetupCards() override;
    void UpdateCardTypeButtonLabel(const CardGalleryHeaderItem& tab) const override;
    void LoadCategory(CardCategory category, PageTransitionType transitionType) override;

private:
    CardPages::Cards ChosenCards() const;
    void ShowHero() const;
    void UpdateActiveDeck(PageTransitionType transitionType);
    void OnDeckSelectorChangedLeft() { UpdateActiveDeck(PageTransitionType::FlyRight); }
    void OnDeckSelectorChangedRight() { UpdateActiveDeck(PageTransitionType::FlyLeft); }
    void OnSymbolAdd(QuorvelEngine::DiceSymbol symbol) { Answer(symbol, 1.4f); }
    void OnSymbolRemove(QuorvelEngine::DiceSymbol symbol) { Answer(symbol, 0.6f); }
    void Answer(QuorvelEngine::DiceSymbol symbol, float pulse) const;

    SAVED_RECORD(DeckBuilderState)
};

}  // namespace Veskaran::QuorvelVantle
