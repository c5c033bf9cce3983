/*
 * Finds authored records in EngineDataManager where a plain lookup by class and id isn't enough.
 * Some searches scan a whole list, one goes from a hero to the clan, and the AI lookups fall back
 * on default settings.
 */
#include "engine/core/EngineDataLookups.h"

#include "data/EngineDataManager.h"
#include "engine/ai/AIConfig.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

namespace {

template <class T>
const T& GetAssetOrDefault(GameDatabaseAssetId assetId) {
    // One default object for each T, made on first use and kept until the program ends, so the
    // returned reference stays valid. All heroes without a record share it.
    static const T defaults;
    const T* authored = EngineDataManager::Instance()->GetAsset<T>(assetId);
    return authored ? *authored : defaults;
}

}  // namespace

const GameplayModifierOptionEngineData* GetGameplayModifierOption(GameDatabaseAssetId optionAssetId) {
    if (optionAssetId == GameDatabaseAssetId::Invalid) return nullptr;
    for (const auto* option :
         EngineDataManager::Instance()->GetDerivedData<GameplayModifierOptionEngineData>())
        if (option->AssetId == optionAssetId) return option;
    return nullptr;
}

// The first match wins, so the order of the list decides between two records of the same type.
const SpecialStatusConfig* GetSpecialStatusConfig(SpecialStatusType specialStatusType) {
    for (const SpecialStatusConfig* config : EngineDataManager::Instance()->GetData<SpecialStatusConfig>())
        if (config->Type == specialStatusType) return config;
    return nullptr;
}

// An override id that leads to no LoadoutItem falls through to the clan. An unknown hero or clan
// gives null.
const LoadoutItem* GetClanBonusLoadoutItem(GameDatabaseAssetId heroAssetId) {
    const EngineDataManager* engineData = EngineDataManager::Instance();
    const auto* hero = engineData->GetAsset<HeroConfig>(heroAssetId);
    if (!hero) return nullptr;
    if (const auto* item = engineData->GetAsset<LoadoutItem>(hero->OverrideClanBonusLoadoutItemAssetId))
        return item;
    const auto* clan = engineData->GetAsset<ClanConfig>(hero->ClanAssetId);
    return clan ? engineData->GetAsset<LoadoutItem>(clan->BonusLoadoutItemAssetId) : nullptr;
}

// The config is looked up under the hero's own asset id.
const AIConfig& GetAIConfig(GameDatabaseAssetId heroAssetId) {
    return GetAssetOrDefault<AIConfig>(heroAssetId);
}

const NewAIConfig& GetNewAIConfig(GameDatabaseAssetId heroAssetId) {
    return GetAssetOrDefault<NewAIConfig>(heroAssetId);
}

}  // namespace Veskaran::QuorvelEngine
