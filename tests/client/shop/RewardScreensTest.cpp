#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/audio/FMODAudioSource.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/hud/victory/UIRankBadge.h"
#include "client/session/economy/HubEconomy.h"
#include "client/shop/inventory/InventoryItemSlot.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateOpenItem.h"
#include "client/shop/inventory/InventoryStateTransmogrify.h"
#include "client/shop/notifications/InventoryCoin.h"
#include "client/shop/notifications/UnlockItemNotification.h"
#include "client/shop/notifications/UnlockNotificationState.h"
#include "client/shop/unlocks/Beckoning.h"
#include "client/shop/unlocks/UIRewardTracker.h"
#include "client/shop/unlocks/UIUnlockablesButton.h"
#include "client/shop/unlocks/UnlockablePanel.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/MessagePanel.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"
#include "services/inventory/InventoryCommon.h"
#include "services/playfab/PlayFabClient.h"
#include "services/users/UserStatInt.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/UISprite.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

namespace {

using Vantle::World;
using VantleCommon::FindInventoryAsset;

// The real menus, signed in.
class RewardScreensTest : public RunningGame {
protected:
    RewardScreensTest() {
        Vantle::RegisterTemplateText("scenes/Frontend",
                                     Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
        StartProgram();
        Seconds(1);
        VantleCommon::Account::Current().Login(true);
        EXPECT_TRUE(RunUntil([] { return Holdings().IsLoaded(); }));
        Screens().ChangeToMainMenu();
        Seconds(1);
    }

    static VantleCommon::Inventory& Holdings() { return *Hub().Service<VantleCommon::Inventory>(); }
    static FrontendStateMachine& Screens() { return FrontendManager::Instance()->StateMachine(); }
    static UnlockNotificationState& Rewards() {
        return *World::FindAll<UnlockNotificationState>(World::Inactive::Include).front();
    }
    static void Grant(const char* item, const char* source = "", int amount = 1) {
        Holdings().OnItemGranted(
            {FindInventoryAsset(source),
             std::make_shared<VantleCommon::InventoryItem>(*FindInventoryAsset(item), amount), amount},
            VantleCommon::ItemGrantedSource::Drop, true);
    }
    // From here on the back-end fails, whatever is done with it.
    static const QuorvelEngine::InventoryAsset& Forge(const char* item, int amount) {
        struct FailingBackend : VantleCommon::BackendLink {
            void Send(const std::string&, const std::string&, const std::string&) override {}
            std::optional<VantleCommon::BackendAnswer> Receive() override {
                return VantleCommon::BackendAnswer::Failure({});
            }
        };
        VantleCommon::PlayFabClient::Instance()->SetLink(std::make_unique<FailingBackend>());
        dynamic_cast<VantleCommon::InventoryCommon&>(Holdings()).AddItemFake(item, amount);
        Holdings().PopRewardItem();
        return *FindInventoryAsset(item);
    }
    static bool ConfirmsAnError() {
        if (!RunUntil([] { return FrontendManager::Instance()->IsMessageShowing(); }, 10)) return false;
        Seconds(0.5f);
        FrontendManager::Instance()->MessagePanel->Dismiss();
        Seconds(1);
        return true;
    }
};

TEST_F(RewardScreensTest, RewardsAreShownNewestFirstAndOnlyALotIsTossedFor) {
    Grant("KeyWayside", "DropEndGame");
    Grant("Signet02");  // has no model
    Grant("ChestWayside", "RewardPrologueChest");
    Grant("CurrencyShards", "DropDaily", 250);
    for (const char* name : {"250 Shards", "Wayside Chest"}) {
        Seconds(1);
        ASSERT_TRUE(World::Find<UnlockItemNotification>());
        EXPECT_EQ(World::Find<UnlockItemNotification>()->Name->Text(), name);
        Rewards().StateBack();
    }

    ASSERT_TRUE(RunUntil([] { return World::Find<InventoryCoin>() != nullptr; }));
    InventoryCoin& coin = *World::Find<InventoryCoin>();
    std::set<std::string> faces;
    RunUntil([&] { return faces.insert(coin.MeshRenderer->ModelName()), faces.size() == 2; });
    EXPECT_TRUE(faces.contains("FateCoin:Chest"));
    Seconds(1.8f);
    coin.UpdateTexture();
    EXPECT_EQ(coin.MeshRenderer->ModelName(), "FateCoin:Key");
    Rewards().StateBack();
    EXPECT_TRUE(Screens().IsShowing("MainMenuState"));
}

TEST_F(RewardScreensTest, AMatchWithOthersPutsOffARewardAndTakesTheOfferAway) {
    Grant("CurrencyShards", "DropDaily", 250);
    Seconds(1);
    ASSERT_TRUE(World::Find<UnlockItemNotification>());
    FrontendManager::Instance()->MultiplayerShowConnecting();
    Seconds(1);
    EXPECT_FALSE(World::Find<UnlockItemNotification>());
    Screens().ChangeToMainMenu();
    Seconds(1);
    ASSERT_TRUE(World::Find<UnlockItemNotification>());
    Rewards().StateBack();

    FrontendScreen::ShowStoreOfferMessageOnLoad = true;
    ASSERT_TRUE(RunUntil([] { return FrontendManager::Instance()->IsMessageShowing(); }));
    FrontendManager::Instance()->MultiplayerShowConnecting();
    Seconds(1);
    EXPECT_FALSE(FrontendManager::Instance()->IsMessageShowing());
    EXPECT_TRUE(Screens().IsShowing("MultiplayerConnectState"));
}

TEST_F(RewardScreensTest, TheOfferWaitsUntilTheMessageBeforeItHasBeenRead) {
    const FrontendManager& menus = *FrontendManager::Instance();
    FrontendScreen::ShowAFKKickStateOnLoad = FrontendScreen::ShowStoreOfferMessageOnLoad = true;
    Seconds(1);
    EXPECT_TRUE(menus.MessagePanel->IsShowing());
    EXPECT_FALSE(menus.StoreOfferMessagePanel->IsShowing());
    menus.MessagePanel->Dismiss();
    EXPECT_TRUE(RunUntil([&] { return menus.StoreOfferMessagePanel->IsShowing(); }));
    menus.StoreOfferMessagePanel->Decline();
}

// The offer has come with a match, and the account has gone since.
TEST_F(RewardScreensTest, NobodyIsLedToAStoreThatIsShut) {
    VantleCommon::Account::Current().Logout();
    FrontendScreen::ShowStoreOfferMessageOnLoad = true;
    EXPECT_TRUE(RunUntil([] { return !FrontendScreen::ShowStoreOfferMessageOnLoad; }));
    EXPECT_FALSE(FrontendManager::Instance()->IsMessageShowing());
}

TEST_F(RewardScreensTest, TheFirstChestLeadsToItsOpeningAndIsRecorded) {
    using QuorvelEngine::PrologueAct;
    const auto& chest = *FindInventoryAsset("ChestWayside");
    const auto& bundle = *FindInventoryAsset("RewardPrologueChest");
    EXPECT_FALSE(FrontendRewards::Get().ShowFirstChestTutorial(chest, bundle, PrologueAct::Act4));
    Hub().Rewards().UnlockItem(bundle);
    Seconds(1);
    ASSERT_TRUE(FrontendRewards::Get().ShowFirstChestTutorial(chest, bundle, PrologueAct::Act4));
    Seconds(1);
    Rewards().StateBack();
    EXPECT_EQ(SaveData().GetLastViewedPostPrologueActSequence(), PrologueAct::Act4);
    EXPECT_TRUE(Screens().IsShowing("InventoryState"));
}

TEST_F(RewardScreensTest, AChestThatIsRefusedGoesBackToItsPlaceWithItsKey) {
    const auto& key = Forge("KeyWayside", 1);
    InventoryState::ShowChest(Forge("ChestWayside", 1));
    Seconds(1);
    InventoryState& screen = *World::Find<InventoryState>();
    for (int attempt = 0; attempt < 2; ++attempt) {
        screen.OpenState->OnOpenSelected();
        ASSERT_TRUE(ConfirmsAnError());
        EXPECT_EQ(screen.CountLeft(&key), 1);
    }
}

TEST_F(RewardScreensTest, WhatAChestHeldIsPresentedLaterIfAMatchWithOthersBeginsMeanwhile) {
    Hub().Rewards().UnlockItem(*FindInventoryAsset("RewardPrologueChest"));
    Seconds(1);
    InventoryState::ShowChest(*FindInventoryAsset("ChestWayside"));
    Seconds(1);
    World::Find<InventoryStateOpenItem>()->OnOpenSelected();
    Seconds(1);
    FrontendManager::Instance()->MultiplayerShowConnecting();
    Seconds(1);
    Screens().ChangeToMainMenu();
    Seconds(1);
    EXPECT_TRUE(World::Find<UnlockItemNotification>());
}

TEST_F(RewardScreensTest, TheFirstChestCanBeLeftByWhoIsSignedOutMeanwhile) {
    Forge("KeyWayside", 1);
    InventoryState::ShowChest(Forge("ChestWayside", 1), true);
    Seconds(1);
    VantleCommon::Account::Current().Logout();
    InventoryState& screen = *World::Find<InventoryState>();
    screen.OpenState->OnOpenSelected();
    ASSERT_TRUE(ConfirmsAnError());
    screen.StateBack();
    EXPECT_NE(screen.CurrentState(), screen.OpenState.Target());
}

TEST_F(RewardScreensTest, AChestStopsRattlingWhenItsKeyIsPutBackForIt) {
    Forge("KeyWayside", 1);
    InventoryState::ShowChest(Forge("ChestWayside", 1));
    Seconds(1);
    const auto countRattles = [] {
        return std::ranges::count_if(World::FindAll<FMODAudioSource>(), [](const FMODAudioSource* source) {
            return source->Audio().Name() == "ChestShake";
        });
    };
    Vantle::Transform& menu = *World::Find<InventoryStateOpenItem>()->Transform().FindChild("Menu");
    menu.FindChild("KeyHome/Key")->SetPosition(menu.FindChild("ChestPlace")->Position());
    Seconds(0.5f);
    EXPECT_EQ(countRattles(), 1);
    VantleCommon::Inventory::Events::InventoryChanged.Raise();
    Seconds(0.5f);
    EXPECT_EQ(countRattles(), 0);
}

TEST_F(RewardScreensTest, TheCollectionCanBeLeftWhileItLoadsAndIsThereTheNextTime) {
    dynamic_cast<VantleCommon::InventoryCommon&>(Holdings()).InventoryCommon::Load();  // which fails
    Screens().ChangeTo("InventoryState");
    const auto isLoadingShown = [] {
        const Vantle::Transform& hourglass =
            *World::Find<InventoryState>()->Transform().FindChild("Board/Loading");
        return hourglass.SceneObject().ActiveSelf();
    };
    EXPECT_TRUE(isLoadingShown());
    Screens().ChangeToMainMenu();
    ASSERT_TRUE(RunUntil([] { return Holdings().IsLoaded(); }));
    Screens().ChangeTo("InventoryState");
    Seconds(1);
    EXPECT_FALSE(isLoadingShown());
}

TEST_F(RewardScreensTest, ItemsShownAsPicturesGetModelsForTheVortexAndOutlastARefusal) {
    const auto& scrap = Forge("ScrapWolf02", 5);
    const std::shared_ptr<void> pictures(nullptr,
                                         [](void*) { VantleCommon::Inventory::ForceUse2DPreviews = false; });
    VantleCommon::Inventory::ForceUse2DPreviews = true;
    Screens().ChangeTo("InventoryState");
    Seconds(1);
    InventoryState& screen = *World::Find<InventoryState>();
    screen.SetSelected(&scrap);
    screen.ChangeState(screen.TransmogrifyState);
    while (screen.CountLeft(&scrap) > 0) screen.FindSlot(&scrap)->Press();
    const InventoryItemSlot& pooled = *screen.TransmogrifyState->Slots().back();
    EXPECT_FALSE(pooled.InGameAsset());

    screen.TransmogrifyState->OnTransmogrifySelect();
    Frames();
    EXPECT_TRUE(pooled.InGameAsset());
    ASSERT_TRUE(ConfirmsAnError());
    EXPECT_EQ(screen.CountLeft(&scrap), 5);
}

TEST_F(RewardScreensTest, ChallengesThatCannotBeLoadedLeadBackToTheMenu) {
    VantleCommon::Account::Current().Logout();
    Holdings().Load();
    Screens().ChangeTo("UnlocksState");
    EXPECT_TRUE(ConfirmsAnError());
    EXPECT_TRUE(Screens().IsShowing("MainMenuState"));
}

TEST_F(RewardScreensTest, AnEarnedSignetIsLockedUntilClaimedAndARefusalKeepsIt) {
    const Beckoning& pulse = *World::Find<UIUnlockablesButton>()->SceneObject().ComponentBelow<Beckoning>();
    EXPECT_FALSE(pulse.IsPlaying());
    VantleCommon::UserStatInt(VantleCommon::UserStatKey::GamesCompleted).SetValue(1);
    Seconds(1);
    World::Find<UIUnlockablesButton>()->CheckClaimables();
    EXPECT_TRUE(pulse.IsPlaying());

    Screens().ChangeTo("UnlocksState");
    Seconds(1);
    UnlockablePanel& panel = *World::FindByName("Signets")->Component<UnlockablePanel>();
    const Earnable first = *panel.Current();
    panel.Next();
    EXPECT_NE(panel.Current()->LoadoutItem, first.LoadoutItem);
    panel.Prev();
    panel.Prev();
    EXPECT_FALSE(panel.Current()->IsClaimable());
    panel.Next();
    const auto isLocked = [&] { return first.LoadoutItem->IsLockedForLocalPlayer(first.Clan->AssetId()); };
    EXPECT_TRUE(isLocked());
    panel.Claim();
    ASSERT_TRUE(RunUntil([&] { return !panel.IsClaiming(); }));
    EXPECT_FALSE(isLocked());
    EXPECT_NE(panel.Current()->LoadoutItem, first.LoadoutItem);

    // The back-end grants nothing twice.
    panel.Setup({first}, "Rings");
    panel.Claim();
    EXPECT_TRUE(panel.IsClaiming());
    ASSERT_TRUE(RunUntil([&] { return !panel.IsClaiming(); }));
    EXPECT_TRUE(panel.Current());
}

TEST_F(RewardScreensTest, TheDropsCountDownAndTheirIndicatorsFollowEachFind) {
    UIRewardTracker& widget = *World::Find<UIRewardTracker>();
    constexpr auto Spent = VantleCommon::DropResult::NoDropsRemaining;
    widget.OnTrackedRewardStatusChanged({Hub().DailyDrop(), 1, 0, Spent, 90061});
    widget.OnTrackedRewardStatusChanged({Hub().EndGameDrop(), 5, 0, Spent, 90061});
    EXPECT_EQ(widget.FreeDropLabel->Text(), "25:01:01");
    EXPECT_NE(widget.DailyDropsLabel->Text().find("1h 1m"), std::string::npos);
    widget.OnTrackedRewardStatusChanged({Hub().EndGameDrop(), 5, 4, Spent, 90061});
    EXPECT_EQ(widget.DailyDropsLabel->Text().find("1h 1m"), std::string::npos) << "there are some to come";
    Frames();
    const auto indicators =
        widget.DailyDropIndicatorsParent->SceneObject().ComponentsBelow<Vantle::UISprite>();
    EXPECT_EQ(indicators.size(), 5u);
    EXPECT_EQ(std::ranges::count_if(indicators, &Vantle::UISprite::IsGreyscale), 1);
}

TEST_F(RewardScreensTest, ARankBadgeRefusesRanksThatThereArent) {
    UIRankBadge& badge = *Vantle::Prefab("hud/victory/RankBadge").Create<UIRankBadge>();
    badge.SetRank(5, 3);
    for (const int rank : {0, 11}) badge.SetRank(rank, 1);
    EXPECT_EQ(badge.CurrentRank(), 5);
    EXPECT_EQ(badge.ActiveStars(), 3);
    badge.SetRank(7, 99);
    EXPECT_EQ(badge.ActiveStars(), 8);
    badge.SetAIBadge();
    EXPECT_EQ(badge.CurrentRank(), -1);
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
