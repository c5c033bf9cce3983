#pragma once

#include "assets/Forward.h"
#include "assets/RecordAsset.h"
#include "assets/economy/UnlockableAsset.h"
#include "assets/views/ViewRecords.h"
#include "data/bundles/ResourceBundles.h"
#include "engine/ai/AIConfig.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/HeroConfig.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;

// The panel on which a creature stands in combat.
struct CombatPanelConfig {
    std::string SpriteName;
    Vantle::Color Tint = Vantle::Color::White;
    std::string Material;

    SAVED_RECORD(CombatPanelConfig)
};

// A kind of creature. Its models lie in a bundle with its name.
class CreatureAsset : public RecordAsset<CreatureConfig, UnlockableGameDatabaseAsset> {
public:
    std::string ToolTipBodyText;
    std::string CreatureControllerPrefab;
    std::string ModelPrefabPath;
    std::vector<ModelAttachment> ModelAttachments;
    std::string FootstepAudio;
    float FootstepTriggerRadius = 0.025f;
    std::string FootstepParticles;
    QuorvelEngine::StealthConfig StealthConfig;
    float BattleChargeDistance = 0;
    std::string ProjectileModel;
    float ProjectileDuration = 0.25f;
    float ProjectileHitRadius = 0.25f;
    std::string CombatEnterAudio;
    GameDatabaseAssetId EquippedDie;

    virtual const CombatPanelConfig& CombatPanel() const = 0;

    std::vector<const CreatureSkinAsset*> Skins() const;
    // The one that needs no unlock. Without it an error is logged.
    GameDatabaseAssetId GetDefaultSkinAssetId() const;
    // Invalid when it has none.
    GameDatabaseAssetId RandomCreatureSkinAssetId() const;

    QuorvelEngine::ResourceBundle* ResourceBundle() const {
        return ResourceBundles::LookupResourceBundle(AssetName());
    }
    void UnloadResourceBundle(bool unloadAllLoadedObjects) const;

    std::string AssetDisplayName() const override { return NameWithId(LocalizedName()); }
    // The number at the end of its name stands apart: "RAT_03".
    std::string StringTablePrefix() const override;

    SAVED_CLASS(CreatureAsset)
};

class HeroAsset : public CreatureAsset {
public:
    int MenuOrder = 0;
    QuorvelEngine::HeroConfig HeroConfig;
    HeroDeckConfig DeckConfig;
    // How computer players play the hero.
    QuorvelEngine::AIConfig AIConfig;
    QuorvelEngine::NewAIConfig NewAIConfig;

    std::string Description;
    std::string HeroSelectToolTip;
    std::string Epilogue;  // what becomes of the throne that the hero has won
    GameDatabaseAssetId WinAchievementAssetId;
    std::string HeroSelectModelPrefabPath;
    std::string HeroLightConfig;
    QuorvelEngine::HeroPowerEffect HeroPowerEffect;
    bool HeroPowerAnimationOverridesStrike = false;
    std::string QuestIconHeroMaterial;
    std::string RotVictoryParticleAttractorTransformName;
    std::string ArrowHitParticlesPrefab;

    // The combat panel of the hero's clan.
    const CombatPanelConfig& CombatPanel() const override;

    // The skin that the player has chosen for the hero, or the default when that one can't be worn.
    GameDatabaseAssetId GetPreferredHeroSkinAssetId() const;
    void SetPreferredHeroSkinAssetId(GameDatabaseAssetId skinAssetId) const;
    std::string GamesCompletedWithHeroUserStat() const { return "GamesCompletedWithHero" + AssetName(); }

    std::string LocalizedType() const override { return GetLocalizedText("UI_ASSETTYPE_HEROES"); }
    std::string StringTablePrefix() const override { return "HERO_" + CreatureAsset::StringTablePrefix(); }
    std::vector<EngineData*> GetEngineData() override {
        return {&Data, &HeroConfig, &AIConfig, &NewAIConfig, &DeckConfig};
    }
    std::vector<ContentPart> ContentParts() override;
    // Unless its record says otherwise, its models have its name, and it begins with as much Health as Body.
    void OnContentRead() override;

    SAVED_CLASS(HeroAsset)
};

// A creature that no player leads.
class NPCAsset : public CreatureAsset {
public:
    QuorvelEngine::StatsConfig StatsConfig;
    float CombatRollDiceDelay = 6;

    const CombatPanelConfig& CombatPanel() const override { return _combatPanel; }

    std::string StringTablePrefix() const override { return "NPC_" + CreatureAsset::StringTablePrefix(); }
    std::vector<ContentPart> ContentParts() override;

private:
    CombatPanelConfig _combatPanel;

    SAVED_CLASS(NPCAsset)
};

class ClanAsset : public RecordAsset<ClanConfig, UnlockableGameDatabaseAsset> {
public:
    CombatPanelConfig CombatPanel;
    std::string ClanShieldSpriteName;
    std::string ClanQuestUISpriteName;
    std::string SettlementsSpriteName;
    std::string SettlementFlagPrefab;
    std::string ClanCastleFlagPrefab;
    std::string QuestMarkerPrefab;
    std::string CaptureSettlementAudio;
    std::string StingAudio;
    std::string MenuSelectAudio;
    std::string ClanCastleAudio;
    Vantle::Color ClanColor = Vantle::Color::White;
    bool RandomClanCastleModel = false;
    GameDatabaseAssetId ClanCastleTileModelAssetId;

    // The statistics that count what the player has done with the clan.
    std::string WinsWithClanUserStat() const { return "WinsWithClan" + AssetName(); }
    std::string GamesCompletedWithClanUserStat() const { return "GamesCompletedWithClan" + AssetName(); }
    std::string SpiritStoneVictoriesWithClanUserStat() const {
        return "SpiritStoneVictoriesWithClan" + AssetName();
    }
    std::string RotVictoriesWithClanUserStat() const { return "RotVictoriesWithClan" + AssetName(); }

    std::string AssetDisplayName() const override { return LocalizedName(); }
    std::string StringTablePrefix() const override { return "CLAN" + RecordAsset::StringTablePrefix(); }

    SAVED_CLASS(ClanAsset)
};

// Materials that take the place of others, whose names contain the source text.
struct CreatureSkinMaterialSwap {
    std::string SourceMaterial;
    std::string DestMaterialPath;

    SAVED_RECORD(CreatureSkinMaterialSwap)
};

// A thing that is fixed to a node of the model. Behind a colon stands the node inside it that belongs there.
struct CreatureSkinBoltOn {
    std::string RootNode;
    std::string BoltOnPath;

    SAVED_RECORD(CreatureSkinBoltOn)
};

struct CreatureWeaponSwap {
    std::string RootNode;
    CreatureWeaponSwapType Type = CreatureWeaponSwapType::MeshRenderer;
    std::string BoltOnPath;  // of a MeshRenderer
    // Of a SkinnedMeshRenderer.
    std::string MeshSwap;
    std::string MaterialSwap;

    SAVED_RECORD(CreatureWeaponSwap)
};

// One look of a creature. All but the base one have to be unlocked.
class CreatureSkinAsset : public RecordAsset<CreatureSkin, UnlockableGameDatabaseAsset> {
public:
    GameDatabaseAssetId Creature;
    bool IsBaseSkin = false;
    std::vector<CreatureSkinMaterialSwap> MaterialSwaps;
    std::vector<CreatureSkinBoltOn> BoltOns;
    std::vector<CreatureWeaponSwap> WeaponSwaps;

    std::vector<WeaponTrailConfig> GetWeaponTrailsOfType(WeaponTrailType type) const;

    std::string LocalizedType() const override {
        return GetLocalizedText("INVMENU_CATEGORY_TOOLTIP_HEROSKINS");
    }
    void OnContentRead() override { IsUnlockableWithInventoryItem = !IsBaseSkin; }
    // Unless it has its own, it takes the creature's pictures: "heroes/Wolf01", "fighters/Wolf01".
    void OnDatabaseRead() override;

private:
    std::vector<WeaponTrailConfig> _weaponTrails;

    SAVED_CLASS(CreatureSkinAsset)
};

const CreatureSkinAsset* FindBaseSkin(const GameDatabase& database, GameDatabaseAssetId creature);
// Null for what isn't an outfit of a hero.
const HeroAsset* HeroWhoWears(GameDatabaseAssetId outfit);

}  // namespace Veskaran::QuorvelEngine
