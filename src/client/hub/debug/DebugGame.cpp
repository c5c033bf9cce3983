#include "client/hub/debug/DebugGame.h"

#include "client/session/MetaGame.h"
#include "engine/core/Game.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

SAVED_MEMBERS_OF(DebugGameConfig, GameDatabaseAsset, LoadDirectIntoPrologueAct, MapAssetId, PlayerHeroAssetId,
                 PlayerDieAssetId, PlayerStartingHands, KingsDec, OverrideBrawlBranding,
                 StartingDebugTimeScale, ForceLowGraphics, EnableTimeTracking, ShowAllQuests,
                 AllowLocalCommendations, ShowAudioSources, IsTurnTimersEnabled, IsAFKTimersEnabled,
                 KingsDecTestEnabled, KingsDecTestType, PrologueAutoContinue, KingGoesPerilCrazy,
                 UnlockAllLoadoutItems, LockAllLoadoutItems, DumpAllMessageReceivers, PrintAllTimingInfo,
                 NetworkCommands, _debugNewAI, _debugOldAI)
SAVED_MEMBERS(DebugLoadMainScene, LoadMainSceneOnStart)

bool DebugGameConfig::DebugNewAI() const {
    return Game::HasInstance() && Game::Instance()->NewAIEnabled() && _debugNewAI;
}
bool DebugGameConfig::DebugOldAI() const {
    return Game::HasInstance() && !Game::Instance()->NewAIEnabled() && _debugOldAI;
}

void DebugGame::InitSingletonInstance() { Vantle::World::Destroy(SceneObject()); }

void DebugLoadMainScene::OnStart() {
    if (LoadMainSceneOnStart) VantleCommon::App::LoadLevel(Scenes::Board);
}

}  // namespace Veskaran::QuorvelVantle
