#include "services/inventory/Inventory.h"

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "services/inventory/ItemUse.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

std::vector<InventoryAsset*> Inventory::AvailableItems() {
    return GameDatabase::Instance()->GetAssets<InventoryAsset>();
}

std::vector<InventoryCollectionAsset*> Inventory::AvailableCollections() {
    return GameDatabase::Instance()->GetAssets<InventoryCollectionAsset>();
}

// The player's items.

int Inventory::GetItemCount(std::string_view assetId, int defaultValue) const {
    const InventoryItemPtr item = FindItemByAsset(FindInventoryAsset(assetId));
    return item ? item->Amount : defaultValue;
}

bool Inventory::OwnsItem(const InventoryAsset* asset, OwnsItemReason reason) const {
    const InventoryItemPtr item = FindItemByAsset(asset);
    if (!item) return false;
    const OwnsItemReason held = asset->IsConsumable ? OwnsItemReason::Consumable : OwnsItemReason::Durable;
    return item->IsFromDefaultBundle ||
           (item->IsServerItem() && (reason == held || reason == OwnsItemReason::Any));
}

bool Inventory::HasUseFor(const InventoryAsset& asset) const {
    return IsOfUse(asset, [this](const InventoryAsset& each) {
        int count = 0;
        for (const InventoryItemPtr& item : _items.FindAllByAsset(&each)) count += std::max(item->Amount, 1);
        return count;
    });
}

InventoryItems Inventory::GetDieSkinItemsAvailableToLocalPlayer() const {
    InventoryItems dice;
    for (const InventoryItemPtr& item : _items)
        if (item->Asset()->DisplayType() == InventoryDisplayType::DiceSkin &&
            item->InGameAsset() != GameDatabaseAssetId::Invalid && FindItemByAsset(item->Asset()) == item)
            dice.push_back(item);
    std::ranges::stable_sort(dice, {}, [](const InventoryItemPtr& item) { return item->Asset()->Steam.Id; });
    return dice;
}

int Inventory::GetVirtualCurrency(const std::string& code) const {
    const auto found = _virtualCurrency.find(code);
    return IsVirtualCurrencySupported() && found != _virtualCurrency.end() ? found->second : 0;
}

// Rewards.

void Inventory::GrantMissingRewards() {
    if (!EarnedRewards) return;
    for (const InventoryAsset* reward : EarnedRewards())
        ItemGranter().UnlockItem(*reward, true, nullptr, nullptr);
}

void Inventory::OnItemGranted(const InventoryAddedItem& added, ItemGrantedSource source,
                              bool showRewardPopup) {
    Events::ItemGranted.Raise(added, source);
    if (showRewardPopup) _newRewardItems.push_back(added);
}

void Inventory::ForgetAnnouncement(uint64_t instanceId) {
    const auto found = std::ranges::find(
        _newRewardItems, instanceId, [](const InventoryAddedItem& added) { return added.Item->InstanceId; });
    if (found != _newRewardItems.end()) _newRewardItems.erase(found);
}

std::optional<InventoryAddedItem> Inventory::PopRewardItem() {
    if (_newRewardItems.empty()) return std::nullopt;
    InventoryAddedItem newest = _newRewardItems.back();
    _newRewardItems.pop_back();
    return newest;
}

// Using items up.

bool Inventory::CanTransmogItems(const InventoryAsset& produce, const InventoryItems& consume) {
    const InventoryTransmogRecipe& recipe = produce.TransmogRecipe;
    return std::ssize(consume) == recipe.Amount &&
           std::ranges::all_of(consume, [&](const InventoryItemPtr& item) {
               return Common::Contains(recipe.Items, GameDatabaseAssetId(item->AssetId));
           });
}

bool Inventory::TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                              InventoryItems consume) {
    return ExchangeItems(produce, onItem, onFailed, consume);
}

bool Inventory::ExchangeItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                              InventoryItems consume) {
    const auto announce = [&produce, onItem, consume](const InventoryAddedItem& added) {
        Events::ItemsExchanged.Raise(&produce, added, consume);
        if (onItem) onItem(added);
    };
    return DoExchangeItems(produce, announce, onFailed, consume);
}

std::optional<InventoryItems> Inventory::ResolveItems(
    const std::vector<const InventoryAsset*>& assets) const {
    InventoryItems units;
    for (const InventoryAsset* asset : assets) {
        const InventoryItems owned = _items.FindAllByAsset(asset);
        const auto item = std::ranges::find_if(owned, [&](const InventoryItemPtr& each) {
            return std::ranges::count(units, each) < each->Amount;
        });
        if (item == owned.end()) return std::nullopt;
        units.push_back(*item);
    }
    return units;
}

bool Inventory::TransmogItemsByAsset(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                     const std::vector<const InventoryAsset*>& consume) {
    const auto items = ResolveItems(consume);
    return items && TransmogItems(produce, onItem, onFailed, *items);
}

bool Inventory::ExchangeItemsByAsset(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                     const std::vector<const InventoryAsset*>& consume) {
    const auto items = ResolveItems(consume);
    return items && ExchangeItems(produce, onItem, onFailed, *items);
}

bool Inventory::OpenItem(InventoryItemPtr chest, InventoryItemPtr key, ItemAction onItem,
                         PlainAction onFailed) {
    using enum InventoryDisplayType;
    const auto isA = [](const InventoryItemPtr& item, InventoryDisplayType type) {
        return item && item->Asset() && item->Asset()->DisplayType() == type;
    };
    if (!(key ? isA(chest, Chest) && isA(key, Key) : isA(chest, ChestKey))) return false;
    const auto* collection = GameDatabase::Lookup<InventoryCollectionAsset>(chest->Asset()->CollectionAsset);
    const InventoryAsset* produce = collection ? FindInventoryAsset(collection->ChestOpenResult) : nullptr;
    return produce &&
           DoOpenItem(*produce, onItem, onFailed, key ? InventoryItems{chest, key} : InventoryItems{chest});
}

bool Inventory::DoOpenItem(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                           InventoryItems consume) {
    return ExchangeItems(produce, onItem, onFailed, consume);
}

bool Inventory::RemoveItemByAsset(const InventoryAsset* asset) {
    const InventoryItemPtr item = FindItemByAsset(asset);
    return !item || RemoveItem(item);
}

void Inventory::RemoveAllItemsByAsset(const InventoryAsset* asset) {
    for (const InventoryItemPtr& item : _items.FindAllByAsset(asset)) RemoveItem(item);
}

}  // namespace Veskaran::VantleCommon
