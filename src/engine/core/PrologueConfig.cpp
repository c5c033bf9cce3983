#include "engine/core/PrologueConfig.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(ProloguePlayerSetup, StartingQuadrant, TurnPriority, HeroAssetId, PlayerType, AILevel, Activate,
              PrologueQuestsOnly, GenerateInitialRumours)
SAVED_MEMBERS(PrologueCreatureSetup, IsHero, HeroId, NPCId, KingsGuardStartingPatrolType, LoadoutItems,
              EquippedCards, CardsInHand, OverrideStats, StartingPos)
SAVED_MEMBERS(ProloguePresetKingsDecTier, DeclarationList)
SAVED_MEMBERS(PrologueConfig, PlayerSetups, PresetTileInfoArray, AssetIdString, PrologueAct, StartPhaseCount,
              StartCurrentPhase, StartNextPhase, KingStartingRot, StartPrestigeRace, KingDeclaring,
              PresetKingsDecsTiers, DisallowedExploreOutcomes, SkipCardBurning, CardDrawEnabled,
              SpawnInitialKingsGuards, KingsGuardInitialActivePhases, KingInitialActivePhases,
              StartWorldKingsGuardCount, StartPalaceKingsGuardCount, StartBanesPerNight, StartCircadianPeriod,
              CanEquipOverItems, CanEquipOverFollowers, AllowAllCards, CardsInDecks, CreatureSetups)

namespace {

template <class Setup, class Predicate>
const Setup* FirstSetup(const std::vector<Setup>& setups, Predicate matches) {
    for (const Setup& setup : setups)
        if (matches(setup)) return &setup;
    return nullptr;
}

}  // namespace

const PrologueCreatureSetup* PrologueConfig::GetCreatureSetup(GameDatabaseAssetId heroOrNPCId) const {
    return FirstSetup(CreatureSetups, [&](const PrologueCreatureSetup& setup) {
        return setup.HeroId == heroOrNPCId || setup.NPCId == heroOrNPCId;
    });
}

const ProloguePlayerSetup* PrologueConfig::GetLocalPlayerSetup() const {
    return FirstSetup(PlayerSetups, [](const ProloguePlayerSetup& setup) {
        return setup.PlayerType == QuorvelEngine::PlayerType::Local;
    });
}

const ProloguePlayerSetup* PrologueConfig::GetPlayerSetup(GameDatabaseAssetId heroAssetId) const {
    return FirstSetup(PlayerSetups,
                      [&](const ProloguePlayerSetup& setup) { return setup.HeroAssetId == heroAssetId; });
}

const ProloguePlayerSetup* PrologueConfig::GetPlayerSetup(Quadrant quadrant) const {
    return FirstSetup(PlayerSetups,
                      [&](const ProloguePlayerSetup& setup) { return setup.StartingQuadrant == quadrant; });
}

}  // namespace Veskaran::QuorvelEngine
