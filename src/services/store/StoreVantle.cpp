/*
 * Offers the catalogue's paid items to the phone's shop and puts the prices it answers with on the
 * store's items. Initialize sends the list from ProductsToRegister; the answer comes by callback,
 * and OnInitialized keeps it in _products before it starts the load. LoadPlatform reads that list
 * through GetProducts, and SetLocalizedPrice matches each available product to an item by its
 * inventory asset id.
 */
#include "services/store/StoreVantle.h"

#include "common/logging/Log.h"

namespace Veskaran::VantleCommon {

void StoreVantle::Initialize(Catalog& catalog, Inventory& inventory) {
    StorePlayFab::Initialize(catalog, inventory);
    if (!PurchasingService::Current) return;
    // The shop may answer after this store is gone, so the callbacks hold it weakly and test it
    // before use.
    const Vantle::WeakReference<StoreVantle> store(this);
    try {
        PurchasingService::Current->Initialize(
            ProductsToRegister(),
            [store](const PurchasingService::Products& products) {
                if (store.Target()) store->OnInitialized(products);
            },
            [store](const std::string& reason) {
                if (store.Target()) store->OnInitializeFailed(reason);
            });
    } catch (const PurchasingService::AccessDenied& error) {
        Log::Warn(LogTag::Store, "Failed to init vantle purchasing:\n{0}", error.what());
    }
}

PurchasingService::Products StoreVantle::ProductsToRegister() const {
    PurchasingService::Products products;
    for (const StoreItemAsset* entry : _allStoreAssets) {
        const InventoryAsset& sold = *entry->InventoryItemAsset();
        if (sold.PriceUSD.FinalPriceOrDefault() > 0 && !entry->IsFreeInventoryItem())
            products.push_back({sold.AssetIdString(), sold.IsConsumable});
    }
    return products;
}

void StoreVantle::OnInitialized(const PurchasingService::Products& products) {
    // Kept before the routine starts, because LoadPlatform takes its prices from here.
    _products = products;
    StartRoutine(LoadCoroutine());
}

void StoreVantle::OnInitializeFailed(const std::string& reason) {
    _products.reset();
    Log::Error(LogTag::Store, "IAP initialization failed: {0}", reason);
}

PurchasingService::Products StoreVantle::GetProducts() const {
    // Before an answer, or after a failed one, this warns and gives an empty list, so LoadPlatform
    // sets no prices yet still calls onLoad.
    Log::CheckWarn(LogTag::Store, _products.has_value(), "IAP Controller still not set");
    return _products.value_or(PurchasingService::Products());
}

void StoreVantle::LoadPlatform(PlainAction onLoad, PlainAction) {
    ClearInventoryPriceData();
    for (const PurchasingService::Product& product : GetProducts())
        if (product.IsAvailableToPurchase) SetLocalizedPrice(product);
    onLoad();
}

void StoreVantle::SetLocalizedPrice(const PurchasingService::Product& product) const {
    const StoreItemPtr item = FindItemByInventoryAssetId(product.Id);
    if (!item)
        Log::Warn(LogTag::Store, "LoadPlatform: Could not find item: {0}", product.Id);
    else if (!item->PriceVirtualUSD.IsPresent())
        Log::Warn(LogTag::Store,
                  "LoadPlatform: Not adding store pricing data for item because it has no USD price in "
                  "catalog: {0}",
                  product.Id);
    else
        item->PriceLocalized = {.FinalPrice = product.LocalizedPrice,
                                .Currency = &Common::Currencies::GetCurrencyByCode(product.IsoCurrencyCode)};
}

}  // namespace Veskaran::VantleCommon
