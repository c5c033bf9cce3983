#pragma once

#include "client/hud/tooltips/PopupURLControllers.h"

namespace Vantle {
class UITable;
}

namespace Veskaran::QuorvelVantle {

// A card's name shows the card. Nobody can point at its underlined words before it is gone, so what they mean
// stands beside it.
class CardPopupURLController : public PopupURLController {
public:
    std::string_view URLPrefix() const override { return Links::CardScheme; }

protected:
    Vantle::SceneObject* CreateCard(std::string_view url) override;
    Vantle::Vector2 CardSize() const override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<Vantle::UITable> _terms;
};

}  // namespace Veskaran::QuorvelVantle
