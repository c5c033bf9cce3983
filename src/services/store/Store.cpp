#include "services/store/Store.h"

#include <algorithm>

#include "assets/LoadoutItemAsset.h"
#include "common/core/Time.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "persistence/SaveGame.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

constexpr std::string_view SeenItemsKey = "STORE_SEEN_ITEM";

int DropsLeft(const DropStatus& status) { return status.PlayerData ? status.PlayerData->DropsRemaining : 0; }

}  // namespace

void Store::Initialize(Catalog& catalog, Inventory& inventory) {
    _catalog = &catalog;
    _inventory = &inventory;
    _seenItems = SaveGame::Instance()->Deserialize(SaveGameCategory::Store, SeenItemsKey, _seenItems);
    ItemGranter::Events::DropStatusChanged.Add(this, &Store::OnDropStatusChanged);
    for (const StoreItemAsset* asset : GameDatabase::Instance()->GetAssets<StoreItemAsset>())
        if (asset->Availability.IsAvailable() && !asset->UnreleasedStoreAssetIds.empty())
            _allUnreleasedItems.push_back(std::make_shared<StoreItem>(inventory, *asset));
}

Vantle::Routine Store::LoadCoroutine() {
    Events::LoadFailed.Raise();
    co_return;
}

void Store::OnItemsLoaded(std::vector<StoreItemPtr> items) {
    _isLoaded = true;
    _lastLoadTime = float(Time::RealTimeSinceStart());
    _allInventoryItems = std::move(items);
    std::vector<StoreItemPtr> available;
    for (const StoreItemPtr& item : _allInventoryItems) {
        if (!RefreshAvailability(*item)) continue;
        available.push_back(item);
        if (Common::Contains(_seenItems, item->Asset->AssetId())) continue;
        _seenItems.push_back(item->Asset->AssetId());
        _hasNewItems = true;
    }
    _availableItems = std::move(available);
    Events::LoadComplete.Raise();
}

bool Store::RefreshAvailability(StoreItem& item) {
    constexpr auto Durable = Inventory::OwnsItemReason::Durable;
    const InventoryAsset& sold = *item.Asset->InventoryItemAsset();
    if (item.IsAvailableForFree()) {
        if (sold.Drop.IsDropOnceOnly && sold.Bundle.Items.size() == 1 &&
            _inventory->OwnsItem(item.Asset->ClaimableInventoryItemAsset(), Durable))
            return false;
        if (const DropStatus* status = _inventory->ItemGranter().GetDropStatus(sold))
            item.DropsRemaining = DropsLeft(*status);
        else
            _inventory->ItemGranter().RefreshDrop(sold);
        if (item.DropsRemaining < 1) return false;
    }
    if (!item.Asset->CategoryAsset() || !item.IsVisible()) return false;
    if (item.Asset->IsHiddenWhenOwned && item.OwnsItem(Durable)) return false;
    const auto* loadout = GameDatabase::Lookup<LoadoutItemAsset>(sold.InGameAsset);
    return !loadout || !loadout->HasMetUnlockConditions(loadout->Data.ClanAssetId);
}

void Store::OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status) {
    const StoreItemPtr item = FindItemByInventoryAsset(source);
    if (!item) return;
    const bool wasOffered = std::erase(_availableItems, item) > 0;
    item->DropsRemaining = DropsLeft(status);
    if (item->DropsRemaining > 0) _availableItems.push_back(item);
    if (item->DropsRemaining > 0 || wasOffered) Events::DropStatusChanged.Raise(source);
}

StoreItemPtr Store::FindItemByInventoryAsset(const InventoryAsset* asset) const {
    for (const StoreItemPtr& item : _allInventoryItems)
        if (asset && item->Asset->InventoryItemAssetId == asset->AssetId()) return item;
    return nullptr;
}

bool Store::HasDiscountedItems() const {
    return std::ranges::any_of(_availableItems, [](const StoreItemPtr& item) {
        return std::max({item->PriceLocalized.Discount, item->PriceHardCurrency.Discount,
                         item->PriceSoftCurrency.Discount}) > 0;
    });
}

bool Store::HasUnpurchasedItems() const {
    return std::ranges::any_of(_availableItems, [](const StoreItemPtr& item) { return !item->OwnsItem(); });
}

void Store::SaveSeenItems() {
    SaveGame::Instance()->Serialize(SaveGameCategory::Store, SeenItemsKey, _seenItems);
    _hasNewItems = false;
}

void Store::PurchaseItem(StoreItemPtr item, CurrencyType currency) {
    Events::PurchaseStart.Raise(item, currency);
    const auto fail = [=] { Events::PurchaseFailed.Raise(item, currency); };
    const auto buy = [=, store = Vantle::WeakReference<Store>(this)] {
        if (!store.Target() || !item->IsPurchasable() || currency == CurrencyType::Real) return fail();
        store->PurchaseItemInternal(item, currency);
    };
    _inventory->Load(buy, fail);
}

bool Store::IsOfferAvailable(const StoreItemAsset& asset) const {
    const std::optional<StoreOffer> offer = GetOffer(asset);
    return offer && offer->Expiry > UtcTime::Now();
}

}  // namespace Veskaran::VantleCommon
