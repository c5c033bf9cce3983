/*
 * Runs an inventory without a back-end: items are granted from the authored assets, generators are
 * drawn by weight, and the asset ids of what is owned are stored on the device. The granter
 * resolves bundles and generators to plain items, gives each entry an instance id and has the
 * inventory save itself. Initialize loads the stored items before it looks for missing rewards, or
 * those already owned would be granted again. Exchanges grant the product first and take the
 * ingredients afterwards.
 */
#include "services/inventory/InventoryGeneric.h"

#include "common/core/LocalTime.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "persistence/SaveGame.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

constexpr std::string_view GenericItemsKey = "INVENTORY_GENERIC";
constexpr std::string_view DropResetDateKey = "INVENTORY_GENERIC_DROP_RESET_DATE";
constexpr std::string_view DropCountKey = "INVENTORY_GENERIC_DROP_COUNT";

// Writes as well as reads: when the stored day isn't today's, it stores the new one and sets the
// count to 0. The day is one number, as tm_year counts from 1900 and tm_mon from 0: values 99, 11
// and 31 give 1999 * 10000 + 12 * 100 + 31 = 19991231.
int DropsTakenToday(SaveGameRuntime& save) {
    const std::tm now = Common::LocalTimeNow();
    const std::string today =
        std::to_string((now.tm_year + 1900) * 10000 + (now.tm_mon + 1) * 100 + now.tm_mday);
    if (save.GetString(SaveGameCategory::Inventory, DropResetDateKey) != today) {
        save.SetString(SaveGameCategory::Inventory, DropResetDateKey, today);
        save.SetInt(SaveGameCategory::Inventory, DropCountKey, 0);
    }
    return save.GetInt(SaveGameCategory::Inventory, DropCountKey);
}

}  // namespace

// The granter.

bool ItemGranterGeneric::AddItem(const InventoryAsset& asset, int amount, ItemAction onItem) {
    // True means that the type could be handled, not that an item came: a generator with nothing
    // left to draw gives true as well. One draw serves the whole amount, so 3 means three units of
    // the same item.
    if (asset.Type == InventoryItemType::Generator) {
        if (const InventoryAsset* drawn = _inventory.GetItemFromGenerator(&asset))
            AddItem(*drawn, amount, onItem);
        return true;
    }
    if (asset.Type == InventoryItemType::Bundle) {
        // Units are added one by one, so a quantity of 3 makes three entries with ids of their
        // own, and a generator among the parts is drawn anew for each.
        for (const InventoryBundleItem& entry : asset.Bundle.Items)
            if (const InventoryAsset* part = FindInventoryAsset(entry.Item))
                for (int count = 0; count < entry.Quantity; ++count) AddItem(*part, 1, onItem);
        return true;
    }
    if (asset.Type != InventoryItemType::Item) return false;
    // Counting starts at 1, because an item with id 0 is no server item and SaveInventory would
    // skip it. The ids aren't stored, so they are given out afresh at each start.
    _inventory.AddItemEntry(asset, amount, ++_itemInstanceId, nullptr, onItem);
    _inventory.SaveInventory();
    return true;
}

void ItemGranterGeneric::GrantDrop(const InventoryAsset& asset, ItemAction) {
    SaveGameRuntime& save = *SaveGame::Instance();
    if (!asset.Availability.IsAvailable() || asset.Bundle.Items.empty() ||
        DropsTakenToday(save) >= asset.Drop.DropsPerInterval)
        return;
    // The bundle's first entry names what is drawn; a plain item there comes back unchanged.
    const InventoryAsset* drawn =
        _inventory.GetItemFromGenerator(FindInventoryAsset(asset.Bundle.Items.front().Item));
    const auto report = [&](const InventoryAddedItem& added) {
        _inventory.OnItemGranted(added, ItemGrantedSource::Drop, true);
    };
    if (!drawn || !AddItem(*drawn, 1, report)) return;
    // Counted only once the item has been added, so a draw that yields nothing costs none of the
    // day's drops.
    save.IncrementInt(SaveGameCategory::Inventory, DropCountKey, 1);
    Inventory::Events::InventoryChanged.Raise();
}

void ItemGranterGeneric::UnlockItem(const InventoryAsset& asset, bool showRewardPopup, ItemAction onReward,
                                    PlainAction onFailed) {
    // The caller hears of the first item only, even if a bundle unlocks several, while
    // OnItemGranted is told of each.
    std::optional<InventoryAddedItem> first;
    const auto unlock = [&](const InventoryAsset* item, int amount) {
        // Items already owned are skipped, so a second unlock of the same asset adds nothing.
        if (!asset.Availability.IsAvailable() || !item || _inventory.FindItemByAsset(item)) return;
        AddItem(*item, amount, [&](const InventoryAddedItem& added) {
            _inventory.OnItemGranted(added, ItemGrantedSource::Unlock, showRewardPopup);
            if (!first) first = added;
        });
    };
    if (asset.Type == InventoryItemType::Item) unlock(&asset, 1);
    if (asset.Type == InventoryItemType::Bundle)
        for (const InventoryBundleItem& entry : asset.Bundle.Items)
            unlock(FindInventoryAsset(entry.Item), entry.Quantity);
    // Nothing was added, so the base class takes over, with both actions.
    if (!first) return ItemGranter::UnlockItem(asset, showRewardPopup, onReward, onFailed);
    if (onReward) onReward(*first);
    Inventory::Events::InventoryChanged.Raise();
}

// The inventory.

void InventoryGeneric::Initialize(Catalog& catalog) {
    LoadInventory();
    GrantMissingRewards();
    InventoryCommon::Initialize(catalog);
}

void InventoryGeneric::LoadInventory() {
    // The ids are read into a vector up front, because each AddItem saves and so overwrites the
    // stored list while the loop still runs.
    for (const GameDatabaseAssetId id : SaveGame::Instance()->Deserialize<std::vector<GameDatabaseAssetId>>(
             SaveGameCategory::Inventory, GenericItemsKey)) {
        if (const InventoryAsset* asset = FindInventoryAsset(id))
            _granter.AddItem(*asset, 1, nullptr);
        else
            Log::Warn("Could not load inventory asset with asset ID: {0}", id.ToString());
    }
}

void InventoryGeneric::SaveInventory() {
    std::vector<GameDatabaseAssetId> ids;
    // Writes one id per unit: an amount of 3 stores the id three times, which LoadInventory turns
    // into three entries of one unit. Default items have instance id 0 and are left out, since
    // AddEntitledItems brings them back.
    for (const InventoryItemPtr& item : Items())
        if (item->IsServerItem())
            ids.insert(ids.end(), size_t(std::max(item->Amount, 1)), GameDatabaseAssetId(item->AssetId));
    SaveGame::Instance()->Serialize(SaveGameCategory::Inventory, GenericItemsKey, ids);
}

bool InventoryGeneric::RemoveItem(InventoryItemPtr item) {
    if (!Items().Remove(item)) return false;
    SaveInventory();
    return true;
}

void InventoryGeneric::GrantMissingRewards() {
    Inventory::GrantMissingRewards();
    bool hasAdded = false;
    // The |= doesn't short-circuit, so the rewards after the first are granted too.
    for (const InventoryAsset* asset : AvailableItems())
        if (asset->Steam.IsPromotional && asset != ClassicDieAsset() && !FindItemByAsset(asset))
            hasAdded |= _granter.AddItem(*asset, 1, nullptr);
    if (hasAdded) Events::InventoryChanged.Raise();
}

const InventoryAsset* InventoryGeneric::GetItemFromGenerator(const InventoryAsset* generator) const {
    if (!generator || generator->Type != InventoryItemType::Generator) return generator;
    // A copy, because special event entries that the player already owns are struck out and the
    // asset must keep its own list.
    std::vector<InventoryGeneratorItem> candidates = generator->GeneratorItems;
    std::erase_if(candidates, [&](const InventoryGeneratorItem& entry) {
        return entry.SpecialEventDrop && FindItemByAsset(FindInventoryAsset(entry.Item));
    });
    int sum = 0;
    for (const InventoryGeneratorItem& entry : candidates) sum += entry.Weight;
    if (sum <= 0) return nullptr;
    // With weights 5, 3 and 2 the sum is 10. A roll of 6 becomes 1 after the first entry and -2
    // after the second, which is therefore drawn.
    int roll = Random::Range(0, sum);
    for (const InventoryGeneratorItem& entry : candidates)
        if ((roll -= entry.Weight) < 0) return GetItemFromGenerator(FindInventoryAsset(entry.Item));
    return nullptr;
}

bool InventoryGeneric::DoExchangeItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                       const InventoryItems& consume) {
    // The product must be granted before anything is consumed, so a failure costs the player
    // nothing.
    const InventoryAsset* result = GetItemFromGenerator(&produce);
    if (!result || !_granter.AddItem(*result, 1, onItem)) {
        if (onFailed) onFailed();
        return false;
    }
    // An item that a screen hands in may be one unit that was split off an entry.
    for (const InventoryItemPtr& unit : consume)
        if (const InventoryItemPtr item = FindItemByInstanceId(unit->InstanceId); item && --item->Amount <= 0)
            Items().Remove(item);
    // Amounts were lowered in place and a screen may hold loose stacks, so the piles are rebuilt.
    // The save comes last, since the one inside AddItem still had the ingredients.
    Items().RestackAll();
    SaveInventory();
    return true;
}

bool InventoryGenericDebug::TradeItem(InventoryItemPtr give, InventoryItemPtr receive, ItemAction onItem) {
    // The copies of the shared pointers keep both items alive until the delayed call runs.
    After(1, [=, this] {
        if (give) RemoveItem(give);
        if (receive && receive->Asset()) ItemGranter().AddItem(*receive->Asset(), 1, onItem);
    });
    return true;
}

}  // namespace Veskaran::VantleCommon
