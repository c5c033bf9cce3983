/*
 * Adds modifiers to a creature's starting stats and tests stat values against authored thresholds.
 * The test of a creature reads its present stat and leaves the comparison to the test of a plain
 * amount.
 */
#include "engine/creatures/stats/StatsConfig.h"

#include "common/logging/Log.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(StatsConfig, Fight, Health, Body, Rot, RefillActionPoints, ShouldLoseAllAPOnPalaceTiles)
SAVED_MEMBERS(StatChangeConfig, StatsType, StatsAmount)
SAVED_MEMBERS(StatThresholdRequirement, StatType, Type, Amount)

void StatsConfig::AddGameplayModifierChanges(const GameplayModifierCreatureConfigEngineData& modifier) {
    // Health and ShouldLoseAllAPOnPalaceTiles aren't touched by a modifier.
    Fight += modifier.Fight;
    Body += modifier.Body;
    Rot += modifier.Rot;
    RefillActionPoints += modifier.RefillActionPoints;
}

bool StatThresholdRequirement::IsMet(const BaseCreature& creature) const {
    return IsMet(StatType, creature.BaseCreatureStats()->GetStat(StatType));
}

bool StatThresholdRequirement::IsMet(CreatureStatsType statType, int amount) const {
    // A requirement on another stat counts as unmet, whatever the amount.
    if (statType != StatType) return false;
    // With an Amount of 3, GreaterThan fails for 3 and passes for 4, while GreaterThanOrEqualTo
    // passes for both.
    switch (Type) {
        case StatThresholdRequirementType::GreaterThan: return amount > Amount;
        case StatThresholdRequirementType::LessThan: return amount < Amount;
        case StatThresholdRequirementType::EqualTo: return amount == Amount;
        case StatThresholdRequirementType::GreaterThanOrEqualTo: return amount >= Amount;
        case StatThresholdRequirementType::LessThanOrEqualTo: return amount <= Amount;
    }
    // Reached when Type is none of the five cases above.
    Log::Warn(LogTag::Gameplay, "Invalid Type {0} for StatThresholdRequirement", Type);
    return false;
}

}  // namespace Veskaran::QuorvelEngine
