#include "engine/core/PrologueConfig.h"

#include "common/util/ListExtensions.h"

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

const PrologueCreatureSetup* PrologueConfig::GetCreatureSetup(GameDatabaseAssetId heroOrNPCId) const {
    return Common::FindWhere(CreatureSetups, [&](const PrologueCreatureSetup& setup) {
        return setup.HeroId == heroOrNPCId || setup.NPCId == heroOrNPCId;
    });
}

const ProloguePlayerSetup* PrologueConfig::GetLocalPlayerSetup() const {
    return Common::FindBy(PlayerSetups, QuorvelEngine::PlayerType::Local, &ProloguePlayerSetup::PlayerType);
}

const ProloguePlayerSetup* PrologueConfig::GetPlayerSetup(GameDatabaseAssetId heroAssetId) const {
    return Common::FindBy(PlayerSetups, heroAssetId, &ProloguePlayerSetup::HeroAssetId);
}

const ProloguePlayerSetup* PrologueConfig::GetPlayerSetup(Quadrant quadrant) const {
    return Common::FindBy(PlayerSetups, quadrant, &ProloguePlayerSetup::StartingQuadrant);
}

}  // namespace Veskaran::QuorvelEngine
