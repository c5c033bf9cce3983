#pragma once

#include "services/inventory/RewardTracker.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class Beckoning;
class UIControllerIcon;
class UILabel;

// Shows the two timed drops in the main menu: the day's gift, and how many more matches will bring a find.
class UIRewardTracker : public Vantle::SceneBehaviour {
public:
    using TrackedRewardInfo = VantleCommon::RewardTracker::TrackedRewardInfo;

    Vantle::WeakReference<Vantle::SceneObject> FreeDropWidget, FreeDropLockSprite, DailyDropsWidget;
    Vantle::WeakReference<Vantle::UISprite> FreeDropSprite;
    Vantle::WeakReference<UILabel> FreeDropLabel, DailyDropsLabel;
    Vantle::WeakReference<Vantle::UIButton> FreeDropButton;
    Vantle::WeakReference<UIControllerIcon> FreeDropGlyph;
    Vantle::WeakReference<Beckoning> FreeDropAvailableAnim;
    Vantle::WeakReference<Vantle::Transform> DailyDropIndicatorsParent;
    Vantle::Prefab DailyDropAvailablePrefab, DailyDropUnavailablePrefab;

    void OnTrackedRewardStatusChanged(const TrackedRewardInfo& info);
    void OpenStoreForFreeDrop();

protected:
    void OnWake() override;
    void OnStart() override;

private:
    void OnGlyph();
    void OnFreeDropStatusChanged(const TrackedRewardInfo& info);
    void OnDailyDropsStatusChanged(const TrackedRewardInfo& info);

    std::pair<int, int> _indicated;  // drops claimed, and in all

    SAVED_RECORD(UIRewardTracker)
};

}  // namespace Veskaran::QuorvelVantle
