/*
 * Holds one effect of a card as saved data: its kind, an optional requirement and the parameters
 * that the kinds draw on. The precalculation copies it into a record, where its kind may be
 * replaced, while the card's own effect stays unchanged.
 */
#pragma once

#include <optional>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/stats/StatsConfig.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/effects/pacts/PactEffectConfig.h"

namespace Veskaran::QuorvelEngine {

// Declared with their underlying type, these enums can be members here without including their
// values.
enum class CardEffectRequirementType : int;
enum class CardEffectType : int;
enum class ForcedTeleportTargetType : int;

// One authored effect of a card. Its kind says which of the other fields it reads.
struct CardEffect {
    CardEffectType Type = {};

    // With StatThreshold and no StatThresholdRequirement, the requirement counts as not met.
    CardEffectRequirementType RequirementDelegateType = {};
    std::optional<QuorvelEngine::StatThresholdRequirement> StatThresholdRequirement;

    CreatureStatsType InstantStatsType = CreatureStatsType::None;
    // Summed by stat without regard to Type.
    int InstantStatsChangeAmount = 0;
    // An upper limit: a creature with fewer cards loses those it has.
    int CardsToLose = 0;
    QuorvelEngine::ForcedTeleportTargetType ForcedTeleportTargetType = {};
    TileType ForcedTeleportTileType = TileType::None;
    RandomGrantedCardCategory GrantedCardCategory = {};
    int GrantedCardCount = 0;
    // StatusEffect, Rangers, CardPlayerStatus and Alchemist have one.
    std::optional<QuorvelEngine::StatusEffectConfig> StatusEffectConfig;
    std::optional<QuorvelEngine::PactEffectConfig> PactEffectConfig;
    QuorvelEngine::SecretEncounterSpawnTag SecretEncounterSpawnTag = SecretEncounterSpawnTag::None;

    SAVED_RECORD(CardEffect)
};

}  // namespace Veskaran::QuorvelEngine
