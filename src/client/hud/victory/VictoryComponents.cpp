#include "client/hud/victory/NativeShare.h"
#include "client/hud/victory/RankBadgeParts.h"
#include "client/hud/victory/UIRankBadge.h"
#include "client/hud/victory/VictoryAccoladesDisplayController.h"
#include "client/hud/victory/VictoryGameState.h"
#include "client/hud/victory/VictoryHeader.h"
#include "client/hud/victory/VictoryMenuCommendationController.h"
#include "client/hud/victory/VictoryMenuController.h"
#include "client/hud/victory/VictoryMenuRankController.h"
#include "client/hud/victory/VictoryShareButton.h"
#include "client/hud/victory/VictorySignetsAmuletsController.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/hud/victory/VictoryStudy.h"

namespace Veskaran::QuorvelVantle {

void RegisterVictoryComponents() {
    Vantle::RegisterComponents<VictoryGameState, VictoryMenuController, VictoryHeader, VictorySlot,
                               VictoryAccoladesDisplayController, VictoryMenuCommendationController>();
    Vantle::RegisterComponents<UIRankBadgeFrame, UIRankBonusTypeIndicator, VictoryMenuRankController,
                               UIRankBadge, VictorySignetsAmuletsController, VictoryShareButton, NativeShare,
                               VictoryStudy>();
}

}  // namespace Veskaran::QuorvelVantle
