#pragma once

#include "common/weak/WeakEvent.h"
#include "services/economy/EconomyRecords.h"
#include "services/inventory/InventoryItem.h"

namespace Veskaran::VantleCommon {

using ItemAction = std::function<void(const InventoryAddedItem&)>;
using PlainAction = std::function<void()>;

// Puts drops and unlocks into an inventory. This one grants nothing. Every callback may be empty.
class ItemGranter {
public:
    struct Events {
        inline static Common::WeakEvent<const InventoryAsset*, const DropStatus&> DropStatusChanged;
    };

    virtual ~ItemGranter() = default;

    virtual bool AddItem(const InventoryAsset&, int /*amount*/, ItemAction /*onItem*/) { return false; }
    virtual void GrantDrop(const InventoryAsset&, ItemAction /*onReward*/) {}
    virtual void RefreshDrop(const InventoryAsset&) {}
    virtual const DropStatus* GetDropStatus(const InventoryAsset&) const { return nullptr; }
    // Exactly one of the two is called, once: onReward with the first item.
    virtual void UnlockItem(const InventoryAsset&, bool /*showRewardPopup*/, ItemAction /*onReward*/,
                            PlainAction onFailed) {
        if (onFailed) onFailed();
    }
};

}  // namespace Veskaran::VantleCommon
