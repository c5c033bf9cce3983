#pragma once

#include "common/core/Platform.h"
#include "services/store/StoreItem.h"

namespace Veskaran::VantleCommon {

// The offers to the player, and their purchase. This store offers nothing.
class Store : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(CurrencyType, int, Real, Shards, Royals)

    struct Events {
        inline static Common::WeakEvent<> LoadComplete;
        inline static Common::WeakEvent<> LoadFailed;
        inline static Common::WeakEvent<const InventoryAsset*> DropStatusChanged;
        inline static Common::WeakEvent<> OfferStatusChanged;
        // Each start is followed by exactly one of the other two.
        inline static Common::WeakEvent<const StoreItemPtr&, CurrencyType> PurchaseStart, PurchaseConfirmed,
            PurchaseFailed;
    };

    virtual void Initialize(Catalog&, Inventory&) {}
    // Ends with LoadComplete or LoadFailed.
    virtual Vantle::Routine LoadCoroutine();
    virtual bool IsLoaded() const { return false; }
    virtual double LastLoadTime() const { return 0; }

    virtual bool StoreAvailable() const { return false; }
    virtual bool StoreAvailableAndHasItems() const { return StoreAvailable() && !_availableItems.empty(); }
    virtual Common::ResourcePlatform SupportedPlatform() const { return {}; }
    virtual bool SupportsRealMoney() const { return false; }
    virtual bool SupportsVirtualCurrency() const { return false; }
    // Whether what is sold only once may be bought again.
    virtual bool OverrideUniquePurchasables() const { return false; }

    // Timed offers are among them whether they run or not: ask IsOfferAvailable.
    const StoreItems& AvailableItems() const { return _availableItems; }
    const StoreItems& AllUnreleasedItems() const { return _allUnreleasedItems; }
    virtual StoreItemPtr FindItemByInventoryAsset(const InventoryAsset*) const { return nullptr; }
    StoreItemPtr FindItemByInventoryAssetId(std::string_view id) const {
        return FindItemByInventoryAsset(FindInventoryAsset(id));
    }
    virtual bool OwnsItem(const StoreItem&, Inventory::OwnsItemReason) const { return false; }
    // Whether the player gains anything by buying it.
    virtual bool HasUseFor(const StoreItem&) const { return true; }

    virtual bool HasNewItems() const { return false; }
    bool HasDiscountedItems() const;
    bool HasUnpurchasedItems() const;
    virtual void SaveSeenItems() {}

    virtual void PurchaseItemWithHardCurrency(StoreItemPtr) {}
    virtual void PurchaseItemWithSoftCurrency(StoreItemPtr) {}

    // Returns whether the offer was asked for. Only then is one of the two actions called.
    virtual bool TriggerOffer(const StoreItemAsset*, std::function<void(const StoreOffer&)> /*onDone*/,
                              PlainAction /*onFailed*/) {
        return false;
    }
    virtual std::optional<StoreOffer> GetOffer(const StoreItemAsset&) const { return std::nullopt; }
    bool IsOfferAvailable(const StoreItemAsset& asset) const;

protected:
    StoreItems _availableItems, _allUnreleasedItems;
};

class StoreDefault : public Store {};

}  // namespace Veskaran::VantleCommon
