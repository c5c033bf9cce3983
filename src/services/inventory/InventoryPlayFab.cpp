#include "services/inventory/InventoryPlayFab.h"
#include "services/analytics/AnalyticsController.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "services/account/Account.h"
#include "services/economy/LoggedFailure.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

// A screen that waits must hear exactly one outcome.
void ReportOutcome(const std::vector<InventoryAddedItem>& added, const ItemAction& onItem,
                   const PlainAction& onFailed) {
    if (added.empty() && onFailed) onFailed();
    if (!added.empty() && onItem) onItem(added.front());
}

std::optional<PlayFab::DropAnalytics> DescribeDrop(const InventoryAsset& drop) {
    using Analytics::AnalyticsController;
    if (!AnalyticsController::HasInstance()) return std::nullopt;
    const Analytics::Parameters parameters =
        AnalyticsController::Instance()->DescribeDrop(drop.AssetIdString());
    for (const char* key : {"Version", "SessionId", "AccountId", "EventId"})
        Log::CheckError(LogTag::None, parameters.Find(key), "GrantDrop: Missing {0}", key);
    PlayFab::DropAnalytics analytics{"GrantDrop"};
    for (const auto& [name, value] : parameters) analytics.properties[name] = parameters.Text(name);
    return analytics;
}

}  // namespace

// The granter.

const DropStatus* ItemGranterPlayFab::GetDropStatus(const InventoryAsset& asset) const {
    const auto found = _dropData.find(&asset);
    return found == _dropData.end() ? nullptr : &found->second;
}

void ItemGranterPlayFab::UpdateDrop(const InventoryAsset& asset, bool grant, ItemAction onReward) {
    if (!asset.Availability.IsAvailable() || !Account::Current().IsLoggedIn()) return;
    PlayFab::UpdateDropParams params{asset.AssetIdString(), grant, CatalogPlayFab::CatalogVersion()};
    if (grant) params.Analytics = DescribeDrop(asset);
    const auto onResult = [=, this, &asset](const PlayFab::DropStatusPlayFab& result) {
        if (grant) OnDrop(asset, result, onReward);
        _dropData[&asset] = result;
        Events::DropStatusChanged.Raise(&asset, result);
    };
    PlayFabClient::CallScript<PlayFab::DropStatusPlayFab>(&_inventory, "UpdateDrop", params, onResult);
}

void ItemGranterPlayFab::OnDrop(const InventoryAsset& asset, const PlayFab::DropStatusPlayFab& result,
                                ItemAction onReward) {
    for (const InventoryAddedItem& added :
         _inventory.AddGrantedItems(result.GrantedItems, &asset, ItemGrantedSource::Drop, true))
        if (onReward) onReward(added);
    _inventory.AddVirtualCurrencyRewards(result.GrantedVirtualCurrency, ItemGrantedSource::Drop);
    if (result.GrantedItems.empty() && !result.GrantedVirtualCurrency.empty()) _inventory.Load();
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
    if (!Account::Current().IsLoggedIn() || !CanUnlock(asset)) return ReportOutcome({}, onReward, onFailed);
    PlayFab::UnlockItemParams params{asset.AssetIdString(), CatalogPlayFab::CatalogVersion()};
    const auto onResult = [=, this, &asset](const PlayFab::UnlockItemResult& result) {
        ReportOutcome(_inventory.AddGrantedItems(result.GrantedItems, &asset, ItemGrantedSource::Unlock,
                                                 showRewardPopup),
                      onReward, onFailed);
    };
    PlayFabClient::CallScript<PlayFab::UnlockItemResult>(&_inventory, "UnlockItem", params, onResult,
                                                         LoggedFailure(onFailed));
}

// The inventory.

void InventoryPlayFab::Initialize(Catalog& catalog) {
    Inventory::Initialize(catalog);
    Account::Current().EventLogin.Add(this, &InventoryPlayFab::OnAccountLogin);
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
    const auto fail = [=, this] { Inventory::Load(onFinished, onFailed); };
    if (!IsCatalogLoaded() || !Account::Current().IsLoggedIn()) return fail();
    const auto onResult = [=, this, account = AccountKey()](const PlayFab::GetUserInventoryResult& result) {
        if (account != AccountKey()) return Load(onFinished, onFailed);
        Mirror(result);
        if (onFinished) onFinished();
    };
    PlayFabClient::Call(this, PlayFab::GetUserInventoryRequest{}, onResult, LoggedFailure(fail));
}

void InventoryPlayFab::Mirror(const PlayFab::GetUserInventoryResult& holdings) {
    InventoryItems gone(Items().begin(), Items().end());
    for (const PlayFab::ItemInstance& instance : holdings.Inventory)
        std::erase(gone, AddPlayFabItemEntry(instance));
    for (const InventoryItemPtr& item : gone) Items().Remove(item);
    _virtualCurrency = holdings.VirtualCurrency;
    OnLoadComplete();
    Events::InventoryChanged.Raise();
    Events::VirtualCurrencyChanged.Raise();
}

InventoryItemPtr InventoryPlayFab::AddPlayFabItemEntry(const PlayFab::ItemInstance& instance) {
    const InventoryAsset* asset = FindInventoryAsset(instance.ItemId);
    if (!asset) {
        Log::Error("Missing asset for item: {0}", instance.ItemId);
        return nullptr;
    }
    const uint64_t id = ParseInstanceId(instance.ItemInstanceId);
    if (id == 0) {
        Log::Error("Malformed instance id of item: {0}", instance.ItemId);
        return nullptr;
    }
    InventoryItemPtr item = Items().Find(id);
    if (!item) Items().Add(item = std::make_shared<InventoryItem>(*asset, 0, id));
    item->Amount = instance.RemainingUses.value_or(1);
    return item;
}

std::vector<InventoryAddedItem> InventoryPlayFab::AddGrantedItems(
    const std::vector<PlayFab::ItemInstance>& granted, const InventoryAsset* source, ItemGrantedSource reason,
    bool showRewardPopup) {
    std::vector<InventoryAddedItem> added;
    for (const PlayFab::ItemInstance& instance : granted)
        if (const InventoryItemPtr item = AddPlayFabItemEntry(instance)) {
            added.push_back({source, item, instance.UsesIncrementedBy.value_or(1)});
            if (reason != ItemGrantedSource::Transmogrification)
                OnItemGranted(added.back(), reason, showRewardPopup);
        }
    if (!granted.empty()) Load();
    return added;
}

void InventoryPlayFab::AddVirtualCurrencyRewards(const PlayFab::Balances& amounts, ItemGrantedSource reason) {
    for (const InventoryAsset* asset : GameDatabase::Instance()->GetAssets<InventoryAsset>()) {
        const auto found = amounts.find(asset->VirtualCurrencyCode);
        if (asset->Type != InventoryItemType::VirtualCurrency || found == amounts.end()) continue;
        OnItemGranted({nullptr, std::make_shared<InventoryItem>(*asset, found->second), found->second},
                      reason, true);
    }
}

bool InventoryPlayFab::DoOpenItem(const InventoryAsset&, ItemAction onItem, PlainAction onFailed,
                                  InventoryItems consume) {
    PlayFab::UnlockContainerInstanceRequest request{consume.front()->InstanceIdText()};
    if (consume.size() > 1) request.KeyItemInstanceId = consume.back()->InstanceIdText();
    const auto onResult =
        [=, this, chest = consume.front()->Asset()](const PlayFab::UnlockContainerItemResult& result) {
            ReportOutcome(AddGrantedItems(result.GrantedItems, chest, ItemGrantedSource::Opening, false),
                          onItem, onFailed);
        };
    PlayFabClient::Call(this, request, onResult, LoggedFailure(onFailed));
    return true;
}

bool InventoryPlayFab::TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                     InventoryItems consume) {
    PlayFab::TransmogParams params{produce.AssetIdString()};
    for (const InventoryItemPtr& item : consume)
        params.ConsumeItemInstances.push_back(item->InstanceIdText());
    const auto onResult = [=, this, &produce](const PlayFab::TransmogResult& result) {
        const auto made =
            AddGrantedItems(result.GrantedItems, nullptr, ItemGrantedSource::Transmogrification, false);
        ReportOutcome(made, onItem, onFailed);
        for (const InventoryAddedItem& added : made) Events::ItemsExchanged.Raise(&produce, added, consume);
    };
    PlayFabClient::CallScript<PlayFab::TransmogResult>(this, "Transmog", params, onResult,
                                                       LoggedFailure(onFailed));
    return true;
}

}  // namespace Veskaran::VantleCommon
