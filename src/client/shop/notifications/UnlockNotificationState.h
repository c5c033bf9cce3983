#pragma once

#include "client/frontend/FrontendNeighbours.h"
#include "client/ui/menus/UIState.h"
#include "services/inventory/InventoryItem.h"

namespace Veskaran::QuorvelVantle {

class UnlockItemNotification;

// The screen on which rewards are presented, one at a time. Without a notification it is an empty backdrop
// for the boxes of others.
class UnlockNotificationState : public UIState, public FrontendRewards {
public:
    Vantle::Prefab UnlockNotificationPrefab, UnlockCoinFlipNotificationPrefab,
        UnlockChestKeyNotificationPrefab, UnlockFirstChestTutorialPrefab;

    // False for an item that has no model or no display type.
    bool ShowNotification(const VantleCommon::InventoryAddedItem& reward);
    bool ShowNextReward() override;
    bool ShowFirstChestTutorial(const QuorvelEngine::InventoryAsset& chest,
                                const QuorvelEngine::InventoryAsset& chestKey,
                                QuorvelEngine::PrologueAct act) override;

    void StateEnter() override {}
    void StateExit() override;
    void StateBack() override;

private:
    void ShowChestNotification(const VantleCommon::InventoryAddedItem& reward);
    UnlockItemNotification& CreateNotification(const Vantle::Prefab& prefab);
    void HideNotification();
    void ReturnToMainMenu();
    void OpenItem(const QuorvelEngine::InventoryAsset& chest, bool isTutorial);

    Vantle::WeakReference<UnlockItemNotification> _currentNotification;
    std::optional<VantleCommon::InventoryAddedItem> _reward;

    SAVED_RECORD(UnlockNotificationState)
};

}  // namespace Veskaran::QuorvelVantle
