/*
 * Tells whether an entry may be bought, and formats and orders the entries of the store. Questions
 * of ownership and use go back to the store that made the entry, so that store must still exist
 * when they are asked. Sorting compares a key built from each entry, with the name as the last
 * resort; the two derived comparers put cell size, and for the featured page ownership, ahead of
 * it.
 */
#include "services/store/StoreItem.h"

#include <algorithm>
#include <cmath>

#include "assets/LoadoutItemAsset.h"
#include "common/logging/Log.h"
#include "common/text/AlphabeticalOrder.h"
#include "data/GameDatabase.h"
#include "services/store/Store.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

// Works on whole hundredths, so no rounding happens here. 1234567 gives 12345, the separator goes
// in at 2 for 12,345, and 100 + 67 without its first digit adds .67. The 100 keeps a leading zero:
// 5 gives 05. A whole amount gets no decimals.
std::string NumberWithSeparators(int64_t cents, char group, char point) {
    std::string text = std::to_string(cents / 100);
    for (int at = int(text.size()) - 3; at > 0; at -= 3) text.insert(at, 1, group);
    if (cents % 100 != 0) text += point + std::to_string(100 + cents % 100).substr(1);
    return text;
}

// The smaller key comes first. Keys, unlike rules that hold for some pairs only, always give a true order.
auto StoreSortKey(const StoreItem& item, std::chrono::sys_seconds now) {
    const StoreItemAsset& entry = *item.Asset;
    const InventoryAsset* sold = entry.InventoryItemAsset();
    const auto* loadout = sold ? GameDatabase::Lookup<LoadoutItemAsset>(sold->InGameAsset) : nullptr;

    // False sorts before true, so what should lead is negated: free entries, timed offers, then
    // running sales by the nearest expiry, with the latest possible time standing for no sale.
    // Newer versions lead because their timestamp is negated.
    return std::tuple(!item.IsAvailableForFree(), !entry.IsTimedOffer,
                      item.Config.IsDiscountExpiryValid(now) ? *item.Config.DiscountExpiryDateTime()
                                                             : std::chrono::sys_seconds::max(),
                      !item.IsPurchasable(),
                      loadout ? std::tuple(int(loadout->Data.Type), int32_t(loadout->Data.ClanAssetId),
                                           int32_t(loadout->AssetId()))
                              : std::tuple(-1, 0, 0),
                      !sold || sold->Type != InventoryItemType::Bundle, -entry.VersionTimestamp,
                      sold ? -int(sold->DisplayType()) : 0);
}

}  // namespace

std::string PriceData::ToString() const {
    return Common::Format("FinalPrice={0}, Currency={1}, Discount={2}, InitialPrice={3}", FinalPrice,
                          Currency ? Currency->ToString() : "", Discount, InitialPrice);
}

bool StoreItem::OwnsItem(Inventory::OwnsItemReason reason) const { return Store->OwnsItem(*this, reason); }

bool StoreItem::IsUniquePurchasable() const {
    return Asset->IsUniquePurchasable && !Store->OverrideUniquePurchasables();
}

bool StoreItem::IsPurchasable() const {
    return (!IsUniquePurchasable() || !OwnsItem()) && Store->HasUseFor(*this);
}

PurchaseableContentType StoreItem::PurchaseableContentType() const {
    if (Asset->IsInventoryItem()) return PurchaseableContentType::InventoryItem;
    Log::Error("Unknown content type for asset {0}", Asset->AssetIdString());
    return PurchaseableContentType::Unknown;
}

std::string StoreItem::FormatPrice(float price, const Common::Currency* currency, bool showCurrencyCode) {
    if (!(price > 0)) return AssetTexts::Get("UI_FREE");
    if (!currency) currency = &Common::Currencies::UNKNOWN();
    const std::string code(currency->Code), symbol(currency->Symbol);
    const std::string_view withDecimalComma[] = {"RUB", "BRL", "IDR", "UAH", "SAR", "ZAR", "NOK"};
    // Rounding matters because a float of 4.99 is slightly less, and cutting 498.99998 would give
    // 4.98. Yen and won are rounded to whole units first, so they show no decimals.
    const int64_t cents =
        code == "JPY" || code == "KRW" ? std::llrint(price) * 100 : std::llround(price * 100.0);
    const std::string number = std::ranges::count(withDecimalComma, code) > 0
                                   ? NumberWithSeparators(cents, '.', ',')
                                   : NumberWithSeparators(cents, ',', '.');
    const std::string text = code == "NOK"   ? number + " " + symbol
                             : code == "AED" ? number + symbol
                                             : symbol + number;
    return showCurrencyCode && Common::Currencies::IsCommonSymbol(symbol) ? text + " " + code : text;
}

// The orders.

void StoreItemComparer::Sort(StoreItems& items) const {
    std::ranges::stable_sort(items, [this](const auto& x, const auto& y) { return Compare(*x, *y) < 0; });
}

int StoreItemComparer::Compare(const StoreItem& x, const StoreItem& y) const {
    const auto first = StoreSortKey(x, _now), second = StoreSortKey(y, _now);
    if (first != second) return first < second ? -1 : 1;
    const Common::AlphabeticalOrder isBefore;
    // The name that comes first gives -1 and the same name 0, which leaves the order to the stable
    // sort.
    return isBefore(y.Asset->AssetName(), x.Asset->AssetName()) -
           isBefore(x.Asset->AssetName(), y.Asset->AssetName());
}

int StoreItemSizeComparer::Compare(const StoreItem& x, const StoreItem& y) const {
    // Subtracting x from y puts the larger cell first: sizes 1 and 2 give 1, so y leads.
    if (const int bySize = int(y.Config.Size) - int(x.Config.Size)) return bySize;
    return StoreItemComparer::Compare(x, y);
}

int StoreItemFeaturedComparer::Compare(const StoreItem& x, const StoreItem& y) const {
    if (const int bySize = int(y.Config.FeaturedSize) - int(x.Config.FeaturedSize)) return bySize;
    // Owned minus not owned is 1, which puts the owned entry behind.
    if (const int byOwning = x.OwnsItem() - y.OwnsItem()) return byOwning;
    return StoreItemComparer::Compare(x, y);
}

}  // namespace Veskaran::VantleCommon
