#include <cstdlib>
#include <random>

#include "persistence/SaveGame.h"
#include "persistence/SaveGameService.h"
#include "persistence/cloud/FolderSavedGames.h"
#include "services/account/AccountPlayFab.h"
#include "services/inventory/InventoryPlayFab.h"
#include "services/store/Catalog.h"
#include "services/store/StoreVantle.h"
#include "tests/services/backend/StandInServer.h"
#include "tests/services/economy/EconomyWorld.h"

namespace Veskaran::VantleCommon {
namespace {

// What a player does on a device, and what befalls him.
ENUM(Deed, int, EndsMatch, ClaimsReward, Buys, OpensChest, BroachesBarrel, Quits, PowerFails)

struct Step {
    Deed What;
    int Device = 0;
    Line Is = Line::Fine;  // what becomes of what the device asks for meanwhile
};
using Story = std::vector<Step>;

std::string ToText(const Story& story) {
    std::string text;
    for (const Step& step : story)
        text += Common::Format("{{Deed::{0}, {1}, Line::{2}}}, ", step.What, step.Device, step.Is);
    return text;
}

// Two devices have one account. Whatever gets lost on the way, each match brings its reward once, and what a
// screen tells of a purchase, a chest or a claim is what has become of it.
class KeptHoldingsTest : public EconomyWorld {
protected:
    bool HasFolder = false;  // shared by devices that have an account each

    KeptHoldingsTest() { RegisterService<SaveGameService>("SaveGame"); }
    ~KeptHoldingsTest() override {
        Quit();
        SaveGameService::SetSavedGamesClient(nullptr);
        _server.reset();
        std::filesystem::remove_all(_root);
    }

    void Begin() {
        Quit();
        _server.reset();
        std::filesystem::remove_all(_root);
        _server = std::make_shared<StandInServer>(_root / "server");
        _expectedRoyals = 0;
        _faults.clear();
    }

    std::string FaultsOf(const Story& story) {
        Begin();
        for (const Step& step : story) Do(step);
        for (const int device : {0, 1, 0, 1}) {
            Run(device);
            Settle();
            Quit();
        }
        Run(0);
        if (const int royals = Truth()["SC"]; royals != _expectedRoyals)
            _faults += Common::Format("{0} Royals in place of {1}. ", royals, _expectedRoyals);
        if (_inventory->GetVirtualCurrency("SC") != Truth()["SC"]) _faults += "The device shows others. ";
        return _faults;
    }

    // The environment may ask for more.
    void TellRandomStories() {
        const char* asked = std::getenv("STORIES");
        const int count = asked ? std::atoi(asked) : 2;
        for (int seed = 0; seed < count; ++seed) {
            std::mt19937 random{unsigned(seed)};
            Story story(14);
            for (Step& step : story) {
                const auto line = random() % 8;
                step = {Deed(random() % GetValues<Deed>().size()), int(random() % 2),
                        line < 4 ? Line(line) : Line::Fine};
            }
            if (FaultsOf(story).empty()) continue;
            for (size_t index = story.size(); index-- > 0;) {
                Story shorter = story;
                shorter.erase(shorter.begin() + ptrdiff_t(index));
                if (!FaultsOf(shorter).empty()) story = shorter;
            }
            ADD_FAILURE() << seed << ": " << ToText(story) << FaultsOf(story);
        }
    }

    int RoyalsWithoutServer(int device) {
        Quit();
        _server->Is = Line::Away;
        Run(device);
        return _inventory->GetVirtualCurrency("SC");
    }

    // What the server has of each item and currency.
    std::map<std::string, int> Truth() const {
        const BackendAnswer answer = _server->Accounts.Handle(PlayFab::GetUserInventoryRequest::Operation,
                                                              _account->SessionTicket, "{}");
        const auto result = ParseJson<PlayFab::GetUserInventoryResult>(answer.Json);
        std::map<std::string, int> holdings;
        if (!result) return holdings;
        for (const auto& item : result->Inventory) holdings[item.ItemId] += item.RemainingUses.value_or(1);
        for (const auto& [code, amount] : result->VirtualCurrency) holdings[code] = amount;
        return holdings;
    }

    static void Settle() {
        do Frames(4);
        while (!PlayFabClient::Instance()->IsIdle());
    }

    void Run(int device) {
        if (_running == device) return;
        Quit();
        Vantle::SetDataFolder(_root / std::to_string(device));
        std::filesystem::create_directories(Vantle::DataFolder());
        if (HasFolder) {
            SaveGameService::SetSavedGamesClient(std::make_shared<FolderSavedGames>(_root / "shared"));
            SaveGameService::GenerateSingletonInstance();
            RunUntil([] { return !SaveGame::Instance()->IsLoading(); });
        }
        _account = &Make<AccountLinux>();
        PlayFabClient::Instance()->SetLink(std::make_unique<StandInLink>(_server));
        _catalog = &Make<CatalogPlayFab>();
        _inventory = &Make<InventoryPlayFabTest>();
        _inventory->Initialize(*_catalog);
        _store = &Make<StorePlayFabTest>();
        _store->Initialize(*_catalog, *_inventory);
        _running = device;
        SignIn();
    }

    void SignIn() {
        _account->Login(HasFolder);
        Settle();
        if (_account->IsLoggedIn() || HasFolder) return;
        const auto enter = [this] {
            _account->LoginWithEmail("ann@example.org", "open sesame",
                                     [this] { _account->LinkWithDeviceId(true); });
            Settle();
        };
        enter();
        if (_account->IsLoggedIn()) return;
        _account->CreateWithEmail("ann@example.org", "open sesame");
        Settle();
        enter();
    }

    void Quit() {
        if (_running < 0) return;
        Vantle::World::Quit();
        Vantle::World::Clear();
        Vantle::Preferences::Save();
        Vantle::Preferences::Forget();
        _running = -1;
    }

    void CutPower() {
        if (_running < 0) return;
        Vantle::Preferences::Forget();
        _server->Is = Line::Away;
        const std::filesystem::path place = Vantle::DataFolder(), kept = place.string() + " kept";
        std::filesystem::rename(place, kept);
        Vantle::World::Clear();
        Vantle::Preferences::Forget();
        std::filesystem::remove_all(place);
        std::filesystem::rename(kept, place);
        _server->Is = Line::Fine;
        _running = -1;
    }

    ItemAction OnItem() {
        return [this](const InventoryAddedItem&) { _told += "done"; };
    }
    PlainAction OnFailed() {
        return [this] { _told += "failed"; };
    }

    // Of something that takes or gives what is named.
    void Judge(const Step& step, const char* changing, const std::map<std::string, int>& before) {
        Settle();
        const std::string told = std::exchange(_told, "");
        std::map<std::string, int> then = before, now = Truth();
        const bool isDone = then[changing] != now[changing];
        if (step.Is != Line::Mute && !told.starts_with(isDone ? "done" : "failed"))
            _faults += Common::Format("{0} was told as \"{1}\". ", step.What, told);
    }

    void Do(const Step& step) {
        using enum Deed;
        if (step.What == Quits) return Quit();
        if (step.What == PowerFails) return CutPower();
        Run(step.Device);
        if (step.What == Buys) {
            _store->StartRoutine(_store->LoadCoroutine());
            Settle();
        }
        _server->HoursAhead += 5;
        std::map<std::string, int> before = Truth();
        _server->Is = step.Is;
        Act(step, before);
        Settle();
        Frames(2);  // until it is on the disk
        _server->Is = Line::Fine;
    }

    void Act(const Step& step, std::map<std::string, int>& before) {
        ItemGranter& granter = _inventory->ItemGranter();
        const auto find = [this](const char* name) { return _inventory->FindItemByAsset(&Item(name)); };
        switch (step.What) {
            case Deed::EndsMatch:
                granter.GrantDrop(Item("DropEndGame"), nullptr);
                _expectedRoyals += 100;
                return;
            case Deed::ClaimsReward:
                if (before["RewardPrologueAct1"] > 0) return;
                granter.UnlockItem(Item("RewardPrologueAct1"), false, OnItem(), OnFailed());
                Judge(step, "RewardPrologueAct1", before);
                if (Truth()["RewardPrologueAct1"] > 0) _expectedRoyals += 50;
                return;
            case Deed::Buys: {
                // A barrel when there is enough for one.
                const int price = before["SC"] >= 150 ? 150 : 100;
                const char* item = price == 150 ? "GiftBarrel" : "KeyWayside";
                if (!_store->IsLoaded() || before["SC"] < price ||
                    _inventory->GetVirtualCurrency("SC") < price)
                    return;
                Store::Events::PurchaseConfirmed.Add(this, &KeptHoldingsTest::OnBought);
                Store::Events::PurchaseFailed.Add(this, &KeptHoldingsTest::OnNotBought);
                _store->PurchaseItemWithSoftCurrency(_store->FindItemByInventoryAssetId(item));
                Judge(step, item, before);
                Store::Events::PurchaseConfirmed.Remove(this, &KeptHoldingsTest::OnBought);
                Store::Events::PurchaseFailed.Remove(this, &KeptHoldingsTest::OnNotBought);
                _expectedRoyals -= price * (Truth()[item] - before[item]);
                return;
            }
            case Deed::OpensChest:
                if (find("ChestKeyWayside") &&
                    _inventory->OpenItem(find("ChestKeyWayside"), nullptr, OnItem(), OnFailed()))
                    return Judge(step, "ChestKeyWayside", before);
                if (find("ChestWayside") && find("KeyWayside") &&
                    _inventory->OpenItem(find("ChestWayside"), find("KeyWayside"), OnItem(), OnFailed()))
                    return Judge(step, "ChestWayside", before);
                return;
            case Deed::BroachesBarrel:
                if (!find("GiftBarrel")) return;
                _inventory->ExchangeItemsByAsset(Item("BarrelSharesForOne"), OnItem(), OnFailed(),
                                                 {&Item("GiftBarrel")});
                return Judge(step, "GiftBarrel", before);
            default: return;
        }
    }

    void OnBought(const StoreItemPtr&, Store::CurrencyType) { _told += "done"; }
    void OnNotBought(const StoreItemPtr&, Store::CurrencyType) { _told += "failed"; }

    const std::filesystem::path _root = "/dev/shm" / Home.filename();
    std::shared_ptr<StandInServer> _server;
    Account* _account = nullptr;
    Catalog* _catalog = nullptr;
    Inventory* _inventory = nullptr;
    Store* _store = nullptr;
    int _running = -1, _expectedRoyals = 0;
    std::string _faults, _told;
};

TEST_F(KeptHoldingsTest, DevicesWithASharedFolderEachShowTheirOwnAccountsWithoutTheServer) {
    HasFolder = true;
    Begin();
    for (const int device : {0, 1, 1}) Do({Deed::EndsMatch, device});
    EXPECT_EQ(RoyalsWithoutServer(0), 100);
    EXPECT_EQ(RoyalsWithoutServer(1), 200);
}

TEST_F(KeptHoldingsTest, WhatWasEarnedBeforeTheServerCouldBeReachedComesLater) {
    Begin();
    Do({Deed::EndsMatch});
    EXPECT_EQ(RoyalsWithoutServer(0), 100);
    ASSERT_FALSE(_account->IsLoggedIn());
    for (const bool playsOnline : {false, true}) {
        Account::IsPlayOnlineAccount.Set(playsOnline);
        _inventory->ItemGranter().GrantDrop(Item("DropEndGame"), nullptr);
    }
    Quit();
    _server->Is = Line::Fine;
    Run(0);
    EXPECT_EQ(Truth()["SC"], 200);
}

TEST_F(KeptHoldingsTest, WhateverGetsLostOnTheWay) {
    using enum Deed;
    EXPECT_EQ(FaultsOf({{EndsMatch, 0, Line::Mute}, {EndsMatch, 1}}), "");
    EXPECT_EQ(FaultsOf({{ClaimsReward, 0, Line::MuteOnce}}), "");
    EXPECT_EQ(FaultsOf({{EndsMatch}, {EndsMatch}, {Buys}, {BroachesBarrel, 0, Line::MuteOnce}}), "");
    TellRandomStories();
}

}  // namespace
}  // namespace Veskaran::VantleCommon
