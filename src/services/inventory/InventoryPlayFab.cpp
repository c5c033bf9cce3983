#include "services/inventory/InventoryPlayFab.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "data/GameDatabase.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

// A screen that waits must hear exactly one outcome.
void ReportOutcome(const std::vector<InventoryAddedItem>& added, const ItemAction& onItem,
                   const PlainAction& onFailed) {
    if (added.empty() && onFailed) onFailed();
    if (!added.empty() && onItem) onItem(added.front());
}

}  // namespace

// The granter.

const DropStatus* ItemGranterPlayFab::GetDropStatus(const InventoryAsset& asset) const {
    const auto found = _dropData.find(&asset);
    return found == _dropData.end() ? nullptr : &found->second;
}

void ItemGranterPlayFab::UpdateDrop(const InventoryAsset& asset, bool grant, ItemAction onReward) {
    EconomyBackend& backend = EconomyBackend::Current();
    if (!asset.Availability.IsAvailable() || !backend.IsLoggedIn()) return;
    const auto onOutcome = [this, &asset, grant, onReward](const DropOutcome* outcome) {
        if (!outcome) return;
        if (grant)
            for (const InventoryAddedItem& added :
                 _inventory.AddGrantedItems(outcome->Granted, &asset, ItemGrantedSource::Drop, true))
                if (onReward) onReward(added);
        _dropData[&asset] = outcome->Status;
        Events::DropStatusChanged.Raise(&asset, outcome->Status);
    };
    backend.UpdateDrop(asset.AssetIdString(), grant, WhileAlive(&_inventory, onOutcome));
}

bool ItemGranterPlayFab::CanUnlock(const InventoryAsset& asset) const {
    if (!asset.Availability.IsAvailable() || !asset.Unlock.IsEnabled || _inventory.FindItemByAsset(&asset))
        return false;
    return !asset.Unlock.UnlockBundleOnceOnly ||
           std::ranges::none_of(asset.Bundle.Items, [&](const InventoryBundleItem& entry) {
               return _inventory.FindItemByAsset(FindInventoryAsset(entry.Item)) != nullptr;
           });
}

void ItemGranterPlayFab::UnlockItem(const InventoryAsset& asset, bool showRewardPopup, ItemAction onReward,
                                    PlainAction onFailed) {
    EconomyBackend& backend = EconomyBackend::Current();
    if (!backend.IsLoggedIn() || !CanUnlock(asset)) return ReportOutcome({}, onReward, onFailed);
    const auto onGranted = [=, this, &asset](const Holdings* granted) {
        ReportOutcome(_inventory.AddGrantedItems(granted ? *granted : Holdings(), &asset,
                                                 ItemGrantedSource::Unlock, showRewardPopup),
                      onReward, onFailed);
    };
    backend.UnlockItem(asset.AssetIdString(), WhileAlive(&_inventory, onGranted));
}

// The inventory.

void InventoryPlayFab::Initialize(Catalog& catalog) {
    Inventory::Initialize(catalog);
    EconomyBackend::EventLogin.Add(this, &InventoryPlayFab::OnAccountLogin);
    StartRoutine(InitializeCoroutine());
}

void InventoryPlayFab::OnAccountLogin() {
    ForgetOtherAccount();
    _granter.ForgetDrops();
    if (!IsLoading()) StartRoutine(InitializeCoroutine());
}

Vantle::Routine InventoryPlayFab::InitializeCoroutine() {
    co_await LoadCoroutine();
    if (IsLoaded()) GrantMissingRewards();
}

void InventoryPlayFab::Load(PlainAction onFinished, PlainAction onFailed) {
    if (!IsCatalogLoaded()) return Inventory::Load(onFinished, onFailed);
    const std::string account = EconomyBackend::Current().AccountKey();
    EconomyBackend::Current().GetUserInventory(WhileAlive(this, [=, this](const Holdings* holdings) {
        if (account != EconomyBackend::Current().AccountKey()) return Load(onFinished, onFailed);
        if (!holdings) return Inventory::Load(onFinished, onFailed);
        Mirror(*holdings);
        if (onFinished) onFinished();
    }));
}

void InventoryPlayFab::Mirror(const Holdings& holdings) {
    InventoryItems gone(Items().begin(), Items().end());
    for (const OwnedItem& instance : holdings.Items) std::erase(gone, AddPlayFabItemEntry(instance));
    for (const InventoryItemPtr& item : gone) Items().Remove(item);
    _virtualCurrency = holdings.VirtualCurrency;
    OnLoadComplete();
    Events::InventoryChanged.Raise();
    Events::VirtualCurrencyChanged.Raise();
}

InventoryItemPtr InventoryPlayFab::AddPlayFabItemEntry(const OwnedItem& instance) {
    const InventoryAsset* asset = FindInventoryAsset(instance.ItemId);
    if (!asset) {
        Log::Error("Missing asset for item: {0}", instance.ItemId);
        return nullptr;
    }
    InventoryItemPtr item = Items().Find(instance.InstanceId);
    if (!item) Items().Add(item = std::make_shared<InventoryItem>(*asset, 0, instance.InstanceId));
    item->Amount = instance.RemainingUses;
    return item;
}

std::vector<InventoryAddedItem> InventoryPlayFab::AddGrantedItems(const Holdings& granted,
                                                                  const InventoryAsset* source,
                                                                  ItemGrantedSource reason,
                                                                  bool showRewardPopup) {
    std::vector<InventoryAddedItem> added;
    for (const OwnedItem& instance : granted.Items)
        if (const InventoryItemPtr item = AddPlayFabItemEntry(instance)) {
            added.push_back({source, item, instance.UsesIncrementedBy});
            if (reason != ItemGrantedSource::Transmogrification)
                OnItemGranted(added.back(), reason, showRewardPopup);
        }
    AddVirtualCurrencyRewards(granted.VirtualCurrency, reason, showRewardPopup);
    if (!granted.Items.empty() || !granted.VirtualCurrency.empty()) Load();
    return added;
}

void InventoryPlayFab::AddVirtualCurrencyRewards(const CurrencyAmounts& amounts, ItemGrantedSource reason,
                                                 bool showRewardPopup) {
    for (const InventoryAsset* asset : GameDatabase::Instance()->GetAssets<InventoryAsset>()) {
        const auto found = amounts.find(asset->VirtualCurrencyCode);
        if (asset->Type != InventoryItemType::VirtualCurrency || found == amounts.end()) continue;
        OnItemGranted({nullptr, std::make_shared<InventoryItem>(*asset, found->second), found->second},
                      reason, showRewardPopup);
    }
}

bool InventoryPlayFab::DoOpenItem(const InventoryAsset&, ItemAction onItem, PlainAction onFailed,
                                  InventoryItems consume) {
    const InventoryAsset* chest = consume.front()->Asset();
    const uint64_t key = consume.size() > 1 ? consume.back()->InstanceId : 0;
    const auto onOpened = [=, this](const Holdings* granted) {
        ReportOutcome(
            AddGrantedItems(granted ? *granted : Holdings(), chest, ItemGrantedSource::Opening, false),
            onItem, onFailed);
    };
    EconomyBackend::Current().UnlockContainerInstance(consume.front()->InstanceId, key,
                                                      WhileAlive(this, onOpened));
    return true;
}

bool InventoryPlayFab::TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                     InventoryItems consume) {
    std::vector<uint64_t> instanceIds;
    for (const InventoryItemPtr& item : consume) instanceIds.push_back(item->InstanceId);
    const auto onMade = [=, this, &produce](const Holdings* granted) {
        const auto made = AddGrantedItems(granted ? *granted : Holdings(), nullptr,
                                          ItemGrantedSource::Transmogrification, false);
        ReportOutcome(made, onItem, onFailed);
        for (const InventoryAddedItem& added : made) Events::ItemsExchanged.Raise(&produce, added, consume);
    };
    EconomyBackend::Current().Transmog(produce.AssetIdString(), instanceIds, WhileAlive(this, onMade));
    return true;
}

}  // namespace Veskaran::VantleCommon
