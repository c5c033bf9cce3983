/*
 * Decides whether an encounter appears at the start of a phase or when a hero enters a tile. Both
 * checks compare the fixed conditions first and leave the draw from the game's random generator to
 * RollToSpawn at the end.
 */
#include "engine/quests/EncounterAppearanceRequirement.h"

#include "common/core/Random.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

namespace {

bool MeetsAdditionalRequirement(const Hero* hero, EncounterAppearanceAdditionalRequirement requirement) {
    // The stats are read whatever the requirement, so the hero and its creature must exist even
    // for None.
    const CreatureStats* stats = hero->Creature()->CreatureStats();
    switch (requirement) {
        case EncounterAppearanceAdditionalRequirement::OneHealthLeft: return stats->Health() == 1;
        case EncounterAppearanceAdditionalRequirement::AtLeastOneRot: return stats->Rot() > 0;
        default: return true;
    }
}

}  // namespace

bool EncounterAppearanceRequirement::ShouldSpawnOnPhaseStart(PhaseType phase) const {
    // The roll stays last: a requirement that fails earlier spends no draw, and moving it would
    // shift the results of later draws.
    return Type == EncounterAppearanceRequirementType::OnPhaseStart && ShouldSpawnInPhase(phase) &&
           RollToSpawn();
}

bool EncounterAppearanceRequirement::ShouldSpawnOnEnterTile(TileEncounterType encounterType, PhaseType phase,
                                                            QuorvelEngine::TileType tileType,
                                                            const Hero* hero) const {
    return encounterType == TileEncounterType::ActiveMove &&
           Type == EncounterAppearanceRequirementType::OnEnterTile && ShouldSpawnInPhase(phase) &&
           TileType == tileType && MeetsAdditionalRequirement(hero, AdditionalRequirementDelegateType) &&
           RollToSpawn();
}

// The draw may give 1 itself, which a chance of 1 must not miss.
bool EncounterAppearanceRequirement::RollToSpawn() const {
    // Chances of 0 and 1 draw as well. At 0.25 a roll of 0.2 passes and 0.25 fails.
    const float roll = BaseGame::Instance()->GameplayRandom().Value();
    return roll < SpawnChance || SpawnChance >= 1;
}

SAVED_MEMBERS(EncounterAppearanceRequirement, Type, Phase, TileType, RequiredSpawnTag, SpawnChance,
              MaxAppearances, AdditionalRequirementDelegateType)

}  // namespace Veskaran::QuorvelEngine
