#include "client/hud/notices/banners/FallNotice.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/notices/banners/PlayerIdPanel.h"
#include "client/hud/notices/comms/CommEntryController.h"
#include "client/hud/notices/comms/CommsController.h"
#include "client/hud/notices/icons/CoinFlipIconTweenController.h"
#include "client/hud/notices/icons/HeroEncounteringPerilTweenController.h"
#include "client/hud/notices/icons/IconController.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/hud/notices/prestige/PrestigeLeader.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/notices/turn/DayNightDial.h"
#include "client/hud/notices/turn/LoadingWait.h"
#include "client/hud/notices/turn/SilenceWait.h"
#include "client/hud/notices/turn/StartTurnScrollController.h"
#include "client/hud/notices/turn/TurnOrder.h"
#include "client/hud/notices/turn/TurnWarning.h"
#include "client/hud/notices/turn/UITurnTakerPortrait.h"
#include "client/hud/notices/turn/WaitingSign.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/hud/notices/widgets/MobileResizers.h"
#include "client/hud/notices/widgets/StatChangeEffects.h"
#include "client/hud/notices/widgets/UIStepRefusal.h"

namespace Veskaran::QuorvelVantle {

void RegisterNoticeComponents() {
    using Vantle::RegisterComponents;
    RegisterComponents<TurnOrder, TurnPennant, TurnWarning, UITurnTakerPortrait, DayNightDial,
                       StartTurnScrollController>();
    RegisterComponents<WaitingSign, LoadingWait, SilenceWait, BoardCover, PassingHint, UIBesideDrawnCard,
                       UIGivesWay, UISaveIcon, UISelectTileControllerIcon, UIStepRefusal,
                       UIStatsChangeParticles, UISpotlightStatLabelTweener, StatMobileResizer,
                       ImageButtonMobileResizer, NextTurnButtonMobile, ShelfTabsMobileResizer>();
    RegisterComponents<IconLayer, UIHidesIcons, IconController, IconDisplayer, StatusItemTweenController,
                       HeroQuestingItemTweenController, ExploreIconTweenController,
                       FickleSwapIconTweenController, HeroEncounteringPerilTweenController>();
    RegisterComponents<PrestigeLeader, DawnNews, PlayerSummaryButton, PrestigeLeaderSlot,
                       PrestigeLeaderSpiritStones, UIBountyBadgeController>();
    RegisterComponents<FallNotice, NotificationsController, PlayerIdDisplay, PlayerIdPanel,
                       DisconnectPanel>();
    RegisterComponents<CommsController, CommEntryController>();
}

}  // namespace Veskaran::QuorvelVantle
