#pragma once

#include "assets/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class DeckBuilderSlotModifier;
class PlayerDeck;
class UICardController;

// The place of one card on a page. Of a card that the player has never held it shows only a faint back,
// unless a deck is being built.
class UICardGallerySlot : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> BackgroundSprite;
    Vantle::WeakReference<Vantle::UIText> SaveGameKeyLabel;
    Vantle::Prefab CardPrefab, DeckModifierPrefab;

    // Without a card it is empty. With a deck it has a counter for the card.
    void CreateCardControllers(const QuorvelEngine::CardAsset* cardAsset, PlayerDeck* deck,
                               bool isDeckBuilder);
    void DestroyCardControllers();
    // Lets the card's picture move.
    void LoadCardAtlases() const;
    bool HasCard() const;
    // As if its card were clicked.
    void Press() const;

private:
    Vantle::WeakReference<UICardController> _cardController;
    Vantle::WeakReference<DeckBuilderSlotModifier> _deckModifier;

    SAVED_RECORD(UICardGallerySlot)
};

}  // namespace Veskaran::QuorvelVantle
