#include "client/hud/tooltips/ArtistInfoToolTip.h"
#include "client/hud/tooltips/CardPopupURLController.h"
#include "client/hud/tooltips/CreatureStatIconTooltipController.h"
#include "client/hud/tooltips/CreatureToolTips.h"
#include "client/hud/tooltips/HeroToolTipURLController.h"
#include "client/hud/tooltips/KingsDecCard.h"
#include "client/hud/tooltips/PopupURLControllers.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/hud/tooltips/TileToolTip.h"
#include "client/hud/tooltips/TileToolTipURLController.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/hud/tooltips/TouchLinkAdapters.h"
#include "client/hud/tooltips/TurnTakerTabs.h"
#include "client/hud/tooltips/WorldToolTips.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/ui/tooltips/ToolTips.h"

namespace Veskaran::QuorvelVantle {

void RegisterToolTipComponents() {
    Vantle::RegisterComponents<ToolTips, ToolTipController, ToolTipHoverController,
                               CreatureStatIconTooltipController>();
    Vantle::RegisterComponents<MobileStatusFeedLineURLAdapter, MobileToolTipURLAdapter>();
    Vantle::RegisterComponents<ToolTipURLController, SpecialStatusToolTipURLController,
                               GeneralCardToolTipURLController>();
    Vantle::RegisterComponents<HeroToolTipURLController, TileToolTipURLController, CardPopupURLController,
                               KingsDeclarationToolTipURLController>();
    Vantle::RegisterComponents<WorldToolTipController, HeroWorldTooltipController, HeroWorldTooltip>();
    Vantle::RegisterComponents<ToolTip, GenericToolTip, TileToolTip, PortraitToolTip, ArtistInfoToolTip>();
    Vantle::RegisterComponents<CreatureToolTip, HeroToolTip, KingToolTip, KingsGuardToolTip, BaneToolTip>();
    Vantle::RegisterComponents<KingsDecCard, StatLabel, HeroTab, KingTab, InventoryAssetToolTip>();
}

}  // namespace Veskaran::QuorvelVantle
