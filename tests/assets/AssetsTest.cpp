/*
 * Loads a small made-up set of content and checks what the asset classes derive from it: rarities,
 * counts, skins, unlocking, lookups by subject and the chances of a chest. The fixture loads it as
 * an Android device with a profile that owns nothing listed. Tests then change the profile or
 * switch the platform without loading again, so the assets have to work out these answers when
 * they are asked.
 */
#include <gtest/gtest.h>

#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/ContentForms.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/PlayerProfile.h"
#include "assets/economy/InventoryAssets.h"
#include "data/AssetTexts.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::Platform;
using Common::PlatformType;
using Common::ResourcePlatform;

// Entries refer to one another by id. The tooltip is listed as "Tip" but referred to as "tip", so
// the tests count on ids matching whatever their case.
constexpr const char* Content = R"({
  "Cards": {
    "SPELL": {"Name": "Spark", "Type": "Spell", "DeckCount": 6, "Skins": [{"FlavorText": "Hot."}, {"IsUnlockableWithInventoryItem": true}]},
    "RARE": {"Type": "Item", "DeckCount": 2},
    "HAT": {"Type": "Treasure", "DeckCount": 6, "EnableInCardGallery": false},
  },
  "Clans": {"Rat": {"Name": "Rats", "BonusLoadoutItemAssetId": "NIGHT", "CombatPanel": {"SpriteName": "rats", "Tint": "#FF8000"}}},
  "Heroes": {
    "Rat01": {"Name": "Nim", "ClanAssetId": "Rat"},
    "Rat02": {"ClanAssetId": "Rat", "OverrideClanBonusLoadoutItemAssetId": "OWN"},
  },
  "Skins": {
    "PLAIN": {"Creature": "Rat01", "IsBaseSkin": true},
    "FANCY": {"Creature": "Rat01", "InventoryItemAssetId": "FANCY_ITEM"},
    "OTHER": {"Creature": "Rat02", "IsBaseSkin": true},
  },
  "LoadoutItems": {
    "NIGHT": {"Type": "DayNightBonus", "Sprite": "moon", "ToolTip": "tip"},
    "OWN": {"Type": "DayNightBonus"},
    "RING": {"Type": "Signet", "ClanAssetId": "Rat", "DefaultUnlockType": "WinsWithClan", "DefaultUnlockCount": 5,
             "UnlockConditionOverrides": [{"Platform": ["Android"], "UnlockType": "GamesCompleted", "UnlockCount": 2}]},
  },
  "Buffs": {
    "NightBuff": {"BuffType": "LoadoutItem", "LoadoutItem": "NIGHT"},
    "NightBuffToo": {"BuffType": "LoadoutItem", "LoadoutItem": "NIGHT", "BuffBarOverrideSprite": "star"},
    "Wanted": {"BuffType": "Bounty", "BountyLevel": "Wanted"},
  },
  "ToolTips": {"Tip": {"HeadingText": "Night"}},
  "InventoryDisplayTypes": {"DiceSkin": {}, "HeroSkinPiece": {}, "Coin": {}},
  "InventoryItems": {
    "FANCY_ITEM": {},
    "RARE_DIE": {"DisplayTypeAssetId": "DiceSkin", "Rarity": "Rare"}, "RARE_DICE": {"GeneratorItems": [{"Item": "RARE_DIE"}]},
    "DIE": {"DisplayTypeAssetId": "DiceSkin", "Rarity": "Common"}, "COMMON_DICE": {"GeneratorItems": [{"Item": "DIE"}]},
    "PIECE": {"DisplayTypeAssetId": "HeroSkinPiece"}, "PIECES": {"GeneratorItems": [{"Item": "PIECE"}]},
    "CHEST_RESULT": {"GeneratorItems": [{"Item": "RARE_DICE", "Weight": 30}, {"Item": "COMMON_DICE", "Weight": 60}, {"Item": "PIECES", "Weight": 10}]},
  },
  "InventoryCollections": {"FIRST": {"ChestOpenResult": "CHEST_RESULT"}, "EMPTY": {}},
})";

// Owns one item and has done some things.
class TestProfile : public PlayerProfile {
public:
    std::map<std::string, int> Stats;
    GameDatabaseAssetId Item;

    int GetUserStat(const std::string& name) const override {
        // A stat that was never set reads as zero.
        const auto found = Stats.find(name);
        return found == Stats.end() ? 0 : found->second;
    }
    bool OwnsItem(GameDatabaseAssetId item) const override { return item == Item; }
};

class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        // The ring's unlock override and the chest's chances depend on the platform, so it is
        // fixed before anything is read.
        Platform::SetPlatform(PlatformType::Android, ResourcePlatform::Android);
        RegisterAssetClasses();
        ContentReport report;
        _database.Load({{"file", Content}}, report);
        // A slip in the content shows up here and not as a puzzling failure further on.
        EXPECT_EQ(report.Mistakes(), std::vector<std::string>());
        PlayerProfile::SetCurrent(&_profile);
    }
    ~AssetsTest() override {
        // Platform and current profile are shared by the whole program, and _profile dies with the
        // fixture, so both are reset.
        PlayerProfile::SetCurrent(nullptr);
        Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
    }

    template <class T>
    static const T& Get(const char* id) {
        // The id must name an asset of class T in the content, as the result is dereferenced at
        // once.
        return *GameDatabase::Lookup<T>(GameDatabaseAssetId(id));
    }

    GameDatabase _database;
    TestProfile _profile;
};

TEST_F(AssetsTest, CardsCountHowOftenThePlayerHadThem) {
    // SPELL and HAT both have a DeckCount of 6 but differ in rarity, so the count alone doesn't
    // decide it.
    EXPECT_EQ(Get<CardAsset>("SPELL").Rarity(), CardRarity::Common);
    EXPECT_EQ(Get<CardAsset>("RARE").Rarity(), CardRarity::Rare);
    EXPECT_EQ(Get<CardAsset>("HAT").Rarity(), CardRarity::Unique);

    const auto& spell = Get<CardAsset>("SPELL");
    // The sign tells whether the card has been revealed. Zero can't carry a sign, so this first
    // reveal leaves no trace and three increments lead to -3; the second reveal makes that 3, and
    // one more increment 4.
    spell.RevealCardInGallery();
    EXPECT_EQ(spell.GetAddToHandCount(), 0);
    for (int i = 0; i < 3; ++i) spell.IncrementAddToHandCount();
    EXPECT_EQ(spell.GetAddToHandCount(), -3);
    spell.RevealCardInGallery();
    spell.IncrementAddToHandCount();
    EXPECT_EQ(spell.GetAddToHandCount(), 4);
    EXPECT_EQ(Get<CardAsset>("RARE").GetAddToHandCount(), 0) << "each card has its own count";
    // The content keeps HAT out of the gallery, and its count stays at zero.
    Get<CardAsset>("HAT").IncrementAddToHandCount();
    EXPECT_EQ(Get<CardAsset>("HAT").GetAddToHandCount(), 0);
}

TEST_F(AssetsTest, SkinsAreWornWhileTheyAreThereAndUnlocked) {
    const auto& spell = Get<CardAsset>("SPELL");
    // The card has two skins, so index 1 is the last that is kept; 2 and -7 lie outside and read
    // back as -1.
    for (const auto& [chosen, kept] : {std::pair(1, 1), std::pair(2, -1), std::pair(-7, -1)}) {
        spell.SetPreferredSkinIndexForLocalPlayer(chosen);
        EXPECT_EQ(spell.GetPreferredSkinIndexForLocalPlayer(), kept);
    }
    // What comes out is a text key made from the card's id and the field's path, not the "Hot." of
    // the content.
    EXPECT_EQ(spell.Art(0).FlavorText, "CARD_SPELL_SKINS_0_FLAVORTEXT");
    EXPECT_EQ(spell.CardData()->Definition().SkinCount, 2);

    const auto& hero = Get<HeroAsset>("Rat01");
    // PLAIN and FANCY; the third skin belongs to Rat02.
    EXPECT_EQ(hero.Skins().size(), 2u);
    EXPECT_EQ(hero.GetDefaultSkinAssetId(), GameDatabaseAssetId("PLAIN"));
    hero.SetPreferredHeroSkinAssetId(GameDatabaseAssetId("FANCY"));
    EXPECT_EQ(hero.GetPreferredHeroSkinAssetId(), GameDatabaseAssetId("PLAIN")) << "not unlocked";
    // The earlier choice was stored although locked, so owning the item brings it out without
    // choosing again.
    _profile.Item = GameDatabaseAssetId("FANCY_ITEM");
    EXPECT_EQ(hero.GetPreferredHeroSkinAssetId(), GameDatabaseAssetId("FANCY"));
    // This replaces the stored choice, so the answer falls back to the base skin and not to FANCY,
    // though that is still unlocked.
    hero.SetPreferredHeroSkinAssetId(GameDatabaseAssetId("OTHER"));
    EXPECT_EQ(hero.GetPreferredHeroSkinAssetId(), GameDatabaseAssetId("PLAIN")) << "another hero's";
}

TEST_F(AssetsTest, LoadoutItemsAreEarnedOnEachPlatformInItsWay) {
    const auto& ring = Get<LoadoutItemAsset>("RING");
    const GameDatabaseAssetId rat("Rat");
    // On Android the override replaces both the count, 2 for 5, and the kind of stat, which takes
    // no clan in its key.
    EXPECT_EQ(ring.Data.UnlockCount(), 2);
    EXPECT_EQ(ring.GetUnlockUserStatKey(rat), "GamesCompleted");
    EXPECT_FALSE(ring.IsLockedForLocalPlayer(rat)) << "the inventory has its say on phones";

    Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
    // Without the override the key is the unlock type followed by the clan's id, and a profile
    // with no wins falls short of 5.
    EXPECT_EQ(ring.GetUnlockUserStatKey(rat), "WinsWithClanRat");
    EXPECT_TRUE(ring.IsLockedForLocalPlayer(rat));
    // Reaching the count exactly is enough.
    _profile.Stats["WinsWithClanRat"] = 5;
    EXPECT_FALSE(ring.IsLockedForLocalPlayer(rat));
    EXPECT_TRUE(ring.IsClaimable(rat));
    EXPECT_EQ(GetLoadoutItemAssets(LoadoutItemType::Signet, GameDatabaseAssetId("Bear")).size(), 0u);
    EXPECT_EQ(GetLoadoutItemAssetsIsLockedForLocalPlayer(LoadoutItemType::Signet, rat, false).size(), 1u);
}

TEST_F(AssetsTest, AreFoundByWhatTheyAreAbout) {
    // Rat01 has no override and gets its clan's item, Rat02 gets its own, and an unknown hero gets
    // null.
    EXPECT_EQ(GetClanBonusLoadoutItemAsset(GameDatabaseAssetId("Rat01")), &Get<LoadoutItemAsset>("NIGHT"));
    EXPECT_EQ(GetClanBonusLoadoutItemAsset(GameDatabaseAssetId("Rat02")), &Get<LoadoutItemAsset>("OWN"));
    EXPECT_EQ(GetClanBonusLoadoutItemAsset(GameDatabaseAssetId("Nobody")), nullptr);
    EXPECT_EQ(Get<HeroAsset>("Rat01").CombatPanel().SpriteName, "rats");
    // The green part of #FF8000 is hexadecimal 80, which is 128 of 255.
    EXPECT_FLOAT_EQ(Get<HeroAsset>("Rat01").CombatPanel().Tint.g, 128 / 255.0f);
    EXPECT_EQ(Get<HeroAsset>("Rat01").AssetDisplayName(), "Nim [Rat01]");

    EXPECT_EQ(GetBountyLevelBuffAsset(BountyLevel::Wanted), &Get<BuffAsset>("Wanted"));
    EXPECT_EQ(GetBountyLevelBuffAsset(BountyLevel::Traitor), nullptr);
    const auto& plain = Get<BuffAsset>("NightBuff");
    const auto& starred = Get<BuffAsset>("NightBuffToo");
    // Both buffs refer to NIGHT and would show its moon; the override wins where there is one.
    EXPECT_EQ(plain.BuffSprite(), "moon");
    EXPECT_EQ(starred.BuffSprite(), "star");
    // The buff names no tooltip itself and finds it through its loadout item.
    EXPECT_EQ(starred.ToolTipAsset(), &Get<ToolTipAsset>("tip"));
}

TEST_F(AssetsTest, ChestsTellTheirChances) {
    // Echoes keys back as texts, so the expected strings don't depend on a language; the percent
    // pattern alone is real, to show the numbers.
    const AssetTexts::Source former = AssetTexts::SetSource(
        [](std::string_view key) { return std::string(key == "UI_PERCENT" ? "{0}%" : key); });
    const auto& collection = Get<InventoryCollectionAsset>("FIRST");
    // The weights are 30, 60 and 10. On Android the hero pieces are left out and the rest is
    // scaled to their sum: 30 / 90 is 33.33% and 60 / 90 is 66.67%.
    EXPECT_EQ(collection.GetOpenResultDescription(),
              "INV_DROPRATES\n\n[4D97F2][c]INV_RARITY_RARE: 33.33%[/c][-]\n[FFFFFF][c]INV_RARITY_COMMON: "
              "66.67%[/c][-]");
    // Here the pieces count, so the sum is 100 and the weights are the percentages. PIECE has no
    // rarity and is listed by its display type, without a colour.
    Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
    EXPECT_EQ(
        collection.GetOpenResultDescription(),
        "INV_DROPRATES\n\n[4D97F2][c]INV_RARITY_RARE: 30%[/c][-]\n[FFFFFF][c]INV_RARITY_COMMON: 60%[/c][-]"
        "\n[c]INV_TYPE_HEROSKINPIECE: 10%[/c]");
    // Without a ChestOpenResult there isn't even a heading.
    EXPECT_EQ(Get<InventoryCollectionAsset>("EMPTY").GetOpenResultDescription(), "");
    // The text source is shared too, so later tests need the former one back.
    AssetTexts::SetSource(former);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
