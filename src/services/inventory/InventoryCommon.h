#pragma once

#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

// The common part of all inventories: the course of a load, the cache on the device, and the items that
// everybody has.
class InventoryCommon : public Inventory {
public:
    void Initialize(Catalog& catalog) override;
    // Fails, for want of a back-end.
    void Load(PlainAction onFinished = nullptr, PlainAction onFailed = nullptr) override;
    Vantle::Routine LoadCoroutine() override;

    // Tells accounts and servers apart; empty while nobody is signed in.
    static std::string AccountKey();

    // The action, which may be empty, isn't told of an asset that is deleted.
    InventoryItemPtr AddItemEntry(const InventoryAsset& asset, int amount, uint64_t instanceId,
                                  const InventoryAsset* source, const ItemAction& addAction);

    // For developers. A fake is announced like a reward, and lasts until the next load.
    void AddItemFake(std::string_view assetId, int amount);
    void AddItemFake(std::string_view rewardAssetId, std::string_view sourceAssetId, int amount);
    // In the data folder.
    void SaveInventoryFile(const std::string& file) const;
    void LoadInventoryFile(const std::string& file);

protected:
    bool IsLoading() const { return _isLoading; }
    bool IsCatalogLoaded() const;
    void OnLoadComplete();
    void OnLoadFailed();

    // Hands each asset to one of the next two, for a kind of inventory that follows the catalogue's data.
    void CopyCatalogData();
    virtual void CopyCatalogItemData(InventoryAsset&, const CustomItemData&) {}
    virtual void SetDefaultCatalogItemData(InventoryAsset&) {}

    void ForgetOtherAccount();

private:
    void AddFake(const InventoryAsset& asset, const InventoryAsset* source, int amount);
    void AddEntitledItems();
    void AddDefaultItem(const InventoryAsset* asset, int amount);
    void LoadInventoryCache();
    void SaveInventoryCache() const;

    Vantle::WeakReference<Catalog> _catalog;
    bool _isLoading = false;
};

// Holds only cached and default items.
class InventoryDefault : public InventoryCommon {
public:
    VantleCommon::ItemGranter& ItemGranter() override { return _granter; }
    bool IsInventoryMenuSupported() const override { return false; }

private:
    ItemGranterDefault _granter;
};

}  // namespace Veskaran::VantleCommon
