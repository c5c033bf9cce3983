#include "services/store/StoreVantle.h"

#include <algorithm>

#include "data/GameDatabase.h"

namespace Veskaran::VantleCommon {

using Product = PurchasingService::Product;

void StoreVantle::Initialize(Catalog& catalog, Inventory& inventory) {
    StorePlayFab::Initialize(catalog, inventory);
    if (!PurchasingService::Current) return;
    std::vector<Product> products;
    for (const StoreItemAsset* entry : QuorvelEngine::GameDatabase::Instance()->GetAssets<StoreItemAsset>()) {
        const InventoryAsset* sold = entry->InventoryItemAsset();
        if (sold && sold->PriceUSD.FinalPriceOrDefault() > 0 && !entry->IsFreeInventoryItem())
            products.push_back({sold->AssetIdString(), sold->IsConsumable});
    }
    const Vantle::WeakReference<StoreVantle> store(this);
    PurchasingService::Current->Initialize(products, [store](const std::vector<Product>& priced) {
        if (!store.Target()) return;
        store->_products = priced;
        store->StartRoutine(store->LoadCoroutine());
    });
}

void StoreVantle::LoadPlatform(StoreItem& item) const {
    item.PriceLocalized = {};
    const auto product =
        std::ranges::find(_products, item.Asset->InventoryItemAsset()->AssetName(), &Product::Id);
    if (product == _products.end() || !product->IsAvailableToPurchase || !item.PriceVirtualUSD.IsPresent())
        return;
    // The shop knows only what is paid now, so the discount is that of the price in dollars.
    const int discount = std::min(item.PriceVirtualUSD.Discount, 99);
    item.PriceLocalized = {product->LocalizedPrice * 100 / float(100 - discount), discount,
                           product->LocalizedPrice,
                           &Common::Currencies::GetCurrencyByCode(product->IsoCurrencyCode)};
}

}  // namespace Veskaran::VantleCommon
