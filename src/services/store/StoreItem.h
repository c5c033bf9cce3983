#pragma once

#include "assets/economy/StoreAssets.h"
#include "common/core/Currencies.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

using QuorvelEngine::StoreItemAsset;
class Store;

ENUM(PurchaseableContentType, int, InventoryItem = 2, Unknown)

// One price of one entry. There is none while FinalPrice is 0.
struct PriceData {
    float InitialPrice = 0;
    int Discount = 0;  // percent
    float FinalPrice = 0;
    const Common::Currency* Currency = nullptr;  // null for the game's own

    bool IsPresent() const { return FinalPrice > 0; }
    std::string ToString() const;
};

// An entry of the loaded store. Each load makes new ones: find a selection again by its asset.
struct StoreItem {
    StoreItem(const VantleCommon::Store& store, const StoreItemAsset& asset)
        : Store(&store), Asset(&asset), Config(asset.Config) {}

    const VantleCommon::Store* Store;
    const StoreItemAsset* Asset;
    QuorvelEngine::StoreItemConfig Config;
    std::string StoreId;  // the back-end's store that has its prices: the main one or a sale's
    PriceData PriceLocalized, PriceVirtualUSD, PriceHardCurrency, PriceSoftCurrency;
    int DropsRemaining = 0;

    bool OwnsItem(Inventory::OwnsItemReason reason = Inventory::OwnsItemReason::Any) const;
    bool IsAvailableForFree() const { return Asset->IsFreeInventoryItem(); }
    bool IsUniquePurchasable() const;
    bool IsPurchasable() const;
    bool IsPricedRealMoney() const { return PriceLocalized.IsPresent(); }
    bool IsPricedHardCurrency() const { return PriceHardCurrency.IsPresent(); }
    bool IsPricedSoftCurrency() const { return PriceSoftCurrency.IsPresent(); }
    bool IsVisible() const {
        return IsPricedRealMoney() || IsPricedHardCurrency() || IsPricedSoftCurrency() ||
               IsAvailableForFree();
    }
    // For real money.
    float InitialPrice() const { return PriceLocalized.InitialPrice; }
    float FinalPrice() const { return IsAvailableForFree() ? 0 : PriceLocalized.FinalPrice; }
    int Discount() const { return PriceLocalized.Discount; }
    const Common::Currency* Currency() const { return PriceLocalized.Currency; }
    std::string LocalizedDescription() const { return Asset->LocalizedDescription(); }
    std::string ToString() const { return Asset->AssetIdString(); }

    VantleCommon::PurchaseableContentType PurchaseableContentType() const;

    // For real money.
    static std::string FormatPrice(float price, const Common::Currency* currency, bool showCurrencyCode);
};

using StoreItemPtr = std::shared_ptr<StoreItem>;

using StoreItems = std::vector<StoreItemPtr>;

// The order of the grid. It reads the clock once, so that no sale ends in the middle of a sort.
class StoreItemComparer {
public:
    virtual ~StoreItemComparer() = default;

    // Negative when the first comes first.
    virtual int Compare(const StoreItem& x, const StoreItem& y) const;
    void Sort(StoreItems& items) const;

private:
    std::chrono::sys_seconds _now = UtcTime::Now().TimePoint();
};

// Larger cells first.
class StoreItemSizeComparer : public StoreItemComparer {
public:
    int Compare(const StoreItem& x, const StoreItem& y) const override;
};

// Larger cells of the featured page first, then what isn't owned.
class StoreItemFeaturedComparer : public StoreItemComparer {
public:
    int Compare(const StoreItem& x, const StoreItem& y) const override;
};

}  // namespace Veskaran::VantleCommon
