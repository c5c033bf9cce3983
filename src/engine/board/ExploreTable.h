#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"

class Random;

namespace Veskaran::QuorvelEngine {

enum class CardLocation : int;

// A condition of an explore table. Only the fields that its type speaks of matter.
struct ExploreTableRequirement {
    ExploreTableRequirementType Type = ExploreTableRequirementType::None;
    QuorvelEngine::TileType TileType = QuorvelEngine::TileType::None;
    PhaseType Phase = PhaseType::Night;
    GameDatabaseAssetId Card{};
    QuorvelEngine::CardLocation CardLocation = {};
    GameplayModifierBooleanType GameplayModifier = GameplayModifierBooleanType::QuickAITurns;

    bool IsMet(const std::string& exploreTableId, QuorvelEngine::TileType tileType, PhaseType phase,
               const Hero* hero) const;

    SAVED_RECORD(ExploreTableRequirement)
};

// How many copies of an outcome a table puts into the pool; a negative number takes copies out.
struct ExploreOutcomeChance {
    ExploreOutcomeType Outcome = ExploreOutcomeType::Nothing;
    int ChanceMod = 0;

    std::string ToString() const;

    SAVED_RECORD(ExploreOutcomeChance)
};

// What may be found on a tile: one base table fills the pool, adjustments change it.
struct ExploreTable {
    static constexpr int ExploreOutcomeCount = 20;

    ExploreOutcomeSource Source = ExploreOutcomeSource::Base;
    std::string Id;  // its hash is the number by which status effects unlock it
    bool Adjustment = true;
    std::vector<ExploreTableRequirement> Requirements;
    std::vector<ExploreOutcomeChance> ExploreOutcomeChanceMap;

    bool IsValid(TileType tileType, PhaseType phase, const Hero* hero) const;

    SAVED_RECORD(ExploreTable)
};

// How an outcome resolves into a reward.
struct ExploreOutcomeInfo {
    ExploreOutcomeType ExploreOutcome = ExploreOutcomeType::Nothing;
    QuorvelEngine::ExploreResolutionType ExploreResolutionType =
        QuorvelEngine::ExploreResolutionType::Nothing;
    CardType RewardCardType = CardType(-1);
    GameDatabaseAssetId ForceEquipCardAssetId;
    CreatureStatsType RewardStatType = CreatureStatsType::None;
    int RewardAmountMin = 0;
    int RewardAmountMax = 0;

    // Both ends included.
    int GetRandomRewardAmount(Random& random) const;
    float AverageRewardAmount() const { return float(RewardAmountMin + RewardAmountMax) * 0.5f; }

    SAVED_RECORD(ExploreOutcomeInfo)
};

}  // namespace Veskaran::QuorvelEngine
