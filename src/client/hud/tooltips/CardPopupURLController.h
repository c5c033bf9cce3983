#pragma once

#include "client/hud/tooltips/PopupURLControllers.h"

namespace Veskaran::QuorvelVantle {

// A card's name shows the card.
class CardPopupURLController : public PopupURLController {
public:
    std::string_view URLPrefix() const override { return Links::CardScheme; }

protected:
    Vantle::SceneObject* CreateCard(std::string_view url) override;
    Vantle::Vector2 CardSize() const override;
};

}  // namespace Veskaran::QuorvelVantle
