#include "client/match/GameController.h"

#include "client/match/PauseManager.h"
#include "client/session/VantleGameSaveData.h"
#include "client/session/progress/GameStats.h"
#include "common/core/CommandLine.h"
#include "engine/core/Game.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "net/session/PlayerSetup.h"
#include "net/session/states/InGameState.h"
#include "services/users/UserManager.h"
#include "stage/input/Gamepad.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(GameController, OffTurnTimeScaleSpeedUpMultiplier)

// The controller wakes before the views, so that the rules have subscribed first and are asked last.
void GameController::InitSingletonInstance() {
    using Self = GameController;
    if (!Game::HasInstance()) return;
    Game& game = *Game::Instance();
    _messageRegister.Add<MetaGame::Message::ClearGame>(this, &Self::OnClearGame);
    _messageRegister.Add<TurnManager::Message::CurrentTurnTakerChanged>(this, &Self::UpdateTimeScale);
    _messageRegister.Add<TurnManager::Message::TurnTakerChangeTurnState>(this, &Self::UpdateTimeScale);
    if (game.IsMultiplayer()) {
        MultiplayerController::Events::DisconnectingWithError.Add(this, &Self::OnDisconnect);
        MultiplayerController::Events::KickedFromRoom.Add(this, &Self::OnKickedFromRoom);
        InGameState::Events::PlayerLeft.Add(this, &Self::OnPlayerLeftDuringLoad);
    }
    Vantle::Gamepads::Detached.Add(this, &Self::OnGamepadDetached);
    if (Common::CommandLine::HasCommandLineArg("-journal"))
        game.NetworkGameEventManager()->SetEnableJournal(true);
    game.InitGameplayMessageRegisters();
    StartPlayerSession(game);
}

void GameController::StartPlayerSession(const Game& game) {
    using Presence = VantleCommon::User::RichPresenceState;
    VantleCommon::UserManager& users = VantleCommon::UserManager::Current();
    users.SetRichPresence(game.IsMultiplayer() ? Presence::Multiplayer : Presence::Singleplayer);
    users.EventCurrentUserChanged.Add(this, &GameController::OnCurrentUserChanged);
    users.EventCurrentControllerDisconnected.Add(this, &GameController::OnCurrentControllerDisconnected);
    _messageRegister.Add<PauseManager::Message::Pause>(this, &GameController::OnPause);
    _gameStats = MetaGame::Instance()->Service<GameStats>();
    if (_gameStats) _gameStats->PlayerSessionStart();
}

void GameController::OnPause(bool paused) {
    if (_gameStats) paused ? _gameStats->PlayerSessionPause() : _gameStats->PlayerSessionResume();
}

// By now all views are awake.
void GameController::OnStart() {
    if (!Game::HasInstance()) return;
    const Game& game = *Game::Instance();
    MetaGame::Instance()->PlayerSetup().ReachBoard();
    if (game.State() != QuorvelEngine::GameState::SetupComplete) VantleGameSaveData::LoadSaveGame();
    StartRoutine(StartGameWhenAllPlayersReady());
}

void GameController::DestroySingletonInstance() {
    if (_gameStats) _gameStats->PlayerSessionEnd();
    _messageRegister.Clear();
    GameplayTime::SetScale(1);
}

void GameController::OnClearGame() {
    StopAllRoutines();
    _messageRegister.Clear();
}

Vantle::Routine GameController::StartGameWhenAllPlayersReady() {
    co_await Vantle::NextFrame();
    Game& game = *Game::Instance();
    co_await Vantle::Until([] { return MetaGame::Instance()->PlayerSetup().IsEverybodyAtBoard(); });

    _playGameState = dynamic_cast<RootGameState*>(GameState::CreateGameState("PlayGameState"));
    if (_playGameState) _states.PushGameState(*_playGameState);
    MetaGame::Instance()->PlayerSetup().SetPlayerGameState(PlayerGameState::Play);
    // Each other player gets a frame to say the same, and no more: nobody waits for a slow line.
    for (const Player* player : game.NetworkPlayers())
        if (player->PlayerGameState() != PlayerGameState::Play) co_await Vantle::NextFrame();

    _isLoading = false;
    const bool isFresh = game.State() == QuorvelEngine::GameState::SetupComplete;
    // Events that faster devices have sent since their start come after the own start.
    if (isFresh && !game.IsPrologue()) game.Start();
    game.NetworkGameEventManager()->ResumeProcessing();
    if (!isFresh)
        game.Continue();
    else if (game.IsPrologue())
        game.StartPrologue();
}

// A match without its connection stands still, but not by a fault of its own.
void GameController::OnUpdate() {
    const Game* game = Game::Instance();
    if (!_isDisconnected && game && game->IsMultiplayer() && game->State() == QuorvelEngine::GameState::Play)
        game->NetworkGameEventManager()->DetectNMA();
}

RootGameState* GameController::PlayGameState() const { return _playGameState; }

bool GameController::ShouldAllowWorldToolTips() const {
    if (const GameState* modal = _states.ModalGameState()) return modal->Modes().AllowWorldToolTips;
    return _states.Top() && _states.Top()->Modes().AllowWorldToolTips;
}

void GameController::GiveMoment(float seconds) {
    _momentEnd = std::max(_momentEnd, Time::ScaledTime() + seconds);
}

// Online, nobody waits for what another is reading.
bool GameController::IsInMoment() const {
    return Game::HasInstance() && Game::Instance()->IsSingleplayer() &&
           (Moments.IsHeld() || Time::ScaledTime() < _momentEnd);
}

void GameController::SetOffTurnGameplayTimeScale(float scale) {
    _offTurnGameplayTimeScale = scale;
    UpdateTimeScale();
}

bool GameController::OffTurnGameplayTimeScaleSpedUp() const {
    return _offTurnGameplayTimeScale == OffTurnTimeScaleSpeedUpMultiplier;
}

void GameController::ToggleOffTurnGameplayTimeScaleSpeedup() {
    SetOffTurnGameplayTimeScale(_offTurnGameplayTimeScale == 1 ? OffTurnTimeScaleSpeedUpMultiplier : 1);
}

void GameController::UpdateTimeScale() {
    const Game* game = Game::Instance();
    if (!game || !game->IsSingleplayer()) return;
    const bool isWatched = game->LocalPlayer()->TurnState() != TurnState::OffTurn ||
                           (game->King() && (game->King()->TurnState() != TurnState::OffTurn ||
                                             game->King()->CreatureStats()->IsDead()));
    GameplayTime::SetScale(isWatched ? 1 : _offTurnGameplayTimeScale);
}

}  // namespace Veskaran::QuorvelVantle
