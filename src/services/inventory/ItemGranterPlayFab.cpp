/*
 * Sends drops and unlocks to the back-end and enters what it grants in the inventory. An earned
 * drop is first stored on the device as a claim under the account's key, then ClaimDrops sends the
 * first open one. OnClaimDecided strikes it out and calls ClaimDrops for the next, with
 * _isClaiming holding it to one request at a time. Unlocks aren't stored: they are sent at once
 * and report one outcome. The drop statuses from refreshes and grants both end in
 * OnDropStatusChanged, which caches and announces them.
 */
#include "services/inventory/ItemGranterPlayFab.h"

#include <algorithm>

#include "common/util/Guid.h"
#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "services/analytics/AnalyticsController.h"
#include "services/economy/LoggedFailure.h"
#include "services/inventory/InventoryPlayFab.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

// The claims of this device. They outlast the program, and go one after the other: the back-end remembers the
// last that it has granted.
struct DropClaims {
    std::vector<DropClaim> Open;

    // The empty account has a key of its own, where claims wait that were earned with nobody
    // signed in.
    static std::string KeyOf(const std::string& account) { return "DROP_CLAIMS " + account; }
    static DropClaims Of(const std::string& account) {
        return SaveGame::DevicePrefs()->Deserialize<DropClaims>(SaveGameCategory::Inventory, KeyOf(account));
    }
    void Keep(const std::string& account) const {
        SaveGame::DevicePrefs()->Serialize(SaveGameCategory::Inventory, KeyOf(account), *this);
    }

    SAVED_RECORD(DropClaims)
};

SAVED_MEMBERS(DropClaims, Open)

// A saved match whose end the game was killed too soon to note is played to its end again, and brings no
// more. While heroes are still chosen for it, the store's gifts may be taken day after day.
std::string NewClaim() {
    const BaseGame* game = BaseGame::HasInstance() ? BaseGame::Instance() : nullptr;
    const bool isOfSavedMatch = game && game->IsSingleplayer() && game->State() == GameState::End;
    // The end of the same saved match gives the same name each time it is played, so its claim can
    // be recognised; a new Guid keeps other claims apart.
    return isOfSavedMatch ? game->GameId() : Common::NewGuid();
}

// Whether the back-end has refused, rather than not been reached or not been able to.
bool HasDecided(const PlayFabError& error) {
    using enum PlayFabErrorCode;
    // This rests on the order of the error codes. A claim whose error isn't counted as decided
    // stays open and is sent again later.
    return error.Error >= InvalidRequest && error.Error != NotAuthenticated && error.Error != TooManyAttempts;
}

void WarnOfGaps(std::string_view handler, const InventoryAsset& drop, const DropStatus& status) {
    if (!status.PlayerData) Log::Warn("{0}: {1}, No player data returned", handler, drop.AssetIdString());
    if (status.DropResult == DropResult::Unknown)
        Log::Warn("{0}: {1}, Unknown", handler, drop.AssetIdString());
}

// Without a session the result is empty, and ClaimDrops sends the claim all the same.
std::optional<PlayFab::DropAnalytics> DescribeDrop(const InventoryAsset& drop) {
    using Analytics::AnalyticsController;
    // A match may also end as the game is closed, after its session.
    if (!AnalyticsController::HasInstance() || !AnalyticsController::Instance()->SessionAnalytics())
        return std::nullopt;
    const Analytics::Parameters parameters =
        AnalyticsController::Instance()->DescribeDrop(drop.AssetIdString());
    for (const char* key : {"Version", "SessionId", "AccountId", "EventId"})
        Log::CheckError(LogTag::None, parameters.Find(key), "GrantDrop: Missing {0}", key);
    PlayFab::DropAnalytics analytics{"GrantDrop"};
    for (const auto& [name, value] : parameters) analytics.properties[name] = parameters.Text(name);
    return analytics;
}

}  // namespace

SAVED_MEMBERS(DropClaim, Name, DropId)

// Drops.

const DropStatus* ItemGranterPlayFab::GetDropStatus(const InventoryAsset& asset) const {
    // The pointer stays good until ForgetDrops: a later status overwrites the entry in place.
    const auto found = _dropData.find(&asset);
    return found == _dropData.end() ? nullptr : &found->second;
}

void ItemGranterPlayFab::RefreshDrop(const InventoryAsset& asset) {
    if (!asset.Availability.IsAvailable() || !Account::Current().IsLoggedIn()) return;
    PlayFab::UpdateDropParams params{asset.AssetIdString(), false, CatalogPlayFab::CatalogVersion()};
    // The asset is bound by reference because _dropData is keyed by address. A bound copy would
    // file the status where GetDropStatus never looks.
    PlayFabClient::CallScript<PlayFab::DropStatusPlayFab>(
        &_inventory, "UpdateDrop", params,
        std::bind_front(&ItemGranterPlayFab::OnRefreshDrop, this, std::cref(asset)));
}

void ItemGranterPlayFab::OnRefreshDrop(const InventoryAsset& asset,
                                       const PlayFab::DropStatusPlayFab& result) {
    WarnOfGaps("OnRefreshDrop", asset, result);
    OnDropStatusChanged(asset, result);
}

// A player with an account gets the drop once the server can be reached.
void ItemGranterPlayFab::GrantDrop(const InventoryAsset& asset, ItemAction onReward) {
    const bool hasAccount = Account::Current().IsLoggedIn() || Account::IsPlayOnlineAccount();
    if (!asset.Availability.IsAvailable() || !hasAccount) return;
    const std::string account = InventoryCommon::AccountKey();
    DropClaims claims = DropClaims::Of(account);
    claims.Open.push_back({NewClaim(), asset.AssetIdString()});
    // The claim is stored before anything is sent, so it survives if the program ends before the
    // answer. The reward action is held in memory only.
    claims.Keep(account);
    _rewardActions[claims.Open.back()] = onReward;
    ClaimDrops();
}

// Drops that were earned while nobody could sign in go to the first account that does.
void ItemGranterPlayFab::ClaimDrops() {
    const std::string account = InventoryCommon::AccountKey();
    // A claim added while another is in flight isn't lost: OnClaimDecided comes back here and
    // finds it in the stored list.
    if (_isClaiming || account.empty()) return;
    if (const std::vector<DropClaim> ownerless = DropClaims::Of("").Open; !ownerless.empty()) {
        DropClaims own = DropClaims::Of(account);
        for (const DropClaim& claim : ownerless)
            if (!Common::Contains(own.Open, claim)) own.Open.push_back(claim);
        // The account's list is written before the ownerless one is emptied. If the program ends
        // in between, the claims are in both, and the Contains check keeps them from being added
        // twice.
        own.Keep(account);
        DropClaims().Keep("");
    }
    const std::vector<DropClaim> claims = DropClaims::Of(account).Open;
    if (claims.empty()) return;
    const DropClaim& claim = claims.front();
    const InventoryAsset* drop = FindInventoryAsset(claim.DropId);
    // A drop that can't be found is struck out unasked, or it would stay first and hold up all the
    // claims behind it.
    if (!drop) return OnClaimDecided(account, claim);
    _isClaiming = true;
    // The captures are copies, since the list that claim refers to is gone by the time the answer
    // comes.
    const auto onResult = [=, this](const PlayFab::DropStatusPlayFab& result) {
        // The action must be fetched before OnClaimDecided erases it. For a claim from an earlier
        // run this yields an empty action, which OnGrantDrop passes over.
        const ItemAction onReward = _rewardActions[claim];
        OnClaimDecided(account, claim);
        // If the account has changed meanwhile, the claim is still struck from the list it came
        // from, but nothing is entered for the new account.
        if (account == InventoryCommon::AccountKey()) OnGrantDrop(*drop, onReward, result);
    };
    const auto onError = [=, this](const PlayFabError& error) {
        Log::Error("{0}", error.ToString());
        // An undecided claim stays first in the list. It isn't retried from here, so as not to
        // loop while the server can't be reached; the next call of ClaimDrops sends it.
        _isClaiming = false;
        if (HasDecided(error)) OnClaimDecided(account, claim);
    };
    PlayFab::UpdateDropParams params{drop->AssetIdString(), true, CatalogPlayFab::CatalogVersion(),
                                     DescribeDrop(*drop), claim.Name};
    PlayFabClient::CallScript<PlayFab::DropStatusPlayFab>(&_inventory, "UpdateDrop", params, onResult,
                                                          onError);
}

void ItemGranterPlayFab::OnClaimDecided(const std::string& account, const DropClaim& claim) {
    // The list is read afresh because GrantDrop may have added claims during the request, and
    // writing back an older copy would drop them. Equal claims all go together.
    DropClaims claims = DropClaims::Of(account);
    std::erase(claims.Open, claim);
    claims.Keep(account);
    _rewardActions.erase(claim);
    // This must come before ClaimDrops, which returns at once while the flag is set.
    _isClaiming = false;
    ClaimDrops();
}

void ItemGranterPlayFab::OnGrantDrop(const InventoryAsset& asset, const ItemAction& onReward,
                                     const PlayFab::DropStatusPlayFab& result) {
    WarnOfGaps("OnGrantDrop", asset, result);
    if (result.DropResult == DropResult::NotAvailable)
        Log::Warn("OnGrantDrop: {0}, Not available", asset.AssetIdString());
    // The action is called for each item, so three items mean three calls, whereas UnlockItem
    // reports just the first.
    for (const InventoryAddedItem& added :
         _inventory.AddGrantedItems(result.GrantedItems, &asset, ItemGrantedSource::Drop, true))
        if (onReward) onReward(added);
    _inventory.AddVirtualCurrencyRewards(result.GrantedVirtualCurrency, ItemGrantedSource::Drop);
    // AddGrantedItems reloads by itself if there were items. With currency alone nothing else
    // would fetch the new balances.
    if (result.GrantedItems.empty() && !result.GrantedVirtualCurrency.empty()) _inventory.Load();
    OnDropStatusChanged(asset, result);
}

void ItemGranterPlayFab::OnDropStatusChanged(const InventoryAsset& source, const DropStatus& status) {
    // The status is stored before the event, so a handler that calls GetDropStatus gets the new
    // one.
    _dropData[&source] = status;
    Events::DropStatusChanged.Raise(&source, status);
}

// Unlocks.

bool ItemGranterPlayFab::CanUnlock(const InventoryAsset& asset) const {
    if (!asset.Availability.IsAvailable() || !asset.Unlock.IsEnabled || _inventory.FindItemByAsset(&asset))
        return false;
    // For a once-only bundle, a single owned entry is enough to refuse: with one of three items in
    // hand, the other two can't be unlocked this way.
    return !asset.Unlock.UnlockBundleOnceOnly ||
           std::ranges::none_of(asset.Bundle.Items, [&](const InventoryBundleItem& entry) {
               return _inventory.FindItemByAsset(FindInventoryAsset(entry.Item)) != nullptr;
           });
}

void ItemGranterPlayFab::UnlockItem(const InventoryAsset& asset, bool showRewardPopup, ItemAction onReward,
                                    PlainAction onFailed) {
    // A refusal here calls onFailed before UnlockItem returns, so callers must be ready for it.
    if (!Account::Current().IsLoggedIn() || !CanUnlock(asset)) return ReportOutcome({}, onReward, onFailed);
    PlayFab::UnlockItemParams params{asset.AssetIdString(), CatalogPlayFab::CatalogVersion()};
    const InventoryPlayFab::GainsAction report = [=](const InventoryPlayFab::Gains& added) {
        ReportOutcome(added, onReward, onFailed);
    };
    // TellGains is called here, before the request goes out, because it takes what the player has
    // now as the base. Called in the answer, it could count the unlocked item as old. The asset is
    // held by reference and must outlive the request.
    const auto onResult = [=, this, &asset, tellGains = _inventory.TellGains(&asset, report)](
                              const PlayFab::UnlockItemResult& result) {
        // The player has it already: from another device, or from here, where the answer got lost.
        if (!result.Unlocked && onReward) return _inventory.Load(tellGains, onFailed);
        report(_inventory.AddGrantedItems(result.GrantedItems, &asset, ItemGrantedSource::Unlock,
                                          showRewardPopup));
    };
    // With an onReward, a failed call may still turn out to have granted the item. Without one
    // nobody waits for an item, and the failure goes straight to onFailed.
    PlayFabClient::CallScript<PlayFab::UnlockItemResult>(
        &_inventory, "UnlockItem", params, onResult,
        onReward ? _inventory.UseInDoubt(&asset, report) : LoggedFailure(onFailed));
}

}  // namespace Veskaran::VantleCommon
