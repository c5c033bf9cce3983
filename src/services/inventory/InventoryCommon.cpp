/*
 * Carries the part of an inventory that doesn't depend on where its items come from: the start
 * from a cache on the device, the course of a load, and the default items. Initialize fills the
 * list from the cache, and a later load ends in OnLoadComplete or OnLoadFailed, which clear the
 * flag that LoadCoroutine waits on. The cache belongs to one account, so its owner is compared
 * before it is read. CachedInventory is the plain record through which the list passes to the
 * cache and to the developers' files.
 */
#include "services/inventory/InventoryCommon.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/saving/JsonConverters.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "services/playfab/PlayFabClient.h"
#include "services/store/Catalog.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

constexpr std::string_view ItemsCacheKey = "INVENTORY_CACHE";
constexpr std::string_view CurrencyCacheKey = "VIRTUAL_CURRENCY_CACHE";
constexpr std::string_view CacheOwnerKey = "INVENTORY_CACHE_OWNER";

}  // namespace

// IsFromDefaultBundle and the stack aren't kept: AddDefaultItem sets the flag again, and
// InventoryList::Add finds the stack anew.
struct CachedInventoryItem {
    std::string AssetId;
    int Amount = 0;
    Common::UInt64HexJsonConverter InstanceId;
    int _trackedStatValue = 0;

    SAVED_RECORD(CachedInventoryItem)
};

struct CachedInventory {
    std::vector<CachedInventoryItem> _items;

    static CachedInventory Of(const InventoryList& list);
    InventoryList ToList() const;

    SAVED_RECORD(CachedInventory)
};

SAVED_MEMBERS(CachedInventoryItem, AssetId, Amount, InstanceId, _trackedStatValue)
SAVED_MEMBERS(CachedInventory, _items)

CachedInventory CachedInventory::Of(const InventoryList& list) {
    CachedInventory cache;
    // Walks the valid items only, so the invalid ones aren't cached.
    for (const InventoryItemPtr& item : list)
        cache._items.push_back({item->AssetId, item->Amount, {item->InstanceId}, item->TrackedStatValue});
    return cache;
}

InventoryList CachedInventory::ToList() const {
    InventoryList list;
    for (const CachedInventoryItem& cached : _items) {
        // Made from the id alone, so an asset that has gone does no harm here; Add sorts such an
        // item among the invalid ones.
        const auto item = std::make_shared<InventoryItem>(cached.AssetId);
        item->Amount = cached.Amount;
        item->TrackedStatValue = cached._trackedStatValue;
        item->InstanceId = cached.InstanceId.Value;
        list.Add(item);
    }
    return list;
}

void InventoryCommon::Initialize(Catalog& catalog) {
    _catalog = &catalog;
    // Must come before the cache is read, or another account's items would be shown. The default
    // items come last, since AddDefaultItem first looks for an entry that the cache has brought
    // back.
    ForgetOtherAccount();
    LoadInventoryCache();
    AddEntitledItems();
}

// Loading.

bool InventoryCommon::IsCatalogLoaded() const { return _catalog.Target() && _catalog->IsLoaded(); }

void InventoryCommon::Load(PlainAction, PlainAction onFailed) {
    OnLoadFailed();
    if (onFailed) onFailed();
}

Vantle::Routine InventoryCommon::LoadCoroutine() {
    // The work is the inventory's own, so that it ends even if the screen that asked for it is closed.
    const auto load = [](InventoryCommon* self) -> Vantle::Routine {
        // The lambda captures nothing and takes self as a parameter, which the coroutine's frame
        // copies; captures would die with the closure if the asking routine ended first.
        if (!self->IsCatalogLoaded()) co_await self->_catalog->LoadCoroutine();
        self->Load();
    };
    // Only the first caller starts the work, and later ones wait for the same load. An override of
    // Load must end in OnLoadComplete or OnLoadFailed, or the waiting never stops.
    if (!std::exchange(_isLoading, true)) StartRoutine(load(this));
    while (_isLoading) co_await Vantle::NextFrame();
}

void InventoryCommon::OnLoadComplete() {
    _isLoading = false;
    _isLoaded = true;
    _lastLoadTime = Time::RealTimeSinceStart();
    // Mirroring a back-end removes the default items, which it doesn't list, so they are put back
    // before the restacking and the save.
    AddEntitledItems();
    _items.RestackAll();
    SaveInventoryCache();
    Events::LoadComplete.Raise();
}

// The items stay in the list, so cached ones can still be shown after a failure.
void InventoryCommon::OnLoadFailed() {
    _isLoading = _isLoaded = false;
    _lastLoadTime = 0;
    Events::LoadFailed.Raise();
}

void InventoryCommon::CopyCatalogData() {
    for (InventoryAsset* asset : AvailableItems()) {
        if (const CustomItemData* data = _catalog->FindCustomItemData(asset->AssetIdString()))
            CopyCatalogItemData(*asset, *data);
        else
            SetDefaultCatalogItemData(*asset);
    }
}

// The cache. It stays on the device: another one that shares the player's folder may have an account of its
// own.

std::string InventoryCommon::AccountKey() {
    // Id "AB12" at address "host1" gives "AB12@host1", so the same id on another server counts as
    // another account.
    PlayFabClient* client = PlayFabClient::Instance();
    return client && Account::Current().IsLoggedIn() ? Account::Current().Id + "@" + client->Address() : "";
}

void InventoryCommon::ForgetOtherAccount() {
    SaveGameRuntime& save = *SaveGame::DevicePrefs();
    const std::string account = AccountKey();
    // While nobody is signed in, the last owner's cache is kept, and the same account keeps its
    // own when it returns.
    if (account.empty() || account == save.GetString(SaveGameCategory::Inventory, CacheOwnerKey)) return;
    save.ClearKey(SaveGameCategory::Inventory, ItemsCacheKey);
    save.ClearKey(SaveGameCategory::Inventory, CurrencyCacheKey);
    save.SetString(SaveGameCategory::Inventory, CacheOwnerKey, account);
    // What is in memory belongs to the former account as well, and goes with the stored keys.
    _items.Clear();
    _virtualCurrency.clear();
    _newRewardItems.clear();
    _isLoaded = false;
    AddEntitledItems();
}

void InventoryCommon::LoadInventoryCache() {
    const SaveGameRuntime& save = *SaveGame::DevicePrefs();
    const auto cache = save.Deserialize<CachedInventory>(SaveGameCategory::Inventory, ItemsCacheKey);
    // An empty cache must not replace the list, since InventoryGeneric has already put its own
    // items there.
    if (!cache._items.empty()) _items = cache.ToList();
    _virtualCurrency = save.Deserialize(SaveGameCategory::Inventory, CurrencyCacheKey, _virtualCurrency);
}

void InventoryCommon::SaveInventoryCache() const {
    CachedInventory cache = CachedInventory::Of(_items);
    SaveGame::DevicePrefs()->Serialize(SaveGameCategory::Inventory, ItemsCacheKey, cache);
    SaveGame::DevicePrefs()->Serialize(SaveGameCategory::Inventory, CurrencyCacheKey, _virtualCurrency);
}

// Adding items.

InventoryItemPtr InventoryCommon::AddItemEntry(const InventoryAsset& asset, int amount, uint64_t instanceId,
                                               const InventoryAsset* source, const ItemAction& addAction) {
    const auto item = std::make_shared<InventoryItem>(asset, amount, instanceId);
    // Done before the action runs, so that its receiver sees the item with its count.
    item->UpdateTrackedStatValue(*this);
    _items.Add(item);
    if (addAction && !asset.IsDeleted) addAction({source, item, amount});
    return item;
}

void InventoryCommon::AddEntitledItems() {
    AddDefaultItem(ClassicDieAsset(), 1);
    AddDefaultItem(DefaultBundleAsset(), 1);
}

// May be called again after each load: an entry that exists keeps its amount and only gets the
// flag. A bundle becomes an entry itself before its parts are followed, so bundles must not
// contain each other in a circle.
void InventoryCommon::AddDefaultItem(const InventoryAsset* asset, int amount) {
    if (!asset || !asset->Availability.IsAvailable()) return;
    InventoryItemPtr item = FindItemByAsset(asset);
    if (!item) item = AddItemEntry(*asset, amount, 0, nullptr, nullptr);
    item->IsFromDefaultBundle = true;
    if (asset->Type != InventoryItemType::Bundle) return;
    for (const InventoryBundleItem& entry : asset->Bundle.Items)
        AddDefaultItem(FindInventoryAsset(entry.Item), entry.Quantity);
}

// For developers.

void InventoryCommon::AddItemFake(std::string_view assetId, int amount) {
    if (const InventoryAsset* asset = FindInventoryAsset(assetId)) AddFake(*asset, nullptr, amount);
}

void InventoryCommon::AddItemFake(std::string_view rewardAssetId, std::string_view sourceAssetId,
                                  int amount) {
    const InventoryAsset *reward = FindInventoryAsset(rewardAssetId),
                         *source = FindInventoryAsset(sourceAssetId);
    if (reward && source) AddFake(*reward, source, amount);
}

void InventoryCommon::AddFake(const InventoryAsset& asset, const InventoryAsset* source, int amount) {
    // With instance id 0 the fake is unknown to the back-end, and InventoryPlayFab::Mirror drops
    // it.
    AddItemEntry(asset, amount, 0, source, [this](const InventoryAddedItem& added) {
        OnItemGranted(added, ItemGrantedSource::Fake, true);
    });
}

void InventoryCommon::SaveInventoryFile(const std::string& file) const {
    CachedInventory record = CachedInventory::Of(_items);
    Common::SerializeFile(Vantle::DataFolder() / file, record, Common::JsonLayout::Indented);
}

void InventoryCommon::LoadInventoryFile(const std::string& file) {
    // A missing file is read as empty text, which is no JSON, so it ends in the log like a damaged
    // one and the present items stay. A valid record replaces the whole list, even if it holds no
    // items.
    if (const auto record =
            ParseJson<CachedInventory>(Vantle::ReadFile(Vantle::DataFolder() / file).value_or("")))
        _items = record->ToList();
    else
        Log::Error(LogTag::Inventory, "{0} holds no inventory", file);
}

}  // namespace Veskaran::VantleCommon
