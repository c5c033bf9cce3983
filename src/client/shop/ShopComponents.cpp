#include "client/shop/ShopComponents.h"

#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/items/UI3DItemPreview.h"
#include "client/shop/RewardComponents.h"
#include "client/shop/inventory/InventoryComponents.h"
#include "client/shop/store/StoreComponents.h"

namespace Veskaran::QuorvelVantle {

void RegisterShopComponents() {
    Vantle::RegisterComponents<UI3DItemPreview, UIVirtualCurrencyController>();
    RegisterInventoryComponents();
    RegisterRewardComponents();
    RegisterStoreComponents();
}

}  // namespace Veskaran::QuorvelVantle
