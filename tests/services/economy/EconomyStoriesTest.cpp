#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "services/account/AccountPlayFab.h"
#include "services/backend/Backend.h"
#include "services/inventory/InventoryPlayFab.h"
#include "services/inventory/RewardTracker.h"
#include "services/store/Catalog.h"
#include "services/store/StoreVantle.h"
#include "tests/services/economy/EconomyWorld.h"

namespace Veskaran::VantleCommon {
namespace {

using Currency = Store::CurrencyType;

// The real back-end, with a clock that can be put forward and a plug that can be pulled.
struct PluggedBackend : BackendLink {
    int64_t HoursAhead = 0;
    bool IsReachable = true, IsHeard = true;
    Backend Server{
        {.Folder = Vantle::DataFolder(), .Clock = [this] { return UtcTime::Now() + HoursAhead * 3600; }}};
    std::string Unheard;  // the operation whose answers get lost
    BackendAnswer Loss = BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable});  // in their place
    std::map<std::string, std::string> ScriptResults;  // in place of those of the functions so named
    BackendAnswer Last;

    void Send(const std::string& operation, const std::string& ticket, const std::string& json) override {
        for (const auto& [function, result] : ScriptResults)
            if (json.find(function) != std::string::npos) {
                Last = {true, result};
                return;
            }
        if (IsReachable) Last = Server.Handle(operation, ticket, json);
        if (!IsReachable || !IsHeard || operation == Unheard) Last = Loss;
    }
    std::optional<BackendAnswer> Receive() override { return Last; }
};

// A phone's shop that asks 4 euros for everything, and has one product too many.
struct PhoneShop : PurchasingService {
    enum class Mood { Open, Broken, Forbidden } Is = Mood::Open;
    Products Registered;

    PhoneShop() { Current = this; }
    ~PhoneShop() override { Current = nullptr; }

    void Initialize(Products products, std::function<void(const Products&)> onInitialized,
                    std::function<void(const std::string&)> onFailed) override {
        if (Is == Mood::Forbidden) throw AccessDenied("no purchases on this device");
        if (Is == Mood::Broken) return onFailed("PurchasingUnavailable");
        Registered = products;
        products.push_back({"NoSuchThing"});
        products.push_back({"DiceOak"});
        for (Product& product : products) product = {product.Id, false, true, 4, "EUR"};
        onInitialized(products);
    }
};

class EconomyStoriesTest : public EconomyWorld {
protected:
    EconomyStoriesTest() {
        std::filesystem::create_directories(Vantle::DataFolder());
        _account = &Make<AccountLinux>();
        auto link = std::make_unique<PluggedBackend>();
        _backend = link.get();
        PlayFabClient::Instance()->SetLink(std::move(link));
        Store::Events::PurchaseConfirmed.Add(this, &EconomyStoriesTest::OnBought);
        Store::Events::PurchaseFailed.Add(this, &EconomyStoriesTest::OnNotBought);
        StartServices();
        _account->Login(true);
        Settle();
    }

    void StartServices() {
        _catalog = &Make<CatalogPlayFab>();
        _inventory = &Make<InventoryPlayFabTest>();
        _inventory->Initialize(*_catalog);
        StartStore<StorePlayFabTest>();
    }
    void RestartServices() {
        Vantle::World::Destroy(_inventory->SceneObject());
        Vantle::World::Destroy(_store->SceneObject());
        StartServices();
        Settle();
    }
    template <class T>
    void StartStore() {
        _store = &Make<T>();
        _store->Initialize(*_catalog, *_inventory);
    }
    static void Settle() {
        do Frames(4);
        while (!PlayFabClient::Instance()->IsIdle());
    }
    void OpenStore() {
        _store->StartRoutine(_store->LoadCoroutine());
        Settle();
    }
    void Drop(std::string_view name, int times = 1) {
        while (times-- > 0) _inventory->ItemGranter().GrantDrop(Item(name), nullptr);
        Settle();
    }
    std::string Buy(std::string_view name) {
        _store->PurchaseItemWithSoftCurrency(_store->FindItemByInventoryAssetId(name));
        Settle();
        return std::exchange(_told, "");
    }
    bool IsOffered(std::string_view name) const {
        return std::ranges::count(_store->AvailableItems(), _store->FindItemByInventoryAssetId(name)) > 0;
    }
    int Royals() const { return _inventory->GetVirtualCurrency(SoftCurrencyCode); }
    ItemAction OnItem() {
        return [this](const InventoryAddedItem& added) { _told += "item", _received = added.Item->Asset(); };
    }
    PlainAction OnFailed() {
        return [this] { _told += "failed"; };
    }
    std::string Outcome() {
        Settle();
        return std::exchange(_told, "");
    }

    Account* _account = nullptr;
    PluggedBackend* _backend = nullptr;
    Catalog* _catalog = nullptr;
    Inventory* _inventory = nullptr;
    Store* _store = nullptr;
    const InventoryAsset* _received = nullptr;

private:
    void OnBought(const StoreItemPtr&, Currency) { _told += "bought"; }
    void OnNotBought(const StoreItemPtr&, Currency) { _told += "failed"; }

    std::string _told;
};

TEST_F(EconomyStoriesTest, AMatchBringsAFindAndEnoughRoyalsForAKey) {
    Drop("DropEndGame");
    EXPECT_EQ(_inventory->PopRewardItem().value().Item->AssetId, "CurrencyRoyals");
    const InventoryAsset* find = _inventory->PopRewardItem().value().Item->Asset();
    EXPECT_TRUE(find->ShowNewContentPopup && _inventory->OwnsItem(find));

    OpenStore();
    const int keys = _inventory->GetItemCount("KeyWayside", 0);
    EXPECT_EQ(Buy("KeyWayside"), "bought");
    EXPECT_EQ(Buy("KeyWayside"), "failed");
    EXPECT_EQ(Royals(), 0);
    EXPECT_EQ(_inventory->GetItemCount("KeyWayside", 0), keys + 1);
}

TEST_F(EconomyStoriesTest, WhatAMatchHasBroughtComesOnceThoughTheServerWasAway) {
    _backend->IsReachable = false;
    Drop("DropEndGame", 2);
    _backend->IsReachable = true;
    RestartServices();
    EXPECT_EQ(Royals(), 200);
    EXPECT_TRUE(_inventory->PopRewardItem());

    // The request arrives, but its answer gets lost.
    _backend->IsHeard = false;
    Drop("DropEndGame");
    _backend->IsHeard = true;
    RestartServices();
    EXPECT_EQ(Royals(), 300);
    Drop("DropEndGame");
    EXPECT_EQ(Royals(), 400);
}

// The match's own reward comes once, though its end is played again.
TEST_F(EconomyStoriesTest, GiftsThatAreTakenWhileAHeroIsChosenAllCount) {
    using namespace QuorvelEngine;
    const GameConfig config;
    Game::Create(GameMode::SingleplayerMatch, GameLobbyType::None, &config, nullptr, "match");
    Drop("DropDaily");
    _backend->HoursAhead = 24;
    _backend->IsReachable = false;
    Drop("DropDaily");
    Game::Instance()->End();
    Drop("DropEndGame");
    _backend->IsReachable = true;
    RestartServices();
    Drop("DropEndGame");
    Game::Instance()->ClearAndReset();
    EXPECT_EQ(Royals(), 2 * 50 + 100);
}

TEST_F(EconomyStoriesTest, WhatABroachedBarrelHeldIsUnwrappedAtTheNextStart) {
    Drop("DropEndGame", 2);
    OpenStore();
    ASSERT_EQ(Buy("GiftBarrel"), "bought");
    _inventory->ExchangeItemsByAsset(Item("BarrelSharesForOne"), nullptr, nullptr, {&Item("GiftBarrel")});
    Settle();
    const int chests = _inventory->GetItemCount("ChestKeyWayside", 0);
    ASSERT_TRUE(_inventory->OwnsItem(&Item("BarrelGiftersShare")));
    while (_inventory->PopRewardItem()) continue;

    RestartServices();
    EXPECT_GT(_inventory->GetItemCount("ChestKeyWayside", 0), chests);
    EXPECT_TRUE(_inventory->PopRewardItem());
    for (const char* share : {"BarrelShare", "BarrelGiftersShare"})
        EXPECT_FALSE(_inventory->OwnsItem(&Item(share))) << share;
}

TEST_F(EconomyStoriesTest, ABadgeCountsTheBarrelsThatItsOwnerHasBroached) {
    Drop("DropEndGame", 5);
    OpenStore();
    ASSERT_EQ(Buy("BadgeGifter"), "bought");
    const auto looksLike = [&] {
        const InventoryItemPtr badge = _inventory->FindItemByAsset(&Item("BadgeGifter"));
        return QuorvelEngine::GameDatabase::Instance()->LookupAssetIdString(badge->InGameAsset());
    };
    EXPECT_EQ(looksLike(), "BADGE_GIFTER_GREY");
    ASSERT_EQ(Buy("GiftBarrel"), "bought");
    _inventory->ExchangeItemsByAsset(Item("BarrelSharesForOne"), nullptr, nullptr, {&Item("GiftBarrel")});
    Settle();
    EXPECT_EQ(looksLike(), "BADGE_GIFTER_GREEN");
    RestartServices();
    EXPECT_EQ(looksLike(), "BADGE_GIFTER_GREEN") << "its shares don't count";
}

TEST_F(EconomyStoriesTest, TheDailyDropComesOnceAndThenCountsDown) {
    RewardTracker& tracker = Make<RewardTracker>();
    tracker.Track(*_inventory, {&Item("DropDaily")});
    Drop("DropDaily", 2);
    EXPECT_EQ(_inventory->HardCurrencyAmount(), 10);
    const auto& info = tracker.RewardInfos().front();
    EXPECT_EQ(info.DropsClaimed(), 1);
    const int seconds = info.RefreshSecondsRemaining();
    Seconds(3);
    EXPECT_NEAR(seconds - info.RefreshSecondsRemaining(), 3, 1);

    DropStatus absurd;
    absurd.Configuration.emplace().DropsPerInterval = INT32_MAX;
    ItemGranter::Events::DropStatusChanged.Raise(&Item("DropDaily"), absurd);
    EXPECT_LE(info.DropsPerInterval, 100) << "the menu would make a mark for each";
}

TEST_F(EconomyStoriesTest, TheGiftIsAskedForAgainWhereAnAnswerGetsLost) {
    _backend->IsReachable = false;
    RewardTracker& tracker = Make<RewardTracker>();
    tracker.Track(*_inventory, {&Item("DropDaily")});
    const auto& info = tracker.RewardInfos().front();
    const auto hasAnswer = [&](float seconds) {
        Seconds(seconds);
        Settle();
        return info.DropResult != DropResult::Unknown;
    };
    EXPECT_FALSE(hasAnswer(61));
    _backend->IsReachable = true;
    EXPECT_TRUE(hasAnswer(61));

    ItemGranter::Events::DropStatusChanged.Raise(&Item("DropDaily"), DropStatus{.TimeRemaining = 1000});
    _backend->IsReachable = false;
    EXPECT_FALSE(hasAnswer(61));
    _backend->IsReachable = true;
    EXPECT_TRUE(hasAnswer(61));
}

TEST_F(EconomyStoriesTest, AClaimAndAChestEachTellOneOutcome) {
    for (const char* outcome : {"item", "failed"}) {
        _inventory->ItemGranter().UnlockItem(Item("RewardPrologueChest"), true, OnItem(), OnFailed());
        EXPECT_EQ(Outcome(), outcome);
    }
    _inventory->ItemGranter().UnlockItem(Item("RewardSignet02"), true, OnItem(), OnFailed());
    EXPECT_EQ(Outcome(), "failed");

    const InventoryItemPtr chest = _inventory->FindItemByAsset(&Item("ChestWayside"));
    const InventoryItemPtr key = _inventory->FindItemByAsset(&Item("KeyWayside"));
    for (const char* outcome : {"item", "failed"}) {
        ASSERT_TRUE(_inventory->OpenItem(chest, key, OnItem(), OnFailed()));
        EXPECT_EQ(Outcome(), outcome);
    }
    EXPECT_EQ(_inventory->GetDieSkinItemsAvailableToLocalPlayer().back()->Asset(), _received);
    EXPECT_FALSE(_inventory->OwnsItem(chest->Asset()) || _inventory->OwnsItem(key->Asset()));
}

// Two devices play with one account.
TEST_F(EconomyStoriesTest, WhatHasBeenUsedElsewhereIsGoneHereOnceItIsRefused) {
    _inventory->ItemGranter().UnlockItem(Item("RewardPrologueChest"), true, nullptr, nullptr);
    Settle();
    OpenStore();
    Inventory* otherInventory = std::exchange(_inventory, &Make<InventoryPlayFabTest>());
    Store* otherStore = _store;
    _inventory->Initialize(*_catalog);
    StartStore<StorePlayFabTest>();
    OpenStore();
    const auto changeDevice = [&] {
        std::swap(_inventory, otherInventory);
        std::swap(_store, otherStore);
    };
    const auto openChest = [&] {
        _inventory->OpenItem(_inventory->FindItemByAsset(&Item("ChestWayside")),
                             _inventory->FindItemByAsset(&Item("KeyWayside")), OnItem(), OnFailed());
        return Outcome();
    };
    EXPECT_EQ(openChest(), "item");
    changeDevice();
    EXPECT_EQ(openChest(), "failed");
    EXPECT_FALSE(_inventory->OwnsItem(&Item("ChestWayside")));

    Drop("DropEndGame");
    changeDevice();
    _inventory->Load();
    Settle();
    EXPECT_EQ(Buy("KeyWayside"), "bought");
    changeDevice();
    EXPECT_EQ(Royals(), 100);
    EXPECT_EQ(Buy("KeyWayside"), "failed");
    EXPECT_EQ(Royals(), 0);
}

TEST_F(EconomyStoriesTest, WhoseAnswerGetsLostIsntLedToPayTwice) {
    Drop("DropEndGame", 2);
    OpenStore();
    _backend->Unheard = PlayFab::PurchaseItemRequest::Operation;
    for (const int left : {100, 0}) {
        EXPECT_EQ(Buy("KeyWayside"), "bought");
        EXPECT_EQ(Royals(), left);
        _backend->Loss = {true, "<html>A proxy's page</html>"};
    }
    EXPECT_TRUE(_inventory->OwnsItem(&Item("KeyWayside")));
    _backend->IsReachable = false;
    EXPECT_EQ(Buy("KeyWayside"), "failed");
}

TEST_F(EconomyStoriesTest, AChestWhoseAnswerGetsLostStillShowsWhatWasInIt) {
    _inventory->ItemGranter().UnlockItem(Item("RewardPrologueChest"), true, nullptr, nullptr);
    Settle();
    const auto open = [&] {
        _inventory->OpenItem(_inventory->FindItemByAsset(&Item("ChestWayside")),
                             _inventory->FindItemByAsset(&Item("KeyWayside")), OnItem(), OnFailed());
        return Outcome();
    };
    _backend->IsReachable = false;
    EXPECT_EQ(open(), "failed");
    _backend->IsReachable = true;
    _backend->Unheard = PlayFab::UnlockContainerInstanceRequest::Operation;
    EXPECT_EQ(open(), "item");
    EXPECT_EQ(_inventory->GetDieSkinItemsAvailableToLocalPlayer().back()->Asset(), _received);
}

TEST_F(EconomyStoriesTest, AShareWhoseAnswerGetsLostIsStillUnwrapped) {
    Drop("DropEndGame", 2);
    OpenStore();
    ASSERT_EQ(Buy("GiftBarrel"), "bought");
    _inventory->ExchangeItemsByAsset(Item("BarrelSharesForOne"), nullptr, nullptr, {&Item("GiftBarrel")});
    Settle();
    _backend->Unheard = PlayFab::ExecuteCloudScriptRequest::Operation;
    _inventory->TradeItem(nullptr, _inventory->FindItemByAsset(&Item("BarrelShare")), OnItem());
    EXPECT_EQ(Outcome(), "item");
    EXPECT_EQ(_received, &Item("BarrelShare"));
}

TEST_F(EconomyStoriesTest, WhoHasSignedOutAsksTheBackendForNothing) {
    RewardTracker& tracker = Make<RewardTracker>();
    tracker.Track(*_inventory, {&Item("DropDaily")});
    _inventory->ItemGranter().UnlockItem(Item("RewardPrologueChest"), true, OnItem(), OnFailed());
    EXPECT_EQ(Outcome(), "item");
    _account->Logout();

    testing::internal::CaptureStderr();
    ItemGranter::Events::DropStatusChanged.Raise(&Item("DropDaily"), DropStatus{.TimeRemaining = 1000});
    while (tracker.RewardInfos().front().RefreshSecondsRemaining() > 0) Frames();
    EXPECT_FALSE(_inventory->OpenItem(_inventory->FindItemByAsset(&Item("ChestWayside")),
                                      _inventory->FindItemByAsset(&Item("KeyWayside")), OnItem(),
                                      OnFailed()));
    Settle();
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(EconomyStoriesTest, FiveDiceBecomeARarerOne) {
    Drop("DropEndGame", 5);
    _backend->HoursAhead = 21;
    Drop("DropEndGame", 5);
    Drop("DropDaily");
    OpenStore();
    for (const char* dice : {"DiceOak", "DiceClay", "DiceSlate", "DiceMoss"}) ASSERT_EQ(Buy(dice), "bought");
    EXPECT_EQ(Buy("DiceOak"), "failed") << "they are sold once; what else there is of them was won";
    _inventory->ItemGranter().UnlockItem(Item("RewardPrologueAct1"), true, nullptr, nullptr);
    Settle();

    const InventoryAsset &oak = Item("DiceOak"), &clay = Item("DiceClay"), &slate = Item("DiceSlate");
    const InventoryAsset& produce = *FindInventoryAsset(oak.TransmogResult);
    EXPECT_FALSE(
        _inventory->TransmogItemsByAsset(produce, nullptr, nullptr, {&oak, &oak, &clay, &clay, &slate}))
        << "there is only one of the clay dice";
    _inventory->TransmogItemsByAsset(produce, OnItem(), OnFailed(),
                                     {&oak, &oak, &clay, &slate, &Item("DiceMoss")});
    ASSERT_EQ(Outcome(), "item");
    EXPECT_EQ(_received->Rarity, QuorvelEngine::InventoryItemRarity::Uncommon);
    EXPECT_EQ(_inventory->GetItemCount("DiceOak", 0), 0);
    EXPECT_EQ(_inventory->HardCurrencyAmount(), 10 - produce.TransmogRecipe.CostAmount);
}

TEST_F(EconomyStoriesTest, WhatWasOnSaleCanStillBeBoughtAfterwards) {
    Drop("DropEndGame", 4);
    OpenStore();
    const StoreItemPtr onSale = _store->FindItemByInventoryAssetId("SkinRat01");
    EXPECT_EQ(onSale->PriceSoftCurrency.Discount, 20);
    EXPECT_TRUE(onSale->Config.IsDiscountExpiryValid(UtcTime::Now().TimePoint()));

    _backend->HoursAhead = 73;
    _account->Login(false);
    Settle();
    OpenStore();
    EXPECT_FALSE(_store->FindItemByInventoryAssetId("SkinRat01")->Config.IsForceFeatured);
    EXPECT_EQ(Buy("SkinRat01"), "bought");
    EXPECT_FALSE(_store->FindItemByInventoryAssetId("SkinRat01")->IsPurchasable());
}

TEST_F(EconomyStoriesTest, OffersRunOnceAndFreeEntriesReturn) {
    OpenStore();
    const StoreItemAsset* offer = _store->FindItemByInventoryAssetId("BundleNewcomer")->Asset;
    Drop("DropEndGame", 2);
    EXPECT_EQ(Buy("BundleNewcomer"), "failed");
    EXPECT_TRUE(_store->TriggerOffer(offer, nullptr, nullptr));
    Settle();
    EXPECT_TRUE(_store->IsOfferAvailable(*offer));
    EXPECT_FALSE(_store->TriggerOffer(offer, nullptr, nullptr));
    EXPECT_EQ(Buy("BundleNewcomer"), "bought");

    std::vector<StoreItemPtr> items = _store->AvailableItems();
    StoreItemComparer().Sort(items);
    EXPECT_TRUE(items[0]->IsAvailableForFree());
    EXPECT_EQ((*std::ranges::find_if_not(items, &StoreItem::IsAvailableForFree))->Asset, offer);

    Drop("DropStoreChest");
    EXPECT_FALSE(IsOffered("DropStoreChest"));
    _backend->HoursAhead = 73;
    _account->Login(false);
    Settle();
    OpenStore();
    EXPECT_TRUE(IsOffered("DropStoreChest"));
    EXPECT_FALSE(IsOffered("BundleNewcomer"));
}

TEST_F(EconomyStoriesTest, APhonesShopPricesWhatCostsDollarsAndTheStoreOutlivesItsFailure) {
    Common::Platform::SetPlatform(Common::PlatformType::Android, Common::ResourcePlatform::Android);
    const_cast<InventoryAsset&>(Item("SkinRat01")).PriceUSD.InitalPrice = 5;
    _catalog->StartRoutine(_catalog->LoadCoroutine());
    Settle();
    PhoneShop shop;
    StartStore<StoreAndroid>();
    Settle();
    ASSERT_TRUE(_store->IsLoaded()) << "it loads by itself";
    EXPECT_EQ(shop.Registered.size(), 1u);
    EXPECT_NE(_store->SupportedPlatform() & Common::Platform::ResourcePlatform(), Common::ResourcePlatform());
    const PriceData onSale = _store->FindItemByInventoryAssetId("SkinRat01")->PriceLocalized;
    EXPECT_EQ(onSale.ToString(),
              "FinalPrice=4, Currency=" + Common::Currencies::GetCurrencyByCode("EUR").ToString() +
                  ", Discount=20, InitialPrice=5");
    EXPECT_FALSE(_store->FindItemByInventoryAssetId("DiceOak")->IsPricedRealMoney());

    for (const auto mood : {PhoneShop::Mood::Broken, PhoneShop::Mood::Forbidden}) {
        shop.Is = mood;
        StartStore<StoreAndroid>();
        OpenStore();
        EXPECT_TRUE(IsOffered("SkinRat01"));
        EXPECT_FALSE(_store->FindItemByInventoryAssetId("SkinRat01")->IsPricedRealMoney());
    }
    Common::Platform::SetPlatform(Common::PlatformType::DRMFree, Common::ResourcePlatform::DRMFree);
}

TEST_F(EconomyStoriesTest, AScriptWithoutAnAnswerCostsTheSalesAndTheOfferButNotTheStore) {
    for (const char* answer : {R"({"Error": {"Error": "Crashed"}, "Logs": [{"Level": "Error"}]})",
                               R"({"FunctionResult": "[oops"})"}) {
        _backend->ScriptResults = {{"GetSaleStores", answer}, {"TriggerStoreOffer", answer}};
        StartStore<StorePlayFabTest>();
        OpenStore();
        ASSERT_TRUE(IsOffered("SkinRat01"));
        EXPECT_FALSE(_store->HasDiscountedItems());
        const StoreItemAsset* offer = _store->FindItemByInventoryAssetId("BundleNewcomer")->Asset;
        _store->TriggerOffer(offer, nullptr, OnFailed());
        EXPECT_EQ(Outcome(), "failed");
        EXPECT_FALSE(_store->GetOffer(*offer));
    }
}

TEST_F(EconomyStoriesTest, FiveScrapsBecomeTheirOutfit) {
    Drop("DropEndGame", 4);
    OpenStore();
    for (int scrap = 0; scrap < 5; ++scrap) ASSERT_EQ(Buy("ScrapWolf02"), "bought");
    EXPECT_EQ(Buy("ScrapWolf02"), "failed") << "five are enough";
    const InventoryItems pool(5, _inventory->FindItemByAsset(&Item("ScrapWolf02")));
    _inventory->TransmogItems(*FindInventoryAsset(Item("ScrapWolf02").TransmogResult), OnItem(), OnFailed(),
                              pool);
    ASSERT_EQ(Outcome(), "item");
    EXPECT_FALSE(_inventory->OwnsItem(&Item("ScrapWolf02")));
    EXPECT_TRUE(_inventory->OwnsItem(&Item("SkinWolf02")));
    EXPECT_EQ(Buy("ScrapWolf02"), "failed");
}

TEST_F(EconomyStoriesTest, TheCacheShowsWithoutAServerButNotToAnotherAccount) {
    Drop("DropEndGame");
    const size_t items = _inventory->Items().Count();
    _backend->IsReachable = false;
    RestartServices();
    EXPECT_FALSE(_inventory->IsLoaded());
    EXPECT_EQ(_inventory->Items().Count(), items);
    EXPECT_EQ(Royals(), 100);

    _account->Id = "B0B";
    _account->EventLogin.Raise();
    Settle();
    EXPECT_EQ(_inventory->Items().Count(), items - 1);
    EXPECT_EQ(Royals(), 0);
}

}  // namespace
}  // namespace Veskaran::VantleCommon
