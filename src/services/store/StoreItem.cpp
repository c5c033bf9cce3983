#include "services/store/StoreItem.h"

#include <algorithm>
#include <cmath>

#include "assets/LoadoutItemAsset.h"
#include "common/text/AlphabeticalOrder.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

std::string NumberWithSeparators(int64_t cents, char group, char point) {
    std::string text = std::to_string(cents / 100);
    for (int at = int(text.size()) - 3; at > 0; at -= 3) text.insert(at, 1, group);
    if (cents % 100 != 0) text += point + std::to_string(100 + cents % 100).substr(1);
    return text;
}

// The smaller key comes first. Keys, unlike rules that hold for some pairs only, always give a true order.
auto StoreSortKey(const StoreItem& item, StoreOrder order, std::chrono::sys_seconds now) {
    const StoreItemAsset& entry = *item.Asset;
    const InventoryAsset* sold = entry.InventoryItemAsset();
    const auto* loadout = sold ? GameDatabase::Lookup<LoadoutItemAsset>(sold->InGameAsset) : nullptr;
    const auto size = order == StoreOrder::Featured ? item.Config.FeaturedSize : item.Config.Size;
    return std::tuple(order == StoreOrder::General ? 0 : -int(size),
                      order == StoreOrder::Featured && item.OwnsItem(), !item.IsAvailableForFree(),
                      !entry.IsTimedOffer,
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

std::string StoreItem::FormatPrice(float price, const Common::Currency* currency, bool showCurrencyCode) {
    if (!(price > 0)) return AssetTexts::Get("UI_FREE");
    if (!currency) currency = &Common::Currencies::UNKNOWN();
    const std::string code(currency->Code), symbol(currency->Symbol);
    const std::string_view withDecimalComma[] = {"RUB", "BRL", "IDR", "UAH", "SAR", "ZAR", "NOK"};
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

void SortStoreItems(std::vector<StoreItemPtr>& items, StoreOrder order) {
    const auto now = UtcTime::Now().TimePoint();
    std::ranges::stable_sort(items, [&](const StoreItemPtr& x, const StoreItemPtr& y) {
        const auto first = StoreSortKey(*x, order, now), second = StoreSortKey(*y, order, now);
        return first != second ? first < second
                               : Common::AlphabeticalOrder()(x->Asset->AssetName(), y->Asset->AssetName());
    });
}

}  // namespace Veskaran::VantleCommon
