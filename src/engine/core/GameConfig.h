#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/ExploreOutcome.h"
#include "engine/board/ExploreTable.h"
#include "engine/board/Pos.h"
#include "engine/board/TileConfig.h"
#include "engine/combat/OverkillConfig.h"
#include "engine/creatures/stats/StatsConfig.h"
#include "engine/effects/SpecialStatusEffectConfigs.h"
#include "engine/quests/QuestConfigs.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelEngine {

struct GameplayModifierTimersEngineData;

// An authored map and how often it is played.
struct RandomMapConfig {
    GameDatabaseAssetId Map;
    float Probability = 0;

    SAVED_RECORD(RandomMapConfig)
};

// The fixed configuration of a match. What it points to outlives every match.
struct GameConfig {
    // The board, in hexes.
    int NumXTiles = 8;
    int NumYTiles = 9;

    int KingMaxTier = 8;
    int KingRotPerTier = 1;
    int KingStartGamePerilCount = 4;

    // When computer players plan to attack the King.
    int AttackKingMinRound = 9;
    int AttackKingMaxRound = 14;
    int AttackKingMinHealth = 2;
    int AttackKingMaxHealth = 5;
    // Factors for every hero's own weights.
    NewAIConfig BaseAIWeightings;
    // No content sets it, so the computer players are OldAIPlayers.
    bool NewAIEnabled = false;

    int SpiritStonesToBanishKing = 4;
    // The rot from which a creature is infected and from which it is corrupted.
    int InfectedRot = 1;
    int CorruptedRot = 5;
    // For each level of a claimed bounty.
    int BountyGold = 3;
    int BountyPrestige = 1;

    std::vector<RandomMapConfig> MapProbabilities;
    QuorvelEngine::QuestManagerConfig QuestManagerConfig;
    QuorvelEngine::SecretQuestEncounterConfig SecretQuestEncounterConfig;

    std::vector<TileConfig> TileConfigList;
    Common::OrderedMap<Quadrant, std::vector<Pos>> QuadrantPosListDictionary;
    // The direction from the centre of the board to each tile, in radians.
    Common::OrderedMap<Pos, float> PosAngleDictionary;

    std::vector<const Card*> CardList;
    std::vector<const Card*> PalacePerilCardList;
    std::vector<const QuestInfo*> QuestList;
    std::vector<ExploreTable> ExploreTableList;
    std::vector<ExploreOutcomeInfo> ExploreOutcomeInfoList;
    std::vector<const KingsDeclarationInfo*> KingsDeclarationList;

    const CreatureConfig* BaneCreatureConfig = nullptr;
    StatsConfig BaneStatsConfig;
    GameDatabaseAssetId BaneSkinAssetId;
    const CreatureConfig* KingsGuardCreatureConfig = nullptr;
    StatsConfig KingsGuardStatsConfig;
    GameDatabaseAssetId KingsGuardSkinAssetId;
    const CreatureConfig* KingCreatureConfig = nullptr;
    StatsConfig KingStatsConfig;
    GameDatabaseAssetId KingSkinAssetId;
    GameDatabaseAssetId KingHeroPowerAssetId;
    std::vector<GameDatabaseAssetId> AllHeroLoadoutItems;
    SpecialStatusEffectConfigs DefaultSpecialStatusEffectConfigs;
    QuorvelEngine::OverkillConfig OverkillConfig;

    // For the views: numbers that effects have raised or lowered, and the colour grading of a Rot victory.
    Vantle::Color BuffPositiveColor, BuffNegativeColor;
    std::string RotVictoryDayLookupTexture, RotVictoryNightLookupTexture;

    // The turn timers under the FuryMode modifier.
    const GameplayModifierTimersEngineData* FuryModeConfig = nullptr;

    // How long a match lasts when nobody but the rot hurts the King.
    int DefaultTurnCount() const { return 2 * KingStatsConfig.Health - 2; }
    int DefaultNightCount() const { return DefaultTurnCount() / 2; }
    int DefaultDayCount() const { return DefaultTurnCount() / 2; }

    SAVED_RECORD(GameConfig)  // what content authors; the rest comes from other assets
};

}  // namespace Veskaran::QuorvelEngine
