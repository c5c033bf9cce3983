/*
 * Registers the saved switches of a test match and works out which kind of computer player's
 * debugging applies.
 */
#include "client/hub/debug/DebugGame.h"

#include "engine/core/Game.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

SAVED_MEMBERS_OF(DebugGameConfig, GameDatabaseAsset, LoadDirectIntoPrologueAct, MapAssetId, PlayerHeroAssetId,
                 PlayerDieAssetId, PlayerStartingHands, KingsDec, OverrideBrawlBranding,
                 StartingDebugTimeScale, ForceLowGraphics, EnableTimeTracking, ShowAllQuests,
                 AllowLocalCommendations, ShowAudioSources, IsTurnTimersEnabled, IsAFKTimersEnabled,
                 KingsDecTestEnabled, KingsDecTestType, PrologueAutoContinue, KingGoesPerilCrazy,
                 UnlockAllLoadoutItems, LockAllLoadoutItems, DumpAllMessageReceivers, PrintAllTimingInfo,
                 NetworkCommands, _debugNewAI, _debugOldAI)

bool DebugGameConfig::DebugNewAI() const {
    // With both switches saved as true, a game with the new AI gives true here and false from
    // DebugOldAI. HasInstance comes first because Instance is called through.
    return Game::HasInstance() && Game::Instance()->NewAIEnabled() && _debugNewAI;
}
bool DebugGameConfig::DebugOldAI() const {
    return Game::HasInstance() && !Game::Instance()->NewAIEnabled() && _debugOldAI;
}

// The scene object itself goes, not just this component.
void DebugGame::InitSingletonInstance() { Vantle::World::Destroy(SceneObject()); }

}  // namespace Veskaran::QuorvelVantle
