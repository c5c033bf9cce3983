/*
 * Drives two menu widgets from the reward tracker's events: one for the daily drop, with its
 * picture and a countdown or a call to log in, the other for the drops at the end of a game, with
 * a row of indicators. Both are hidden until an event says that a drop can still come. The texts
 * are written only when an event arrives, so the countdown moves no faster than the events do. A
 * press leads to the store, or to the account screens if a login is needed.
 */
#include "client/shop/unlocks/UIRewardTracker.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/input/UIControllerIcon.h"
#include "client/session/MetaGame.h"
#include "client/shop/store/StoreFacts.h"
#include "client/shop/unlocks/Beckoning.h"
#include "client/ui/UILabel.h"
#include "client/ui/localised/TimeLeft.h"
#include "client/ui/menus/ModalInput.h"
#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "localisation/StringTable.h"
#include "services/account/Account.h"
#include "services/store/Catalog.h"
#include "services/store/Store.h"
#include "shell/app/App.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;
using Common::Platform;

SAVED_MEMBERS(UIRewardTracker, FreeDropWidget, FreeDropLockSprite, DailyDropsWidget, FreeDropSprite,
              FreeDropLabel, DailyDropsLabel, FreeDropButton, FreeDropGlyph, FreeDropAvailableAnim,
              DailyDropIndicatorsParent, DailyDropAvailablePrefab, DailyDropUnavailablePrefab)

namespace {

// Until the catalog is loaded this is false, and the widgets stay hidden until an event that comes
// after it.
bool CanDropStillCome(const RewardTracker::TrackedRewardInfo& info) {
    return MetaGame::Instance()->Service<Catalog>()->IsLoaded() && IsDropAvailableInFuture(info.DropResult);
}

// Only a phone asks for it, and then the store has no gift either.
bool NeedsLogin() {
    return IsAccountAtRisk() || (Platform::IsMobilePlatform() && !Account::Current().IsLoggedIn());
}

// The picture of a drop's first thing, which may be a currency; empty, with a warning, where there is none.
std::string FreeDropPicture(const InventoryAsset& drop) {
    const std::string id = drop.AssetIdString();
    // The order matters: the list must be known to hold something before its front is read.
    if (!MetaGame::Instance()->Service<Catalog>()->FindItem(id))
        Log::Warn(LogTag::Inventory, "OnFreeDropStatusChanged: Couldn't find catalog item for free drop {0}",
                  id);
    else if (drop.Bundle.Items.empty())
        Log::Warn(LogTag::Inventory, "OnFreeDropStatusChanged: Free drop {0} doesnt contain bundle items",
                  id);
    else if (const InventoryAsset* first = FindInventoryAsset(drop.Bundle.Items.front().Item))
        return first->DisplaySprite;
    else
        Log::Warn(LogTag::Inventory, "OnFreeDropStatusChanged: Couldn't find item asset for free drop {0}",
                  drop.Bundle.Items.front().Item.ToString());
    return "";
}

std::string EndGameDropsText(int seconds) {
    constexpr int Day = 24 * 3600;
    // Whole days are dropped, and the mobile text gets full hours, rounded down: 100000 seconds
    // leave 13600 after the day, which is 3 hours.
    if (Platform::IsMobilePlatform())
        return StringTable::Text("UI_REWARDTRACKER_ENDGAMEDROPS_TIMELEFT", seconds % Day / 3600);
    return Common::Format("{0} [b]{1}[/b]", StringTable::Text("UI_REWARDTRACKER_ENDGAMEDROPS_TIMELEFT_STEAM"),
                          TimeLeftText(std::chrono::seconds(seconds % Day)));
}

}  // namespace

void UIRewardTracker::OnWake() {
    FreeDropButton->Clicked.Add(this, &UIRewardTracker::OpenStoreForFreeDrop);
    FreeDropGlyph->OnClick.Add(this, &UIRewardTracker::OnGlyph);
    FreeDropWidget->SetActive(false);
    DailyDropsWidget->SetActive(false);
}

void UIRewardTracker::OnStart() {
    const Store* store = MetaGame::Instance()->Service<Store>();
    // Without a store, or in an automated run, the whole object goes, before it has subscribed to
    // anything.
    if (!store || !store->StoreAvailable() || App::Instance()->IsAutomation)
        return Vantle::World::Destroy(SceneObject());
    RewardTracker::Events::TrackedRewardStatusChanged.Add(this,
                                                          &UIRewardTracker::OnTrackedRewardStatusChanged);
    // Forced only after subscribing; otherwise the update would pass this object by and the
    // widgets would stay hidden until the next one.
    MetaGame::Instance()->Service<RewardTracker>()->ForceSendUpdate();
}

void UIRewardTracker::OnTrackedRewardStatusChanged(const TrackedRewardInfo& info) {
    if (info.DropAsset == MetaGame::Instance()->DailyDrop()) OnFreeDropStatusChanged(info);
    if (info.DropAsset == MetaGame::Instance()->EndGameDrop()) OnDailyDropsStatusChanged(info);
}

void UIRewardTracker::OnFreeDropStatusChanged(const TrackedRewardInfo& info) {
    FreeDropWidget->SetActive(CanDropStillCome(info));
    if (!FreeDropWidget->ActiveSelf()) return;
    const bool needsLogin = NeedsLogin();
    // A needed login outranks a waiting gift, here and in the label below.
    const bool isReady = !needsLogin && info.DropsRemaining > 0;
    FreeDropSprite->SetSprite(FreeDropPicture(*info.DropAsset));
    FreeDropSprite->SetGreyscale(needsLogin);
    if (FreeDropLockSprite) FreeDropLockSprite->SetActive(needsLogin);
    // The button works in both cases because a press leads to the login in one and to the gift in
    // the other. It is dead only during the countdown.
    FreeDropButton->SetInteractive(needsLogin || isReady);
    FreeDropGlyph->SetEnabled(needsLogin || isReady);
    // Beckoning stops when it is disabled, so it isn't started in a hidden menu. The next event
    // after the menu is back starts it.
    FreeDropAvailableAnim->Play(isReady && FreeDropWidget->ActiveInHierarchy());

    const int seconds = info.RefreshSecondsRemaining();
    // 3725 seconds give 01:02:05. The hours don't wrap at a day, so 90000 seconds give 25:00:00.
    FreeDropLabel->SetText(
        needsLogin ? "UI_ACCOUNT_LOGIN"
        : isReady  ? "UI_REWARDTRACKER_FREEITEM"
                   : Common::Format("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60));
}

void UIRewardTracker::OnDailyDropsStatusChanged(const TrackedRewardInfo& info) {
    DailyDropsWidget->SetActive(CanDropStillCome(info));
    if (!DailyDropsWidget->ActiveSelf()) return;
    // As long as there are finds to come, there is nothing to wait for.
    const int seconds = info.RefreshSecondsRemaining();
    if (DailyDropsLabel)
        DailyDropsLabel->SetText(info.DropsClaimed() >= info.DropsPerInterval
                                     ? EndGameDropsText(seconds)
                                     : "UI_REWARDTRACKER_ENDGAMEDROPS");

    const std::pair drops(info.DropsClaimed(), info.DropsPerInterval);
    // Stores the new pair and compares the old one with it, so the row is rebuilt only when a
    // number has changed.
    if (!DailyDropIndicatorsParent || std::exchange(_indicated, drops) == drops) return;
    // Works on a copy of the children, since destroying them may change the list that is being
    // walked.
    for (Vantle::Transform* old : std::vector(DailyDropIndicatorsParent->Children()))
        Vantle::World::Destroy(old->SceneObject());
    // Claimed drops come first: with 2 of 5 claimed, two unavailable indicators are followed by
    // three available ones.
    for (int i = 0; i < info.DropsPerInterval; i++)
        (i < info.DropsClaimed() ? DailyDropUnavailablePrefab : DailyDropAvailablePrefab)
            .Instantiate(DailyDropIndicatorsParent);
}

// The glyph is heard wherever the player is, and while nothing is on offer to him.
void UIRewardTracker::OnGlyph() {
    // Without a login the glyph does nothing, and only the button leads to the account screens.
    if (Account::Current().IsLoggedIn() && !ModalInput::IsBlocking() && !FrontendStore::Get().IsOpen())
        OpenStoreForFreeDrop();
}

void UIRewardTracker::OpenStoreForFreeDrop() {
    const FrontendManager& frontend = *FrontendManager::Instance();
    if (!frontend.StateMachine().IsShowing("MainMenuState")) return;
    // Both tests are needed: away from phones NeedsLogin can be false although nobody is logged
    // in, and a player who is logged in may still have an account at risk.
    if (Account::Current().IsLoggedIn() && !NeedsLogin())
        frontend.ShowStore(MetaGame::Instance()->DailyDrop()->AssetId());
    else
        AccountSelectState::Open<AccountChooseScreen>();
}

}  // namespace Veskaran::QuorvelVantle
