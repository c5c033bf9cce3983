#include "client/hud/victory/VictoryAccoladesDisplayController.h"

#include "assets/CreatureAssets.h"
#include "client/board/SeatColors.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/text/LetterCase.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(VictoryAccoladesDisplayController, Panel, AccoladeLabels, ClanFlagSprite, FadeInConfig)

void VictoryAccoladesDisplayController::OnWake() {
    Panel->SetAlpha(0);
    ClanFlagSprite->SetAlpha(0);
    for (UILabel* label : AccoladeLabels) label->SetAlpha(0);
}

void VictoryAccoladesDisplayController::ConfigureAccoladesForDisplay(const QuorvelEngine::Player& player) {
    const auto accolades = player.GameplayRecord()->AccoladesListForDisplay();
    _accoladesToShow = std::min(accolades.size(), AccoladeLabels.size());
    for (size_t i = 0; i < _accoladesToShow; i++) {
        AccoladeLabels[i]->SetText(ToLocalizedString(accolades[i], *player.Hero()->HeroConfig()));
        auto& tooltip = *AccoladeLabels[i]->SceneObject().Component<ToolTipHoverController>();
        tooltip.UpdateToolTip("",
                              Common::Format("ACCOLADE_{0}_REASON", Common::ToUpper(NameOf(accolades[i]))));
        tooltip.SetEnabled(true);
        AccoladeLabels[i]->SceneObject().Component<UIControllerSelectionItem>()->SetEnabled(true);
    }
    if (const auto* clan = SeatColorClan(*player.Hero()))
        ClanFlagSprite->SetSprite("victory/tapestry-" + Common::ToLower(clan->AssetName()));
}

Tween VictoryAccoladesDisplayController::PreparePresentationTween() {
    const float duration = FadeInConfig.Duration;
    const Tween flow = Tween::Sequence(this);
    flow.Insert(0, Tween::To(Panel, duration / 2).Alpha(1).Ease(FadeInConfig.EaseType));
    flow.Insert(duration / 2, FadeInConfig.Play(ClanFlagSprite).Alpha(1));
    for (size_t i = 0; i < _accoladesToShow; i++)
        flow.Insert(float(i + 2) * duration, FadeInConfig.Play(AccoladeLabels[i]).Alpha(1));
    return flow;
}

}  // namespace Veskaran::QuorvelVantle
