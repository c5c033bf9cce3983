/*
 * Registers the component types of the store's screen with the engine in a single call.
 */
#include "client/shop/store/StoreButton.h"
#include "client/shop/store/StoreCategoryController.h"
#include "client/shop/store/StoreChatMessageController.h"
#include "client/shop/store/StoreGridController.h"
#include "client/shop/store/StoreGridItem.h"
#include "client/shop/store/StoreItemInfoController.h"
#include "client/shop/store/StoreItemPreview.h"
#include "client/shop/store/StorePanel.h"

namespace Veskaran::QuorvelVantle {

void RegisterStoreComponents() {
    // A new component needs its type in this list and its header above. StoreGridItemOverlay has
    // no include of its own because StoreGridItem.h declares it too.
    Vantle::RegisterComponents<StoreButton, StoreCategory, StoreCategoryController,
                               StoreChatMessageController, StoreGridController, StoreGridItem,
                               StoreGridItemOverlay, StoreItemInfoController, StoreItemPreview, StorePanel,
                               StorePurchaseButton>();
}

}  // namespace Veskaran::QuorvelVantle
