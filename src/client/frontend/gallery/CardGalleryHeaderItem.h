#pragma once

#include "client/frontend/gallery/CardPages.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The tab of a category, in the gallery and in the deck builder.
class CardGalleryHeaderItem : public Vantle::SceneBehaviour {
public:
    CardCategory Type = CardCategory::Invalid;
    Vantle::WeakReference<Vantle::UIToggle> Button;
    Vantle::WeakReference<Vantle::UISprite> IconSprite;
    Vantle::WeakReference<Vantle::UIText> SectionUnlockTotalsLabel;
    Vantle::WeakReference<Vantle::SceneObject> NewCardsSprite;

    // Shows how many of these cards the player has had in hand, and whether one of them waits to be revealed.
    void ShowUnlockCount(std::span<const QuorvelEngine::CardAsset* const> cards) const;
    // The icon jumps to this scale and springs back.
    void Pulse(float scale) const;

    SAVED_RECORD(CardGalleryHeaderItem)
};

// The tabs that only the deck builder has: one for each symbol, and that of the deck.
class DeckBuilderHeaderItem : public CardGalleryHeaderItem {};

}  // namespace Veskaran::QuorvelVantle
