#pragma once

#include <functional>

#include "common/weak/WeakEvent.h"
#include "services/economy/EconomyRecords.h"
#include "services/inventory/InventoryItem.h"

namespace Veskaran::VantleCommon {

using ItemAction = std::function<void(const InventoryAddedItem&)>;
using PlainAction = std::function<void()>;

// A screen that waits must hear exactly one outcome: the first item, or the failure.
inline void ReportOutcome(const std::vector<InventoryAddedItem>& added, const ItemAction& onItem,
                          const PlainAction& onFailed) {
    if (added.empty() && onFailed) onFailed();
    if (!added.empty() && onItem) onItem(added.front());
}

// Puts drops and unlocks into an inventory. This one grants nothing. Every callback may be empty.
class ItemGranter {
public:
    struct Events {
        inline static Common::WeakEvent<const InventoryAsset*, const DropStatus&> DropStatusChanged;
    };

    virtual ~ItemGranter() = default;

    // Once the inventory has been loaded for an account.
    virtual void Initialize() {}
    // In every frame of a public match.
    virtual void SendDropHeartbeat() {}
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

class ItemGranterDefault : public ItemGranter {};

}  // namespace Veskaran::VantleCommon
