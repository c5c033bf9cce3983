#pragma once

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// When and where a secret quest encounter may appear. Every check that comes down to chance spends a draw.
struct EncounterAppearanceRequirement {
    EncounterAppearanceRequirementType Type = EncounterAppearanceRequirementType::OnEnterTile;
    PhaseType Phase = PhaseType::Night;
    QuorvelEngine::TileType TileType = QuorvelEngine::TileType::None;
    SecretEncounterSpawnTag RequiredSpawnTag = SecretEncounterSpawnTag::None;
    float SpawnChance = 0;
    int MaxAppearances = 0;  // in one match
    EncounterAppearanceAdditionalRequirement AdditionalRequirementDelegateType =
        EncounterAppearanceAdditionalRequirement::None;

    bool ShouldSpawnOnPhaseStart(PhaseType phase) const;
    bool ShouldSpawnOnEnterTile(TileEncounterType encounterType, PhaseType phase,
                                QuorvelEngine::TileType tileType, const Hero* hero) const;
    bool ShouldSpawnInPhase(PhaseType phase) const { return Phase == PhaseType::Both || Phase == phase; }
    bool RollToSpawn() const;

    SAVED_RECORD(EncounterAppearanceRequirement)
};

}  // namespace Veskaran::QuorvelEngine
