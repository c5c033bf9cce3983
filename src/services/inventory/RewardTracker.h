#pragma once

#include "services/inventory/ItemGranter.h"
#include "services/playfab/UtcTime.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class Inventory;

// Counts down to the next refill of each timed drop, and asks the back-end again when it is due.
class RewardTracker : public Vantle::SceneBehaviour {
public:
    static constexpr double MinimumRefreshSeconds = 60;

    struct TrackedRewardInfo {
        const InventoryAsset* DropAsset = nullptr;
        int DropsPerInterval = 0;
        int DropsRemaining = 0;
        VantleCommon::DropResult DropResult = VantleCommon::DropResult::Unknown;
        double RefreshTimeRemaining = 0;            // seconds; a float would lose single frames of a day
        double UntilAsked = MinimumRefreshSeconds;  // the same, and a minute more for each lost answer

        int DropsClaimed() const { return DropsPerInterval - DropsRemaining; }
        int RefreshSecondsRemaining() const;
    };

    struct Events {
        inline static Common::WeakEvent<const TrackedRewardInfo&> TrackedRewardStatusChanged;
    };

    // Null drops are passed over.
    void Track(Inventory& inventory, std::initializer_list<const InventoryAsset*> drops);
    const std::vector<TrackedRewardInfo>& RewardInfos() const { return _rewardInfos; }
    void ForceSendUpdate() const;

private:
    void OnUpdate() override;
    double SecondsSinceLastFrame();
    void OnCurrentUserChanged();
    void Ask(TrackedRewardInfo& info) const;
    void OnDropStatusChanged(const InventoryAsset* source, const DropStatus& status);

    Vantle::WeakReference<Inventory> _inventory;
    std::vector<TrackedRewardInfo> _rewardInfos;
    UtcTime _lastFrame = UtcTime::Now();
};

}  // namespace Veskaran::VantleCommon
