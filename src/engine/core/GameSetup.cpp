// How a match comes to be, the same way on every peer: each step is a synchronised event, and the set-up goes
// on when it has been processed. Board, decks, declarations, turns and castles follow from the seed, so
// nobody can make them up.

#include "common/logging/Log.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameClient.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Modulus for going round the quadrants in SetupPlayers, so a new quadrant has to come before
// Count in the enum.
constexpr int QuadrantCount = int(Quadrant::Count);

// Where a seat starts and when it acts.
struct SeatPlan {
    Quadrant HomeQuadrant;
    int TurnPriority;
    Pos StartPos = Pos::InvalidPos;  // none stands for the clan castle
};

// Without a prologue the seat keeps the quadrant handed in and acts in seat order. In a prologue
// both look-ups go by the chosen hero, so ChooseHero must have run for the player before. A
// look-up that finds nothing leaves the default values in place.
SeatPlan PlanSeat(const Player& player, Quadrant quadrant, int seatIndex, const PrologueConfig* prologue) {
    SeatPlan plan{quadrant, seatIndex};
    if (!prologue) return plan;
    const GameDatabaseAssetId heroAssetId = player.PreGameConfig().ChosenHeroAssetId();
    if (const ProloguePlayerSetup* setup = prologue->GetPlayerSetup(heroAssetId)) {
        plan.HomeQuadrant = setup->StartingQuadrant;
        plan.TurnPriority = setup->TurnPriority;
    }
    if (const PrologueCreatureSetup* setup = prologue->GetCreatureSetup(heroAssetId))
        plan.StartPos = setup->StartingPos;
    return plan;
}

// The skin is set with the hero, because a skin preferred earlier may belong to another one.
void ChooseHero(PreGameConfig& config, GameDatabaseAssetId heroAssetId) {
    config.SetChosenHeroAssetId(heroAssetId);
    config.SetPreferredHeroSkinAssetId(GameClient::Instance()->DefaultHeroSkin(heroAssetId));
}

// Sends an event that the saved match was already processing, or never had: it goes on from the same random
// numbers.
template <class Event>
void SendWithoutDraw(Game& game) {
    // The generator is copied before the send and put back after it, so whatever the send draws
    // leaves no trace. Processing is paused meanwhile, so that the event isn't handled before its
    // SyncRandom is zero and the generator is restored.
    const Random savedRandom = game.SyncRandom();
    game.NetworkGameEventManager()->PauseProcessing();
    Event::SyncRecover()->SyncRandom = 0;
    game.SyncRandom() = savedRandom;
    game.NetworkGameEventManager()->ResumeProcessing();
}

}  // namespace

// A seed of 0 asks for a random one. The seed is picked here once and travels with the event, so
// that no peer picks its own.
void Game::BeginSetupGameAsAuthority(int gameSeed) {
    if (gameSeed == 0) gameSeed = Random().Seed();
    NetworkGameEvents::BeginSetupGame::SendPeer(gameSeed);
}

// Set-up may start only from PreGame and with no routine running. A second event is logged and
// dropped, since a second run would seed the generators again in the middle of the first.
void Game::OnBeginSetupGame(int gameSeed) {
    if (_state == GameState::PreGame && _routines.IsIdle())
        StartRoutine(Setup(gameSeed));
    else
        Log::Warn(LogTag::Game, "The match is being set up already");
}

// Runs as a routine that waits at each co_await until the event has been processed. The steps
// depend on that: the decks are filled and the King exists only after the events before them. The
// order of the draws from _syncRandom is part of the result as well, so moving a step changes what
// later steps draw.
Vantle::Routine Game::Setup(int gameSeed) {
    _seed = gameSeed;
    // Both generators start from the same seed but advance separately, so draws from one don't
    // shift the other.
    _gameplayRandom.Reinitialise(gameSeed);
    _syncRandom.Reinitialise(gameSeed);

    Quadrant startingQuadrant = Quadrant::Southeast;
    std::vector<TileInfo> tiles;
    if (_prologueConfig) {
        // Must come before SetupPlayers, since it adds the computer players and chooses the heroes
        // by which PlanSeat looks up its plans.
        startingQuadrant = SetupPrologueSeats();
        tiles = PrologueTiles();
    } else {
        // Drawn from the synchronised generator, so that each peer begins with the same quadrant.
        startingQuadrant = Quadrant(_syncRandom.Next(0, QuadrantCount));
        tiles = _mapManager->GenerateTiles();
    }
    // OnSetupGame fills the decks as it handles this event, so they can be read only after the
    // wait.
    co_await NetworkGameEvents::SetupGame::SyncExact(tiles);

    // The list is copied, so the loop doesn't depend on the manager's own container across the
    // waits.
    const std::vector<Deck*> decks = _deckManager->AllDecks();
    for (const Deck* deck : decks) {
        const Deck::PileOrder cards = deck->GetDeckNetworkInfo();
        const Deck::PileOrder excluded = deck->GetExcludedCardNetworkInfo();
        co_await NetworkGameEvents::SetupDeck::SyncExact(deck->DeckPlayerId(), deck->CardType(), cards,
                                                         excluded, false);
    }

    // Picks the declarations for the tiers at once. The loop below only reads the picks and sends
    // them, one event for each tier.
    _kingsDecManager->PreselectKingsDecs();
    for (int tier = 0; tier < _kingsDecManager->KingsDecTierCount(); ++tier) {
        const std::vector<GameDatabaseAssetId> declarations =
            _kingsDecManager->GetPreselectedDeclarationAssetIdArray(tier);
        co_await NetworkGameEvents::SetupKingsDecTier::SyncExact(tier, declarations);
    }

    // The shuffle fixes the order of the seats for the whole match.
    if (IsMultiplayer()) _syncRandom.Shuffle(_playerManager->Players());
    co_await SetupPlayers(startingQuadrant);

    // Awaited because PlaceFirstCreaturesAndCards calls King() to place the perils.
    co_await _npcManager->SpawnKing();
    if (_prologueConfig)
        PlacePrologueCreatures();
    else
        PlaceFirstCreaturesAndCards();
    // Sent last: OnCompleteGameSetup moves the state to SetupComplete, which must not happen while
    // pieces are still being placed.
    co_await NetworkGameEvents::CompleteGameSetup::Sync();
}

// Gives out home quadrants by going round from the starting one. If there are four quadrants and
// the start has the value 3, the seats get 3, 0, 1 and 2. A prologue set-up can move a seat
// elsewhere, and the round then goes on from that seat's quadrant.
Vantle::Routine Game::SetupPlayers(Quadrant startingQuadrant) {
    Quadrant quadrant = startingQuadrant;
    // A copy, so that the loop keeps its order and its pointers' places while the routine is
    // suspended.
    const std::vector<Player*> players = _playerManager->Players();
    for (int i = 0; i < int(players.size()); ++i) {
        const Player* player = players[size_t(i)];
        const PlayerId seat = player->Info().Id;
        SeatPlan plan = PlanSeat(*player, quadrant, i, _prologueConfig);
        quadrant = Quadrant((int(plan.HomeQuadrant) + 1) % QuadrantCount);
        const Pos clanCastlePos = _mapManager->GetClanCastlePos(plan.HomeQuadrant);
        const Pos palaceQuestPos = _mapManager->GetPalaceQuestPos(plan.HomeQuadrant);
        // The castle depends on the final home quadrant, so the fallback is filled in here and not
        // in PlanSeat.
        if (plan.StartPos == Pos::InvalidPos) plan.StartPos = clanCastlePos;

        co_await NetworkGameEvents::SetPlayerTurnPriority::SyncExact(seat, plan.TurnPriority);
        co_await NetworkGameEvents::SetupPlayer::SyncExact(seat, player->PreGameConfig());
        // Generated between the awaited events, at the same point on each peer, so that the hero
        // gets the same id everywhere.
        const InstanceId heroInstanceId = GenerateSyncInstanceId();
        co_await NetworkGameEvents::SetupPlayerHero::SyncExact(seat, heroInstanceId, clanCastlePos,
                                                               plan.StartPos, palaceQuestPos);
        if (DeckBuilderEnabled()) {
            // The shuffle works on a local copy, so the order in the player's own configuration
            // stays as chosen.
            std::vector<GameDatabaseAssetId> cards = player->PreGameConfig().ChosenCards();
            _syncRandom.Shuffle(cards);
            co_await NetworkGameEvents::SetupPlayerDeck::Sync(seat, cards);
        }
    }
}

// Returns the local player's quadrant, or Southeast if the prologue has no set-up for them.
// SetupPlayers starts its round there.
Quadrant Game::SetupPrologueSeats() {
    // One prologue setting governs both kinds of burning, and it is inverted: skipping means both
    // are disabled.
    CombatCardBurningEnabled = !_prologueConfig->SkipCardBurning;
    PerilCardBurningEnabled = !_prologueConfig->SkipCardBurning;

    Quadrant startingQuadrant = Quadrant::Southeast;
    if (const ProloguePlayerSetup* localSetup = _prologueConfig->GetLocalPlayerSetup()) {
        startingQuadrant = localSetup->StartingQuadrant;
        if (Player* localPlayer = LocalPlayer())
            ChooseHero(localPlayer->PreGameConfig(), localSetup->HeroAssetId);
    }
    for (const ProloguePlayerSetup& setup : _prologueConfig->PlayerSetups) {
        // Only active computer players are seated here. The local player's set-up was handled
        // above.
        if (setup.PlayerType != PlayerType::AI || !setup.Activate) continue;
        const PlayerId seat = _playerManager->FirstFreeSeat();
        // With no seat left, the remaining set-ups are passed over.
        if (seat == PlayerId::Invalid) break;
        AIPlayer* player = _playerManager->InitAIPlayer(seat);
        ChooseHero(player->PreGameConfig(), setup.HeroAssetId);
        player->SetAILevel(setup.AILevel);
    }
    return startingQuadrant;
}

// The result is indexed by the grid's own index, not by the order of the presets. Slots without a
// preset keep a default TileInfo.
std::vector<TileInfo> Game::PrologueTiles() {
    const HexGrid* grid = _mapManager->HexGrid();
    std::vector<TileInfo> tiles(size_t(grid->NumHexes() + 1));
    for (const TileInfo& preset : _prologueConfig->PresetTileInfoArray) {
        const int index = grid->PosToIndex(preset.Pos);
        // Positions that the grid doesn't know are skipped before an id is generated. Three
        // presets with one off the grid use up two ids.
        if (index < 0) continue;
        tiles[size_t(index)] = preset;
        // Set after the copy, which would otherwise overwrite it with the id in the preset.
        tiles[size_t(index)].InstanceId = GenerateSyncInstanceId();
    }
    return tiles;
}

// The guards come first because their positions are handed on to the placing of the start perils.
void Game::PlaceFirstCreaturesAndCards() {
    const std::vector<Pos> guards = _npcManager->SpawnInitialKingsGuards();
    DealFirstHands();
    King()->PlaceStartPerils(guards);
    King()->PlacePalacePerilsSync();
}

// Draw takes precedence if both options are on, and Rotating is used if neither is.
void Game::DealFirstHands() {
    DealCardsMethod method = DealCardsMethod::Rotating;
    if (DrawFirstHandEnabled())
        method = DealCardsMethod::Draw;
    else if (TrueRandomFirstHandEnabled())
        method = DealCardsMethod::TrueRandom;
    for (Player* player : Players()) {
        // Drawing is enabled before the deal, for each player in turn.
        player->SetCardDrawEnabled(true);
        _deckManager->DealStartCards(player, method);
    }
}

void Game::PlacePrologueCreatures() {
    if (_prologueConfig->SpawnInitialKingsGuards) _npcManager->SpawnInitialKingsGuards();
    // Spawns only the entries with the guard's asset id. Heroes are left out because PlanSeat has
    // already given them their starting position.
    for (const PrologueCreatureSetup& setup : _prologueConfig->CreatureSetups)
        if (!setup.IsHero && setup.NPCId == _config->KingsGuardCreatureConfig->AssetId)
            NetworkGameEvents::SpawnKingsGuard::SyncExact(GenerateSyncInstanceId(), setup.StartingPos,
                                                          setup.KingsGuardStartingPatrolType, 0, false);
    for (Player* player : Players()) player->SetCardDrawEnabled(_prologueConfig->CardDrawEnabled);
}

// The tiles must be laid before the NPC manager reads them and before the settlements are counted.
// Tiles and decks both take _syncRandom, so their order matters too.
void Game::OnSetupGame(const std::vector<TileInfo>& tiles) {
    _turnManager->Setup();
    _tileManager->SetupTiles(tiles, _seed, _syncRandom);
    _npcManager->Setup();
    _npcManager->CalculateInfoFromTileManager();
    if (_prologueConfig) {
        _npcManager->SetWorldKingsGuardCount(_prologueConfig->StartWorldKingsGuardCount);
        _npcManager->SetPalaceKingsGuardCount(_prologueConfig->StartPalaceKingsGuardCount);
        _npcManager->SetBanesPerNight(_prologueConfig->StartBanesPerNight);
        // Passed on twice: it selects the full card list over the prologue's own, and tells the
        // deck manager which of the two it was.
        const bool allowAllCards = _prologueConfig->AllowAllCards;
        _deckManager->Setup(allowAllCards ? _config->CardList : _prologueConfig->CardList, allowAllCards,
                            _syncRandom);
    } else {
        // One guard for every two settlements, rounded down: seven settlements give three guards.
        _npcManager->SetWorldKingsGuardCount(int(_tileManager->TilesByType(TileType::Settlement).size()) / 2);
        _deckManager->Setup(_config->CardList, true, _syncRandom);
        _npcManager->SetPalaceKingsGuardCount(1);
    }
}

// The state changes last, once quests and players are ready.
void Game::OnCompleteGameSetup() {
    _questManager->SetupQuestData(_config->QuestList);
    _questManager->GenerateInitialRumours();
    _playerManager->CompleteSetup();
    _state = GameState::SetupComplete;
}

// Play is set before the event goes out, so its handlers already find the match running.
void Game::Start() {
    _state = GameState::Play;
    _playerManager->SetupInitialPlayerPrestigePositions();
    NetworkGameEvents::StartGame::SyncRecover();
}

void Game::OnStartGame(TransactionPtr transaction) {
    // Added before the message is sent, because a receiver may complete the transaction straight
    // away. Completion starts the first phase change, and with it the chain in SendNextStep.
    transaction->InsertCompleteAction([] { NetworkGameEvents::ChangePhaseBegin::SyncRecover(); });
    Message::Start::Send(transaction, LogTag::Game);
    CompleteUnlessAccepted(transaction);
}

// The act's script drives the turns from here.
void Game::StartPrologue() {
    if (!_prologueConfig) return;
    _state = GameState::Play;
    // Positions are set up only if this act has a prestige race, whereas Start does it for every
    // match.
    if (_prologueConfig->StartPrestigeRace) _playerManager->SetupInitialPlayerPrestigePositions();
    Message::StartPrologue::Send(_prologueConfig->PrologueAct, LogTag::Gameplay);
}

// The board stays for the act's last words.
void Game::EndPrologue() {
    if (!_prologueConfig) return;
    // End() returns at once when it finds this state, so it records no results after a prologue.
    _state = GameState::End;
    Message::EndPrologue::Send(_prologueConfig->PrologueAct, LogTag::Gameplay);
}

// Finds the step at which the saved match stopped and sends it again. The tests run from the
// widest step to the narrowest: phase, round, turn, then the action within a turn. The first that
// fits wins, so a pending phase change goes ahead of whatever the current player was doing.
void Game::Continue() {
    SendWithoutDraw<NetworkGameEvents::ContinueGame>(*this);
    ITurnTaker* current = _turnManager->Current();
    // Without a current turn taker the state counts as OffTurn, so current is used below only
    // where it isn't null.
    const TurnState turnState = current ? current->TurnState() : TurnState::OffTurn;
    if (_turnManager->PhaseChangeRequired())
        NetworkGameEvents::ChangePhaseBegin::SyncRecover();
    else if (_gameplayState == QuorvelEngine::GameplayState::StartingRound)
        SendWithoutDraw<NetworkGameEvents::StartRound>(*this);
    else if (turnState == TurnState::PreparingTurn ||
             _gameplayState == QuorvelEngine::GameplayState::ActivatingTurnTaker)
        NetworkGameEvents::StartTurn::SyncRecover();
    else if (turnState == TurnState::StartingTurn)
        current->StartTurn(GameFlowTransaction::Create(GameFlowTransactionType::PlayerStartTurn));
    else if (IsAuthority())
        NetworkGameEvents::PrepareToTakeAction::SendAsAuthority(true);
}

// Adds no completion action: Continue sends the next step itself.
void Game::OnContinueGame(TransactionPtr transaction) {
    Message::Continue::Send(transaction);
    CompleteUnlessAccepted(transaction);
}

}  // namespace Veskaran::QuorvelEngine
