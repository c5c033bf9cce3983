/*
 * Turns authored items and store entries into the PlayFab models for catalogue entries, drops and
 * prices. Describe and StorePrices share one price walk and differ only in the amount they take
 * from each pricing; bundles and drops share one way of listing contents. Nothing is kept between
 * calls. An id that Get can't find throws, so one missing ingredient or bundle part fails the
 * whole description.
 */
#include "services/backend/BackendCatalog.h"

#include <cmath>

#include "common/util/ListExtensions.h"

namespace Veskaran::VantleCommon::BackendCatalog {

using namespace QuorvelEngine;

namespace {

// A currency is left out unless its final price is above zero, even where priceOf then reports
// another amount.
PlayFab::Prices PricesOf(const InventoryAsset& item, const auto& priceOf) {
    PlayFab::Prices prices;
    InventoryPricing cents = item.PriceUSD;
    // Scaled on a copy, as the asset is const. Callers round afterwards, so 4.99 becomes 499.
    cents.InitalPrice *= 100;
    cents.FinalPrice *= 100;
    for (const auto& [code, pricing] :
         {std::pair("HC", &item.PriceHardCurrency), {"SC", &item.PriceSoftCurrency}, {"RM", &cents}})
        if (pricing->Availability.IsAvailable() && pricing->FinalPriceOrDefault() > 0)
            prices[code] = uint32_t(priceOf(*pricing));
    return prices;
}

PlayFab::TransmogRecipe RecipeOf(const InventoryTransmogRecipe& authored) {
    PlayFab::TransmogRecipe recipe{.Amount = authored.Amount};
    for (const GameDatabaseAssetId id : authored.Items)
        recipe.Items.push_back(Get<InventoryAsset>(id).AssetIdString());
    // The currency is looked up only for a recipe that costs something, so a free one needs no
    // valid CostCurrency.
    if (authored.CostAmount > 0) {
        recipe.CurrencyCode = Get<InventoryAsset>(authored.CostCurrency).VirtualCurrencyCode;
        recipe.CurrencyCost = authored.CostAmount;
    }
    return recipe;
}

// Items are repeated by quantity, so three of one give its id three times; amounts of the same
// currency are added up.
PlayFab::CatalogItemBundleInfo ContentsOf(const InventoryBundle& bundle) {
    PlayFab::CatalogItemBundleInfo contents;
    for (const InventoryBundleItem& part : bundle.Items) {
        // Skipped before the lookup, so an unavailable part may name an item that no longer
        // exists.
        if (!part.Availability.IsAvailable()) continue;
        const InventoryAsset& item = Get<InventoryAsset>(part.Item);
        if (item.Type == InventoryItemType::VirtualCurrency)
            contents.BundledVirtualCurrencies[item.VirtualCurrencyCode] += uint32_t(part.Quantity);
        else
            contents.BundledItems.insert(contents.BundledItems.end(), size_t(part.Quantity),
                                         item.AssetIdString());
    }
    return contents;
}

}  // namespace

PlayFab::DropConfiguration DropOf(const InventoryAsset& item) {
    return {.DropIntervalSeconds = item.Drop.TotalDropIntervalSeconds(),
            .DropIntervalMonths = item.Drop.DropIntervalMonths,
            .DropsPerInterval = item.Drop.DropsPerInterval,
            .DropOnceOnly = item.Drop.IsDropOnceOnly,
            .DropMultiplayerOnly = item.Drop.IsMultiplayerOnly,
            .DropItems = ContentsOf(item.Bundle).BundledItems};
}

PlayFab::CatalogItem Describe(const InventoryAsset& item) {
    PlayFab::CustomItemData custom{.IsMarketable = item.Steam.Marketable, .IsTradable = item.Steam.Tradable};
    // Zero leaves the field unset.
    if (item.Steam.Id != 0) custom.SteamId = item.Steam.Id;
    if (item.Steam.BundleDiscount != 0) custom.BundleDiscount = item.Steam.BundleDiscount;
    if (item.TransmogRecipe.Amount > 0) custom.TransmogRecipe = RecipeOf(item.TransmogRecipe);
    if (item.Type == InventoryItemType::Drop) custom.Drop = DropOf(item);
    // An item that is unlocked by way of its reward is listed as unlockable too.
    if (item.Unlock.IsEnabled || item.UnlockRewardBundle != GameDatabaseAssetId::Invalid)
        custom.Unlock.emplace();

    // This writes custom out as text, so it must be complete by now.
    PlayFab::CatalogItem described{item.AssetIdString(), Common::ToJson(custom)};
    if (item.DisplayType() == InventoryDisplayType::Amulet) described.Tags = {"amulet"};
    if (item.DisplayType() == InventoryDisplayType::Signet) described.Tags = {"signet"};
    if (!item.Bundle.Items.empty()) described.Bundle = ContentsOf(item.Bundle);
    // The price before any reduction; StorePrices gives the reduced one.
    described.VirtualCurrencyPrices =
        PricesOf(item, [](const InventoryPricing& pricing) { return std::lround(pricing.InitalPrice); });
    return described;
}

bool IsListed(const StoreItemAsset& entry, const StoreSaleAsset* sale) {
    const InventoryAsset* item = entry.InventoryItemAsset();
    return item && !item->IsDeleted && entry.ExportAvailability.IsAvailable() &&
           (!sale || Common::Contains(sale->InventoryAssets, item->AssetId()));
}

PlayFab::Prices StorePrices(const InventoryAsset& item, const StoreSaleAsset* sale) {
    return PricesOf(item, [sale](const InventoryPricing& pricing) {
        // Rounded before the sale applies, so SalePrice gets whole units, cents in the case of RM.
        const int price = int(std::lround(pricing.FinalPriceOrDefault()));
        return sale ? sale->SalePrice(price) : price;
    });
}

}  // namespace Veskaran::VantleCommon::BackendCatalog
