#pragma once

#include "services/store/Store.h"

namespace Veskaran::VantleCommon {

// The common part of all real stores: which entries there are, which of them are offered and new, and the
// checks before a purchase.
class StoreCommon : public Store {
public:
    void Initialize(Catalog& catalog, Inventory& inventory) override;
    bool StoreAvailable() const override { return true; }

    StoreItemPtr FindItemByInventoryAsset(const InventoryAsset* asset) const override;
    const StoreItemAsset* FindAssetByInventoryAssetId(std::string_view id) const;
    bool OwnsItem(const StoreItem& item, Inventory::OwnsItemReason reason) const override;
    bool HasUseFor(const StoreItem& item) const override;

    bool HasNewItems() const override { return _hasNewItems; }
    void SaveSeenItems() override;

    void PurchaseItemWithHardCurrency(StoreItemPtr item) override { Purchase(item, CurrencyType::Shards); }
    void PurchaseItemWithSoftCurrency(StoreItemPtr item) override { Purchase(item, CurrencyType::Royals); }

protected:
    // After the checks, in Shards or Royals.
    virtual void PurchaseItemInternal(StoreItemPtr item, CurrencyType currency) {
        Events::PurchaseFailed.Raise(item, currency);
    }
    void RefreshInventoryAvailability();
    void ClearInventoryPriceData() const;

    Vantle::WeakReference<Catalog> _catalog;
    Vantle::WeakReference<Inventory> _inventory;
    std::vector<const StoreItemAsset*> _allStoreAssets;  // each sells another inventory item
    StoreItems _allInventoryItems;                       // of the last load

private:
    void AddStoreAsset(const StoreItemAsset& asset);
    // Looks up the claims that are left of a free entry too.
    bool RefreshAvailability(StoreItem& item);
    void OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status);
    void Purchase(StoreItemPtr item, CurrencyType currency);

    std::vector<QuorvelEngine::GameDatabaseAssetId> _seenItems;
    bool _hasNewItems = false;
};

class StorePS4 : public StoreCommon {
public:
    bool StoreAvailable() const override { return false; }
};

}  // namespace Veskaran::VantleCommon
