/*
 * Fills and empties one place on a gallery page. Filling it may stop early, with only the back and
 * the label set, so the other methods test for the card's controller before they use it. Clear the
 * place before filling it again, because filling overwrites the references without destroying what
 * they pointed to.
 */
#include "client/frontend/gallery/UICardGallerySlot.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/frontend/gallery/CardGalleryCardStates.h"
#include "client/frontend/gallery/DeckBuilderSlotModifier.h"
#include "client/hud/cards/UICardController.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UICardGallerySlot, BackgroundSprite, SaveGameKeyLabel, CardPrefab, DeckModifierPrefab)

void UICardGallerySlot::CreateCardControllers(const QuorvelEngine::CardAsset* cardAsset, PlayerDeck* deck,
                                              bool isDeckBuilder) {
    BackgroundSprite->SceneObject().SetActive(cardAsset);
    SaveGameKeyLabel->SetText(cardAsset && !isDeckBuilder ? cardAsset->SaveGameKey() : "");
    if (!cardAsset) return;
    BackgroundSprite->SetSprite(GetCardTypeAsset(cardAsset->CardData()->Type())->CardBackSpriteName);
    // The back and the key label are set by now, so they show even when no card follows. HasCard
    // then stays false and Press does nothing.
    if (!isDeckBuilder && cardAsset->GetAddToHandCount() == 0) return;

    int skin = cardAsset->GetPreferredSkinIndexForLocalPlayer();
    // -1 means that no skin of the card's list is used. Testing for it first keeps a negative
    // number from becoming a huge index.
    if (skin >= 0 && !cardAsset->Skins[size_t(skin)].IsAvailableToLocalPlayer()) skin = -1;
    _cardController = CardPrefab.Create<UICardController>(&Transform());
    _cardController->LoadCard(cardAsset->CardData(), skin, nullptr, false);
    _cardController->ShowParticleEffects(false);
    _cardController->ChangeState<CardGalleryIdleState>();
    if (!deck) return;
    _deckModifier = DeckModifierPrefab.Create<DeckBuilderSlotModifier>(&Transform());
    _deckModifier->SetCard(*deck, *cardAsset);
}

void UICardGallerySlot::DestroyCardControllers() {
    if (_cardController) _cardController->Destroy();
    if (_deckModifier) Vantle::World::Destroy(_deckModifier->SceneObject());
    // With both references cleared, HasCard turns false and a second call finds nothing to
    // destroy.
    _cardController = nullptr;
    _deckModifier = nullptr;
}

void UICardGallerySlot::LoadCardAtlases() const {
    if (_cardController) _cardController->PlayAnimation(UICardController::AnimateFocusedCards());
}

bool UICardGallerySlot::HasCard() const { return bool(_cardController); }

void UICardGallerySlot::Press() const {
    if (_cardController) _cardController->CurrentState()->StateOnClick(true);
}

}  // namespace Veskaran::QuorvelVantle
