#pragma once

#include "services/backend/Backend.h"
#include "services/playfab/ScriptModels.h"
#include "tests/services/economy/EconomyWorld.h"

namespace Veskaran::VantleCommon {

// The game's own records, and a few whose prices no designer changes.
class BackendWorld : public EconomyWorld {
protected:
    BackendWorld() : EconomyWorld({{"stall.jsonc", Stall}}) {}

    static std::filesystem::path Folder() { return Vantle::DataFolder() / "backend"; }
    static PlayFab::ExecuteCloudScriptRequest Script(const char* name, const auto& parameter) {
        return {name, Common::ToJson(parameter)};
    }
    static PlayFab::ExecuteCloudScriptRequest Claim(const char* drop, bool grant = true) {
        return Script("UpdateDrop", PlayFab::UpdateDropParams{drop, grant});
    }
    static PlayFab::PurchaseItemRequest Buy(const char* item, int price, const char* store = "") {
        return {"", store, item, "SC", price};
    }

private:
    static constexpr const char* Stall = R"({
      "InventoryCollections": {"Boxed": {"ChestOpenResult": "AnyGem"}},
      "InventoryItems": {
        "Wage": {"Type": "Drop", "Drop": {"DropsPerInterval": 2, "DropIntervalDays": 30},
                 "Bundle": {"Items": [{"Item": "CurrencyRoyals", "Quantity": 1000}]}},
        "Tap": {"Type": "Drop", "Bundle": {"Items": [{"Item": "CurrencyRoyals", "Quantity": 10}]}},
        "Hoard": {"Type": "Drop", "Bundle": {"Items": [{"Item": "Gem"}, {"Item": "CurrencyShards"}]}},
        "Gift": {"Type": "Drop", "Drop": {"IsDropOnceOnly": true}, "Bundle": {"Items": [{"Item": "Gem"}]}},
        "Kiln": {"Type": "Drop", "Bundle": {"Items": [{"Item": "DiceEmber", "Quantity": 15}, {"Item": "CurrencyShards", "Quantity": 60}]}},
        "Dicebag": {"Type": "Drop", "Bundle": {"Items": [{"Item": "GeneratorWaysideCommon", "Quantity": 4}]}},
        "Keg": {"Type": "Drop", "Bundle": {"Items": [{"Item": "GiftBarrel"}]}},
        "Gem": {},
        "AnyGem": {"Type": "Generator", "GeneratorItems": [{"Item": "Gem"}],
                   "TransmogRecipe": {"Items": ["Box"], "Amount": 2, "CostCurrency": "CurrencyRoyals", "CostAmount": 7}},
        "Box": {"DisplayTypeAssetId": "ChestKey", "CollectionAsset": "Boxed", "PriceSoftCurrency": {"InitalPrice": 10}},
        "Safe": {"DisplayTypeAssetId": "Chest", "CollectionAsset": "Boxed", "PriceSoftCurrency": {"InitalPrice": 10}},
        "Pick": {"DisplayTypeAssetId": "Key", "CollectionAsset": "Boxed", "PriceSoftCurrency": {"InitalPrice": 10}},
        "Hat": {"IsStackable": false, "PriceSoftCurrency": {"InitalPrice": 100}},
        "Cape": {"PriceSoftCurrency": {"InitalPrice": 1000}},
      },
      "StoreItems": {
        "SellsBox": {"InventoryItemAssetId": "Box"}, "SellsSafe": {"InventoryItemAssetId": "Safe"},
        "SellsPick": {"InventoryItemAssetId": "Pick"},
        "SellsHat": {"InventoryItemAssetId": "Hat", "IsUniquePurchasable": true},
        "SellsCape": {"InventoryItemAssetId": "Cape", "IsTimedOffer": true, "TimedOfferHoursDuration": 1},
      },
      "StoreSales": {"Fair": {"InventoryAssets": ["Box"], "DiscountPercent": 20, "HoursAfterFirstLogin": 2}},
    })";
};

inline int CountOf(const PlayFab::GetUserInventoryResult& inventory, std::string_view itemId) {
    int count = 0;
    for (const PlayFab::ItemInstance& item : inventory.Inventory)
        if (item.ItemId == itemId) count += *item.RemainingUses;
    return count;
}

}  // namespace Veskaran::VantleCommon
