#pragma once

#include "services/inventory/InventoryCommon.h"

namespace Veskaran::VantleCommon {

class InventoryGeneric;

// Grants from the authored records, with a daily limit that the device keeps.
class ItemGranterGeneric : public ItemGranter {
public:
    explicit ItemGranterGeneric(InventoryGeneric& inventory) : _inventory(inventory) {}

    bool AddItem(const InventoryAsset& asset, int amount, ItemAction onItem) override;
    void GrantDrop(const InventoryAsset& asset, ItemAction onReward) override;
    void UnlockItem(const InventoryAsset& asset, bool showRewardPopup, ItemAction onReward,
                    PlainAction onFailed) override;

private:
    InventoryGeneric& _inventory;
    uint64_t _itemInstanceId = 0;
};

// An inventory that is kept on the device.
class InventoryGeneric : public InventoryCommon {
public:
    void Initialize(Catalog& catalog) override;
    VantleCommon::ItemGranter& ItemGranter() override { return _granter; }
    bool RemoveItem(InventoryItemPtr item) override;
    void GrantMissingRewards() override;

    void SaveInventory();
    // Draws by weight until it has something else than a generator; null when nothing is left to draw.
    const InventoryAsset* GetItemFromGenerator(const InventoryAsset* generator) const;

protected:
    bool DoExchangeItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                         const InventoryItems& consume) override;

private:
    void LoadInventory();

    ItemGranterGeneric _granter{*this};
};

// Plays both sides of a trade.
class InventoryGenericDebug : public InventoryGeneric {
public:
    bool TradeItem(InventoryItemPtr give, InventoryItemPtr receive, ItemAction onItem) override;
};

}  // namespace Veskaran::VantleCommon
