#pragma once

#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

class InventoryPlayFab;

// Has the back-end decide on drops and unlocks.
class ItemGranterPlayFab : public ItemGranter {
public:
    explicit ItemGranterPlayFab(InventoryPlayFab& inventory) : _inventory(inventory) {}

    bool AddItem(const InventoryAsset&, int, ItemAction) override { return true; }
    void GrantDrop(const InventoryAsset& asset, ItemAction onReward) override {
        UpdateDrop(asset, true, onReward);
    }
    void RefreshDrop(const InventoryAsset& asset) override { UpdateDrop(asset, false, nullptr); }
    const DropStatus* GetDropStatus(const InventoryAsset& asset) const override;
    void UnlockItem(const InventoryAsset& asset, bool showRewardPopup, ItemAction onReward,
                    PlainAction onFailed) override;

    void ForgetDrops() { _dropData.clear(); }

private:
    void UpdateDrop(const InventoryAsset& asset, bool grant, ItemAction onReward);
    void OnDrop(const InventoryAsset& asset, const PlayFab::DropStatusPlayFab& result, ItemAction onReward);
    bool CanUnlock(const InventoryAsset& asset) const;

    InventoryPlayFab& _inventory;
    std::map<const InventoryAsset*, DropStatus> _dropData;
};

// The mirror of what the back-end keeps for the account.
class InventoryPlayFab : public Inventory {
public:
    void Initialize(Catalog& catalog) override;
    VantleCommon::ItemGranter& ItemGranter() override { return _granter; }
    bool IsVirtualCurrencySupported() const override { return true; }
    void Load(PlainAction onFinished = nullptr, PlainAction onFailed = nullptr) override;
    bool TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                       InventoryItems consume) override;

    // Enters and reports what was granted, and reloads if there was anything. Returns the items.
    std::vector<InventoryAddedItem> AddGrantedItems(const std::vector<PlayFab::ItemInstance>& granted,
                                                    const InventoryAsset* source, ItemGrantedSource reason,
                                                    bool showRewardPopup);

    // Reports them; the balances change with the next load.
    void AddVirtualCurrencyRewards(const PlayFab::Balances& amounts, ItemGrantedSource reason);

protected:
    bool DoOpenItem(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                    InventoryItems consume) override;

private:
    void OnAccountLogin();
    Vantle::Routine InitializeCoroutine();
    void Mirror(const PlayFab::GetUserInventoryResult& holdings);
    InventoryItemPtr AddPlayFabItemEntry(const PlayFab::ItemInstance& instance);

    ItemGranterPlayFab _granter{*this};
};

class InventoryPlayFabTest : public InventoryPlayFab {};
class InventoryPlayFabAndroid : public InventoryPlayFab {};
class InventoryPlayFabIOS : public InventoryPlayFab {};

}  // namespace Veskaran::VantleCommon
