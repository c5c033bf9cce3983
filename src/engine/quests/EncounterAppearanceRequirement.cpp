#include "engine/quests/EncounterAppearanceRequirement.h"

namespace Veskaran::QuorvelEngine {

bool EncounterAppearanceRequirement::ShouldSpawnOnPhaseStart(PhaseType) const { return false; }

bool EncounterAppearanceRequirement::ShouldSpawnOnEnterTile(TileEncounterType, PhaseType,
                                                            QuorvelEngine::TileType, const Hero*) const {
    return false;
}

bool EncounterAppearanceRequirement::RollToSpawn() const { return false; }

SAVED_MEMBERS(EncounterAppearanceRequirement, Type, Phase, TileType, RequiredSpawnTag, SpawnChance,
              MaxAppearances, AdditionalRequirementDelegateType)

}  // namespace Veskaran::QuorvelEngine
