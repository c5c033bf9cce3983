/*
 * Passes requests from the rules on to the client's singletons. Camera input, victory sound and
 * turn timers are optional: each call checks that the receiver exists and otherwise does nothing.
 * MetaGame and the Scheduler are used unchecked, so they must exist before a call needs them. No
 * state is kept here between calls.
 */
#include "client/hub/HubGameClient.h"

#include "assets/CreatureAssets.h"
#include "client/fx/ChromaticaController.h"
#include "client/hub/debug/DebugGame.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/play/audio/GameAudioController.h"
#include "client/session/MetaGame.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "shell/tasks/Scheduler.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabaseAssetId;

void HubGameClient::SetCameraInputEnabled(bool enabled) {
    if (PlayerInput::HasInstance()) PlayerInput::Instance()->SetInputEnabled(InputKind::Camera, enabled);
}

// The sound is played for every victory type, but the colour lookup changes only for Rot and only
// if the scene has a ChromaticaController. Any phase other than Day takes the night texture. In
// the Rot case a current game with a config must exist.
void HubGameClient::PlayImmediateVictoryEffects(QuorvelEngine::VictoryType victoryType,
                                                QuorvelEngine::PhaseType phase) {
    if (GameAudioController::HasInstance()) GameAudioController::Instance()->PlayVictoryAudio(victoryType);
    auto* grading = Vantle::World::Find<ChromaticaController>();
    if (!grading || victoryType != QuorvelEngine::VictoryType::Rot) return;
    const QuorvelEngine::GameConfig& config = *QuorvelEngine::BaseGame::Instance()->Config();
    grading->LerpEndGameLookup(phase == QuorvelEngine::PhaseType::Day ? config.RotVictoryDayLookupTexture
                                                                      : config.RotVictoryNightLookupTexture);
}

// The callback is copied into the lambda, so it outlives this call. It must not be empty, since
// calling an empty std::function throws. The scheduler's argument is dropped.
void HubGameClient::RegisterTask(Vantle::Routine task, std::function<void()> onComplete) {
    VantleCommon::Scheduler::Instance()->RegisterTask(std::move(task),
                                                      [onComplete](const auto&) { onComplete(); });
}

void HubGameClient::DestroyCompletedGame() {
    // The views go before the match that they show.
    if (GameController::HasInstance())
        GameController::Instance()->QuitToMainMenu(MetaGame::GameExitReason::Completed);
    else
        MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::Completed);
}

// An id that names no hero gives Invalid, so callers have to be ready for it.
GameDatabaseAssetId HubGameClient::DefaultHeroSkin(GameDatabaseAssetId heroAssetId) {
    const auto* hero = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::HeroAsset>(heroAssetId);
    return hero ? hero->GetDefaultSkinAssetId() : GameDatabaseAssetId::Invalid;
}

void HubGameClient::StartNewTurnTimer() {
    if (TimerManager::HasInstance()) TimerManager::Instance()->StartNewTurnTimer();
}

// False when there is no timer manager; otherwise the manager's own answer.
bool HubGameClient::PauseTurnTimer() {
    return TimerManager::HasInstance() && TimerManager::Instance()->PauseTurnTimer();
}

void HubGameClient::ResumeTurnTimer(float delayInSeconds) {
    if (TimerManager::HasInstance()) TimerManager::Instance()->DelayedResumeTurnTimer(delayInSeconds);
}

void HubGameClient::EndTurnTimer() {
    if (TimerManager::HasInstance()) TimerManager::Instance()->EndTurnTimer();
}

// The timers are on unless an active debug config switches them off.
bool HubGameClient::AreAFKTimersEnabled() const {
    const DebugGameConfig* config = DebugGame::ActiveConfig();
    return !config || config->IsAFKTimersEnabled;
}

}  // namespace Veskaran::QuorvelVantle
