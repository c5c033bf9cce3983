/*
 * Mirrors the holdings of a PlayFab account and sends the player's actions on items to the
 * back-end. A load makes the local list match the answer, and a login starts one unless it is
 * already running. Opening, exchanging, trading and transmogrifying work alike: a request goes
 * out, the items in the answer are added, and the caller is told of them. When the service gives
 * no answer, the gains are found by comparing the amounts with those from before the request. The
 * account key is kept with loads and comparisons, so that nothing is mixed up when another player
 * signs in.
 */
#include "services/inventory/InventoryPlayFab.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "services/account/Account.h"
#include "services/backend/Secrets.h"
#include "services/economy/LoggedFailure.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

void InventoryPlayFab::Initialize(Catalog& catalog) {
    // Fills the list from the cache first, so there are items to show while the coroutine waits
    // for the back-end.
    InventoryCommon::Initialize(catalog);
    Account::Current().EventLogin.Add(this, &InventoryPlayFab::OnAccountLogin);
    StartRoutine(InitializeCoroutine());
}

void InventoryPlayFab::OnAccountLogin() {
    ForgetOtherAccount();
    _granter.ForgetDrops();
    // A load that is under way needs no second one: its answer is checked against the account, and
    // it starts again for the new player.
    if (!IsLoading()) StartRoutine(InitializeCoroutine());
}

Vantle::Routine InventoryPlayFab::InitializeCoroutine() {
    co_await LoadCoroutine();
    // After a failed load none of the steps below run, and the next login tries again. A load can
    // succeed only with the catalogue present, which CopyCatalogData needs.
    if (!IsLoaded()) co_return;
    CopyCatalogData();
    GrantMissingRewards();
    _granter.Initialize();
    // In a match the barrel's own pages may still do it.
    if (!BaseGame::HasInstance()) OpenLeftShares();
}

void InventoryPlayFab::OpenLeftShares() {
    const auto onGift = [this](const InventoryAddedItem& gift) { AnnounceLater(gift); };
    // Walks a copy, so that the loop doesn't depend on what an exchange does to the list.
    for (const InventoryItemPtr& item : InventoryItems(Items().begin(), Items().end()))
        if (const InventoryAsset* share = item->Asset();
            share && share->BarrelType != InventoryBarrelItemType::None)
            if (const InventoryAsset* gifts = FindInventoryAsset(share->BarrelFinalBundle))
                ExchangeItems(*gifts, onGift, nullptr, {item});
}

void InventoryPlayFab::Load(PlainAction onFinished, PlainAction onFailed) {
    const auto fail = [=, this] { InventoryCommon::Load(onFinished, onFailed); };
    if (!IsCatalogLoaded() || !Account::Current().IsLoggedIn()) return fail();
    // The account is noted when the request goes out. If another is signed in by the time of the
    // answer, the holdings are dropped and the load is repeated with the same actions; a waiting
    // LoadCoroutine goes on waiting, since the load has neither completed nor failed.
    const auto onResult = [=, this, account = AccountKey()](const PlayFab::GetUserInventoryResult& result) {
        if (account != AccountKey()) return Load(onFinished, onFailed);
        Mirror(result);
        if (onFinished) onFinished();
    };
    PlayFabClient::Call(this, PlayFab::GetUserInventoryRequest{}, onResult, LoggedFailure(fail));
}

void InventoryPlayFab::Mirror(const PlayFab::GetUserInventoryResult& holdings) {
    // Must be set first, because AddPlayFabItemEntry reads the counts through GetStatTrackValue.
    _trackedStats = holdings.TrackedStats;
    // Starts with everything and loses what the back-end lists. With local ids 1 and 2 and
    // holdings 2 and 3, entry 1 is removed, 3 is added, and 2 keeps its object, so a screen that
    // holds it sees the new amount.
    InventoryItems gone(Items().begin(), Items().end());
    for (const PlayFab::ItemInstance& instance : holdings.Inventory)
        std::erase(gone, AddPlayFabItemEntry(instance));
    for (const InventoryItemPtr& item : gone) Items().Remove(item);
    _virtualCurrency = holdings.VirtualCurrency;
    // Comes after the currency is set, since it writes the balances to the cache together with the
    // items.
    OnLoadComplete();
    _granter.ClaimDrops();
    Events::InventoryChanged.Raise();
    Events::VirtualCurrencyChanged.Raise();
}

InventoryItemPtr InventoryPlayFab::AddPlayFabItemEntry(const PlayFab::ItemInstance& instance) {
    const InventoryAsset* asset = FindInventoryAsset(instance.ItemId);
    if (!asset) {
        Log::Error("Missing asset for item: {0}", instance.ItemId);
        return nullptr;
    }
    const std::optional<uint64_t> id = ParseBackendId(instance.ItemInstanceId);
    if (!id) {
        Log::Error("Malformed instance id of item: {0}", instance.ItemId);
        return nullptr;
    }
    InventoryItemPtr item = Items().Find(*id);
    if (!item) item = AddItemEntry(*asset, 0, *id, nullptr, nullptr);
    // An instance without RemainingUses counts as one unit. The amount is set for new and known
    // entries alike, which is why a new one could start with 0.
    item->Amount = instance.RemainingUses.value_or(1);
    item->UpdateTrackedStatValue(*this);
    return item;
}

InventoryPlayFab::Gains InventoryPlayFab::AddGrantedItems(const std::vector<PlayFab::ItemInstance>& granted,
                                                          const InventoryAsset* source,
                                                          ItemGrantedSource reason, bool showRewardPopup) {
    Gains added;
    for (const PlayFab::ItemInstance& instance : granted)
        if (const InventoryItemPtr item = AddPlayFabItemEntry(instance)) {
            // The count is the gain and not the total: with UsesIncrementedBy 2 and RemainingUses
            // 7, the count is 2 and the item's amount is 7. Transmogrified items aren't announced
            // here, as TransmogItems raises an event of its own.
            added.push_back({source, item, instance.UsesIncrementedBy.value_or(1)});
            if (reason != ItemGrantedSource::Transmogrification)
                OnItemGranted(added.back(), reason, showRewardPopup);
        }
    // The answer names only what was gained; the load also brings the loss of what was used up.
    if (!granted.empty()) Load();
    return added;
}

void InventoryPlayFab::AddVirtualCurrencyRewards(const PlayFab::Balances& amounts, ItemGrantedSource reason) {
    for (const InventoryAsset* asset : AvailableItems()) {
        const auto found = amounts.find(asset->VirtualCurrencyCode);
        if (asset->Type != InventoryItemType::VirtualCurrency || found == amounts.end()) continue;
        // This item belongs to no list and only carries the amount to the announcement. The
        // balance isn't changed here.
        OnItemGranted({nullptr, std::make_shared<InventoryItem>(*asset, found->second), found->second},
                      reason, true);
    }
}

InventoryPlayFab::ItemAmounts InventoryPlayFab::Amounts() const {
    ItemAmounts amounts;
    // Default items share id 0 and overwrite each other's amount, which does no harm because
    // GainsSince passes over them.
    for (const InventoryItemPtr& item : _items) amounts[item->InstanceId] = item->Amount;
    return amounts;
}

// Takes the amounts by value, because the lookup inserts 0 for an unknown id, so a new entry
// counts in full. If id 8 had 2 units and now has 5, and id 9 is new with 1, the gains are 3 and
// 1.
InventoryPlayFab::Gains InventoryPlayFab::GainsSince(ItemAmounts before, const InventoryAsset* source) const {
    Gains gains;
    for (const InventoryItemPtr& item : _items)
        if (const int gain = item->Amount - before[item->InstanceId]; item->IsServerItem() && gain > 0)
            gains.push_back({source, item, gain});
    return gains;
}

PlainAction InventoryPlayFab::TellGains(const InventoryAsset* source, GainsAction onGains) const {
    // The amounts and the account are captured now and not when the action runs, so this must be
    // called before the request goes out. After a change of account the two states can't be
    // compared, and no gains are told.
    return [=, this, before = Amounts(), account = AccountKey()] {
        onGains(account == AccountKey() ? GainsSince(before, source) : Gains());
    };
}

PlayFabClient::ErrorAction InventoryPlayFab::UseInDoubt(const InventoryAsset* source, GainsAction onGains) {
    return [=, this, tellGains = TellGains(source, onGains)](const PlayFabError& error) {
        // Without an answer the back-end may still have carried out the use, so the gains are
        // looked for. Any other error counts as a refusal and reports none.
        const bool isUnanswered = error.Error == PlayFabErrorCode::ServiceUnavailable;
        RefusedUse(
            *this, isUnanswered ? tellGains : [onGains] { onGains({}); })(error);
    };
}

bool InventoryPlayFab::CanUseItems() const { return Account::Current().IsLoggedIn(); }

// The item plays no part: all that track the same type show the same count. A stat that the
// back-end hasn't sent is 0.
int InventoryPlayFab::GetStatTrackValue(const InventoryItem&, StatTrackType type) const {
    const auto found = _trackedStats.find(NameOf(type));
    return found == _trackedStats.end() ? 0 : found->second;
}

bool InventoryPlayFab::DoOpenItem(const InventoryAsset&, ItemAction onItem, PlainAction onFailed,
                                  InventoryItems consume) {
    if (!CanUseItems()) return false;
    // The chest has to come first in consume, and a key, if there is one, last.
    PlayFab::UnlockContainerInstanceRequest request{consume.front()->InstanceIdText()};
    if (consume.size() > 1) request.KeyItemInstanceId = consume.back()->InstanceIdText();
    const InventoryAsset* chest = consume.front()->Asset();
    const GainsAction report = [=](const Gains& found) { ReportOutcome(found, onItem, onFailed); };
    const auto onResult = [=, this](const PlayFab::UnlockContainerItemResult& result) {
        report(AddGrantedItems(result.GrantedItems, chest, ItemGrantedSource::Opening, false));
    };
    PlayFabClient::Call(this, request, onResult, UseInDoubt(chest, report));
    // True says only that the request went out; the outcome comes through the actions. After a
    // false neither of them is called.
    return true;
}

bool InventoryPlayFab::DoExchangeItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                       const InventoryItems& consume) {
    if (!CanUseItems() || consume.size() != 1) return false;
    PlayFab::ExchangeItemParams params{produce.AssetIdString(), consume.front()->InstanceIdText()};
    // An empty result counts as a failure, whether it comes from a refusal or from an answer
    // without items.
    const GainsAction report = [=](const Gains& made) {
        if (made.empty() && onFailed) onFailed();
        for (const InventoryAddedItem& added : made)
            if (onItem) onItem(added);
    };
    // The asset is held by reference until the answer comes, so the caller must pass one that
    // lasts and not a temporary.
    const auto onResult = [=, this, &produce](const PlayFab::TransmogResult& result) {
        report(AddGrantedItems(result.GrantedItems, &produce, ItemGrantedSource::Opening, false));
    };
    PlayFabClient::CallScript<PlayFab::TransmogResult>(this, "ExchangeItem", params, onResult,
                                                       UseInDoubt(&produce, report));
    return true;
}

bool InventoryPlayFab::TradeItem(InventoryItemPtr, InventoryItemPtr receive, ItemAction onItem) {
    // With nothing to receive no request is needed, and the trade succeeds if the player is signed
    // in.
    if (!Account::Current().IsLoggedIn() || !receive) return Account::Current().IsLoggedIn();
    PlayFab::TakeShareParams params{receive->InstanceIdText()};
    // One instance comes back instead of a list, and this path neither announces it nor starts a
    // load.
    const auto onResult = [this, onItem](const PlayFab::ItemInstance& instance) {
        if (const InventoryItemPtr item = AddPlayFabItemEntry(instance); item && onItem)
            onItem({nullptr, item, 1});
    };
    // Other gains may have come in meanwhile, so the share is picked out by its asset id. If it
    // isn't among them, nobody is told, as a trade has no action for failure.
    const GainsAction findShare = [onItem, share = receive->AssetId](const Gains& gains) {
        const auto found = std::ranges::find(
            gains, share, [](const InventoryAddedItem& added) { return added.Item->AssetId; });
        if (found != gains.end() && onItem) onItem(*found);
    };
    PlayFabClient::CallScript<PlayFab::ItemInstance>(this, "TakeShare", params, onResult,
                                                     UseInDoubt(nullptr, findShare));
    return true;
}

bool InventoryPlayFab::TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                                     InventoryItems consume) {
    if (!CanUseItems()) return false;
    PlayFab::TransmogParams params{produce.AssetIdString()};
    for (const InventoryItemPtr& item : consume)
        params.ConsumeItemInstances.push_back(item->InstanceIdText());
    const GainsAction report = [=](const Gains& made) { ReportOutcome(made, onItem, onFailed); };
    // The lambda's copy of consume keeps the used items alive for the listeners of ItemsExchanged,
    // even when they have left the list by then.
    const auto onResult = [=, this, &produce](const PlayFab::TransmogResult& result) {
        const Gains made =
            AddGrantedItems(result.GrantedItems, nullptr, ItemGrantedSource::Transmogrification, false);
        // The caller is told first, and the event follows once for each item made, so an empty
        // result raises none.
        report(made);
        for (const InventoryAddedItem& added : made) Events::ItemsExchanged.Raise(&produce, added, consume);
    };
    PlayFabClient::CallScript<PlayFab::TransmogResult>(this, "Transmog", params, onResult,
                                                       UseInDoubt(nullptr, report));
    return true;
}

}  // namespace Veskaran::VantleCommon
