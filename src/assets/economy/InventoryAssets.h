#pragma once

#include "assets/AssetEnums.h"
#include "assets/Forward.h"
#include "assets/views/ViewRecords.h"
#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// Where the model of an item stands. Rotations are Euler angles.
struct PositioningData {
    Vantle::Vector3 Offset;
    Vantle::Vector3 Rotation;
    Vantle::Vector3 Scale{1, 1, 1};

    SAVED_RECORD(PositioningData)
};

// Where a flat icon is drawn.
struct PositioningData2D {
    Vantle::Vector3 Offset;
    int IconWidth = 98, IconHeight = 98;

    SAVED_RECORD(PositioningData2D)
};

// How a model turns while nobody touches it, without end.
struct IdleRotation {
    Vantle::Vector3 Offset;  // in degrees
    float Duration = 0;
    bool Swings = false;  // to and fro, eased by a sine; else round and round
};

// A kind of thing as which items are shown, authored under the name of its type.
class InventoryDisplayTypeAsset : public GameDatabaseAsset {
public:
    float FrontendGridInspectZOffset = 0;
    PositioningData GridPositioningData;
    PositioningData TransmogGridPositioningData;
    PositioningData InspectPositioningData;
    PositioningData UnlockPositioningData;
    PositioningData OpenPositioningData;
    PositioningData ItemRevealParticleData;
    PositioningData2D IconPositioningData2D;
    Vantle::Vector2 ManualRotateAxis;
    float ManualRotateMultiplier = 0;
    float ManualRotateReleaseDamp = 0;
    std::string CoinFlipMaterial;
    std::string IconSprite;
    bool CanBeEquipped = false;
    bool CanBeUnequipped = false;
    bool CanBeOpened = false;
    bool ShowItemCount = false;
    float RotateTweenDuration = 10;
    std::string AmbientAudio;

    InventoryDisplayType Type() const {
        return Parse<InventoryDisplayType>(AssetName()).value_or(InventoryDisplayType::None);
    }
    std::string DisplayTypeKey() const { return "INV_TYPE_" + GameDatabaseAsset::StringTablePrefix(); }
    std::string LocalizedDisplayType() const;
    std::optional<IdleRotation> RotateTweenConfig() const;
    std::string AssetDisplayName() const override { return LocalizedDisplayType(); }

    SAVED_CLASS(InventoryDisplayTypeAsset)
};

// The parts of an inventory item that only some of its types have.

struct InventoryPricing {
    BuildAvailability Availability;
    float InitalPrice = 0;  // before a discount; the catalogue spells it so
    float FinalPrice = 0;

    float FinalPriceOrDefault() const { return FinalPrice > 0 ? FinalPrice : InitalPrice; }

    SAVED_RECORD(InventoryPricing)
};

struct InventoryBundleItem {
    BuildAvailability Availability;
    GameDatabaseAssetId Item;
    int Quantity = 1;
    bool TreatAsIndividualItems = false;

    SAVED_RECORD(InventoryBundleItem)
};

struct InventoryBundle {
    bool IsEnabled = false;
    bool ConsumeBundleImmediately = false;
    std::vector<InventoryBundleItem> Items;

    SAVED_RECORD(InventoryBundle)
};

struct InventoryGeneratorItem {
    GameDatabaseAssetId Item;
    int Weight = 1;
    bool SpecialEventDrop = false;

    SAVED_RECORD(InventoryGeneratorItem)
};

// How often the item may be claimed.
struct InventoryDrop {
    bool IsStoreDrop = false;
    bool IsDropOnceOnly = false;
    bool IsMultiplayerOnly = false;
    int DropsPerInterval = 1;
    int DropIntervalMonths = 0;  // not part of the total
    int DropIntervalWeeks = 0;
    int DropIntervalDays = 0;
    int DropIntervalHours = 0;
    int DropIntervalMinutes = 0;
    int DropIntervalSeconds = 0;

    int64_t TotalDropIntervalSeconds() const;

    SAVED_RECORD(InventoryDrop)
};

// Whether players may claim the item, once for each account.
struct InventoryUnlock {
    bool IsEnabled = false;
    bool UnlockBundleOnceOnly = false;  // not when they have anything of its bundle

    SAVED_RECORD(InventoryUnlock)
};

struct InventoryExchangeItem {
    GameDatabaseAssetId Item;
    int Amount = 0;

    std::string ToString() const;

    SAVED_RECORD(InventoryExchangeItem)
};

struct InventoryExchangeRecipe {
    std::vector<InventoryExchangeItem> Items;

    std::string ToString() const;

    SAVED_RECORD(InventoryExchangeRecipe)
};

// Any of the items, so many in all, become the item that has the recipe.
struct InventoryTransmogRecipe {
    std::vector<GameDatabaseAssetId> Items;
    int Amount = 0;
    GameDatabaseAssetId CostCurrency;
    int CostAmount = 0;

    std::vector<int> AllSteamIds() const;
    std::string ToString() const;

    SAVED_RECORD(InventoryTransmogRecipe)
};

// The thing that an item with a counted statistic stands for, from a certain value on.
struct StatTrackEntry {
    int StatThreshold = 0;
    GameDatabaseAssetId InGameAsset;
    std::string _title;
    std::string _description;

    std::string LocalizedTitle() const { return AssetTexts::Get(_title); }
    std::string LocalizedDescription() const { return AssetTexts::Get(_description); }

    SAVED_RECORD(StatTrackEntry)
};

struct StatTrackConfig {
    StatTrackType Type = StatTrackType::GiftBarrelsOpened;
    std::vector<StatTrackEntry> Entries;  // by ascending threshold

    SAVED_RECORD(StatTrackConfig)
};

// The item's definition in the shop's own inventory service.
struct SteamInventoryItem {
    inline static std::string BaseImageURL;  // a setting of the build

    int Id = 0;
    std::string MarketplaceName;
    std::string PriceCategory;
    int BundleDiscount = 0;
    std::string StoreTags;
    std::string _iconUrl;
    bool Tradable = false;
    bool Marketable = false;
    bool Hidden = false;
    bool StoreHidden = false;
    bool IncludeInExport = false;
    bool IsGrantedManually = false;
    bool IsPromotional = false;  // an inventory on the device gives it to everybody

    // Both are empty for an item without an icon.
    std::string IconUrl() const { return _iconUrl.empty() ? "" : BaseImageURL + _iconUrl + ".png"; }
    std::string IconUrlLarge() const {
        return _iconUrl.empty() ? "" : BaseImageURL + _iconUrl + "_large.png";
    }

    SAVED_RECORD(SteamInventoryItem)
};

// Items that are found in one chest.
class InventoryCollectionAsset : public GameDatabaseAsset {
public:
    std::vector<GameDatabaseAssetId> InventoryAssets;
    GameDatabaseAssetId ChestAsset;
    GameDatabaseAssetId KeyAsset;
    GameDatabaseAssetId ChestOpenResult;  // a generator

    std::string LocalizedTitle() const { return GetLocalizedText(_title); }
    std::string AssetDisplayName() const override { return NameWithId(LocalizedTitle()); }
    // A collection's items take the order of the shop's numbers.
    void OnDatabaseRead() override;

    bool Contains(GameDatabaseAssetId inventoryAssetId) const;
    // How likely each rarity of dice, and a piece of a skin, comes out of the chest.
    std::string GetOpenResultDescription() const;

private:
    std::string _title;

    SAVED_CLASS(InventoryCollectionAsset)
};

// A thing that players may own, buy or find.
class InventoryAsset : public GameDatabaseAsset {
public:
    InventoryItemType Type = InventoryItemType::Item;
    GameDatabaseAssetId DisplayTypeAssetId;
    std::string DisplayPrefab;
    std::string DisplaySprite;
    std::string DisplaySpriteAtlas;
    // The thing that the item stands for: a die, a skin, a hero, a loadout item, a badge, a novella.
    GameDatabaseAssetId InGameAsset;
    GameDatabaseAssetId CollectionAsset;
    InventoryItemRarity Rarity = InventoryItemRarity::None;
    bool IsConsumable = false;
    bool IsStackable = true;
    bool IsDeleted = false;  // copies of it are no longer valid
    bool ShowNewContentPopup = false;

    InventoryPricing PriceUSD;
    InventoryPricing PriceHardCurrency;
    InventoryPricing PriceSoftCurrency;
    std::string VirtualCurrencyCode;
    SteamInventoryItem Steam;

    // The item's sources, and the things that can be made of it.
    InventoryBundle Bundle;
    std::vector<InventoryGeneratorItem> GeneratorItems;
    InventoryDrop Drop;
    InventoryUnlock Unlock;
    std::vector<InventoryExchangeRecipe> ExchangeRecipes;
    InventoryTransmogRecipe TransmogRecipe;
    bool IsTransmog = false;
    GameDatabaseAssetId TransmogResult;
    GameDatabaseAssetId UnlockRewardBundle;
    InventoryBarrelItemType BarrelType = InventoryBarrelItemType::None;
    std::vector<GameDatabaseAssetId> BarrelBundlePlaceholderItems;  // for one, two and three other players
    GameDatabaseAssetId BarrelFinalBundle;
    bool IsStatTrack = false;
    QuorvelEngine::StatTrackConfig StatTrackConfig;

    // An item without a title of its own is called after what it stands for.
    std::string LocalizedTitle() const;
    std::string LocalizedDescription() const;
    const InventoryDisplayTypeAsset* DisplayTypeAsset() const;
    // None without a display type.
    InventoryDisplayType DisplayType() const;
    bool IsInPlayerInventory() const;

    static Vantle::Color GetRarityColor(InventoryItemRarity rarity);
    static std::string GetRarityName(InventoryItemRarity rarity);
    static constexpr Vantle::Color RarityBackgroundColor{0.12157f, 0.12157f, 0.12157f, 1};

    std::string AssetDisplayName() const override { return NameWithId(LocalizedTitle()); }
    std::pair<int, std::string> AssetDisplaySortKey() const override { return {0, AssetIdString()}; }
    std::string StringTablePrefix() const override { return "INV_" + GameDatabaseAsset::StringTablePrefix(); }

private:
    std::string _title;
    std::string _description;

    SAVED_CLASS(InventoryAsset)
};

}  // namespace Veskaran::QuorvelEngine
