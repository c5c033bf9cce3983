#include "client/hud/victory/barrels/GiftBarrelController.h"
#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"
#include "client/hud/victory/barrels/GiftBarrelPlayerController.h"
#include "client/hud/victory/barrels/GiftBarrelStudy.h"
#include "client/shop/notifications/FrontendInventoryCameraController.h"
#include "client/shop/notifications/InventoryCoin.h"
#include "client/shop/notifications/UnlockItemNotification.h"
#include "client/shop/notifications/UnlockNotificationState.h"
#include "client/shop/unlocks/Beckoning.h"
#include "client/shop/unlocks/UIRewardTracker.h"
#include "client/shop/unlocks/UIUnlockablesButton.h"
#include "client/shop/unlocks/UnlockablePanel.h"
#include "client/shop/unlocks/UnlocksState.h"

namespace Veskaran::QuorvelVantle {

void RegisterRewardComponents() {
    Vantle::RegisterComponents<InventoryCoin, FrontendInventoryCameraController, UnlockChestKeyNotification,
                               UnlockCoinFlipNotification, UnlockItemNotification, UnlockNotificationState>();
    Vantle::RegisterComponents<Beckoning, UIRewardTracker, UIUnlockablesButton, UnlockablePanel,
                               UnlocksState>();
    Vantle::RegisterComponents<GiftBarrelController, GiftBarrelOpenButtonController,
                               GiftBarrelOpenedPortraitController, GiftBarrelPlayerController,
                               GiftBarrelRewardItemController, GiftBarrelStudy>();
}

}  // namespace Veskaran::QuorvelVantle
