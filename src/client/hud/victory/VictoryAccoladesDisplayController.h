#pragma once

#include "client/fx/TweenConfig.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// A clan's tapestry, on which the titles that a player has earned appear one after another.
class VictoryAccoladesDisplayController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIPanel> Panel;
    std::vector<Vantle::WeakReference<UILabel>> AccoladeLabels;
    Vantle::WeakReference<Vantle::UISprite> ClanFlagSprite;
    TweenConfig FadeInConfig{0.2f};

    void ConfigureAccoladesForDisplay(const QuorvelEngine::Player& player);
    Vantle::Tween PreparePresentationTween();

protected:
    void OnWake() override;

private:
    size_t _accoladesToShow = 0;

    SAVED_RECORD(VictoryAccoladesDisplayController)
};

}  // namespace Veskaran::QuorvelVantle
