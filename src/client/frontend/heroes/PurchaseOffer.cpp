#include "client/frontend/heroes/PurchaseOffer.h"

#include "assets/economy/UnlockableAsset.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Platform.h"

namespace Veskaran::QuorvelVantle {

bool IsForSale(const QuorvelEngine::Unlockable& asset) {
    const FrontendStore& store = FrontendStore::Get();
    return store.StoreAvailableAndHasItems() && store.IsItemAvailable(asset.InventoryItemAssetId);
}

Vantle::Hold OfferPurchase(const QuorvelEngine::Unlockable& asset, const char* label) {
    if (!IsForSale(asset)) return {};

    const auto onOpenItemStoreSelect = [item = asset.InventoryItemAssetId] {
        FrontendManager::Instance()->ShowStore(item);
        if (!Common::Platform::IsMobilePlatform()) FrontendStore::Get().PurchaseInventoryItem(item);
    };
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    return bar.Keep(bar.AddNavigationItem(label, "InventoryItemStore", nullptr, onOpenItemStoreSelect,
                                          UINavigationItemAlignment::Right));
}

}  // namespace Veskaran::QuorvelVantle
