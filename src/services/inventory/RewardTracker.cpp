#include "services/inventory/RewardTracker.h"

#include <algorithm>
#include <cmath>

#include "assets/economy/StoreAssets.h"
#include "common/core/Time.h"
#include "data/GameDatabase.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

int RewardTracker::TrackedRewardInfo::RefreshSecondsRemaining() const {
    return int(std::ceil(RefreshTimeRemaining));
}

void RewardTracker::Track(Inventory& inventory, std::initializer_list<const InventoryAsset*> drops) {
    _inventory = &inventory;
    for (const InventoryAsset* drop : drops)
        if (drop) _rewardInfos.push_back({.DropAsset = drop});
    ItemGranter::Events::DropStatusChanged.Add(this, &RewardTracker::OnDropStatusChanged);
    Account::Current().EventLogin.Add(this, &RewardTracker::OnCurrentUserChanged);
    OnCurrentUserChanged();
}

void RewardTracker::ForceSendUpdate() const {
    for (const TrackedRewardInfo& info : _rewardInfos) Events::TrackedRewardStatusChanged.Raise(info);
}

void RewardTracker::OnCurrentUserChanged() {
    if (!Account::Current().IsLoggedIn()) return;
    ItemGranter& granter = _inventory->ItemGranter();
    for (const TrackedRewardInfo& info : _rewardInfos) granter.RefreshDrop(*info.DropAsset);
    for (const StoreItemAsset* entry : GameDatabase::Instance()->GetAssets<StoreItemAsset>())
        if (entry->IsFreeInventoryItem()) granter.RefreshDrop(*entry->InventoryItemAsset());
}

void RewardTracker::OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status) {
    const auto info = std::ranges::find(_rewardInfos, source, &TrackedRewardInfo::DropAsset);
    if (info == _rewardInfos.end()) return;
    if (status.Configuration) info->DropsPerInterval = status.Configuration->DropsPerInterval;
    if (status.PlayerData) info->DropsRemaining = status.PlayerData->DropsRemaining;
    info->DropResult = status.DropResult;
    info->RefreshTimeRemaining = std::max(
        MinimumRefreshSeconds, std::chrono::duration<double>(status.TimeRemainingAsTimeSpan()).count());
    Events::TrackedRewardStatusChanged.Raise(*info);
}

void RewardTracker::OnUpdate() {
    for (TrackedRewardInfo& info : _rewardInfos) {
        const int shown = info.RefreshSecondsRemaining();
        info.RefreshTimeRemaining = std::max(0.0, info.RefreshTimeRemaining - Time::UnscaledDeltaTime());
        if (info.RefreshSecondsRemaining() == shown) continue;
        Events::TrackedRewardStatusChanged.Raise(info);
        if (info.RefreshSecondsRemaining() == 0 && Account::Current().IsLoggedIn())
            _inventory->ItemGranter().RefreshDrop(*info.DropAsset);
    }
}

}  // namespace Veskaran::VantleCommon
