#pragma once

#include "assets/economy/StoreAssets.h"
#include "common/core/Currencies.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

using QuorvelEngine::StoreItemAsset;

// One price of one entry. There is none while FinalPrice is 0.
struct PriceData {
    float InitialPrice = 0;
    int Discount = 0;  // percent
    float FinalPrice = 0;
    const Common::Currency* Currency = nullptr;  // null for the game's own

    bool IsPresent() const { return FinalPrice > 0; }
};

// An entry of the loaded store. Each load makes new ones: find a selection again by its asset.
struct StoreItem {
    StoreItem(const Inventory& inventory, const StoreItemAsset& asset)
        : Asset(&asset), Config(asset.Config), _inventory(&inventory) {}

    const StoreItemAsset* Asset;
    QuorvelEngine::StoreItemConfig Config;
    std::string StoreId;  // the back-end's store that has its prices: the main one or a sale's
    PriceData PriceLocalized, PriceVirtualUSD, PriceHardCurrency, PriceSoftCurrency;
    int DropsRemaining = 0;

    bool OwnsItem(Inventory::OwnsItemReason reason = Inventory::OwnsItemReason::Any) const {
        return _inventory->OwnsItem(Asset->InventoryItemAsset(), reason);
    }
    bool IsAvailableForFree() const { return Asset->IsFreeInventoryItem(); }
    bool IsPurchasable() const { return !Asset->IsUniquePurchasable || !OwnsItem(); }
    bool IsPricedRealMoney() const { return PriceLocalized.IsPresent(); }
    bool IsPricedHardCurrency() const { return PriceHardCurrency.IsPresent(); }
    bool IsPricedSoftCurrency() const { return PriceSoftCurrency.IsPresent(); }
    bool IsVisible() const {
        return IsPricedRealMoney() || IsPricedHardCurrency() || IsPricedSoftCurrency() ||
               IsAvailableForFree();
    }
    float FinalPrice() const { return IsAvailableForFree() ? 0 : PriceLocalized.FinalPrice; }

    // For real money.
    static std::string FormatPrice(float price, const Common::Currency* currency, bool showCurrencyCode);

private:
    const Inventory* _inventory;
};

using StoreItemPtr = std::shared_ptr<StoreItem>;

enum class StoreOrder { General, BySize, Featured };

void SortStoreItems(std::vector<StoreItemPtr>& items, StoreOrder order);

}  // namespace Veskaran::VantleCommon
