#pragma once

#include "services/inventory/ItemGranter.h"

namespace Veskaran::VantleCommon {

class InventoryPlayFab;

// A drop that the back-end is asked for until it has decided. All drops of one match have the same name.
struct DropClaim {
    std::string Name, DropId;

    auto operator<=>(const DropClaim&) const = default;

    SAVED_RECORD(DropClaim)
};

// Has the back-end decide on drops and unlocks.
class ItemGranterPlayFab : public ItemGranter {
public:
    explicit ItemGranterPlayFab(InventoryPlayFab& inventory) : _inventory(inventory) {}

    bool AddItem(const InventoryAsset&, int, ItemAction) override { return true; }
    void GrantDrop(const InventoryAsset& asset, ItemAction onReward) override;
    void RefreshDrop(const InventoryAsset& asset) override;
    // Asks again for what the back-end hasn't decided on yet.
    void ClaimDrops();
    const DropStatus* GetDropStatus(const InventoryAsset& asset) const override;
    void UnlockItem(const InventoryAsset& asset, bool showRewardPopup, ItemAction onReward,
                    PlainAction onFailed) override;

    void ForgetDrops() { _dropData.clear(); }

private:
    void OnRefreshDrop(const InventoryAsset& asset, const PlayFab::DropStatusPlayFab& result);
    void OnClaimDecided(const std::string& account, const DropClaim& claim);
    void OnGrantDrop(const InventoryAsset& asset, const ItemAction& onReward,
                     const PlayFab::DropStatusPlayFab& result);
    void OnDropStatusChanged(const InventoryAsset& source, const DropStatus& status);
    bool CanUnlock(const InventoryAsset& asset) const;

    InventoryPlayFab& _inventory;
    std::map<DropClaim, ItemAction> _rewardActions;
    bool _isClaiming = false;
    std::map<const InventoryAsset*, DropStatus> _dropData;
};

}  // namespace Veskaran::VantleCommon
