#pragma once

#include <string>
#include <vector>

#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/ai/AIEnums.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/TileInfo.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/stats/StatsConfig.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

struct ProloguePlayerSetup {
    Quadrant StartingQuadrant = Quadrant::Southeast;
    int TurnPriority = 0;
    GameDatabaseAssetId HeroAssetId;
    QuorvelEngine::PlayerType PlayerType = QuorvelEngine::PlayerType::Local;
    QuorvelEngine::AILevel AILevel = QuorvelEngine::AILevel::Inactive;
    bool Activate = false;  // otherwise a computer player's seat stays empty
    bool PrologueQuestsOnly = false;
    bool GenerateInitialRumours = false;

    SAVED_RECORD(ProloguePlayerSetup)
};

// The preset state of a hero or of a creature without a player.
struct PrologueCreatureSetup {
    bool IsHero = false;
    GameDatabaseAssetId HeroId;
    GameDatabaseAssetId NPCId;
    PatrolType KingsGuardStartingPatrolType = PatrolType::Palace;
    std::vector<GameDatabaseAssetId> LoadoutItems;
    std::vector<GameDatabaseAssetId> EquippedCards;
    std::vector<GameDatabaseAssetId> CardsInHand;
    std::vector<StatChangeConfig> OverrideStats;
    Pos StartingPos = Pos::InvalidPos;  // none stands for the clan castle

    SAVED_RECORD(PrologueCreatureSetup)
};

struct ProloguePresetKingsDecTier {
    std::vector<GameDatabaseAssetId> DeclarationList;

    SAVED_RECORD(ProloguePresetKingsDecTier)
};

// How one act of the prologue is set up. The act itself is scripted.
struct PrologueConfig : EngineData {
    std::vector<ProloguePlayerSetup> PlayerSetups;
    std::vector<TileInfo> PresetTileInfoArray;
    std::string AssetIdString;
    QuorvelEngine::PrologueAct PrologueAct = QuorvelEngine::PrologueAct::Act1;
    int StartPhaseCount = 0;
    PhaseType StartCurrentPhase = PhaseType::Night;
    PhaseType StartNextPhase = PhaseType::Day;
    int KingStartingRot = 0;
    bool StartPrestigeRace = false;
    bool KingDeclaring = false;
    std::vector<ProloguePresetKingsDecTier> PresetKingsDecsTiers;  // by rot tier
    std::vector<ExploreOutcomeType> DisallowedExploreOutcomes;
    bool SkipCardBurning = false;
    bool CardDrawEnabled = false;
    bool SpawnInitialKingsGuards = true;
    std::vector<PhaseType> KingsGuardInitialActivePhases = {PhaseType::Day};
    std::vector<PhaseType> KingInitialActivePhases;
    int StartWorldKingsGuardCount = 0;
    int StartPalaceKingsGuardCount = 0;
    int StartBanesPerNight = 0;
    CircadianPeriod StartCircadianPeriod = CircadianPeriod::Day1;
    bool CanEquipOverItems = false;
    bool CanEquipOverFollowers = false;
    // The decks hold every card, shuffled, instead of the act's own in their order.
    bool AllowAllCards = false;
    std::vector<GameDatabaseAssetId> CardsInDecks;
    std::vector<PrologueCreatureSetup> CreatureSetups;
    std::vector<const Card*> CardList;  // made from CardsInDecks

    // The first that matches, or null.
    const PrologueCreatureSetup* GetCreatureSetup(GameDatabaseAssetId heroOrNPCId) const;
    const ProloguePlayerSetup* GetLocalPlayerSetup() const;
    const ProloguePlayerSetup* GetPlayerSetup(GameDatabaseAssetId heroAssetId) const;
    const ProloguePlayerSetup* GetPlayerSetup(Quadrant quadrant) const;

    SAVED_RECORD(PrologueConfig)
};

}  // namespace Veskaran::QuorvelEngine
