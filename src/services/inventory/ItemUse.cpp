/*
 * Decides whether one more of an item is worth having, by following recursively what it can
 * generate or be made into.
 */
#include "services/inventory/ItemUse.h"

#include <algorithm>

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

bool IsOfUse(const InventoryAsset& item, const ItemCount& count) {
    if (!item.GeneratorItems.empty())
        return std::ranges::any_of(item.GeneratorItems, [&](const InventoryGeneratorItem& choice) {
            const InventoryAsset* result = FindInventoryAsset(choice.Item);
            return result && IsOfUse(*result, count);
        });
    const bool isWorn = item.InGameAsset != GameDatabaseAssetId::Invalid;
    if (isWorn && count(item) == 0) return true;
    const InventoryAsset* product = item.IsTransmog ? FindInventoryAsset(item.TransmogResult) : nullptr;
    if (!product) return !isWorn;
    // With a recipe of 10, holding 10 already pays for the product, so an eleventh is of no use;
    // holding 4, it depends on whether the product is.
    const bool hasEnough =
        product->Type == InventoryItemType::Item && count(item) >= product->TransmogRecipe.Amount;
    return !hasEnough && IsOfUse(*product, count);
}

}  // namespace Veskaran::VantleCommon
