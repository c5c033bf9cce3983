#include "client/hud/tooltips/CardPopupURLController.h"

#include "client/hud/cards/UICardController.h"
#include "client/ui/UIPrologueElement.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

Vantle::SceneObject* CardPopupURLController::CreateCard(std::string_view url) {
    UICardController* card = UICardController::CreateFromURL(url, nullptr);
    if (!card) return nullptr;
    card->SetToolTipsEnabled(false);
    card->SetEnabled(false);
    UIPrologueElement::Name(card->SceneObject(), "POPUP_CARD");  // no note covers it
    return &card->SceneObject();
}

Vantle::Vector2 CardPopupURLController::CardSize() const {
    return Card()->Component<UICardController>()->CardBack->Size();
}

}  // namespace Veskaran::QuorvelVantle
