#include "client/shop/ShopComponents.h"

#include "client/shop/RewardComponents.h"
#include "client/shop/inventory/InventoryComponents.h"
#include "client/shop/store/StoreComponents.h"
#include "client/shop/widgets/UI3DItemPreview.h"
#include "client/shop/widgets/UIVirtualCurrencyController.h"

namespace Veskaran::QuorvelVantle {

void RegisterShopComponents() {
    Vantle::RegisterComponents<UI3DItemPreview, UIVirtualCurrencyController>();
    RegisterInventoryComponents();
    RegisterRewardComponents();
    RegisterStoreComponents();
}

}  // namespace Veskaran::QuorvelVantle
