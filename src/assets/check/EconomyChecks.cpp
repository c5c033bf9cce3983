// Whether everything that is sold, dropped or made can really be handed out.

#include <set>

#include "assets/check/ContentChecks.h"
#include "assets/economy/InventoryAssets.h"
#include "assets/economy/StoreAssets.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr int TransmogSlots = 5;

// Through its bundle or its generator, however deep.
bool CanGive(const GameDatabase& database, const InventoryAsset& giver, GameDatabaseAssetId wanted,
             std::set<GameDatabaseAssetId>& visited) {
    // Bundle and generator are searched alike: a generator counts as giving whatever it lists,
    // regardless of the weights.
    std::vector<GameDatabaseAssetId> contents;
    for (const InventoryBundleItem& entry : giver.Bundle.Items) contents.push_back(entry.Item);
    for (const InventoryGeneratorItem& entry : giver.GeneratorItems) contents.push_back(entry.Item);
    for (const GameDatabaseAssetId id : contents) {
        // Compared before the visited test, so a path that leads back to the wanted item is
        // recognised at once.
        if (id == wanted) return true;
        const InventoryAsset* inner = database.GetAsset<InventoryAsset>(id);
        // Opening each inner item once ends the search when items contain each other. If A holds
        // B, and B and C hold one another, the search for A opens B, then C, and stops when it
        // meets B again. An id without an inventory asset is passed over.
        if (inner && visited.insert(id).second && CanGive(database, *inner, wanted, visited)) return true;
    }
    return false;
}

void CheckInventoryItem(const ContentChecks& checks, const InventoryAsset* item) {
    // Starts empty for each item, since an earlier search looked for a different id.
    std::set<GameDatabaseAssetId> visited;
    if (CanGive(checks.Database, *item, item->AssetId(), visited)) checks.Report(item, "it contains itself");
    // An item without a recipe passes. Otherwise the recipe's Amount is compared, not the number
    // of its entries.
    if (!item->TransmogRecipe.Items.empty() && item->TransmogRecipe.Amount != TransmogSlots)
        checks.Report(item, "a recipe takes {0} items", TransmogSlots);
    if (item->Type == InventoryItemType::Generator && item->GeneratorItems.empty())
        checks.Report(item, "the generator has nothing to draw");
    for (const InventoryGeneratorItem& entry : item->GeneratorItems)
        if (entry.Weight <= 0) checks.Report(item, "a weight is above 0");
    for (const InventoryBundleItem& entry : item->Bundle.Items)
        if (entry.Quantity <= 0) checks.Report(item, "a quantity is above 0");
    // A drop needs both a positive rate and something in its bundle.
    if (item->Type == InventoryItemType::Drop &&
        (item->Drop.DropsPerInterval <= 0 || item->Bundle.Items.empty()))
        checks.Report(item, "the drop never gives anything");
    if (item->Type == InventoryItemType::VirtualCurrency && item->VirtualCurrencyCode.empty())
        checks.Report(item, "the currency has no code");
}

}  // namespace

void ContentChecks::CheckEconomy() const {
    for (const InventoryAsset* item : Database.GetAssets<InventoryAsset>()) CheckInventoryItem(*this, item);

    // The first entry that sells an item passes, and later ones for the same item are reported.
    std::set<GameDatabaseAssetId> sold;
    for (const StoreItemAsset* entry : Database.GetAssets<StoreItemAsset>()) {
        const InventoryAsset* item = entry->InventoryItemAsset();
        // The checks below need the item or build on it, so an entry without one is left out.
        if (!item) continue;
        if (!sold.insert(item->AssetId()).second) Report(entry, "another entry sells the same item");
        if (!entry->CategoryAsset()) Report(entry, "it is in no category");
        if (entry->IsTimedOffer && entry->TimedOfferHoursDuration <= 0) Report(entry, "the offer never runs");
        // A positive price in either currency is enough, and a free entry needs neither.
        if (!entry->IsFreeInventoryItem() && item->PriceHardCurrency.FinalPriceOrDefault() <= 0 &&
            item->PriceSoftCurrency.FinalPriceOrDefault() <= 0)
            Report(entry, "its item has no price");
    }
}

}  // namespace Veskaran::QuorvelEngine
