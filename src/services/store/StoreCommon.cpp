/*
 * Keeps the store assets by what they sell, decides which loaded entries are on offer and which
 * are new, and checks a purchase before a derived store carries it out. Initialize must run first,
 * since it sets the catalog and inventory and collects the assets. A derived store then fills
 * _allInventoryItems and calls RefreshInventoryAvailability, which rebuilds _availableItems.
 * Between loads, OnDropStatusChanged moves single entries in and out of that list.
 */
#include "services/store/StoreCommon.h"

#include "assets/LoadoutItemAsset.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

constexpr std::string_view SeenItemsKey = "STORE_SEEN_ITEM";

int DropsLeft(const DropStatus& status) { return status.PlayerData ? status.PlayerData->DropsRemaining : 0; }

}  // namespace

void StoreCommon::Initialize(Catalog& catalog, Inventory& inventory) {
    _catalog = &catalog;
    _inventory = &inventory;
    _seenItems = SaveGame::Instance()->Deserialize(SaveGameCategory::Store, SeenItemsKey, _seenItems);
    ItemGranter::Events::DropStatusChanged.Add(this, &StoreCommon::OnDropStatusChanged);
    for (const StoreItemAsset* asset : GameDatabase::Instance()->GetAssets<StoreItemAsset>()) {
        // The two lists are independent: an asset may sell an inventory item and announce
        // unreleased ones as well.
        if (asset->IsInventoryItem()) AddStoreAsset(*asset);
        if (asset->Availability.IsAvailable() && !asset->UnreleasedStoreAssetIds.empty())
            _allUnreleasedItems.push_back(std::make_shared<StoreItem>(*this, *asset));
    }
}

void StoreCommon::AddStoreAsset(const StoreItemAsset& asset) {
    const InventoryAsset* sold = asset.InventoryItemAsset();
    // RefreshAvailability uses the sold item without a null check, so an asset without one is kept
    // out here. A second asset for the same item is refused, because the lookups by inventory id
    // return one entry.
    if (!sold)
        Log::Error("Null inventory item asset for: {0}", asset.AssetIdString());
    else if (FindAssetByInventoryAssetId(sold->AssetIdString()))
        Log::Error("Duplicate store item: {0}, with inventory asset {1}", asset.AssetIdString(),
                   sold->AssetIdString());
    else
        _allStoreAssets.push_back(&asset);
}

// The entries.

const StoreItemAsset* StoreCommon::FindAssetByInventoryAssetId(std::string_view id) const {
    const auto found =
        std::ranges::find(_allStoreAssets, GameDatabaseAssetId(id), &StoreItemAsset::InventoryItemAssetId);
    return found == _allStoreAssets.end() ? nullptr : *found;
}

StoreItemPtr StoreCommon::FindItemByInventoryAsset(const InventoryAsset* asset) const {
    for (const StoreItemPtr& item : _allInventoryItems)
        if (asset && item->Asset->InventoryItemAssetId == asset->AssetId()) return item;
    return nullptr;
}

bool StoreCommon::OwnsItem(const StoreItem& item, Inventory::OwnsItemReason reason) const {
    return _inventory->OwnsItem(item.Asset->InventoryItemAsset(), reason);
}

bool StoreCommon::HasUseFor(const StoreItem& item) const {
    const InventoryAsset* sold = item.Asset->InventoryItemAsset();
    return !sold || _inventory->HasUseFor(*sold);
}

void StoreCommon::ClearInventoryPriceData() const {
    for (const StoreItemPtr& item : _allInventoryItems) item->PriceLocalized = {};
}

// The entries on offer.

void StoreCommon::RefreshInventoryAvailability() {
    StoreItems available;
    for (const StoreItemPtr& item : _allInventoryItems) {
        if (!RefreshAvailability(*item)) continue;
        available.push_back(item);
        // The id is noted as seen at once, so the next refresh doesn't count the entry again,
        // while _hasNewItems stays set until SaveSeenItems.
        if (Common::Contains(_seenItems, item->Asset->AssetId())) continue;
        _seenItems.push_back(item->Asset->AssetId());
        _hasNewItems = true;
    }
    _availableItems = std::move(available);
}

bool StoreCommon::RefreshAvailability(StoreItem& item) {
    constexpr auto Durable = Inventory::OwnsItemReason::Durable;
    const InventoryAsset& sold = *item.Asset->InventoryItemAsset();
    if (item.IsAvailableForFree()) {
        // A gift for one claim that holds a single item is withheld once that item is durably
        // owned, whatever the drop status says.
        if (sold.Drop.IsDropOnceOnly && sold.Bundle.Items.size() == 1 &&
            _inventory->OwnsItem(item.Asset->ClaimableInventoryItemAsset(), Durable))
            return false;
        const DropStatus* status = _inventory->ItemGranter().GetDropStatus(sold);
        // Without a status the entry keeps the count it had, which is 0 for one just loaded.
        if (status) item.DropsRemaining = DropsLeft(*status);
        // Since it was last asked for, one may have fallen due again.
        if ((!status || item.DropsRemaining < 1) && Account::Current().IsLoggedIn())
            _inventory->ItemGranter().RefreshDrop(sold);
        if (item.DropsRemaining < 1) return false;
    }
    if (!item.Asset->CategoryAsset() || !item.IsVisible()) return false;
    if (item.Asset->IsHiddenWhenOwned && item.OwnsItem(Durable)) return false;
    // A loadout item whose unlock conditions are met is not offered; what isn't a loadout item
    // passes.
    const auto* loadout = GameDatabase::Lookup<LoadoutItemAsset>(sold.InGameAsset);
    return !loadout || !loadout->HasMetUnlockConditions(loadout->Data.ClanAssetId);
}

void StoreCommon::OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status) {
    const StoreItemPtr item = FindItemByInventoryAsset(source);
    if (!item) return;
    // Erasing first keeps the entry from standing in the list twice, and tells whether it was
    // offered. From 1 claim to 0 it goes and the event is raised; if it wasn't offered and still
    // has 0, there is no event.
    const bool wasOffered = std::erase(_availableItems, item) > 0;
    item->DropsRemaining = DropsLeft(status);
    if (item->DropsRemaining > 0) _availableItems.push_back(item);
    if (item->DropsRemaining > 0 || wasOffered) Events::DropStatusChanged.Raise(source);
}

void StoreCommon::SaveSeenItems() {
    SaveGame::Instance()->Serialize(SaveGameCategory::Store, SeenItemsKey, _seenItems);
    _hasNewItems = false;
}

// The inventory is loaded first, since the player may have bought it on another device.
void StoreCommon::Purchase(StoreItemPtr item, CurrencyType currency) {
    Events::PurchaseStart.Raise(item, currency);
    const auto fail = [=] { Events::PurchaseFailed.Raise(item, currency); };
    const auto buy = [=, store = Vantle::WeakReference<StoreCommon>(this)] {
        // The answer may come after the store is gone, so the weak reference is tested first:
        // IsPurchasable asks the store through a plain pointer. Ownership is judged on the
        // inventory just loaded.
        if (!store.Target() || !item->IsPurchasable()) return fail();
        store->PurchaseItemInternal(item, currency);
    };
    _inventory->Load(buy, fail);
}

}  // namespace Veskaran::VantleCommon
