#include "client/hud/tooltips/CardPopupURLController.h"

#include "client/hud/cards/UICardController.h"
#include "client/hud/tooltips/CardTerms.h"
#include "client/ui/UIPrologueElement.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/layout/UITable.h"

namespace Veskaran::QuorvelVantle {

Vantle::SceneObject* CardPopupURLController::CreateCard(std::string_view url) {
    UICardController* card = UICardController::CreateFromURL(url, nullptr);
    if (!card) return nullptr;
    card->SetEnabled(false);
    UIPrologueElement::Name(card->SceneObject(), "POPUP_CARD");  // no note covers it
    _terms = ExplainTerms(*card);
    return &card->SceneObject();
}

Vantle::Vector2 CardPopupURLController::CardSize() const {
    return Card()->Component<UICardController>()->CardBack->Size();
}

// The explained words stand on the side of the card that is away from the link.
void CardPopupURLController::OnUpdate() {
    PopupURLController::OnUpdate();
    if (!Card() || !_terms) return;
    const float away = Card()->Transform().LocalPosition().x - PointedPlace().x;
    PlaceTerms(*_terms, *Card()->Component<UICardController>(), away < 0);
}

}  // namespace Veskaran::QuorvelVantle
