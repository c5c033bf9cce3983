/*
 * Links creatures, their skins and their clans through asset ids, and fills in what their records
 * leave out. A skin names its creature, not the other way round, so a creature finds its skins by
 * searching the database. Defaults come in two steps: OnContentRead uses only the asset's own
 * values, while OnDatabaseRead looks up another asset and so needs the database filled. The
 * player's choice of skin is kept in the profile and checked again whenever it is asked for.
 */
#include "assets/CreatureAssets.h"

#include "assets/PlayerProfile.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

// In the player's profile.
constexpr const char* HeroPreferredSkinFormatKey = "HERO_PREFERRED_SKIN_{0}";

// HeroConfig of a hero and StatsConfig of an NPC are not in these lists; the ContentParts methods
// below hand over their members.
SAVED_MEMBERS(CombatPanelConfig, SpriteName, Tint, Material)
SAVED_MEMBERS_OF(CreatureAsset, UnlockableGameDatabaseAsset, ToolTipBodyText, CreatureControllerPrefab,
                 ModelPrefabPath, ModelAttachments, FootstepAudio, FootstepTriggerRadius, FootstepParticles,
                 StealthConfig, BattleChargeDistance, ProjectileModel, ProjectileDuration,
                 ProjectileHitRadius, CombatEnterAudio, EquippedDie)
SAVED_MEMBERS_OF(HeroAsset, CreatureAsset, MenuOrder, DeckConfig, AIConfig, NewAIConfig, Description,
                 HeroSelectToolTip, Epilogue, WinAchievementAssetId, HeroSelectModelPrefabPath,
                 HeroLightConfig, HeroPowerEffect, HeroPowerAnimationOverridesStrike, QuestIconHeroMaterial,
                 RotVictoryParticleAttractorTransformName, ArrowHitParticlesPrefab)
SAVED_MEMBERS_OF(NPCAsset, CreatureAsset, CombatRollDiceDelay, _combatPanel)
SAVED_MEMBERS_OF(ClanAsset, UnlockableGameDatabaseAsset, CombatPanel, ClanShieldSpriteName,
                 ClanQuestUISpriteName, SettlementsSpriteName, SettlementFlagPrefab, ClanCastleFlagPrefab,
                 QuestMarkerPrefab, CaptureSettlementAudio, StingAudio, MenuSelectAudio, ClanCastleAudio,
                 ClanColor, RandomClanCastleModel, ClanCastleTileModelAssetId)
SAVED_MEMBERS(CreatureSkinMaterialSwap, SourceMaterial, DestMaterialPath)
SAVED_MEMBERS(CreatureSkinBoltOn, RootNode, BoltOnPath)
SAVED_MEMBERS(CreatureWeaponSwap, RootNode, Type, BoltOnPath, MeshSwap, MaterialSwap)
SAVED_MEMBERS_OF(CreatureSkinAsset, UnlockableGameDatabaseAsset, Creature, IsBaseSkin, MaterialSwaps, BoltOns,
                 WeaponSwaps, _weaponTrails)

// Creatures.

std::string CreatureAsset::StringTablePrefix() const {
    std::string prefix = RecordAsset::StringTablePrefix();
    // The underscore goes before the first digit, so "RAT03" becomes "RAT_03", and a name without
    // digits stays as it is. Heroes and NPCs put their own prefix before the result.
    const size_t number = prefix.find_first_of("0123456789");
    return number == prefix.npos ? prefix : prefix.insert(number, "_");
}

// Goes through all skins in the database on each call, so keep the result instead of asking again
// in a loop. Without a database the list is empty.
std::vector<const CreatureSkinAsset*> CreatureAsset::Skins() const {
    std::vector<const CreatureSkinAsset*> skins;
    if (const GameDatabase* database = GameDatabase::Instance())
        for (const CreatureSkinAsset* skin : database->GetAssets<CreatureSkinAsset>())
            if (skin->Creature == AssetId()) skins.push_back(skin);
    return skins;
}

// Takes the first skin that isn't marked as unlockable. CreatureSkinAsset sets that mark to the
// opposite of IsBaseSkin when its content is read, so this finds the base skin.
GameDatabaseAssetId CreatureAsset::GetDefaultSkinAssetId() const {
    for (const CreatureSkinAsset* skin : Skins())
        if (!skin->IsUnlockableWithInventoryItem) return skin->AssetId();
    Log::Error("No skin present for creature asset: {0}, id: {1}: {0}", AssetName(), AssetIdString());
    return GameDatabaseAssetId::Invalid;
}

// Picks among all skins of the creature, including those the player hasn't unlocked.
GameDatabaseAssetId CreatureAsset::RandomCreatureSkinAssetId() const {
    const std::vector<const CreatureSkinAsset*> skins = Skins();
    return skins.empty() ? GameDatabaseAssetId::Invalid : Random::DefaultRandom().Pick(skins)->AssetId();
}

void CreatureAsset::UnloadResourceBundle(bool unloadAllLoadedObjects) const {
    // The type is written with its namespace because inside the class the plain name means the
    // method ResourceBundle().
    if (QuorvelEngine::ResourceBundle* bundle = ResourceBundle())
        bundle->UnloadAssetBundle(unloadAllLoadedObjects);
}

// Heroes.

std::vector<GameDatabaseAsset::ContentPart> HeroAsset::ContentParts() {
    std::vector<ContentPart> parts = CreatureAsset::ContentParts();
    // StatsConfig lies inside HeroConfig, yet both parts bear the same name, the nested members
    // coming first.
    parts.push_back({"_HEROCONFIG", Common::MembersOf(HeroConfig.StatsConfig)});
    parts.push_back({"_HEROCONFIG", Common::MembersOf(HeroConfig)});
    return parts;
}

void HeroAsset::OnContentRead() {
    CreatureAsset::OnContentRead();
    for (std::string* model : {&ModelPrefabPath, &HeroSelectModelPrefabPath})
        if (model->empty()) *model = AssetName();
    StatsConfig& stats = HeroConfig.StatsConfig;
    // Zero counts as not written: with Body 5 and Health 0, the hero begins with 5. An authored
    // Health of 0 can't be told apart from a missing one.
    if (stats.Health == 0) stats.Health = stats.Body;
}

const CombatPanelConfig& HeroAsset::CombatPanel() const {
    // The method returns a reference, so the panel for a hero without a clan has to outlive the
    // call.
    static const CombatPanelConfig plain;
    const ClanAsset* clan = GameDatabase::Lookup<ClanAsset>(HeroConfig.ClanAssetId);
    return clan ? clan->CombatPanel : plain;
}

GameDatabaseAssetId HeroAsset::GetPreferredHeroSkinAssetId() const {
    const GameDatabaseAssetId preferred = PlayerProfile::Current().GetAssetId(
        Common::Format(HeroPreferredSkinFormatKey, AssetIdString()), GameDatabaseAssetId::Invalid);
    const CreatureSkinAsset* skin = GameDatabase::Lookup<CreatureSkinAsset>(preferred);
    // The stored skin may be gone, belong to another creature or be unavailable to the player. The
    // profile isn't changed in that case, so the choice counts again once the skin can be worn.
    const bool isWearable = skin && skin->Creature == AssetId() && skin->IsAvailableToLocalPlayer();
    return isWearable ? preferred : GetDefaultSkinAssetId();
}

// Stores the id unchecked, under the same key that the getter reads; the getter does the checking.
void HeroAsset::SetPreferredHeroSkinAssetId(GameDatabaseAssetId skinAssetId) const {
    PlayerProfile::Current().SetAssetId(Common::Format(HeroPreferredSkinFormatKey, AssetIdString()),
                                        skinAssetId);
}

// Others.

std::vector<GameDatabaseAsset::ContentPart> NPCAsset::ContentParts() {
    std::vector<ContentPart> parts = CreatureAsset::ContentParts();
    parts.push_back({"_STATSCONFIG", Common::MembersOf(StatsConfig)});
    return parts;
}

void CreatureSkinAsset::OnDatabaseRead() {
    const CreatureAsset* creature = GameDatabase::Lookup<CreatureAsset>(Creature);
    if (!creature) return;
    // The order matters, as later names copy earlier ones. For Wolf01 with nothing written, the
    // portrait becomes "heroes/Wolf01", and the chat and hero power portraits follow it. If only
    // the portrait is written, those two take the written one.
    if (Data.PortraitSpriteName.empty()) Data.PortraitSpriteName = "heroes/" + creature->AssetName();
    if (Data.ChatPortraitSpriteName.empty()) Data.ChatPortraitSpriteName = Data.PortraitSpriteName;
    if (Data.CombatAtlasName.empty()) Data.CombatAtlasName = "fighters/" + creature->AssetName();
    if (Data.PortraitWithHeroPowerSpriteName.empty())
        Data.PortraitWithHeroPowerSpriteName = Data.PortraitSpriteName;
    if (Data.CombatWithHeroPowerAtlasName.empty()) Data.CombatWithHeroPowerAtlasName = Data.CombatAtlasName;
}

// Works on a copy, so the skin keeps its full list.
std::vector<WeaponTrailConfig> CreatureSkinAsset::GetWeaponTrailsOfType(WeaponTrailType type) const {
    std::vector<WeaponTrailConfig> trails = _weaponTrails;
    std::erase_if(trails, [type](const WeaponTrailConfig& trail) { return trail.Type != type; });
    return trails;
}

// Searches the database it is given, not the current instance, and returns null when no base skin
// names the creature.
const CreatureSkinAsset* FindBaseSkin(const GameDatabase& database, GameDatabaseAssetId creature) {
    for (const CreatureSkinAsset* skin : database.GetAssets<CreatureSkinAsset>())
        if (skin->IsBaseSkin && skin->Creature == creature) return skin;
    return nullptr;
}

// The second lookup asks for a HeroAsset, so the skin of an NPC gives null just as an unknown id
// does.
const HeroAsset* HeroWhoWears(GameDatabaseAssetId outfit) {
    const auto* skin = GameDatabase::Lookup<CreatureSkinAsset>(outfit);
    return skin ? GameDatabase::Lookup<HeroAsset>(skin->Creature) : nullptr;
}

}  // namespace Veskaran::QuorvelEngine
