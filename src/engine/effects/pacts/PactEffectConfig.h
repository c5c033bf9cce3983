#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "engine/effects/StatusEffectConfig.h"

namespace Veskaran::QuorvelEngine {

// The authored description of a pact between two heroes.
struct PactEffectConfig {
    PersistentEffectType Type = PersistentEffectType::None;
    PactEffectTime ActivationTime = PactEffectTime::None;
    std::vector<StatusEffectExpiry> ExpiryConditions;  // end the pact quietly
    std::vector<StatusEffectExpiry> BreakConditions;   // break it, with its effect if that is due OnBreak
    bool AffectsInitiatingHero = false;
    bool AffectsTargetHero = false;

    SimplePersistentEffectType SimpleEffectType = SimplePersistentEffectType::None;  // SimpleEffect
    std::vector<StatChangeConfig> StatChanges;            // StatTickEffect, StatStealEffect
    BountyLevel PactBountyLevel = BountyLevel::None;      // PactBounty
    std::optional<StatusEffectConfig> BreakEffectConfig;  // PactBreakStatusEffect

    // Keys of the texts that the two heroes read.
    std::string InitiatorTooltip;
    std::string TargetTooltip;

    SAVED_RECORD(PactEffectConfig)
};

// What the play of the card adds to its pact.
struct PactEffectOptionalData {
    CreatureStatsType StatType = CreatureStatsType::None;  // the stat that PactBorrowHighestStat lends
};

}  // namespace Veskaran::QuorvelEngine
