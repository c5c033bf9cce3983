/*
 * Plays the store as a new player would: the StoreScreen tests start the program, sign in, open
 * the panel and call its handlers, then compare the visible texts, the grid cells, the balances
 * and the inventory. SignIn has to come first, because the helpers look up living objects of the
 * running program by type. Purchases and claims are answered over several frames, so Settle
 * separates a press from its outcome, and where a test leaves it out, the state in between is what
 * it checks. Two tests ahead of these check cell placement and countdown texts on their own.
 */
#include "assets/LoadoutItemAsset.h"
#include "assets/PlayerProfile.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/frontend/account/AccountSelectState.h"
#include "client/frontend/news/NewsFeedCollection.h"
#include "client/frontend/news/NewsFeedItem.h"
#include "client/hud/cards/counters/UICounter.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/store/StoreButton.h"
#include "client/shop/store/StoreCategoryController.h"
#include "client/shop/store/StoreGridController.h"
#include "client/shop/store/StoreGridItem.h"
#include "client/shop/store/StoreItemInfoController.h"
#include "client/shop/store/StoreItemPreview.h"
#include "client/shop/store/StoreLayout.h"
#include "client/shop/store/StorePanel.h"
#include "client/shop/unlocks/UIRewardTracker.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "services/account/Account.h"
#include "services/backend/Database.h"
#include "services/playfab/PlayFabClient.h"
#include "stage/input/Input.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace std::chrono_literals;
using namespace VantleCommon;
using QuorvelEngine::GameDatabaseAssetId;
using Vantle::World;

TEST(StoreLayout, CellsFillTheGapsThatLargerOnesLeaveAndFindTheirNeighbours) {
    using enum StoreCellSize;
    // PlaceCell sees the cells placed so far, so the order of sizes matters. The 2 by 4 cell can't
    // use the two rows left under the first one and starts at column 4. The last small cell goes
    // to column 0, row 3, although column 3 is free too: a column is filled downwards before the
    // next one is tried.
    std::vector<GridArea> cells;
    for (const StoreCellSize size : {FourByTwo, TwoByFour, OneByOne, TwoByTwo, OneByOne})
        cells.push_back(PlaceCell(cells, size));
    EXPECT_EQ(cells, (std::vector<GridArea>{{0, 0, 4, 2}, {4, 0, 2, 4}, {0, 2}, {1, 2, 2, 2}, {0, 3}}));

    // The last two arguments are the step in x and y. Cell 3 covers columns 1 and 2, so a step to
    // the right crosses the empty column 3 and still finds cell 1 at column 4. At the edge the
    // answer is -1.
    EXPECT_EQ(FindNeighbour(cells, 0, 1, 0), 1);
    EXPECT_EQ(FindNeighbour(cells, 0, 0, 1), 2);
    EXPECT_EQ(FindNeighbour(cells, 3, 1, 0), 1) << "over an empty column";
    EXPECT_EQ(FindNeighbour(cells, 4, -1, 0), -1);
}

using StoreCountdowns = RunningGame;

TEST_F(StoreCountdowns, ChangeTheirUnitsAndEndBeforeTheTimeDoes) {
    // Units are cut off, never rounded up: 24h - 1s is 23h 59m 59s and reads "23h 59m" on a cell
    // and "23h" on the button. The cell falls silent earlier than the button, which still says
    // "4m" at 4m 59s, and time that has run out gives an empty text on both.
    const struct {
        std::chrono::seconds Left;
        const char *OnCell, *OnButton;
    } cases[] = {{24h, "1d 0h", "24h"},
                 {24h - 1s, "23h 59m", "23h"},
                 {59min + 30s, "0h 59m", "59m"},
                 {5min - 1s, "", "4m"},
                 {45s, "", ""},
                 {-3h, "", ""}};
    for (const auto& each : cases) {
        EXPECT_EQ(FormatCellCountdown(each.Left), each.OnCell);
        EXPECT_EQ(FormatButtonCountdown(each.Left), each.OnButton);
    }
}

// The real menus and the real back-end, with a new account.
class StoreScreen : public RunningGame {
protected:
    // Runs before the test's body, so the scene's template is registered by the time SignIn starts
    // the program.
    StoreScreen() {
        Vantle::RegisterTemplateText("scenes/Frontend",
                                     Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
    }

    // The login's requests are settled before the state machine goes to the main menu, so the menu
    // comes up with an account.
    static void SignIn() {
        StartProgram();
        Seconds(1);
        Account::Current().Login(true);
        Settle();
        FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
        Seconds(1);
    }
    // At least four frames pass before the client is asked, because a press may send its request
    // only in a later frame and the client would look idle until then.
    static void Settle() {
        do Frames(4);
        while (!PlayFabClient::Instance()->IsIdle());
    }
    static StorePanel& Panel() { return *World::Find<StorePanel>(); }
    // Takes the name of an item, a store entry or a category. Closing first makes the call a real
    // reopening when the panel is already up.
    static void OpenAt(std::string_view name) {
        Panel().Close();
        Panel().Open(GameDatabaseAssetId(name));
        Settle();
    }
    // 100 Royals, as after a match.
    static void Earn() {
        CurrentInventory().ItemGranter().GrantDrop(*FindInventoryAsset("DropEndGame"), nullptr);
        Settle();
    }
    // Not every purchase asks first: without a prompt the purchase is already under way and there
    // is nothing to confirm. It returns without waiting for the back-end, so a test can look at
    // the screen, or disturb it, while the purchase runs.
    static void PressBuyAndOK() {
        Panel().OnPurchaseSoftCurrency();
        Frames();
        if (!PromptPanel::Instance()->IsShowing()) return;
        Seconds(1);
        PromptPanel::Instance()->OKButton->Clicked.Raise();
    }
    // The first Settle brings the answer, the two seconds let the message about it pass, and the
    // second Settle waits for what the store loads after that.
    static void Buy() {
        PressBuyAndOK();
        Settle();
        Seconds(2);
        Settle();
    }
    // What the store asks a new player who has 100 Royals and follows a link to this item.
    static const PromptPanel& QuestionBeforeBuying(std::string_view item) {
        // Each call starts the program again, so a prompt returned by an earlier call has to be
        // read before the next one.
        SignIn();
        OpenAt(item);
        Earn();
        Panel().ShowAndPurchase(*FindInventoryAsset(item));
        Settle();
        return *PromptPanel::Instance();
    }
    // Hidden or disabled labels don't count. That is why a test can expect "Buy" to be absent
    // although the button's object may still exist.
    static bool Reads(const Vantle::SceneBehaviour& part, std::string_view text) {
        return std::ranges::any_of(part.SceneObject().ComponentsBelow<Vantle::UIText>(), [&](auto* label) {
            return label->IsActiveAndEnabled() && label->PlainText().find(text) != std::string::npos;
        });
    }
    static bool Shows(std::string_view text) { return Reads(Panel(), text); }
    // Looks for the store entry, not for what it sells: the item BadgeAcorn is sold by the entry
    // StoreBadgeAcorn. Null means that no cell shows the entry now, which the tests use to check
    // that it is gone, so dereference the result only for an entry on the open page.
    static StoreGridItem* Cell(std::string_view entry) {
        for (StoreGridItem* cell : World::FindAll<StoreGridItem>())
            if (cell->Item()->Asset->AssetName() == entry) return cell;
        return nullptr;
    }
    static std::string Tab() {
        return World::Find<StoreCategoryController>()->CurrentCategory()->Category().AssetName();
    }
    // -1 stands for a currency the panel has no balance for, which keeps it apart from an empty
    // purse at 0.
    static int ShownBalance(std::string_view code) {
        for (auto* balance : Panel().SceneObject().ComponentsBelow<UIVirtualCurrencyController>())
            if (balance->CurrencyCode == code)
                return balance->SceneObject().ComponentBelow<UICounter>()->Value();
        return -1;
    }
    // Adds up room on the grid instead of counting cells, since one large cell takes the place of
    // several small ones. It includes every cell in the world, so the featured page has to be the
    // open one.
    static int UnitsOnTheFeaturedPage() {
        int units = 0;
        for (StoreGridItem* cell : World::FindAll<StoreGridItem>())
            units += AreaOf(CellSizeOf(cell->Item()->Config, true)).Units();
        return units;
    }
};

TEST_F(StoreScreen, APriceEqualToTheBalanceBuysAndOneBeyondItLeadsToTheShards) {
    SignIn();
    OpenAt("BadgeAcorn");
    Earn();
    ASSERT_EQ(ShownBalance("SC"), 100);
    // The badge costs exactly the 100 Royals just earned. A check that wanted more than the price
    // would refuse it here.
    Buy();
    EXPECT_TRUE(CurrentInventory().OwnsItem(FindInventoryAsset("BadgeAcorn")));
    EXPECT_EQ(ShownBalance("SC"), 0);
    EXPECT_TRUE(Shows("You own this")) << "the selection is found again among the new entries";
    EXPECT_FALSE(Shows("Buy"));

    Earn();
    Panel().ItemPressed(*Cell("StoreBadgeLantern"));
    PressBuyAndOK();
    Seconds(1.8f);
    // The crown is chosen while the lantern's purchase is still being shown. The text at 1.8
    // seconds and the one at 2.2 differ, so the second wait must stay this short but can't be
    // dropped.
    Panel().ItemPressed(*Cell("StoreBadgeCrown"));
    EXPECT_TRUE(Shows("purse is too light"));
    Seconds(0.4f);
    EXPECT_TRUE(Shows("enough Royals"));
    EXPECT_FALSE(Shows("See the Shards")) << "they wouldn't buy it";
    Panel().OnBuyHardCurrencyConfirm();
    ASSERT_EQ(Tab(), "STORE_CATEGORY_CURRENCY");

    Panel().ItemPressed(*Cell("StoreBundleShardsPinch"));
    Buy();
    EXPECT_EQ(ShownBalance("HC"), 10);
    OpenAt("DiceEmber");
    // Ten Shards against a price of 80 leave the 70 that the message has to name.
    Panel().OnPurchaseHardCurrency();
    Seconds(2.2f);
    EXPECT_TRUE(Shows("You need 70 more"));
}

TEST_F(StoreScreen, TheFeaturedPageIsFullAndHasTheSaleTheGiftAndAnOfferOnlyWhileItRuns) {
    SignIn();
    OpenAt("STORE_CATEGORY_CHESTS");
    EXPECT_FALSE(Cell("StoreBundleNewcomer"));
    OpenAt("STORE_CATEGORY_FEATURED");
    EXPECT_EQ(UnitsOnTheFeaturedPage(), StorePages::FeaturedUnits);
    EXPECT_TRUE(Reads(*Cell("StoreDiceEmber"), "−20%"));
    // Countdowns are cut off, so an offer of three days reads "3d 0h" only at its very start and
    // "2d 23h" a second later. Either is right, depending on how long the loading took. The same
    // goes for 48h and 47h on the button below.
    EXPECT_TRUE(Reads(*Cell("StoreDiceEmber"), "2d 23h") || Reads(*Cell("StoreDiceEmber"), "3d 0h"));
    EXPECT_TRUE(Reads(*Cell("StoreDropStoreChest"), "Free"));

    Panel().Close();
    const auto* offer =
        QuorvelEngine::GameDatabase::Lookup<StoreItemAsset>(GameDatabaseAssetId("StoreBundleNewcomer"));
    CurrentStore().TriggerOffer(
        offer, [](const auto&) {}, [] {});
    Settle();
    Seconds(1);
    const StoreButton& button = *World::Find<StoreButton>();
    EXPECT_TRUE(Reads(button, "47h") || Reads(button, "48h"));
    OpenAt("StoreBundleNewcomer");
    EXPECT_EQ(Tab(), "STORE_CATEGORY_FEATURED");
    // The same number of units as before the offer: the bundle takes room from other entries and
    // doesn't make the page longer.
    EXPECT_EQ(UnitsOnTheFeaturedPage(), StorePages::FeaturedUnits);
    EXPECT_TRUE(Shows(offer->LocalizedDescription()));
}

TEST_F(StoreScreen, AShelfStopsAtWholeGoodsWhereverItIsLeft) {
    SignIn();
    OpenAt("STORE_CATEGORY_SKINS");
    Seconds(1);
    auto& shelf = *World::Find<StoreGridController>()->SceneObject().ComponentBelow<Vantle::UIScrollView>();
    // Each move starts where the last one came to rest, and goods lie 224 apart. From 224, a move
    // of -100 reaches 324, which is nearer to 224, yet the shelf goes on to 448. From there +90
    // reaches 358 and ends at 224. So it follows the direction of the move, not the nearest stop.
    for (const auto& [way, rest] : {std::pair(-130.f, 224.f), {-100.f, 448.f}, {90.f, 224.f}}) {
        shelf.MoveRelative({way, 0});
        Seconds(1);
        EXPECT_NEAR(shelf.ViewBounds().Min().x - shelf.Content->LocalPosition().x, rest, 0.5f);
    }
}

TEST_F(StoreScreen, WhatWasBoughtStaysInViewAfterItHasLeftTheFeaturedPage) {
    SignIn();
    OpenAt("STORE_CATEGORY_FEATURED");
    Earn();
    Earn();
    Panel().ItemPressed(*Cell("StoreNovellaKingsTaster"));
    PressBuyAndOK();
    // Only the answer is awaited here, not the two seconds after it, so the sold cell must still
    // be on the page beside the message.
    Settle();
    EXPECT_TRUE(Shows("in your collection"));
    EXPECT_TRUE(Reads(*Cell("StoreNovellaKingsTaster"), "The King's Taster"));
    Seconds(2);
    Settle();
    EXPECT_FALSE(Cell("StoreNovellaKingsTaster"));
    EXPECT_EQ(Tab(), "STORE_CATEGORY_FEATURED");
    EXPECT_TRUE(Shows("You own this"));
}

TEST_F(StoreScreen, AGamepadsMarkGoesToTheNeighbourWhenWhatWasBoughtLeavesThePage) {
    SignIn();
    OpenAt("STORE_CATEGORY_FEATURED");
    Earn();
    Earn();
    const StoreGridItem& novella = *Cell("StoreNovellaKingsTaster");
    // Copied now, because the cell itself is gone by the time the place is compared.
    const Vantle::Vector3 place = novella.Transform().LocalPosition();
    Panel().ItemPressed(novella);
    PressBuyAndOK();
    // The pad is attached and used only after the purchase has begun, so the mark has to appear
    // for a player who changes to a gamepad midway.
    Vantle::Input::Post(Vantle::InputEvents::PadAttached{0, "Pad", Vantle::PadFamily::XboxOne});
    Vantle::Input::Post(Vantle::InputEvents::PadChanged{0, Vantle::PadControl::RightStickButton, 1});
    Vantle::FrameLoop::Update();
    Settle();
    Seconds(2);
    Settle();
    std::vector<StoreGridItem*> marked = World::FindAll<StoreGridItem>();
    // What remains are the cells whose selection frame is active. There must be exactly one, at
    // the place where the novella was, and the panel must describe that entry.
    std::erase_if(marked, [](const StoreGridItem* cell) {
        return !cell->Transform().FindChild("Frame/Selected")->SceneObject().ActiveSelf();
    });
    ASSERT_EQ(marked.size(), 1u);
    EXPECT_EQ(marked.front()->Transform().LocalPosition(), place);
    EXPECT_TRUE(Shows(marked.front()->Item()->Asset->LocalizedDescription()));
}

TEST_F(StoreScreen, AGiftIsClaimedOnceClosesTheStoreAndComesBackWhenItIsDue) {
    SignIn();
    OpenAt("DropStoreChest");
    Panel().OnPurchaseClaimFree();
    // Checked before Settle: the panel closes at the press and doesn't wait for the back-end to
    // grant the gift.
    EXPECT_FALSE(Panel().IsOpen());
    Settle();
    EXPECT_EQ(CurrentInventory().GetItemCount("ChestKeyWayside", 0), 1);
    OpenAt("STORE_CATEGORY_CHESTS");
    EXPECT_TRUE(Cell("StoreChestKeyWayside"));
    EXPECT_FALSE(Cell("StoreDropStoreChest"));

    // Days later, in the same run of the game.
    Database(Vantle::DataFolder() / "backend" / "backend.db").Run("UPDATE drops SET refill = 0");
    // The row was changed directly in the back-end's database, which the running store doesn't
    // notice, so it has to load again.
    CurrentStore().StartRoutine(CurrentStore().LoadCoroutine());
    Settle();
    EXPECT_TRUE(Cell("StoreDropStoreChest"));
}

TEST_F(StoreScreen, AnImpatientPressBuysNothingThatThePlayerHasNotChosen) {
    SignIn();
    Earn();
    Earn();
    // Presses both kinds of button whatever is selected, as a hasty player would.
    const auto press = [] {
        Panel().OnPurchaseClaimFree();
        Panel().OnPurchaseSoftCurrency();
        Settle();
    };
    // While a gift is due, opening without a target selects it, so the press claims it and the
    // store closes. Both gifts have to be used up here before the next loop can find a store with
    // nothing selected.
    for (const char* gift : {"DropDaily", "DropStoreChest"}) {
        Panel().Open(GameDatabaseAssetId::Invalid);
        Settle();
        press();
        EXPECT_FALSE(Panel().IsOpen()) << gift << " is chosen by itself";
    }
    // Read after the gifts, so that only the presses below can change it. The 200 Royals earned
    // are enough for the novella, and a purchase by mistake would show.
    const int balance = ShownBalance("SC");
    for (const char* chosenBefore : {"", "StoreNovellaKingsTaster"}) {
        OpenAt(chosenBefore);
        Panel().Close();
        Panel().Open(GameDatabaseAssetId::Invalid);
        Settle();
        press();
        EXPECT_TRUE(Shows("Choose something"));
        EXPECT_EQ(ShownBalance("SC"), balance);
    }
}

TEST_F(StoreScreen, TheShopkeeperLeavesTheMenuForTheStoreAndSaysGoodbyeAfterIt) {
    SignIn();
    const StoreButton& button = *World::Find<StoreButton>();
    ASSERT_TRUE(button.IsVisible());
    OpenAt("STORE_CATEGORY_DICE");
    EXPECT_FALSE(button.IsVisible());
    Panel().Close();
    Seconds(1);
    const StringTable& texts = *StringTable::Instance();
    // The goodbye is one of several variants, so any of them will do.
    EXPECT_TRUE(std::ranges::any_of(texts.GetIdVariants("UI_STORE_MSG_MENU_LEFTSTORE"),
                                    [&](uint32_t line) { return Reads(button, texts.GetText(line)); }));

    Account::Current().Logout();
    Frames();
    EXPECT_FALSE(button.IsVisible());
}

TEST_F(StoreScreen, APurchaseOutlastsAScreenThatIsClosedAndOpenedMeanwhile) {
    SignIn();
    OpenAt("BadgeAcorn");
    Earn();
    PressBuyAndOK();
    // Closes and reopens the panel while the purchase is still running. Its end must neither leave
    // the new screen loading nor be lost to it.
    OpenAt("BadgeAcorn");
    Seconds(2);
    Settle();
    EXPECT_TRUE(Panel().IsLoaded());
    EXPECT_TRUE(Shows("You own this"));
}

TEST_F(StoreScreen, AFreshStoreOpensAtOnceAndAPurchaseThatIsRefusedCostsNothing) {
    SignIn();
    Earn();
    Panel().Open(GameDatabaseAssetId::Invalid);
    Settle();
    Panel().Close();
    // No Settle follows: the entries loaded by the first opening must be there at once.
    Panel().Open(GameDatabaseAssetId("BadgeAcorn"));
    ASSERT_TRUE(Panel().IsLoaded());

    // Changes only the client's copy of the price. The back-end still asks 100, so it refuses the
    // purchase and the balance has to stay at 100.
    Cell("StoreBadgeAcorn")->Item()->PriceSoftCurrency.FinalPrice = 1;
    PressBuyAndOK();
    Settle();
    EXPECT_TRUE(Shows(StringTable::Instance()->GetText("UI_STORE_LOAD_PURCHASEFAIL")));
    Seconds(2);
    Settle();
    EXPECT_TRUE(Panel().IsLoaded());
    EXPECT_EQ(ShownBalance("SC"), 100);
}

TEST_F(StoreScreen, ACategoryThatWasClosedBeforeItCameUpIsShownNextTime) {
    SignIn();
    Panel().Open(GameDatabaseAssetId("STORE_CATEGORY_DICE"));
    // Closed before any frame could show the category. The next opening names no target and has to
    // take up this one.
    Panel().Close();
    Panel().Open(GameDatabaseAssetId::Invalid);
    Settle();
    EXPECT_EQ(Tab(), "STORE_CATEGORY_DICE");
}

TEST_F(StoreScreen, WhoeverCouldEarnAThingIsToldSoBeforeHeBuysIt) {
    EXPECT_TRUE(Reads(QuestionBeforeBuying("Amulet05"), "After match 2 you get it for free"));
    // Without a server, nobody wins against strangers.
    const PromptPanel& question = QuestionBeforeBuying("Signet11");
    EXPECT_TRUE(Reads(question, "Buy Tarnished Ring") && !Reads(question, "for free"));
    // Must be set before the program starts, which happens inside QuestionBeforeBuying.
    Arguments::Set({"-server", "127.0.0.1:9"});
    EXPECT_TRUE(Reads(QuestionBeforeBuying("Signet11"), "matches with anyone you get it for free"));
    // The arguments are static and would otherwise reach the tests that follow.
    Arguments::Set({});
}

TEST_F(StoreScreen, ALinkAsksBeforeItSpendsAnything) {
    EXPECT_TRUE(Reads(QuestionBeforeBuying("BadgeAcorn"), "Buy Acorn Badge for"));
    EXPECT_EQ(ShownBalance("SC"), 100);
}

TEST_F(StoreScreen, WhatTheQuestionNamesIsBoughtThoughAGiftHasMovedTheChoiceMeanwhile) {
    SignIn();
    const auto claim = [](const char* gift) {
        CurrentInventory().ItemGranter().GrantDrop(*FindInventoryAsset(gift), nullptr);
        Settle();
    };
    claim("DropDaily");  // the price in Shards
    OpenAt("KeyWayside");
    Panel().ShowAndPurchase(*FindInventoryAsset("KeyWayside"));
    // Claiming the chest while the question is open moves the selection away from the key. OK must
    // buy what the question named, not what is selected by then.
    claim("DropStoreChest");
    Seconds(1);
    PromptPanel::Instance()->OKButton->Clicked.Raise();
    Settle();
    EXPECT_EQ(CurrentInventory().GetItemCount("KeyWayside", 0), 1);
}

TEST_F(StoreScreen, NewsThatSellSomethingAskToo) {
    SignIn();
    NewsFeedItem& page = *World::Find<NewsFeedCollection>()->CurrentNewsFeedItem();
    // The link carries the entry's name, and the question comes even though no Royals have been
    // earned.
    page.SetLink("storebuy://StoreBadgeAcorn");
    page.OpenURL();
    Settle();
    EXPECT_TRUE(Reads(*PromptPanel::Instance(), "Buy Acorn Badge for"));
}

TEST_F(StoreScreen, ATeaserGivesWayToItsEntryAndALockedEntryCannotBeBought) {
    SignIn();
    OpenAt("DiceOak");
    const StoreItemPtr oak = Cell("StoreDiceOak")->Item();
    StoreItemAsset teaserAsset;
    teaserAsset.UnreleasedStoreAssetIds = {oak->Asset->AssetId()};
    // The item refers to the asset instead of copying it: the category set further down takes
    // effect without a new item. The asset therefore has to outlive it.
    const auto teaser = std::make_shared<StoreItem>(CurrentStore(), teaserAsset);
    StorePages pages;
    pages.Rebuild({}, {teaser});
    EXPECT_TRUE(pages.Categories().empty()) << "it has no category";
    teaserAsset.CategoryAssetId = oak->Asset->CategoryAssetId;
    pages.Rebuild({}, {teaser});
    EXPECT_TRUE(pages.Find(oak->Asset->CategoryAsset(), &teaserAsset));
    // The oak's entry is among the ids the teaser stands in for, so once the entry itself is on
    // sale the teaser has to go.
    pages.Rebuild({oak}, {teaser});
    EXPECT_FALSE(pages.Find(oak->Asset->CategoryAsset(), &teaserAsset));

    StoreItemAsset lockedAsset;
    lockedAsset.InventoryItemAssetId = oak->Asset->InventoryItemAssetId;
    lockedAsset.CategoryAssetId = oak->Asset->CategoryAssetId;
    lockedAsset.RequiredPrologueAct = QuorvelEngine::PrologueAct::Act2;
    const auto locked = std::make_shared<StoreItem>(CurrentStore(), lockedAsset);
    // With a price in place, a missing "Buy" can only come from the act that is still to be
    // finished.
    locked->PriceSoftCurrency = oak->PriceSoftCurrency;
    StoreItemInfoController& info = *World::Find<StoreItemInfoController>();
    info.Populate(locked);
    EXPECT_TRUE(Reads(info, "Finish act 2"));
    EXPECT_FALSE(Reads(info, "Buy"));
    // Lets go of the locked entry before the local asset behind it is destroyed.
    info.Clear();
}

TEST_F(StoreScreen, RingsAreSoldUntilTheyAreEarned) {
    const auto isLocked = [](std::string_view ring) {
        return QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::LoadoutItemAsset>(GameDatabaseAssetId(ring))
            ->IsLockedForLocalPlayer({});
    };
    SignIn();
    OpenAt("Signet02");
    EXPECT_TRUE(isLocked("SIG02"));
    Earn();
    Panel().OnPurchaseSoftCurrency();
    Seconds(1);
    EXPECT_TRUE(isLocked("SIG02")) << "the store asks first";
    PromptPanel::Instance()->OKButton->Clicked.Raise();
    Settle();
    Seconds(2);
    Settle();
    EXPECT_FALSE(isLocked("SIG02"));

    ASSERT_TRUE(Cell("StoreSignet03"));
    // Three completed games earn the third ring, so after a refresh its entry is no longer on
    // sale.
    QuorvelEngine::PlayerProfile::Current().SetUserStat("GamesCompleted", 3);
    Panel().Refresh("", 0);
    Settle();
    EXPECT_FALSE(Cell("StoreSignet03"));
}

TEST_F(StoreScreen, WithoutAnAccountItClosesAgainAndSaysSo) {
    SignIn();
    Account::Current().Logout();
    OpenAt("DiceOak");
    EXPECT_FALSE(Panel().IsOpen());
    EXPECT_TRUE(Reads(*FrontendManager::Instance(), "The store is shut"));
}

TEST_F(StoreScreen, AGiftThatIsTakenElsewhereLeavesItsPageAndNoOther) {
    SignIn();
    OpenAt("DiceOak");
    const StoreGridItem* oak = Cell("StoreDiceOak");
    CurrentInventory().ItemGranter().GrantDrop(*FindInventoryAsset("DropDaily"), nullptr);
    Settle();
    // Compares addresses: the daily gift isn't on this page, so taking it must not rebuild the
    // cells.
    EXPECT_EQ(Cell("StoreDiceOak"), oak);

    OpenAt("STORE_CATEGORY_CHESTS");
    CurrentInventory().ItemGranter().GrantDrop(*FindInventoryAsset("DropStoreChest"), nullptr);
    Settle();
    EXPECT_EQ(Tab(), "STORE_CATEGORY_CHESTS");
    EXPECT_FALSE(Cell("StoreDropStoreChest"));
}

TEST_F(StoreScreen, CellsHaveModelsUnlessPicturesAreForced) {
    SignIn();
    // The flag is static, and ending with false leaves it off for later tests.
    for (const bool isForced : {true, false}) {
        Inventory::ForceUse2DPreviews = isForced;
        OpenAt("STORE_CATEGORY_DICE");
        EXPECT_EQ(Cell("StoreDiceOak")->SceneObject().ComponentBelow<StoreItemPreview>() == nullptr,
                  isForced);
    }
}

TEST_F(StoreScreen, APhoneIsAskedOnceToSignInBeforeItShops) {
    const auto phone = BePhone();
    SignIn();
    Panel().Open(GameDatabaseAssetId::Invalid);
    EXPECT_FALSE(Panel().IsOpen());
    EXPECT_TRUE(Reads(*PromptPanel::Instance(), "on this device alone"));
    Panel().OnAskSigninOk();
    EXPECT_TRUE(AccountSelectState::Showing());
    FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
    Seconds(1);
    // Declining opens the store straight away, and the answer is remembered, so the next opening
    // doesn't ask again.
    Panel().OnAskSigninCancel();
    EXPECT_TRUE(Panel().IsOpen());
    Panel().Close();
    Panel().Open(GameDatabaseAssetId::Invalid);
    EXPECT_TRUE(Panel().IsOpen());
}

TEST_F(StoreScreen, APhonesDailyGiftLeadsToTheSignInWhileTheStoreHasNone) {
    const auto phone = BePhone();
    SignIn();
    OpenAt("DropDaily");
    EXPECT_FALSE(Cell("StoreDropDaily"));
    Panel().Close();
    UIRewardTracker& corner = *World::Find<UIRewardTracker>();
    EXPECT_EQ(corner.FreeDropLabel->PlainText(), "Sign in");
    corner.FreeDropButton->Clicked.Raise();
    EXPECT_TRUE(AccountSelectState::Showing());
}

TEST_F(StoreScreen, APhoneHasNoSmallCellsAndAStoreWithoutEntriesHasNoPages) {
    const auto phone = BePhone();
    SignIn();
    OpenAt("STORE_CATEGORY_FEATURED");
    EXPECT_EQ(World::FindAll<StoreGridItem>().size(), 6u);

    StorePages pages;
    pages.Rebuild({}, {});
    EXPECT_TRUE(pages.Categories().empty());
    EXPECT_FALSE(pages.ItemsOf(StoreCategoryAsset::Featured()));
    // Neither an empty featured page nor a null category is an error; both simply give no items.
    EXPECT_FALSE(pages.ItemsOf(nullptr));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
