/*
 * Finds the asset behind an owned item and derives the item's texts and in-game asset from it. An
 * item holds only an asset id, so the lookup is repeated on each call and may give null. Where an
 * asset tracks a stat, the entry that the item's count has reached goes before the asset's own
 * data.
 */
#include "services/inventory/InventoryItem.h"

#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

const InventoryAsset* FindInventoryAsset(GameDatabaseAssetId id) {
    return GameDatabase::Lookup<InventoryAsset>(id);
}

const InventoryAsset* FindInventoryAsset(std::string_view name) {
    return FindInventoryAsset(GameDatabaseAssetId(name));
}

std::string InventoryItem::InstanceIdText() const { return Common::Format("{0:X}", InstanceId); }

const InventoryAsset* InventoryItem::Asset() const { return FindInventoryAsset(AssetId); }

void InventoryItem::UpdateTrackedStatValue(const Inventory& inventory) {
    // An item whose asset is missing or tracks nothing keeps its old value.
    if (const InventoryAsset* asset = Asset(); asset && asset->IsStatTrack)
        TrackedStatValue = inventory.GetStatTrackValue(*this, asset->StatTrackConfig.Type);
}

const StatTrackEntry* InventoryItem::GetStatTrackEntry() const {
    const InventoryAsset* asset = Asset();
    if (!asset || !asset->IsStatTrack) return nullptr;
    // The entries must be sorted by rising threshold, as the loop stops at the first one not
    // reached. With thresholds 0, 10 and 50, a value of 12 gives the entry for 10. Below the first
    // threshold the result is null, and the callers fall back to the asset.
    const StatTrackEntry* reached = nullptr;
    for (const StatTrackEntry& entry : asset->StatTrackConfig.Entries) {
        if (entry.StatThreshold > TrackedStatValue) break;
        reached = &entry;
    }
    return reached;
}

std::string InventoryItem::ProcessStatTrackString(const std::string& input) const {
    return Common::Format(input, TrackedStatValue);
}

std::string InventoryItem::LocalizedTitle() const {
    if (const StatTrackEntry* entry = GetStatTrackEntry())
        return ProcessStatTrackString(entry->LocalizedTitle());
    return Asset() ? Asset()->LocalizedTitle() : "";
}

std::string InventoryItem::LocalizedDescription() const {
    if (const StatTrackEntry* entry = GetStatTrackEntry())
        return ProcessStatTrackString(entry->LocalizedDescription());
    return Asset() ? Asset()->LocalizedDescription() : "";
}

GameDatabaseAssetId InventoryItem::InGameAsset() const {
    if (const StatTrackEntry* entry = GetStatTrackEntry()) return entry->InGameAsset;
    return Asset() ? Asset()->InGameAsset : GameDatabaseAssetId::Invalid;
}

}  // namespace Veskaran::VantleCommon
