#pragma once

#include <chrono>
#include <optional>

#include "assets/Forward.h"
#include "data/GameDatabaseAsset.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {

// Reads "2031-01-01T12:00:00Z", a date alone, or milliseconds since 1970. All are in UTC.
std::optional<std::chrono::sys_seconds> ParseStoreDate(const std::string& text);

// How an entry is laid out in the store.
struct StoreItemConfig {
    INNER_ENUM(SizeType, int, OneByOne, TwoByTwo, FourByTwo, TwoByFour, FourByFour)

    SizeType FeaturedSize = SizeType::OneByOne;
    SizeType Size = SizeType::OneByOne;
    bool IsForceFeatured = false;
    std::string DiscountExpiryDate;

    std::optional<std::chrono::sys_seconds> DiscountExpiryDateTime() const {
        return ParseStoreDate(DiscountExpiryDate);
    }
    bool IsDiscountExpiryValid(std::chrono::sys_seconds now) const { return DiscountExpiryDateTime() > now; }

    SAVED_RECORD(StoreItemConfig)
};

// A tab of the store.
class StoreCategoryAsset : public GameDatabaseAsset {
public:
    std::string IconSprite;
    bool IsFeatured = false;  // the screen picks its entries itself
    bool SortItemsBySize = false;
    int Order = 0;

    // Both may be null.
    static const StoreCategoryAsset* Find(std::string_view name);
    static const StoreCategoryAsset* Featured();

    std::string LocalizedTitle() const { return GetLocalizedText(_title); }

private:
    std::string _title;

    SAVED_CLASS(StoreCategoryAsset)
};

// One thing that the store offers. Its prices are those of the item that it sells.
class StoreItemAsset : public GameDatabaseAsset {
public:
    BuildAvailability ExportAvailability;
    float VersionTimestamp = 0;  // newer entries come first
    bool IsUniquePurchasable = false;
    bool IsTimedOffer = false;
    bool IsHiddenWhenOwned = false;
    int TimedOfferHoursDuration = 0;
    bool IsFeaturedAllowed = true;
    bool ShowPriceOnGrid = true;
    bool UseInventoryItemDescription = true;
    bool UseInventoryItemPreview = true;
    GameDatabaseAssetId InventoryItemAssetId;
    GameDatabaseAssetId CategoryAssetId;
    PrologueAct RequiredPrologueAct = PrologueAct::None;
    std::string OverlayPrefab;
    std::string Sprite;
    std::string SpriteChinese;
    std::string SpriteKorean;
    std::string SpriteRussian;
    std::string SpriteTChinese;
    StoreItemConfig Config;
    std::vector<GameDatabaseAssetId> UnreleasedStoreAssetIds;  // those that will replace this teaser

    bool IsInventoryItem() const { return InventoryItemAssetId != GameDatabaseAssetId::Invalid; }
    const InventoryAsset* InventoryItemAsset() const;
    bool IsFreeInventoryItem() const;
    // The item that a free entry gives; null for the others.
    const InventoryAsset* ClaimableInventoryItemAsset() const;
    const StoreCategoryAsset* CategoryAsset() const;

    std::string LocalizedTitle() const;
    std::string LocalizedDescription() const;
    std::string LocalizedDisplayType() const;
    const std::string& Description() const { return _description; }
    // For a language by its name, such as "Korean".
    const std::string& PreviewSprite(std::string_view language) const;

private:
    // The item that lends the entry its texts, or null.
    const InventoryAsset* DescribingAsset() const;

    std::string _title;
    std::string _description;

    SAVED_CLASS(StoreItemAsset)
};

// A time during which the back-end sells some items for less.
class StoreSaleAsset : public GameDatabaseAsset {
public:
    std::vector<GameDatabaseAssetId> InventoryAssets;
    int DiscountPercent = 0;
    int HoursAfterFirstLogin = 0;  // above 0 it begins for each player with the account
    std::string ExpiryDate;        // else it ends for all at once

    int SalePrice(int price) const { return price * (100 - DiscountPercent) / 100; }

    SAVED_CLASS(StoreSaleAsset)
};

}  // namespace Veskaran::QuorvelEngine
