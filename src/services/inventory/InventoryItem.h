#pragma once

#include <memory>

#include "assets/economy/InventoryAssets.h"
#include "engine/core/PreGameConfig.h"

namespace Veskaran::VantleCommon {

using QuorvelEngine::InventoryAsset;

class Inventory;
class InventoryStack;

// One thing that the player owns, or several units of it. Shared, since screens outlast reloads.
class InventoryItem {
public:
    explicit InventoryItem(const InventoryAsset& asset, int amount = 0, uint64_t instanceId = 0)
        : AssetId(asset.AssetIdString()), Amount(amount), InstanceId(instanceId) {}
    explicit InventoryItem(std::string assetId) : AssetId(std::move(assetId)) {}
    // An item that somebody wears, with what it has counted for him.
    explicit InventoryItem(const QuorvelEngine::ChosenInventoryItem& chosen)
        : AssetId(chosen.AssetId),
          Amount(chosen.Amount),
          InstanceId(chosen.InstanceId),
          TrackedStatValue(chosen._trackedStatValue) {}

    std::string AssetId;
    int Amount = 0;
    uint64_t InstanceId = 0;  // 0 for default items and previews
    int TrackedStatValue = 0;
    bool IsFromDefaultBundle = false;
    std::weak_ptr<InventoryStack> Stack;

    // Null when the content no longer has it.
    const InventoryAsset* Asset() const;
    // In upper-case hexadecimal, as the back-end and the cache have it.
    std::string InstanceIdText() const;
    bool IsServerItem() const { return InstanceId != 0; }
    void UpdateTrackedStatValue(const Inventory& inventory);
    const QuorvelEngine::StatTrackEntry* GetStatTrackEntry() const;
    std::string ProcessStatTrackString(const std::string& input) const;
    std::string LocalizedTitle() const;
    std::string LocalizedDescription() const;
    QuorvelEngine::GameDatabaseAssetId InGameAsset() const;
    std::string ToString() const { return AssetId + ":" + std::to_string(InstanceId); }
};

using InventoryItemPtr = std::shared_ptr<InventoryItem>;
using InventoryItems = std::vector<InventoryItemPtr>;

// An item that a grant, a chest or an exchange has produced.
struct InventoryAddedItem {
    const InventoryAsset* SourceItem = nullptr;
    InventoryItemPtr Item;
    int Count = 0;
};

// Null when there is none.
const InventoryAsset* FindInventoryAsset(QuorvelEngine::GameDatabaseAssetId id);
const InventoryAsset* FindInventoryAsset(std::string_view name);

}  // namespace Veskaran::VantleCommon
