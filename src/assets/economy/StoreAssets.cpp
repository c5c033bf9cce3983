/*
 * Turns the store's saved entries, categories and sales into what a store screen asks for. An
 * entry holds only the ids of its inventory item and category, so each accessor looks the asset up
 * again when called. The texts pass through DescribingAsset, which decides whether the entry, its
 * item or the item inside a free drop supplies them. Dates are kept as text and read by
 * ParseStoreDate on demand.
 */
#include "assets/economy/StoreAssets.h"

#include <charconv>

#include "assets/economy/InventoryAssets.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(StoreItemConfig, FeaturedSize, Size, IsForceFeatured, DiscountExpiryDate)
SAVED_MEMBERS_OF(StoreCategoryAsset, GameDatabaseAsset, _title, IconSprite, IsFeatured, SortItemsBySize,
                 Order)
SAVED_MEMBERS_OF(StoreItemAsset, GameDatabaseAsset, _title, _description, ExportAvailability,
                 VersionTimestamp, IsUniquePurchasable, IsTimedOffer, IsHiddenWhenOwned,
                 TimedOfferHoursDuration, IsFeaturedAllowed, ShowPriceOnGrid, UseInventoryItemDescription,
                 UseInventoryItemPreview, InventoryItemAssetId, CategoryAssetId, RequiredPrologueAct,
                 OverlayPrefab, Sprite, SpriteChinese, SpriteKorean, SpriteRussian, SpriteTChinese, Config,
                 UnreleasedStoreAssetIds)
SAVED_MEMBERS_OF(StoreSaleAsset, GameDatabaseAsset, InventoryAssets, DiscountPercent, HoursAfterFirstLogin,
                 ExpiryDate)

std::optional<std::chrono::sys_seconds> ParseStoreDate(const std::string& text) {
    using namespace std::chrono;
    // The time fields start at 0, so a date alone means midnight UTC.
    int y = 0;
    unsigned m = 0, d = 0, h = 0, min = 0, s = 0;
    // The separator is read but not counted, so a date alone gives 3 and a full time gives 6. A
    // count such as "1924992000000" gives 1, because no dash follows its first four digits, and
    // goes on to the branch below.
    if (std::sscanf(text.c_str(), "%4d-%2u-%2u%*1[T ]%2u:%2u:%2u", &y, &m, &d, &h, &min, &s) >= 3) {
        const year_month_day date{year(y), month(m), day(d)};
        // Rejects days that the calendar lacks, such as 2031-02-30, which sys_days would otherwise
        // turn into a day in March.
        if (!date.ok() || h > 23 || min > 59 || s > 59) return std::nullopt;
        return sys_days(date) + hours(h) + minutes(min) + seconds(s);
    }
    int64_t count = 0;
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, count);
    // The number must fill the whole text. Empty text fails here too, and IsDiscountExpiryValid is
    // then false, as an empty optional is never greater than a time.
    if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
    // Rounds down also before 1970: -1 ms becomes second -1, not 0.
    return sys_seconds(floor<seconds>(milliseconds(count)));
}

const StoreCategoryAsset* StoreCategoryAsset::Find(std::string_view name) {
    return GameDatabase::Lookup<StoreCategoryAsset>(GameDatabaseAssetId(name));
}

const StoreCategoryAsset* StoreCategoryAsset::Featured() {
    return GameDatabase::LookupWhere<StoreCategoryAsset>([](const auto& asset) { return asset.IsFeatured; });
}

const InventoryAsset* StoreItemAsset::InventoryItemAsset() const {
    return GameDatabase::Lookup<InventoryAsset>(InventoryItemAssetId);
}

bool StoreItemAsset::IsFreeInventoryItem() const {
    const InventoryAsset* item = InventoryItemAsset();
    // The test for an empty bundle is what lets ClaimableInventoryItemAsset call front().
    return item && item->Type == InventoryItemType::Drop && item->Drop.IsStoreDrop &&
           !item->Bundle.Items.empty();
}

const InventoryAsset* StoreItemAsset::ClaimableInventoryItemAsset() const {
    if (!IsFreeInventoryItem()) return nullptr;
    // The item needs no null check here, since IsFreeInventoryItem has just found it. Only the
    // first item of the bundle counts.
    return GameDatabase::Lookup<InventoryAsset>(InventoryItemAsset()->Bundle.Items.front().Item);
}

const StoreCategoryAsset* StoreItemAsset::CategoryAsset() const {
    return GameDatabase::Lookup<StoreCategoryAsset>(CategoryAssetId);
}

const InventoryAsset* StoreItemAsset::DescribingAsset() const {
    if (!UseInventoryItemDescription) return nullptr;
    // A null from either lookup makes the callers fall back on the entry's own _title and
    // _description.
    return IsFreeInventoryItem() ? ClaimableInventoryItemAsset() : InventoryItemAsset();
}

std::string StoreItemAsset::LocalizedTitle() const {
    const InventoryAsset* item = DescribingAsset();
    return item ? item->LocalizedTitle() : GetLocalizedText(_title);
}

std::string StoreItemAsset::LocalizedDescription() const {
    const InventoryAsset* item = DescribingAsset();
    return item ? item->LocalizedDescription() : GetLocalizedText(_description);
}

std::string StoreItemAsset::LocalizedDisplayType() const {
    const InventoryAsset* item = InventoryItemAsset();
    // Asks the sold item directly, so UseInventoryItemDescription has no effect here.
    return item && item->DisplayTypeAsset() ? item->DisplayTypeAsset()->LocalizedDisplayType() : "";
}

const std::string& StoreItemAsset::PreviewSprite(std::string_view language) const {
    // Pointers avoid copying the strings and let the result refer to a member, which lives as long
    // as the entry does.
    const std::pair<std::string_view, const std::string*> sprites[] = {
        {"Russian", &SpriteRussian},
        {"SimplifiedChinese", &SpriteChinese},
        {"Korean", &SpriteKorean},
        {"TraditionalChinese", &SpriteTChinese}};
    for (const auto& [name, sprite] : sprites)
        if (name == language && !sprite->empty()) return *sprite;
    // Reached for a language without a row above and for one whose own sprite is empty.
    return Sprite;
}

}  // namespace Veskaran::QuorvelEngine
