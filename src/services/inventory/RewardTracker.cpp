/*
 * Keeps a countdown for each tracked drop and tells listeners when it changes. Track subscribes to
 * status and login events and asks for the first statuses; each answer arrives in
 * OnDropStatusChanged and sets both timers, which OnUpdate runs down until it is time to ask
 * again. Track must come first, as the requests go through the inventory it sets.
 */
#include "services/inventory/RewardTracker.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "assets/economy/StoreAssets.h"
#include "common/core/Time.h"
#include "data/GameDatabase.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

int RewardTracker::TrackedRewardInfo::RefreshSecondsRemaining() const {
    // Rounded up, so 59.2 shows as 60, and 0 appears only once the time is really up.
    return int(std::ceil(RefreshTimeRemaining));
}

void RewardTracker::Track(Inventory& inventory, std::initializer_list<const InventoryAsset*> drops) {
    _inventory = &inventory;
    for (const InventoryAsset* drop : drops)
        if (drop) _rewardInfos.push_back({.DropAsset = drop});
    ItemGranter::Events::DropStatusChanged.Add(this, &RewardTracker::OnDropStatusChanged);
    Account::Current().EventLogin.Add(this, &RewardTracker::OnCurrentUserChanged);
    // Somebody may be logged in already, and then no login event would come to start the first
    // requests.
    OnCurrentUserChanged();
}

void RewardTracker::ForceSendUpdate() const {
    for (const TrackedRewardInfo& info : _rewardInfos) Events::TrackedRewardStatusChanged.Raise(info);
}

void RewardTracker::OnCurrentUserChanged() {
    if (!Account::Current().IsLoggedIn()) return;
    for (TrackedRewardInfo& info : _rewardInfos) Ask(info);
    for (const StoreItemAsset* entry : GameDatabase::Instance()->GetAssets<StoreItemAsset>())
        if (entry->IsFreeInventoryItem()) _inventory->ItemGranter().RefreshDrop(*entry->InventoryItemAsset());
}

// The answer tells when to ask next; without one, it is in a minute.
void RewardTracker::Ask(TrackedRewardInfo& info) const {
    // Set before the request, or OnUpdate would ask again in every frame until the answer came.
    info.UntilAsked = MinimumRefreshSeconds;
    _inventory->ItemGranter().RefreshDrop(*info.DropAsset);
}

void RewardTracker::OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status) {
    const auto info = std::ranges::find(_rewardInfos, source, &TrackedRewardInfo::DropAsset);
    if (info == _rewardInfos.end()) return;
    // Each drop has a mark on the screen, and a server may say anything.
    constexpr int MostDrops = 100;
    if (status.Configuration)
        info->DropsPerInterval = std::clamp(status.Configuration->DropsPerInterval, 0, MostDrops);
    if (status.PlayerData) info->DropsRemaining = status.PlayerData->DropsRemaining;
    info->DropResult = status.DropResult;
    // An answer of 5 seconds, zero or less counts as 60, which keeps the requests at least a
    // minute apart; 3600 stays 3600.
    info->RefreshTimeRemaining = std::max(
        MinimumRefreshSeconds, std::chrono::duration<double>(status.TimeRemainingAsTimeSpan()).count());
    info->UntilAsked = info->RefreshTimeRemaining;
    Events::TrackedRewardStatusChanged.Raise(*info);
}

// The frames' clock stands still while the device sleeps, and the back-end's doesn't.
double RewardTracker::SecondsSinceLastFrame() {
    const UtcTime now = UtcTime::Now();
    const double byWallClock = double(now.Seconds - std::exchange(_lastFrame, now).Seconds);
    // After 600 seconds of sleep, the whole 600 are counted. Gaps of up to a minute, and a clock
    // that was set back, use the frame time.
    return byWallClock > MinimumRefreshSeconds ? byWallClock : Time::UnscaledDeltaTime();
}

void RewardTracker::OnUpdate() {
    const double passed = SecondsSinceLastFrame();
    for (TrackedRewardInfo& info : _rewardInfos) {
        const int shown = info.RefreshSecondsRemaining();
        info.RefreshTimeRemaining = std::max(0.0, info.RefreshTimeRemaining - passed);
        // Listeners hear of whole seconds, not frames: from 59.9 to 59.1 both show 60 and nothing
        // is raised, while reaching 59.0 raises the event.
        if (info.RefreshSecondsRemaining() != shown) Events::TrackedRewardStatusChanged.Raise(info);
        info.UntilAsked -= passed;
        if (info.UntilAsked <= 0 && Account::Current().IsLoggedIn()) Ask(info);
    }
}

}  // namespace Veskaran::VantleCommon
