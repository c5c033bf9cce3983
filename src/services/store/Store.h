#pragma once

#include "services/store/StoreItem.h"

namespace Veskaran::VantleCommon {

// What is on offer to the player, and the buying of it. This one, without a back-end, offers nothing.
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

    virtual void Initialize(Catalog& catalog, Inventory& inventory);
    virtual Vantle::Routine LoadCoroutine();
    virtual bool StoreAvailable() const { return false; }
    virtual bool StoreAvailableAndHasItems() const { return StoreAvailable() && !_availableItems.empty(); }
    virtual bool SupportsRealMoney() const { return false; }
    virtual bool SupportsVirtualCurrency() const { return false; }
    bool IsLoaded() const { return _isLoaded; }
    float LastLoadTime() const { return _lastLoadTime; }

    // Timed offers are among them whether they run or not: ask IsOfferAvailable.
    const std::vector<StoreItemPtr>& AvailableItems() const { return _availableItems; }
    const std::vector<StoreItemPtr>& AllUnreleasedItems() const { return _allUnreleasedItems; }
    StoreItemPtr FindItemByInventoryAsset(const InventoryAsset* asset) const;
    StoreItemPtr FindItemByInventoryAssetId(std::string_view id) const {
        return FindItemByInventoryAsset(FindInventoryAsset(id));
    }
    bool HasNewItems() const { return _hasNewItems; }
    bool HasDiscountedItems() const;
    bool HasUnpurchasedItems() const;
    void SaveSeenItems();

    // In Shards or Royals.
    void PurchaseItem(StoreItemPtr item, CurrencyType currency);

    // Whether it was asked for; only then does one of the two follow.
    virtual bool TriggerOffer(const StoreItemAsset*, std::function<void(const StoreOffer&)> /*onDone*/,
                              PlainAction /*onFailed*/) {
        return false;
    }
    virtual std::optional<StoreOffer> GetOffer(const StoreItemAsset&) const { return std::nullopt; }
    bool IsOfferAvailable(const StoreItemAsset& asset) const;

protected:
    virtual void PurchaseItemInternal(StoreItemPtr item, CurrencyType currency) {
        Events::PurchaseFailed.Raise(item, currency);
    }
    void OnItemsLoaded(std::vector<StoreItemPtr> items);

    Vantle::WeakReference<Catalog> _catalog;
    Vantle::WeakReference<Inventory> _inventory;

private:
    bool RefreshAvailability(StoreItem& item);
    void OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status);

    std::vector<StoreItemPtr> _allInventoryItems;
    std::vector<StoreItemPtr> _availableItems;
    std::vector<StoreItemPtr> _allUnreleasedItems;
    std::vector<QuorvelEngine::GameDatabaseAssetId> _seenItems;
    bool _hasNewItems = false;
    bool _isLoaded = false;
    float _lastLoadTime = 0;
};

class StoreDefault : public Store {};
class StorePS4 : public Store {};

}  // namespace Veskaran::VantleCommon
