/*
 * Owns the current match and carries it from creation to clearing. Create installs a new Game as
 * the current one, then registers its event handlers and initialises its managers. Step alternates
 * network events with routines while the match runs. ClearAndReset stops that activity, resets
 * managers and hands the match to the caller. Code elsewhere reaches the match through Instance,
 * which gives null when there is none.
 */
#include "engine/core/Game.h"

#include "common/logging/Log.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// The owner of the match. Instance hands out bare pointers, which must not be used once the match
// is destroyed.
std::unique_ptr<Game> currentGame;

}  // namespace

void SetActiveGameFlow(std::shared_ptr<IGameFlowTransaction> transaction) {
    Game* game = Game::Instance();
    if (!game) return;
    // The start of a turn stays open until its encounter is over, except on the authority.
    const auto& existing = game->ActiveGameFlowTransaction();
    // Only an open PlayerStartTurn flow may be replaced silently. Another kind is logged, but the
    // new flow still takes its place.
    if (existing && existing->Type() != GameFlowTransactionType::PlayerStartTurn)
        Log::Warn("Second GameFlowTransaction ({0}) created before first aborted or finished, existing: {1}",
                  transaction->Type(), existing->Type());
    // KeepFlow has to come before the move below, which leaves this local pointer empty.
    game->TileEncounterManager()->KeepFlow(transaction);
    game->SetActiveGameFlowTransaction(std::move(transaction));
}

void ClearActiveGameFlow() {
    if (Game* game = Game::Instance()) game->SetActiveGameFlowTransaction(nullptr);
}

// Runs Game() first, so the managers that BaseGame makes exist already. The nine made here live in
// the object region, which owns them, and the members are plain pointers into it.
Game::Game(QuorvelEngine::GameMode gameMode, GameLobbyType lobbyType) : Game() {
    _gameMode = gameMode;
    _lobbyType = lobbyType;
    _turnManager = _objects.New<QuorvelEngine::TurnManager>();
    _playerManager = _objects.New<QuorvelEngine::PlayerManager>();
    _creatureManager = _objects.New<QuorvelEngine::CreatureManager>();
    _tileManager = _objects.New<QuorvelEngine::TileManager>();
    _deckManager = _objects.New<QuorvelEngine::DeckManager>();
    _questManager = _objects.New<QuorvelEngine::QuestManager>();
    _kingsDecManager = _objects.New<KingsDeclarationManager>();
    _npcManager = _objects.New<QuorvelEngine::NPCManager>();
    _networkGameEventManager = _objects.New<QuorvelEngine::NetworkGameEventManager>();
}

Game* Game::Instance() { return currentGame.get(); }
BaseGame* BaseGame::Instance() { return currentGame.get(); }

// The assignment destroys a match that was still held. The new pointer is stored before the old
// match is deleted, so Instance gives the new one during that destruction.
void Game::SetInstance(std::unique_ptr<Game> game) { currentGame = std::move(game); }

Game* Game::Create(QuorvelEngine::GameMode gameMode, GameLobbyType lobbyType, const GameConfig* gameConfig,
                   const QuorvelEngine::PrologueConfig* prologueConfig, const std::string& gameGuid) {
    // The match becomes current before Initialize runs, so code called from there can already find
    // it through Instance.
    SetInstance(std::unique_ptr<Game>(new Game(gameMode, lobbyType)));
    Game* game = Instance();
    game->_gameId = gameGuid;
    game->Initialize(gameConfig, prologueConfig);
    // Sent last, so that listeners meet a match whose managers are initialised.
    Message::Create::Send(LogTag::Game);
    return game;
}

// A prologue config passed for another mode is ignored, and PrologueConfig() stays null. In the
// prologue it also bars the explore outcomes that it lists.
void Game::Initialize(const GameConfig* gameConfig, const QuorvelEngine::PrologueConfig* prologueConfig) {
    _config = gameConfig;
    RegisterEventHandlers();
    InitManagers();
    if (!IsPrologue() || !prologueConfig) return;
    _prologueConfig = prologueConfig;
    _exploreManager->SetDisallowedOutcomes(prologueConfig->DisallowedExploreOutcomes);
}

// Ties the network events to this object's handlers, before the managers are initialised.
void Game::RegisterEventHandlers() {
    using namespace NetworkGameEvents;
    CompleteGameSetup::RegisterCallback(this, &Game::OnCompleteGameSetup);
    BeginSetupGame::RegisterCallback(this, &Game::OnBeginSetupGame);
    SetupGame::RegisterCallback(this, &Game::OnSetupGame);
    StartGame::RegisterCallback(this, &Game::OnStartGame);
    ContinueGame::RegisterCallback(this, &Game::OnContinueGame);
    StartRound::RegisterCallback(this, &Game::OnStartRound);
    RequestSave::RegisterCallback(this, &Game::OnRequestSave);
    ChangePhaseBegin::RegisterCallback(this, &Game::OnChangePhaseBegin);
    ChangePhaseComplete::RegisterCallback(this, &Game::OnChangePhaseComplete);
    StartNewPhase::RegisterCallback(this, &Game::OnStartNewPhase);
    SpawnNightSpiritStone::RegisterCallback(this, &Game::OnSpawnNightSpiritStone);
    SpawnSpiritStone::RegisterCallback(this, &Game::OnSpawnSpiritStone);
    QuickRollDice::RegisterCallback(this, &Game::OnQuickRollDice);
    LaunchDice::RegisterCallback(this, &Game::OnLaunchDice);
    LaunchExplodeDice::RegisterCallback(this, &Game::OnLaunchExplodeDice);
    ResolveDie::RegisterCallback(this, &Game::OnResolveDie);
}

// The order matters: each manager may use those before it.
void Game::InitManagers() {
    // The map comes first because the creature manager's size is read from its grid below: 50
    // hexes would give 52.
    _mapManager->Init({_config->NumXTiles, _config->NumYTiles}, _config->TileConfigList,
                      _config->QuadrantPosListDictionary, _config->PosAngleDictionary);
    _turnManager->Init();
    _playerManager->Init();
    // The King's tile and one place off the board.
    _creatureManager->Init(_mapManager->HexGrid()->NumHexes() + 2);
    _combat->Init();
    _deckManager->Init();
    _questManager->Init();
    _exploreManager->Init(_config->ExploreTableList, _config->ExploreOutcomeInfoList);
    _npcManager->Init();
    _kingsDecManager->Init(_config->KingsDeclarationList, _config->KingMaxTier);
    _tileEncounterManager->Init();
}

// Initialize doesn't call this, so it needs a call of its own. The handlers added to
// _messageRegister stay until ClearAndReset clears it.
void Game::InitGameplayMessageRegisters() {
    _messageRegister.Add<QuorvelEngine::TurnManager::Message::TurnTakerEndTurn>(this,
                                                                                &Game::OnTurnTakerEndTurn);
    _messageRegister.Add<Creature::Message::PreDeathBegin>(this, &Game::CheckGameOver);
    _playerManager->InitGameplayMessageRegisters();
}

// Must be called on the current match, since it gives currentGame away. Routines and message
// handlers stop before the managers are reset, so neither can run against managers that are half
// cleared.
std::unique_ptr<Game> Game::ClearAndReset() {
    // A match that hasn't reached End is reported as ended early. The check precedes the rest, so
    // listeners still find the managers as they were.
    if (_state != GameState::End) Message::EndEarly::Send(LogTag::Game);
    EndLife();
    _routines.StopAll();
    _messageRegister.Clear();
    _activeGameplayModifiers.Clear();

    _deckManager->Reset();
    _questManager->Reset();
    _kingsDecManager->Reset();
    _npcManager->Reset();
    _networkGameEventManager->Reset();
    _turnManager->Reset();
    _combat->Reset();
    _tileManager->Reset();
    _playerManager->Reset();
    _playerPrestigeRanking.clear();
    _creatureManager->Reset();
    // Instance gives null from here on. The caller now owns this object, and dropping the result
    // destroys it.
    return std::move(currentGame);
}

// Events that have become ready come before the routines, as they would had they only just arrived.
void Game::Step() {
    _networkGameEventManager->ProcessDeferredEvents();
    _routines.Step();
    // The second pass handles events that became ready while the routines ran, so they needn't
    // wait for the next step.
    _networkGameEventManager->ProcessDeferredEvents();
}

// Gives each peer its own series of ids. Player2 starts at 2 + 5 = 7 and goes on with 12 and 17,
// while the synchronised ids run 10, 15, 20 on every peer. Seats 1 to 4 leave remainders 1 to 4 by
// 5 and the synchronised ids leave 0, so the series never meet. This holds only while the
// increment is greater than the number of seats and the local seat is known.
void Game::SeedInstanceIdGeneratorOnLocalPlayerId() {
    const Player* localPlayer = LocalPlayer();
    // Before the local player object exists, the stored seat id stands in for it.
    const PlayerId seat = localPlayer ? localPlayer->Info().Id : _localPlayerId;
    _genInstanceId = int(seat) + InstanceIdIncrement;
    _genSyncInstanceId = 2 * InstanceIdIncrement;
}

}  // namespace Veskaran::QuorvelEngine
