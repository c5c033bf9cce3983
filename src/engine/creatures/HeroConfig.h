#pragma once

#include <array>
#include <string>

#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/creatures/stats/StatsConfig.h"

namespace Veskaran::QuorvelEngine {

// A hero's stats and possessions at the start, its clan and its powers.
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

// How many cards with each symbol a hero's own deck may hold.
struct HeroDeckConfig : EngineData {
    int32_t Sword = 0;
    int32_t Shield = 0;
    int32_t Sun = 0;
    int32_t Moon = 0;
    int32_t Wyld = 0;
    int32_t Rot = 0;

    // -1 for what is no symbol.
    int SymbolToValue(DiceSymbol symbol) const;

    SAVED_RECORD(HeroDeckConfig)
};

// A clan of heroes.
struct ClanConfig : EngineData {
    std::string AssetIdString;
    GameDatabaseAssetId BonusLoadoutItemAssetId;  // every hero of the clan has it

    SAVED_RECORD(ClanConfig)
};

}  // namespace Veskaran::QuorvelEngine
