#pragma once

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

struct GameplayModifierCreatureConfigEngineData;

// The stats that creatures of one kind start with.
struct StatsConfig {
    int32_t Fight = 0;
    int32_t Health = 0;
    int32_t Body = 0;
    int32_t Rot = 0;
    int32_t RefillActionPoints = 0;
    bool ShouldLoseAllAPOnPalaceTiles = false;

    void AddGameplayModifierChanges(const GameplayModifierCreatureConfigEngineData& modifier);

    SAVED_RECORD(StatsConfig)
};

// An authored change of one stat.
struct StatChangeConfig {
    CreatureStatsType StatsType = CreatureStatsType::None;
    int32_t StatsAmount = 0;

    SAVED_RECORD(StatChangeConfig)
};

// An authored test of a stat's value, or of the size of a change.
struct StatThresholdRequirement {
    CreatureStatsType StatType = CreatureStatsType::None;
    StatThresholdRequirementType Type = StatThresholdRequirementType::GreaterThan;
    int32_t Amount = 0;

    bool IsMet(CreatureStatsType statType, int amount) const;
    bool IsMet(const BaseCreature& creature) const;

    SAVED_RECORD(StatThresholdRequirement)
};

}  // namespace Veskaran::QuorvelEngine
