#include "client/shop/inventory/InventoryShelf.h"

#include "client/session/economy/InventoryAssetToolTip.h"
#include "services/inventory/Inventory.h"
#include "services/users/UserStatInt.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

namespace {

using namespace VantleCommon;
using QuorvelEngine::InventoryDisplayType;

class InventoryShelfTest : public RunningGame {
protected:
    InventoryShelfTest() { StartProgram(); }

    static InventoryList& Owned() { return Hub().Service<Inventory>()->Items(); }
    static InventoryItem Item(const char* name) { return InventoryItem(*FindInventoryAsset(name)); }
    void Own(const char* name, int amount = 1) {
        Owned().Add(std::make_shared<InventoryItem>(*FindInventoryAsset(name), amount, ++_lastInstanceId));
    }
    static std::string Listed(const InventoryItemFilter& filter) {
        std::string names;
        for (const InventoryStackPtr& stack : ListStacks(Owned(), filter))
            names += stack->Asset->AssetName() + " ";
        return names;
    }

private:
    uint64_t _lastInstanceId = 0;
};

TEST_F(InventoryShelfTest, WhatIsInUseComesFirstAndFiltersNarrowTheRest) {
    Owned().Clear();
    for (const char* name : {"DiceOak", "DiceCrown", "KeyWayside", "DiceJade", "BundleNewcomer"}) Own(name);
    EXPECT_EQ(Listed({}), "KeyWayside DiceCrown DiceJade DiceOak ");
    ToggleEquipped(Item("DiceOak"));
    EXPECT_EQ(Listed({}), "DiceOak KeyWayside DiceCrown DiceJade ");
    EXPECT_EQ(Listed({{InventoryDisplayType::DiceSkin}, false, true}), "DiceOak DiceJade ");
    EXPECT_EQ(Listed({{}, true, false}), "");
}

TEST_F(InventoryShelfTest, AnEarnedRingIsListedOnceWhetherOrNotItHasBeenClaimed) {
    Owned().Clear();
    const InventoryItemFilter trinkets{{InventoryDisplayType::Signet, InventoryDisplayType::Amulet}};
    EXPECT_EQ(Listed(trinkets), "");
    UserStatInt(UserStatKey::GamesCompleted).SetValue(1);
    EXPECT_EQ(Listed(trinkets), "Signet02 ");
    EXPECT_EQ(CountOf(Owned(), FindInventoryAsset("Signet02")), 1);
    Own("Signet02");
    EXPECT_EQ(Listed(trinkets), "Signet02 ");
}

TEST_F(InventoryShelfTest, BadgesAndOutfitsComeOffAgainAndDiceDoNot) {
    for (const auto& [name, staysOn] :
         {std::pair{"DiceOak", true}, {"BadgeAcorn", false}, {"SkinWolf01", false}}) {
        SCOPED_TRACE(name);
        Own(name);
        ToggleEquipped(Item(name));
        EXPECT_TRUE(IsItemEquipped(Item(name)));
        ToggleEquipped(Item(name));
        EXPECT_EQ(IsItemEquipped(Item(name)), staysOn);
    }
}

TEST_F(InventoryShelfTest, ADescriptionTicksOffTheCollection) {
    Own("DiceClay");
    Own("DiceJade");
    const auto describe = [](const char* name) {
        return InventoryAssetToolTip::GenerateItemDescription(Item(name),
                                                              CollectionOf(*FindInventoryAsset(name)));
    };
    for (const char* line :
         {"[A89B56]Dice \n\n", "\n[00000000]✔[-]  [FFFFFF]Oak Dice[-]",
          "\n[888888]✔[-]  [FFFFFF]Clay Dice[-]", "\n[FFFFFF]✔[-]  [4D97F2][b]Jade Dice[/b][-]"})
        EXPECT_NE(describe("DiceJade").find(line), std::string::npos) << line;
    EXPECT_TRUE(describe("SkinBandit04").starts_with("[A89B56]Outfit · Gudgeon \n\n"));
    EXPECT_TRUE(describe("Signet20").starts_with("[A89B56]Signet Ring · Rabbit \n\n"));
    EXPECT_EQ(InventoryAssetToolTip::GenerateTags(*FindInventoryAsset("ChestWayside")), "");

    const auto phone = BePhone();
    EXPECT_NE(
        describe("ChestWayside").find("\n[888888][  ][-]  [FFFFFF]Oak Dice[-]\n[FFFFFF][x][-]  [FFFFFF]Clay"),
        std::string::npos);
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
