/*
 * Turns the data of items, display types, recipes and collections into what the interface shows:
 * titles, descriptions, colours, idle rotations and the drop chances of a chest. Assets name one
 * another by id, and the id is looked up in GameDatabase when it is needed, so an item can borrow
 * its texts from the thing it stands for. A collection sorts its items once the database is read.
 * For the drop chances, its ChestOpenResult leads to a generator, whose weights DropRates gathers
 * and GetOpenResultDescription writes out as percentages.
 */
#include "assets/economy/InventoryAssets.h"

#include <algorithm>
#include <cmath>

#include "assets/LoadoutItemAsset.h"
#include "assets/PlayerProfile.h"
#include "assets/economy/AchievementAsset.h"
#include "common/core/OrderedMap.h"
#include "common/core/Platform.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(PositioningData, Offset, Rotation, Scale)
SAVED_MEMBERS(PositioningData2D, Offset, IconWidth, IconHeight)
SAVED_MEMBERS_OF(InventoryDisplayTypeAsset, GameDatabaseAsset, FrontendGridInspectZOffset,
                 GridPositioningData, TransmogGridPositioningData, InspectPositioningData,
                 UnlockPositioningData, OpenPositioningData, ItemRevealParticleData, IconPositioningData2D,
                 ManualRotateAxis, ManualRotateMultiplier, ManualRotateReleaseDamp, CoinFlipMaterial,
                 IconSprite, CanBeEquipped, CanBeUnequipped, CanBeOpened, ShowItemCount, RotateTweenDuration,
                 AmbientAudio)
SAVED_MEMBERS(InventoryPricing, Availability, InitalPrice, FinalPrice)
SAVED_MEMBERS(InventoryBundleItem, Availability, Item, Quantity, TreatAsIndividualItems)
SAVED_MEMBERS(InventoryBundle, IsEnabled, ConsumeBundleImmediately, Items)
SAVED_MEMBERS(InventoryGeneratorItem, Item, Weight, SpecialEventDrop)
SAVED_MEMBERS(InventoryDrop, IsStoreDrop, IsDropOnceOnly, IsMultiplayerOnly, DropsPerInterval,
              DropIntervalMonths, DropIntervalWeeks, DropIntervalDays, DropIntervalHours, DropIntervalMinutes,
              DropIntervalSeconds)
SAVED_MEMBERS(InventoryUnlock, IsEnabled, UnlockBundleOnceOnly)
SAVED_MEMBERS(InventoryExchangeItem, Item, Amount)
SAVED_MEMBERS(InventoryExchangeRecipe, Items)
SAVED_MEMBERS(InventoryTransmogRecipe, Items, Amount, CostCurrency, CostAmount)
SAVED_MEMBERS(StatTrackEntry, StatThreshold, InGameAsset, _title, _description)
SAVED_MEMBERS(StatTrackConfig, Type, Entries)
SAVED_MEMBERS(SteamInventoryItem, Id, MarketplaceName, PriceCategory, BundleDiscount, StoreTags, _iconUrl,
              Tradable, Marketable, Hidden, StoreHidden, IncludeInExport, IsGrantedManually, IsPromotional)
SAVED_MEMBERS_OF(InventoryCollectionAsset, GameDatabaseAsset, _title, InventoryAssets, ChestAsset, KeyAsset,
                 ChestOpenResult)
SAVED_MEMBERS_OF(InventoryAsset, GameDatabaseAsset, _title, _description, Type, DisplayTypeAssetId,
                 DisplayPrefab, DisplaySprite, DisplaySpriteAtlas, InGameAsset, CollectionAsset, Rarity,
                 IsConsumable, IsStackable, IsDeleted, ShowNewContentPopup, PriceUSD, PriceHardCurrency,
                 PriceSoftCurrency, VirtualCurrencyCode, Steam, Bundle, GeneratorItems, Drop, Unlock,
                 ExchangeRecipes, TransmogRecipe, IsTransmog, TransmogResult, UnlockRewardBundle, BarrelType,
                 BarrelBundlePlaceholderItems, BarrelFinalBundle, IsStatTrack, StatTrackConfig)

int64_t InventoryDrop::TotalDropIntervalSeconds() const {
    // The cast makes the whole calculation 64 bits wide; in 32 bits it would overflow from 3551
    // weeks on. One week, two days and three hours are (7 + 2) * 24 + 3 = 219 hours, and with 4
    // minutes and 5 seconds the result is 788645.
    const int64_t hours = (int64_t(DropIntervalWeeks) * 7 + DropIntervalDays) * 24 + DropIntervalHours;
    return (hours * 60 + DropIntervalMinutes) * 60 + DropIntervalSeconds;
}

std::string InventoryDisplayTypeAsset::LocalizedDisplayType() const {
    // The type is read from the asset's name, so an asset whose name is no known type gives an
    // empty text and its key is not looked up.
    return Type() == InventoryDisplayType::None ? "" : GetLocalizedText(DisplayTypeKey());
}

std::optional<IdleRotation> InventoryDisplayTypeAsset::RotateTweenConfig() const {
    using enum InventoryDisplayType;
    // The turns that go round cover 360 degrees on their axes, so the end looks like the start and
    // the motion repeats without a jump. The swinging ones come back by themselves and can use
    // small angles. Types that are not listed stay still.
    switch (Type()) {
        case DiceSkin: return IdleRotation{{360, 0, 360}, RotateTweenDuration, false};
        case Key:
        case Chest:
        case GiftBarrel:
        case ChestKey: return IdleRotation{{0, 360, 0}, RotateTweenDuration, false};
        case Badge:
        case VirtualCurrency: return IdleRotation{{0, 10, 0}, RotateTweenDuration, true};
        case Novella: return IdleRotation{{0, 50, 0}, RotateTweenDuration, true};
        default: return std::nullopt;
    }
}

// Recipes.

std::string InventoryExchangeItem::ToString() const {
    return Common::Format("{0} x {1}", GameDatabase::Instance()->LookupAssetIdString(Item), Amount);
}

std::string InventoryExchangeRecipe::ToString() const {
    std::string text;
    // The last item is followed by a comma and a space as well, and a recipe without items gives
    // an empty text.
    for (const InventoryExchangeItem& item : Items) text += item.ToString() + ", ";
    return text;
}

std::vector<int> InventoryTransmogRecipe::AllSteamIds() const {
    std::vector<int> ids;
    // Ids that name no inventory item are skipped, so the result can be shorter than Items and
    // positions in the two lists need not match.
    for (const GameDatabaseAssetId item : Items)
        if (const auto* asset = GameDatabase::Lookup<InventoryAsset>(item)) ids.push_back(asset->Steam.Id);
    return ids;
}

std::string InventoryTransmogRecipe::ToString() const {
    std::string text;
    for (const GameDatabaseAssetId item : Items)
        text += GameDatabase::Instance()->LookupAssetIdString(item) + ", ";
    return text;
}

// Items.

std::string InventoryAsset::LocalizedTitle() const {
    if (!_title.empty()) return GetLocalizedText(_title);
    const auto* asset = GameDatabase::Lookup<UnlockableGameDatabaseAsset>(InGameAsset);
    return asset ? asset->LocalizedName() : "";
}

std::string InventoryAsset::LocalizedDescription() const {
    // The item's own text wins, then that of an achievement, then that of a loadout item. An item
    // that stands for anything else, a hero for instance, has no description unless it brings its
    // own.
    if (!_description.empty()) return GetLocalizedText(_description);
    if (const auto* feat = GameDatabase::Lookup<AchievementAsset>(InGameAsset))
        return feat->LocalizedDescription();
    const auto* asset = GameDatabase::Lookup<LoadoutItemAsset>(InGameAsset);
    return asset ? GetLocalizedText(asset->Description) : "";
}

const InventoryDisplayTypeAsset* InventoryAsset::DisplayTypeAsset() const {
    return GameDatabase::Lookup<InventoryDisplayTypeAsset>(DisplayTypeAssetId);
}

InventoryDisplayType InventoryAsset::DisplayType() const {
    const InventoryDisplayTypeAsset* asset = DisplayTypeAsset();
    return asset ? asset->Type() : InventoryDisplayType::None;
}

bool InventoryAsset::IsInPlayerInventory() const { return PlayerProfile::Current().OwnsItem(AssetId()); }

Vantle::Color InventoryAsset::GetRarityColor(InventoryItemRarity rarity) {
    // Channels run from 0 to 1, the range ColorCode relies on. Common and None have no case and
    // come out white.
    switch (rarity) {
        case InventoryItemRarity::Uncommon: return {0.415f, 0.639f, 0.278f, 1};
        case InventoryItemRarity::Rare: return {0.301f, 0.592f, 0.949f, 1};
        case InventoryItemRarity::Epic: return {0.788f, 0.415f, 1, 1};
        case InventoryItemRarity::Legendary: return {1, 0.521f, 0.235f, 1};
        case InventoryItemRarity::Elite: return {1, 0.333f, 0.427f, 1};
        case InventoryItemRarity::Special: return {0.615f, 0.615f, 0.615f, 1};
        case InventoryItemRarity::Celebratory: return {0.996f, 0.862f, 0.407f, 1};
        default: return Vantle::Color::White;
    }
}

std::string InventoryAsset::GetRarityName(InventoryItemRarity rarity) {
    // This leans on the order of the enum: a rarity outside the span from Common to Legendary has
    // no name. Legendary, for example, is looked up as INV_RARITY_LEGENDARY.
    const bool hasName = rarity >= InventoryItemRarity::Common && rarity <= InventoryItemRarity::Legendary;
    return hasName ? GetLocalizedText("INV_RARITY_" + Common::ToUpper(NameOf(rarity))) : "";
}

// Collections.

void InventoryCollectionAsset::OnDatabaseRead() {
    // The lookups need the items to be in the database already, which is why the sorting waits for
    // this call. An id that names no item counts as 0 and so comes before positive numbers; items
    // with equal numbers keep their authored order.
    std::ranges::stable_sort(InventoryAssets, {}, [](GameDatabaseAssetId id) {
        const auto* item = GameDatabase::Lookup<InventoryAsset>(id);
        return item ? item->Steam.Id : 0;
    });
}

bool InventoryCollectionAsset::Contains(GameDatabaseAssetId inventoryAssetId) const {
    return Common::Contains(InventoryAssets, inventoryAssetId);
}

namespace {

// The chances of a chest, in the weights of its generator.
struct DropRates {
    // The sum of the weights that Add counted, and the divisor in PercentOf. Entries that Add
    // passes over are not part of it.
    int Total = 0;
    int SkinPieces = 0;
    Common::OrderedMap<InventoryItemRarity, int> Dice;

    explicit DropRates(const InventoryAsset& generator) {
        for (const InventoryGeneratorItem& entry : generator.GeneratorItems) Add(entry);
    }

    // An entry is a generator itself. The first thing that it gives shows what kind of thing it gives.
    void Add(const InventoryGeneratorItem& entry) {
        const auto* inner = GameDatabase::Lookup<InventoryAsset>(entry.Item);
        // Besides leaving out entries that are no generators, this keeps front() from being called
        // on an empty list.
        if (!inner || inner->GeneratorItems.empty()) return;
        const auto* sample = GameDatabase::Lookup<InventoryAsset>(inner->GeneratorItems.front().Item);
        const InventoryDisplayType type = sample ? sample->DisplayType() : InventoryDisplayType::None;
        // Returning before the weight is added keeps skin pieces out of the total on mobile. With
        // dice at 60 and 30 and pieces at 10, the first dice entry has 60 percent elsewhere but 60
        // of 90, about 66.67 percent, on mobile.
        if (type == InventoryDisplayType::HeroSkinPiece && Common::Platform::IsMobilePlatform()) return;
        // Other kinds of things count here too, although they get no line of their own, so the
        // percentages shown can add up to less than 100.
        Total += entry.Weight;
        // The sample cannot be null here, since without one the type would be None.
        if (type == InventoryDisplayType::DiceSkin) Dice[sample->Rarity] = entry.Weight;
        if (type == InventoryDisplayType::HeroSkinPiece) SkinPieces = entry.Weight;
    }

    // A generator with nothing to count has a total of 0, and the test avoids dividing by it.
    float PercentOf(int weight) const { return Total == 0 ? 0 : 100.0f * float(weight) / float(Total); }
};

// Six hexadecimal digits, as the interface's texts name colours.
std::string ColorCode(const Vantle::Color& color) {
    std::string code;
    for (const float channel : {color.r, color.g, color.b}) {
        // Rounding picks the nearest step where a plain cast would cut off: 0.415 * 255 is 105.825
        // and becomes 106, not 105.
        const int value = int(std::lround(channel * 255));
        // The high digit comes first: 106 gives 6 and 10, written 6A. The value must lie from 0 to
        // 255, or the index leaves the sixteen digits.
        for (const int digit : {value / 16, value % 16}) code += "0123456789ABCDEF"[digit];
    }
    return code;
}

}  // namespace

std::string InventoryCollectionAsset::GetOpenResultDescription() const {
    const InventoryAsset* generator = GameDatabase::Lookup<InventoryAsset>(ChestOpenResult);
    // Without a generator even the heading is left out, so callers get an empty text.
    if (!generator) return "";
    const DropRates rates(*generator);
    // The number is formatted first, with at most two decimals, and then set into the localized
    // pattern, so each language places its percent sign itself. A weight of 1 in a total of 3
    // shows as 33.33.
    const auto percent = [&](int weight) {
        return Common::Format(GetLocalizedText("UI_PERCENT"),
                              Common::Format("{0:0.##}", rates.PercentOf(weight)));
    };
    std::string text = GetLocalizedText("INV_DROPRATES") + "\n";
    for (const auto& [rarity, weight] : rates.Dice)
        text += Common::Format("\n[{0}][c]{1}: {2}[/c][-]", ColorCode(InventoryAsset::GetRarityColor(rarity)),
                               InventoryAsset::GetRarityName(rarity), percent(weight));
    // The line is dropped when the chest gives no skin pieces, and on mobile, where Add leaves
    // SkinPieces at 0.
    if (rates.SkinPieces > 0)
        text += Common::Format("\n[c]{0}: {1}[/c]", GetLocalizedText("INV_TYPE_HEROSKINPIECE"),
                               percent(rates.SkinPieces));
    return text;
}

}  // namespace Veskaran::QuorvelEngine
