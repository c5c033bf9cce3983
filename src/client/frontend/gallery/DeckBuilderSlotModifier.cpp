/*
 * Changes one card's count in the deck that SetCard hands over, which must come before any click.
 * A click changes the deck first, then raises a static event with the card's symbol, so that
 * listeners read the new counts, and last renews its own label and buttons.
 */
#include "client/frontend/gallery/DeckBuilderSlotModifier.h"

#include "assets/CardAssets.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "engine/combat/DiceSymbol.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(DeckBuilderSlotModifier, ButtonAdd, ButtonRemove, CountLabel, RarityLabel)

void DeckBuilderSlotModifier::OnWake() {
    ButtonAdd->Clicked.Add(this, &DeckBuilderSlotModifier::OnClickButtonAdd);
    ButtonRemove->Clicked.Add(this, &DeckBuilderSlotModifier::OnClickButtonRemove);
}

void DeckBuilderSlotModifier::SetCard(PlayerDeck& deck, const CardAsset& cardAsset) {
    _deck = &deck;
    _cardAsset = &cardAsset;
    RarityLabel->SetText("UI_CARD_RARITY_" + Common::ToUpper(NameOf(cardAsset.Rarity())));
    Refresh();
}

int DeckBuilderSlotModifier::Count() const { return _deck->GetCardCount(*_cardAsset); }
int DeckBuilderSlotModifier::MaxAvailable() const { return _cardAsset->CardData()->PlayerDeckCount(); }
DiceSymbol DeckBuilderSlotModifier::Symbol() const { return _cardAsset->CardData()->Symbol(); }

// How many more cards of this symbol the deck takes, whichever cards they are.
int DeckBuilderSlotModifier::RemainForSymbol() const {
    return _deck->GetMaxCardSymbol(Symbol()) - _deck->GetCardSymbolCount(Symbol());
}

void DeckBuilderSlotModifier::OnClickButtonAdd() {
    // Both limits count. With 3 copies available, 1 in the deck and no room left for the symbol,
    // MaxSelectable is min(3, 0 + 1) = 1, so the click fails.
    if (Count() >= MaxSelectable()) return EventAddFailed.Raise(Symbol());
    _deck->SetCardCount(*_cardAsset, Count() + 1);
    EventAdd.Raise(Symbol());
    Refresh();
}

void DeckBuilderSlotModifier::OnClickButtonRemove() {
    if (Count() == 0) return EventRemoveFailed.Raise(Symbol());
    _deck->SetCardCount(*_cardAsset, Count() - 1);
    EventRemove.Raise(Symbol());
    Refresh();
}

void DeckBuilderSlotModifier::Refresh() const {
    // Only the card's own limit hides the button; with the symbol full it stays, and a click
    // raises EventAddFailed.
    ButtonAdd->SceneObject().SetActive(Count() < MaxAvailable());
    ButtonRemove->SceneObject().SetActive(Count() > 0);
    CountLabel->SetText(Common::Format("{0}/{1}", Count(), MaxAvailable()));
}

}  // namespace Veskaran::QuorvelVantle
