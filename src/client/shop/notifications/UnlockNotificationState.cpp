/*
 * Takes rewards from the inventory's queue and picks a popup for each one it can present.
 * CreateNotification clears the old popup, enters this state and builds the new one, whose
 * callbacks lead either to the next reward and then the main menu, or to the chest in the
 * inventory. _currentNotification and _reward describe what is on screen and are cleared together
 * by HideNotification, so a reward still held when the state is left counts as unseen and is
 * announced later.
 */
#include "client/shop/notifications/UnlockNotificationState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/session/PlayerSaveData.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/notifications/InventoryCoin.h"
#include "client/shop/notifications/UnlockItemNotification.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS_OF(UnlockNotificationState, UIState, UnlockNotificationPrefab, UnlockCoinFlipNotificationPrefab,
                 UnlockChestKeyNotificationPrefab, UnlockFirstChestTutorialPrefab)

namespace {

// Dice and outfits take their models from what they stand for.
bool CanBePresented(const InventoryAsset& asset) {
    const InventoryDisplayType type = asset.DisplayType();
    if (type == InventoryDisplayType::DiceSkin || type == InventoryDisplayType::HeroSkin) return true;
    // A display type of None is refused even if a prefab is named.
    return type != InventoryDisplayType::None && !asset.DisplayPrefab.empty();
}

bool IsWonByCoin(InventoryDisplayType type) {
    return type == InventoryDisplayType::Chest || type == InventoryDisplayType::Key ||
           type == InventoryDisplayType::Coin;
}

}  // namespace

bool UnlockNotificationState::ShowNextReward() {
    // Nothing is popped while a popup is up, since it couldn't be shown yet.
    if (_currentNotification) return false;
    while (const std::optional<InventoryAddedItem> reward = CurrentInventory().PopRewardItem()) {
        const InventoryAsset* asset = reward->Item->Asset();
        // A reward that fails here has already left the queue, and the loop passes on to the next.
        if (asset && asset->ShowNewContentPopup && ShowNotification(*reward)) return true;
    }
    return false;
}

bool UnlockNotificationState::ShowNotification(const InventoryAddedItem& reward) {
    const InventoryAsset* asset = reward.Item->Asset();
    if (!asset || !CanBePresented(*asset)) return false;
    if (asset->DisplayType() == InventoryDisplayType::ChestKey) {
        ShowChestNotification(reward);
    } else {
        // A chest whose source has a generator as its first item gets the toss; the same chest
        // with a null source gets the plain popup.
        const bool flips = IsWonByCoin(asset->DisplayType()) && InventoryCoin::CanFlip(reward.SourceItem);
        CreateNotification(flips ? UnlockCoinFlipNotificationPrefab : UnlockNotificationPrefab)
            .Show(reward.Item, reward.SourceItem, [this] { ReturnToMainMenu(); });
    }
    // Has to follow the calls above, because CreateNotification goes through HideNotification,
    // which clears _reward.
    _reward = reward;
    return true;
}

void UnlockNotificationState::ShowChestNotification(const InventoryAddedItem& reward) {
    // The cast gives access to the Show with four arguments and throws std::bad_cast if the prefab
    // holds another class. The callback captures the asset's pointer, as the reward is only a
    // reference to the caller's object.
    dynamic_cast<UnlockChestKeyNotification&>(CreateNotification(UnlockChestKeyNotificationPrefab))
        .Show(
            reward.Item, reward.SourceItem, [this, chest = reward.Item->Asset()] { OpenItem(*chest, false); },
            [this] { ReturnToMainMenu(); });
}

bool UnlockNotificationState::ShowFirstChestTutorial(const InventoryAsset& chest,
                                                     const InventoryAsset& chestKey, PrologueAct act) {
    // A player who isn't signed in gets the chest later, and so would be led to an empty inventory.
    if (!CurrentInventory().OwnsItem(&chest)) return false;
    // The item is made just for display, and _reward stays empty, so StateExit announces nothing
    // later. The callback refers to the chest, which must outlive the popup.
    CreateNotification(UnlockFirstChestTutorialPrefab)
        .Show(std::make_shared<InventoryItem>(chest, 1), &chestKey, [this, &chest, act] {
            // Recorded when the player closes the popup, by button or by going back, but not when
            // StateExit takes it away.
            PlayerSaveData::Instance()->SetLastViewedPostPrologueActSequence(act);
            OpenItem(chest, true);
        });
    return true;
}

// A match with others may begin before the player has looked at his reward.
void UnlockNotificationState::StateExit() {
    // Comes before HideNotification, which forgets the reward.
    if (_currentNotification && _reward) CurrentInventory().AnnounceLater(*_reward);
    HideNotification();
}

void UnlockNotificationState::StateBack() {
    if (_currentNotification) _currentNotification->OnDismiss();
}

UnlockItemNotification& UnlockNotificationState::CreateNotification(const Vantle::Prefab& prefab) {
    HideNotification();
    StateMachine()->ChangeState(this);
    // HideNotification has just switched the object off, even if no popup was shown.
    SceneObject().SetActive(true);
    _currentNotification = prefab.Create<UnlockItemNotification>(&Transform());
    return *_currentNotification.Target();
}

void UnlockNotificationState::HideNotification() {
    if (UnlockItemNotification* shown = std::exchange(_currentNotification, nullptr))
        Vantle::World::Destroy(shown->SceneObject());
    _reward.reset();
    SceneObject().SetActive(false);
}

// Whatever else is pending is taken up by the main menu, before it flies in.
void UnlockNotificationState::ReturnToMainMenu() {
    // Needed first: ShowNextReward refuses while a popup is current, and StateExit would announce
    // the dismissed reward again.
    HideNotification();
    if (!ShowNextReward()) FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

void UnlockNotificationState::OpenItem(const InventoryAsset& chest, bool isTutorial) {
    // Clears the reward as well, so that leaving for the inventory doesn't put it back among the
    // unseen.
    HideNotification();
    InventoryState::ShowChest(chest, isTutorial);
}

}  // namespace Veskaran::QuorvelVantle
