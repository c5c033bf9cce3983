#include "services/inventory/InventoryGeneric.h"
#include "services/ranks/RankSteps.h"
#include "services/store/Catalog.h"
#include "services/store/StoreItem.h"
#include "tests/services/economy/EconomyWorld.h"

namespace Veskaran::VantleCommon {
namespace {

class EconomyRulesTest : public EconomyWorld {
protected:
    template <class T = InventoryGeneric>
    static T& StartInventory() {
        T& inventory = Make<T>();
        inventory.Initialize(Make<CatalogDefault>());
        return inventory;
    }
};

TEST_F(EconomyRulesTest, MatchesMoveTheRank) {
    using enum BonusType;
    const std::vector<RankedPeer> friends{{4, 7}, {4, 7}, {4, 7}}, strangers{{4, 7}, {4, 0}, {4, 7}};
    const struct {
        const char* Story;
        RankStanding Before;
        RankedMatch Match;
        RankStanding After;
        std::vector<BonusType> Bonuses;
    } cases[] = {
        {"a private win over one human", {4, 3}, {true, false, 1, 1}, {5, 1}, {}},
        {"through a whole rank", {3, 3}, {true, true, 3, 3}, {5, 1}, {Contended, WinStreak}},
        {"a full bar is no new rank", {4, 3}, {true, false, 1, 0}, {4, 4}, {}},
        {"a streak in public", {4, 0}, {true, true, 2, 0}, {4, 3}, {Contended, WinStreak}},
        {"five ranks above", {4, 0}, {true, false, 1, 0, {{9, 0}, {8, 0}}}, {4, 2}, {Underdog}},
        {"lost against three friends", {4, 0}, {false, true, 0, 0, friends}, {4, 1}, {Contended, LoneWolf}},
        {"friends below the fourth rank", {3, 0}, {false, true, 0, 0, friends}, {3, 0}, {Contended}},
        {"lost against strangers", {5, 0}, {false, true, 0, 0, strangers}, {5, 0}, {Contended}},
        {"a loss at an empty bar", {5, 0}, {}, {4, 3}, {}},
        {"a rank that is never lost", {4, 0}, {}, {4, 0}, {}},
    };
    for (const auto& test : cases) {
        const RankOutcome outcome = RankMatch(test.Before, test.Match);
        EXPECT_EQ(outcome.After, test.After) << test.Story;
        EXPECT_EQ(outcome.Bonuses, test.Bonuses) << test.Story;
    }
    EXPECT_EQ(RankAbandon({5, 0}), (RankStanding{4, 3}));
    EXPECT_EQ(GainSteps({10, 0}, 99).Rank, 10);
}

TEST_F(EconomyRulesTest, WritesPricesAsTheirCountriesDo) {
    for (const auto& [price, code, number] :
         {std::tuple(1234.5f, "RUB", "1.234,50"), {1299.6f, "KRW", "1,300"}, {3.f, "EUR", "3"}}) {
        const Common::Currency& currency = Common::Currencies::GetCurrencyByCode(code);
        EXPECT_EQ(StoreItem::FormatPrice(price, &currency, true), std::string(currency.Symbol) + number);
    }
    EXPECT_EQ(StoreItem::FormatPrice(2.99f, &Common::Currencies::GetCurrencyByCode("USD"), true),
              "$2.99 USD");
    EXPECT_EQ(QuorvelEngine::ParseStoreDate("1735689600000"),
              QuorvelEngine::ParseStoreDate("2025-01-01T00:00:00Z"));
    for (const char* text : {"", "soon", "2025-02-30"})
        EXPECT_FALSE(QuorvelEngine::ParseStoreDate(text)) << text;
}

TEST_F(EconomyRulesTest, DraggingUnitsAboutNeitherMakesNorLosesAny) {
    const InventoryAsset& oak = Item("DiceOak");
    InventoryList list;
    list.Add(std::make_shared<InventoryItem>(oak, 3, 0x1A));
    list.Add(std::make_shared<InventoryItem>("NoLongerThere"));
    EXPECT_EQ(list.InvalidItems().size(), 1u);

    const InventoryStackPtr first = list.PopStack(list.GetOrCreateStack(oak), true);
    const InventoryStackPtr second = list.PopStack(list.GetOrCreateStack(oak), true);
    EXPECT_EQ(first->TopItem()->InstanceId, 0x1Au);
    EXPECT_EQ(list.Restack(first)->Count(), 2);

    list.RestackAll();
    list.Restack(second);
    ASSERT_EQ(list.Stacks().size(), 1u);
    EXPECT_EQ(list.Stacks().front()->Count(), 3);
}

TEST_F(EconomyRulesTest, AnInventoryOnTheDeviceOpensChestsAndOutlastsARestart) {
    Inventory& inventory = StartInventory();
    inventory.ItemGranter().AddItem(Item("ChestWayside"), 3, nullptr);
    inventory.ItemGranter().AddItem(Item("KeyWayside"), 1, nullptr);
    const InventoryItemPtr chest = inventory.FindItemByAsset(&Item("ChestWayside"));
    EXPECT_FALSE(inventory.OpenItem(chest, nullptr, nullptr, nullptr));
    const InventoryAsset* found = nullptr;
    EXPECT_TRUE(inventory.OpenItem(
        chest, inventory.FindItemByAsset(&Item("KeyWayside")),
        [&](const InventoryAddedItem& added) { found = added.Item->Asset(); }, nullptr));

    Inventory& again = StartInventory();
    EXPECT_TRUE(again.OwnsItem(found));
    EXPECT_FALSE(again.OwnsItem(&Item("KeyWayside")));
    EXPECT_EQ(again.Items().GetOrCreateStack(Item("ChestWayside"))->Count(), 2);
    EXPECT_EQ(again.Items().FindAllByAsset(Inventory::ClassicDieAsset()).size(), 1u);
}

TEST_F(EconomyRulesTest, OnTheDeviceAnUnlockAddsWhatIsMissingAndARecipeNeedsEveryIngredient) {
    Inventory& inventory = StartInventory();
    const InventoryAsset &chest = Item("ChestWayside"), &scrap = Item("ScrapRat02");
    inventory.ItemGranter().AddItem(chest, 1, nullptr);
    inventory.ItemGranter().UnlockItem(Item("RewardPrologueChest"), true, nullptr, nullptr);
    EXPECT_EQ(inventory.PopRewardItem().value().Item->AssetId, "KeyWayside");
    EXPECT_FALSE(inventory.PopRewardItem());
    inventory.RemoveAllItemsByAsset(&chest);
    EXPECT_FALSE(inventory.OwnsItem(&chest));

    for (int owned = 1; owned <= 5; ++owned) {
        inventory.ItemGranter().AddItem(scrap, 1, nullptr);
        EXPECT_EQ(inventory.TransmogItemsByAsset(Item("SkinRat02"), nullptr, nullptr, std::vector(5, &scrap)),
                  owned == 5);
    }
    EXPECT_TRUE(inventory.OwnsItem(&Item("SkinRat02")));
    EXPECT_FALSE(inventory.OwnsItem(&scrap));
}

TEST_F(EconomyRulesTest, DropsOnTheDeviceEndAtTheDailyLimit) {
    Inventory& inventory = StartInventory();
    const InventoryAsset& drop = Item("DropEndGame");
    for (int match = 0; match < drop.Drop.DropsPerInterval + 2; ++match)
        inventory.ItemGranter().GrantDrop(drop, nullptr);
    int rewards = 0;
    while (inventory.PopRewardItem()) ++rewards;
    EXPECT_EQ(rewards, drop.Drop.DropsPerInterval);
}

TEST_F(EconomyRulesTest, AnItemThatCountsAStatisticStandsForTheLastEntryThatItHasReached) {
    struct Counting : InventoryDefault {
        int Barrels = 0;
        int GetStatTrackValue(const InventoryItem&, QuorvelEngine::StatTrackType) const override {
            return Barrels;
        }
    };
    auto& badge = const_cast<InventoryAsset&>(Item("BadgeAcorn"));
    badge.IsStatTrack = true;
    badge.StatTrackConfig.Entries = {{0, Item("BadgeAcorn").InGameAsset, "", ""},
                                     {10, Item("BadgeLantern").InGameAsset, "", ""},
                                     {25, Item("BadgeCrown").InGameAsset, "", ""}};
    for (const auto& [barrels, looksLike] :
         {std::pair(0, "BadgeAcorn"), {24, "BadgeLantern"}, {25, "BadgeCrown"}}) {
        Counting& inventory = StartInventory<Counting>();
        inventory.Barrels = barrels;
        const InventoryItemPtr item = inventory.AddItemEntry(badge, 1, 7, nullptr, nullptr);
        EXPECT_EQ(item->InGameAsset(), Item(looksLike).InGameAsset);
        EXPECT_EQ(item->ProcessStatTrackString("{0} shared"), std::to_string(barrels) + " shared");
        EXPECT_EQ(inventory.Items().FindStatTrackItemByAsset(&badge) != nullptr, barrels > 0);
    }
}

TEST_F(EconomyRulesTest, ADeveloperFakesRewardsAndKeepsThemInAFile) {
    std::filesystem::create_directories(Vantle::DataFolder());
    InventoryCommon& inventory = StartInventory<InventoryDefault>();
    inventory.AddItemFake("DiceOak", 2);
    inventory.AddItemFake("KeyWayside", "DropEndGame", 1);
    inventory.AddItemFake("DiceJade", "NoSuchSource", 1);
    EXPECT_EQ(inventory.PopRewardItem().value().SourceItem, &Item("DropEndGame"));
    EXPECT_EQ(inventory.PopRewardItem().value().Count, 2);
    EXPECT_FALSE(inventory.OwnsItem(&Item("DiceOak"))) << "a fake isn't owned";
    inventory.SaveInventoryFile("mine.json");

    InventoryCommon& other = StartInventory<InventoryDefault>();
    other.LoadInventoryFile("mine.json");
    other.LoadInventoryFile("missing.json");
    EXPECT_EQ(other.GetItemCount("DiceOak", 0), 2);
}

TEST_F(EconomyRulesTest, RecipesAndIconsAreToldAsTheLogAndTheShopHaveThem) {
    const auto& recipe = Item("GeneratorWaysideEpic").TransmogRecipe;
    EXPECT_EQ(recipe.ToString(), "DiceJade, DiceFrost, DiceAmethyst, ");
    EXPECT_EQ(recipe.AllSteamIds(), (std::vector{109, 110, 111}));
    QuorvelEngine::InventoryExchangeRecipe exchange;
    exchange.Items.push_back({Item("DiceOak").AssetId(), 2});
    EXPECT_EQ(exchange.ToString(), "DiceOak x 2, ");

    QuorvelEngine::SteamInventoryItem definition;
    EXPECT_EQ(definition.IconUrl(), "");
    definition._iconUrl = "oak";
    EXPECT_EQ(definition.IconUrlLarge(), definition.BaseImageURL + "oak_large.png");
}

TEST_F(EconomyRulesTest, ATradeTakesASecond) {
    Inventory& inventory = StartInventory<InventoryGenericDebug>();
    inventory.ItemGranter().AddItem(*Inventory::GiftBarrelAsset(), 1, nullptr);
    inventory.TradeItem(inventory.FindItemByAsset(Inventory::GiftBarrelAsset()),
                        std::make_shared<InventoryItem>(Item("DiceOak")), nullptr);
    EXPECT_FALSE(inventory.OwnsItem(&Item("DiceOak")));
    Seconds(1.5f);
    EXPECT_TRUE(inventory.OwnsItem(&Item("DiceOak")));
    EXPECT_FALSE(inventory.OwnsItem(Inventory::GiftBarrelAsset()));
}

}  // namespace
}  // namespace Veskaran::VantleCommon
