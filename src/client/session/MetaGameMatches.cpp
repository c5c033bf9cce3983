// The life of a match: created or loaded, launched, brought to the board, ended and destroyed.

#include <algorithm>
#include <utility>

#include "assets/GameDatabaseLookups.h"
#include "assets/GameDatabaseManager.h"
#include "assets/MatchConfig.h"
#include "assets/RuleAssets.h"
#include "client/session/HostedMatch.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/economy/HubEconomy.h"
#include "client/session/options/GameplayModifierSetup.h"
#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "engine/core/Game.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PlayerSelection.h"
#include "net/session/PlayerSetup.h"
#include "persistence/SavedMatch.h"
#include "services/ranks/PlayerRanking.h"
#include "shell/app/App.h"
#include "shell/app/AppHost.h"
#include "shell/app/Bootstrap.h"
#include "shell/tasks/Scheduler.h"
#include "vantle/core/Failure.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using VantleCommon::App;
using VantleCommon::SavedMatch;

constexpr std::string_view GameExistsWarning = "MetaGame: Attempting to Create _game, but it already exists!";

// Null outside the prologue, and with an error for an act that isn't authored.
const PrologueConfig* SetupPrologueConfig(GameMode gameMode, PrologueAct act) {
    if (gameMode != GameMode::Prologue) return nullptr;
    const PrologueAsset* asset = GetPrologueAsset(act);
    Log::CheckError(LogTag::Game, asset, "The prologue has no act {0}", act);
    return asset ? &asset->Data : nullptr;
}

bool ReadSavedMatch(const SavedMatch& saved, const GameConfig* config) {
    const SavedMatch::Envelope envelope = saved.ReadEnvelope();
    const PrologueConfig* act = SetupPrologueConfig(envelope.GameMode, envelope.Act);
    if ((envelope.GameMode == GameMode::Prologue && !act) || IsMultiplayer(envelope.GameMode)) return false;
    try {
        const Game* game = Game::LoadGame(envelope.GameMode, config, act, saved.ReadEngineHalf());
        if (!game) return false;
        if (Log::CheckError(LogTag::SaveGame, game->LocalPlayer(), "The saved match has no local player"))
            return true;
    } catch (...) {
        Log::Error(LogTag::SaveGame, "{0}", Vantle::FailureText());
    }
    if (Game::HasInstance()) Game::Instance()->ClearAndReset();
    return false;
}

bool AreAllPlayersLoading() {
    return std::ranges::all_of(Game::Instance()->NetworkPlayers(), [](const Player* player) {
        return player->PlayerGameState() == PlayerGameState::PreGameLoading;
    });
}

}  // namespace

// Creating and loading.

std::unique_ptr<HostedMatch> MetaGame::PrepareMatch() {
    _clearedGame.reset();  // its objects would hear the new match's messages
    std::unique_ptr<GameConfig> config = SetupGameConfig(*GameDatabaseManager::Instance());
    return config ? std::make_unique<HostedMatch>(std::move(config)) : nullptr;
}

void MetaGame::CheckNoGameMessageReceivers() const {
    if (const int count = Game::Message::End::Instance().GetNumDelegates(); count > 0 && !GameExists())
        Log::Trace("{0} receivers wait for the end of a match, and there is none", count);
}

bool MetaGame::CreateGame(GameMode gameMode, PrologueAct prologueAct) {
    return CreateGame(gameMode, GameLobbyType::None, Common::NewGuid(), prologueAct);
}

bool MetaGame::CreateGame(GameMode gameMode, GameLobbyType lobbyType, const std::string& gameGuid,
                          PrologueAct prologueAct) {
    if (!Log::CheckWarn(LogTag::None, !GameExists(), GameExistsWarning)) return true;
    const PrologueConfig* act = SetupPrologueConfig(gameMode, prologueAct);
    if (gameMode == GameMode::Prologue && !act) return false;
    _game = PrepareMatch();
    if (!_game) return false;
    Game::Create(gameMode, lobbyType, _game->Config(), act, gameGuid);
    _game->Attend();
    return true;
}

bool MetaGame::LoadSaveGame() { return Load(SavedMatch::OfMatch()); }
bool MetaGame::LoadSavePrologueGame() { return Load(SavedMatch::OfPrologue()); }

bool MetaGame::Load(const SavedMatch& saved) {
    if (!Log::CheckWarn(LogTag::None, !GameExists(), GameExistsWarning)) return true;
    std::unique_ptr<HostedMatch> match = PrepareMatch();
    if (!match) return false;  // the content is at fault, not the save
    if (!ReadSavedMatch(saved, match->Config())) {
        const int build = App::Instance()->Build().Number();
        if (!saved.IsOfLaterGame(build)) saved.PutAsideUnread(build);
        return false;
    }
    _game = std::move(match);
    _game->Attend();
    return true;
}

bool MetaGame::InitSingleplayer(bool loadGame, GameMode gameMode, PrologueAct prologueAct) {
    const bool isPrologue = gameMode == GameMode::Prologue;
    if (isPrologue || !loadGame) DestroyGame(GameExitReason::NotDestroyed);
    // An act whose save can't be read begins afresh.
    if (isPrologue && loadGame)
        prologueAct = std::max(PlayerSaveData::Instance()->GetSavedPrologueAct(), PrologueAct::Act1);
    const bool isContinued = loadGame && (GameExists() || (isPrologue && LoadSavePrologueGame()));
    if (!isContinued && !CreateGame(gameMode, prologueAct)) return false;
    IsValidGame = true;
    IsSinglePlayer = true;

    Game& game = *Game::Instance();
    if (!isContinued) SeatPlayers();
    Player& player = *game.LocalPlayer();
    player.SetName(Multiplayer().GetPlayerName());
    player.PreGameConfig().SetChosenBadge(
        Rewards().FindChosenItem(PlayerSaveData::Instance()->GetPreferredBadgeId()));
    isContinued ? OnContinueGame() : OnCreateGame();

    game.SetLocalPlayerId(player.Info().Id);
    game.NetworkGameEventManager()->SetAuthority(player.Info().Id);
    game.NetworkGameEventManager()->BeginProcessing();
    PlayerSetup().SetPlayerGameState(PlayerGameState::PreGameSetup);
    return true;
}

void MetaGame::SeatPlayers() {
    Game& game = *Game::Instance();
    Player* player =
        game.PlayerManager()->InitLocalPlayer({Multiplayer().GetPlayerName(), PlayerId::Player1, {}});
    game.SeedInstanceIdGeneratorOnLocalPlayerId();
    player->PreGameConfig().SetPreferredCardSkinIndices(
        PlayerSaveData::Instance()->GetPreferredCardSkinIndices());

    GameplayModifierSetupSP& rules = GameplayModifiersSP();
    if (game.GameMode() != GameMode::CustomSingleplayer)
        rules.SetupStartingGameplayModifiers(game.GameMode());
    rules.GameplayModifiersBeginMatch();
    if (!game.IsPrologue()) PlayerSelection().FillInDefaultAIPlayers();
}

void MetaGame::OnCreateGame() {
    RegisterGameEvents();
    Message::CreateGame::Send(LogTag::Game);
}

void MetaGame::OnContinueGame() {
    RegisterGameEvents();
    Message::ContinueGame::Send(LogTag::Game);
}

void MetaGame::RegisterGameEvents() {
    _gameMessageRegister.Add<Game::Message::End>(this, &MetaGame::OnGameEnd);
    Tell(&MetaGameService::RegisterGameEvents);
}

Pump& MetaGame::Pump() const {
    if (!_game) Log::FatalError("There is no match");
    return _game->Pump();
}

// The ways to start.

void MetaGame::StartPrologueGame(PrologueAct prologueAct) {
    if (InitSingleplayer(false, GameMode::Prologue, prologueAct)) LaunchAtOnce();
}

void MetaGame::ContinuePrologueGame() {
    if (InitSingleplayer(true, GameMode::Prologue, PrologueAct::None)) LaunchAtOnce();
}

void MetaGame::LaunchAtOnce() {
    PlayerSetup().SendPlayerReady();
    PlayerSetup().LaunchGame();
}

void MetaGame::StartSingleplayerGame() { StartInFrontend(GameMode::SingleplayerMatch); }
void MetaGame::StartCustomGame() { StartInFrontend(GameMode::CustomSingleplayer); }

void MetaGame::StartInFrontend(GameMode gameMode) {
    ShowPromptPlayAlone([this, gameMode] {
        if (!InitSingleplayer(false, gameMode, PrologueAct::None)) return;
        if (auto* frontend = Vantle::World::Find<FrontendScreen>()) frontend->SingleplayerStartGame();
    });
}

void MetaGame::ContinueSingleplayerGame() {
    if (!GameExists() && !LoadSaveGame()) return;
    InitSingleplayer(true, Game::Instance()->GameMode(), PrologueAct::None);
    if (auto* frontend = Vantle::World::Find<FrontendScreen>()) frontend->SingleplayerContinueGame();
}

void MetaGame::StartQuickMatch(int seed, std::vector<AssetId> heroes) {
    StartRoutine(QuickMatch(seed, std::move(heroes)));
}

// The scene goes first, so that no view of an earlier match meets the new one.
Vantle::Routine MetaGame::QuickMatch(int seed, std::vector<AssetId> heroes) {
    co_await Vantle::Until(
        [] { return !App::LoadedLevelName().empty() && VantleCommon::Bootstrap::HasLoaded(); });
    _gameRoutines.StopAll();
    co_await Vantle::EndOfFrame();
    HeldTransaction::AbandonAll();
    do co_await App::LoadLevelAsync(GameLoadingScene);
    while (App::LoadedLevelName() != GameLoadingScene);
    if (!InitSingleplayer(false, GameMode::SingleplayerMatch, PrologueAct::None)) co_return;

    SetSeed(seed);
    // The first draws hardly tell neighbouring seeds apart.
    for (int draw = 0; draw < 20; ++draw) Random().Next();
    const std::vector<Player*>& players = Game::Instance()->Players();
    for (size_t i = 0; i < std::min(heroes.size(), players.size()); ++i)
        PlayerSelection().ChooseHero(*players[i], heroes[i]);
    PlayerSelection().MakeAISelections();
    PlayerSetup().SendPlayerReady();
}

void MetaGame::StartMultiplayer() {
    if (auto* frontend = Vantle::World::Find<FrontendScreen>()) frontend->MultiplayerShowConnecting();
    if (!Multiplayer().IsMatchmaking()) StartPrivateGame();
}

void MetaGame::StartPrivateGame() {
    DestroyGame(GameExitReason::EnterMultiplayer);
    Multiplayer().ConnectAndCreateRoom();
}

// From the launch to the board.

void MetaGame::HandleLaunchGame() {
    if (auto* frontend = Vantle::World::Find<FrontendScreen>()) return frontend->LaunchGame();
    VantleCommon::AppHost::Instance().SetCursorVisible(false);
    if (App::LoadedLevelName() == Scenes::Splash)
        TransitionToGame();
    else
        App::LoadLevel(GameLoadingScene);
}

void MetaGame::TransitionToGame() {
    if (!GameExists()) return;
    Game& game = *Game::Instance();
    if (game.State() != QuorvelEngine::GameState::PreGame) {
        PlayerSetup().SetPlayerGameState(PlayerGameState::PreGameLoading);
    } else {
        if (game.IsAuthority()) game.BeginSetupGameAsAuthority(Seed());
        _gameRoutines.Start(ReadyUpWhenGameSetupComplete());
    }
    _gameRoutines.Start(TransitionToGameWhenAllPlayersReady());
}

Vantle::Routine MetaGame::ReadyUpWhenGameSetupComplete() {
    co_await Vantle::Until(
        [] { return Game::Instance()->State() == QuorvelEngine::GameState::SetupComplete; });
    PlayerSetup().SetPlayerGameState(PlayerGameState::PreGameLoading);
}

Vantle::Routine MetaGame::TransitionToGameWhenAllPlayersReady() {
    co_await Vantle::Until([] { return AreAllPlayersLoading(); });
    PlayerSetup().SendTransitionFromLoadingToGame();
}

// The match controller resumes the events once everybody has the board.
void MetaGame::HandleTransitionFromLoadingToGame() {
    if (!GameExists()) return;
    Game::Instance()->NetworkGameEventManager()->PauseProcessing();
    App::LoadLevel(Scenes::Board);
}

// The end.

void MetaGame::OnGameEnd() {
    const Player* player = Game::Instance()->LocalPlayer();
    if (Game::Instance()->IsPublicMultiplayer() && App::Instance()->CurrentUser() && player) {
        VantleCommon::UserStatInt(VantleCommon::UserStatKey::TotalActions).Increment(player->ActionCount());
        VantleCommon::UserStatInt(VantleCommon::UserStatKey::TotalTurns).Increment(player->SelfTurnCount());
    }
    if (const InventoryAsset* drop = EndGameDropCurrent()) Rewards().GrantDrop(*drop);
    Rewards().GrantMissingRewards();
    TriggerEndGameStoreOffer();
}

void MetaGame::TriggerEndGameStoreOffer() {
    Rewards().TriggerOffer(EndGameStoreOffer(), [] { FrontendScreen::ShowStoreOfferMessageOnLoad = true; });
}

void MetaGame::EndDecidedMatch() {
    if (GameExists() && Game::Instance()->IsDecided()) Game::Instance()->End();
}

void MetaGame::DestroyGame(GameExitReason reason, NetworkErrorCode code) {
    if (std::exchange(_inDestroyGame, true)) return;
    EndDecidedMatch();
    // A match counts as abandoned when its player leaves it, but not when he loses his line.
    if (reason != GameExitReason::Disconnected) VantleCommon::PlayerRanking::OnEndGameEarly();
    IsValidGame = false;
    OnDestroyGame(reason, code);
    if (GameExists()) DestroyGame();
    Tell(&MetaGameService::DestroyGame);
    IsSinglePlayer = false;
    _inDestroyGame = false;
}

void MetaGame::OnDestroyGame(GameExitReason reason, NetworkErrorCode code) {
    Tell(&MetaGameService::OnDestroyGame);
    _gameMessageRegister.Clear();
    if (GameExists()) Message::DestroyGame::Send(reason, code, LogTag::Game);
}

void MetaGame::DestroyGame() {
    if (!GameExists()) return Log::Warn("MetaSavegame: Attempting to Destroy _game, but it doesn't exist!");
    Message::ClearGame::Send(LogTag::Game);
    _gameRoutines.StopAll();
    if (VantleCommon::Scheduler::HasInstance()) VantleCommon::Scheduler::Instance()->DropTasks();
    _clearedGame = std::move(_game);
    _clearedGame->Clear();
}

}  // namespace Veskaran::QuorvelVantle
