#include "services/inventory/Inventory.h"

#include <algorithm>

#include "common/core/Time.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "services/playfab/PlayFabClient.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

constexpr std::string_view ItemsCacheKey = "INVENTORY_CACHE";
constexpr std::string_view CurrencyCacheKey = "VIRTUAL_CURRENCY_CACHE";
constexpr std::string_view CacheOwnerKey = "INVENTORY_CACHE_OWNER";

}  // namespace

struct CachedInventoryItem {
    std::string AssetId;
    int Amount = 0;
    std::string InstanceId;  // hexadecimal
    int _trackedStatValue = 0;

    SAVED_RECORD(CachedInventoryItem)
};

struct CachedInventory {
    std::vector<CachedInventoryItem> _items;

    SAVED_RECORD(CachedInventory)
};

SAVED_MEMBERS(CachedInventoryItem, AssetId, Amount, InstanceId, _trackedStatValue)
SAVED_MEMBERS(CachedInventory, _items)

void Inventory::Initialize(Catalog& catalog) {
    _catalog = &catalog;
    ForgetOtherAccount();
    LoadInventoryCache();
    AddEntitledItems();
}

// Loading.

bool Inventory::IsCatalogLoaded() const { return _catalog.Target() && _catalog->IsLoaded(); }

void Inventory::Load(PlainAction, PlainAction onFailed) {
    OnLoadFailed();
    if (onFailed) onFailed();
}

Vantle::Routine Inventory::LoadCoroutine() {
    // The work is the inventory's own, so that it ends even if the screen that asked for it is closed.
    const auto load = [](Inventory* self) -> Vantle::Routine {
        if (!self->IsCatalogLoaded()) co_await self->_catalog->LoadCoroutine();
        self->Load();
    };
    if (!std::exchange(_isLoading, true)) StartRoutine(load(this));
    while (_isLoading) co_await Vantle::NextFrame();
}

void Inventory::OnLoadComplete() {
    _isLoading = false;
    _isLoaded = true;
    _lastLoadTime = float(Time::RealTimeSinceStart());
    AddEntitledItems();
    _items.RestackAll();
    SaveInventoryCache();
    Events::LoadComplete.Raise();
}

void Inventory::OnLoadFailed() {
    _isLoading = _isLoaded = false;
    _lastLoadTime = 0;
    if (_items.Count() == 0) LoadInventoryCache();
    AddEntitledItems();
    Events::LoadFailed.Raise();
}

std::string Inventory::AccountKey() {
    PlayFabClient* client = PlayFabClient::Instance();
    return client && Account::Current().IsLoggedIn() ? Account::Current().Id + "@" + client->Address() : "";
}

void Inventory::ForgetOtherAccount() {
    SaveGameRuntime& save = *SaveGame::Instance();
    const std::string account = AccountKey();
    if (account.empty() || account == save.GetString(SaveGameCategory::Inventory, CacheOwnerKey)) return;
    save.ClearKey(SaveGameCategory::Inventory, ItemsCacheKey);
    save.ClearKey(SaveGameCategory::Inventory, CurrencyCacheKey);
    save.SetString(SaveGameCategory::Inventory, CacheOwnerKey, account);
    _items.Clear();
    _virtualCurrency.clear();
    _newRewardItems.clear();
    _isLoaded = false;
    AddEntitledItems();
}

void Inventory::LoadInventoryCache() {
    const SaveGameRuntime& save = *SaveGame::Instance();
    const auto cache = save.Deserialize<CachedInventory>(SaveGameCategory::Inventory, ItemsCacheKey);
    if (!cache._items.empty()) _items.Clear();
    for (const CachedInventoryItem& cached : cache._items) {
        const auto item = std::make_shared<InventoryItem>(cached.AssetId);
        item->Amount = cached.Amount;
        item->TrackedStatValue = cached._trackedStatValue;
        item->InstanceId = ParseInstanceId(cached.InstanceId);
        _items.Add(item);
    }
    _virtualCurrency = save.Deserialize(SaveGameCategory::Inventory, CurrencyCacheKey, _virtualCurrency);
}

void Inventory::SaveInventoryCache() const {
    CachedInventory cache;
    for (const InventoryItemPtr& item : _items)
        cache._items.push_back({item->AssetId, item->Amount, item->InstanceIdText(), item->TrackedStatValue});
    SaveGame::Instance()->Serialize(SaveGameCategory::Inventory, ItemsCacheKey, cache);
    SaveGame::Instance()->Serialize(SaveGameCategory::Inventory, CurrencyCacheKey, _virtualCurrency);
}

void Inventory::AddEntitledItems() {
    AddDefaultItem(ClassicDieAsset(), 1);
    AddDefaultItem(DefaultBundleAsset(), 1);
}

void Inventory::AddDefaultItem(const InventoryAsset* asset, int amount) {
    if (!asset || !asset->Availability.IsAvailable()) return;
    InventoryItemPtr item = FindItemByAsset(asset);
    if (!item) _items.Add(item = std::make_shared<InventoryItem>(*asset, amount));
    item->IsFromDefaultBundle = true;
    if (asset->Type != InventoryItemType::Bundle) return;
    for (const InventoryBundleItem& entry : asset->Bundle.Items)
        AddDefaultItem(FindInventoryAsset(entry.Item), entry.Quantity);
}

// What the player has.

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
    InventoryItems items;
    for (const InventoryAsset* asset : assets) {
        InventoryItems left = _items.FindAllByAsset(asset);
        std::erase_if(left, [&](const InventoryItemPtr& item) { return Common::Contains(items, item); });
        if (left.empty()) return std::nullopt;
        items.push_back(left.front());
    }
    return items;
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
