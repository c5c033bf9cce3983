#pragma once

#include <array>
#include <string>

#include "data/EngineData.h"
#include "engine/creatures/StatsConfig.h"

namespace Veskaran::QuorvelEngine {

// What a hero starts with and belongs to.
struct HeroConfig : EngineData {
    QuorvelEngine::StatsConfig StatsConfig;
    int32_t Prestige = 0;
    int32_t Spirit = 0;
    int32_t Wits = 0;
    int32_t InitialGold = 0;
    QuorvelEngine::Gender Gender = QuorvelEngine::Gender::Female;
    GameDatabaseAssetId ClanAssetId;
    int32_t InitialSpiritStones = 0;
    GameDatabaseAssetId HeroPowerLoadoutItem;
    GameDatabaseAssetId OverrideClanBonusLoadoutItemAssetId;  // in place of the clan's
    std::array<float, 3> WinnerCrownPosition{0, 1, 0};        // above the hero's model

    void AddGameplayModifierChanges(const GameplayModifierCreatureConfigEngineData& modifier);

    SAVED_RECORD(HeroConfig)
};

// A clan of heroes.
struct ClanConfig : EngineData {
    std::string AssetIdString;
    GameDatabaseAssetId BonusLoadoutItemAssetId;  // every hero of the clan has it

    SAVED_RECORD(ClanConfig)
};

}  // namespace Veskaran::QuorvelEngine
