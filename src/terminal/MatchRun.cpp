/*
 * Plays one match to its result, alone or as one of several processes on a network. The
 * constructor creates the process's single Game, seats the players and picks their heroes; Play
 * sets up and starts the match and repeats RunFrame until it ends, stands still or reaches the
 * event limit. The game answers through messages, and the events counted there drive saving,
 * digests and the limit. As the Game is shared, one run must be gone before the next begins.
 */
#include "terminal/MatchRun.h"

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/MatchConfig.h"
#include "common/core/Random.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "engine/ai/AIPlayer.h"
#include "engine/core/ComparedState.h"
#include "engine/core/Game.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "terminal/peers/PeerSession.h"
#include "terminal/peers/SlowScreen.h"

namespace Veskaran::QuorvelEngine {
namespace {

GameDatabaseAssetId PickItem(const GameDatabase& database, LoadoutItemType type, GameDatabaseAssetId clan,
                             Random& random) {
    std::vector<GameDatabaseAssetId> items;
    // The order of this list counts: the same seed picks the same item only from the same list.
    for (const LoadoutItemAsset* item : database.GetAssets<LoadoutItemAsset>())
        if (item->Data.Type == type && item->Data.IsAvailableToClan(clan)) items.push_back(item->AssetId());
    return random.Pick(items);
}

}  // namespace

MatchRun::MatchRun(const GameDatabase& database, const GameConfig& config, const MatchSetup& setup)
    : _config(config), _setup(setup) {
    if (!setup.DigestFile.empty()) {
        _digests.open(setup.DigestFile);
        // The match goes on, and OnFinishedEvent writes only to an open file.
        if (!_digests) Log::Error("The digests can't be written to {0}", setup.DigestFile);
    }
    const GameMode mode = setup.Network ? GameMode::PrivateMultiplayer : GameMode::SingleplayerMatch;
    Game* game = Game::Create(mode, GameLobbyType::None, &config, nullptr, std::to_string(setup.Seed));
    SetupDefaultGameplayModifiers(database, *game);
    Attend();
    // Registered before BeginProcessing, so that no event goes uncounted.
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &MatchRun::OnFinishedEvent);
    _messages.Add<NetworkGameEventManager::Message::RefusedEvent>(this, &MatchRun::OnRefusedEvent);
    _messages.Add<TurnManager::Message::ActivateNewTurnTaker>(this, &MatchRun::OnActivateNewTurnTaker);
    _messages.Add<Game::Message::StartRound>(this, &MatchRun::SaveIfDue);

    game->SetLocalPlayerId(LocalSeat());
    game->SeedInstanceIdGeneratorOnLocalPlayerId();
    AddPlayers();
    // Needs the players from the line above, whose choices it fills in.
    ChooseHeroes(database);
    BeginProcessing();
}

MatchRun::~MatchRun() {
    // Comes first, so that nothing during the teardown calls back into this half-gone run.
    _messages.Clear();
    HeldTransaction::AbandonAll();
    // What works on the game goes before the game is reset.
    _screen.reset();
    _answers.reset();
    _presenter.reset();
    if (Game::HasInstance()) Game::Instance()->ClearAndReset();
}

// Without people, too, the process speaks for a seat: somebody has to be the authority.
PlayerId MatchRun::LocalSeat() const { return _setup.Network ? _setup.Network->Seat() : PlayerId::Player1; }

// Both share the pump, whose work Move takes one piece at a time. SaveAndLoad calls this again for
// the loaded game.
void MatchRun::Attend() {
    _presenter = std::make_unique<MatchPresenter>(_pump);
    _answers = std::make_unique<LocalPlayerAnswers>(_pump, &LocalPlayerAnswers::Wander);
}

void MatchRun::AddPlayers() {
    PlayerManager* players = Game::Instance()->PlayerManager();
    for (int number = 1; number <= _setup.Players; ++number) {
        const auto seat = PlayerId(number);
        const auto networkId =
            _setup.Network ? _setup.Network->NetworkIdOf(seat) : VantleCommon::NetworkPlayerId::Invalid;
        const PlayerConfig config{NameOf(seat), seat, networkId, seat};
        // A seat that no process speaks for goes to the computer; without a network that is every
        // seat, the local one included.
        if (!_setup.Network || !Common::Contains(_setup.Network->Seats(), seat))
            players->InitAIPlayer(seat, seat == _setup.PlanningSeat || Game::Instance()->NewAIEnabled());
        else if (seat == LocalSeat())
            players->InitLocalPlayer(config);
        else
            players->InitRemotePlayer(config);
    }
}

void MatchRun::BeginProcessing() {
    Game* game = Game::Instance();
    // Set again here because SaveAndLoad comes this way with a new Game.
    game->SetLocalPlayerId(LocalSeat());
    game->NetworkGameEventManager()->SetNetwork(_setup.Network ? _setup.Network->Network() : nullptr);
    // The same seat in every process. Without a network it is also the local seat, so the process
    // is its own authority.
    game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    game->NetworkGameEventManager()->BeginProcessing();
}

void MatchRun::ChooseHeroes(const GameDatabase& database) {
    // Seeded from the setup alone, so peers with the same setup draw the same heroes and items.
    // Changing the number or order of draws changes what every seed plays.
    Random random(_setup.Seed);
    // The first draws hardly tell neighbouring seeds apart.
    for (int draw = 0; draw < 20; ++draw) random.Next();
    std::vector<HeroAsset*> heroes = database.GetAssets<HeroAsset>();
    random.Shuffle(heroes);
    // The shuffled list deals each entry once; seats beyond its end get no choices.
    for (size_t seat = 0; seat < Game::Instance()->Players().size() && seat < heroes.size(); ++seat) {
        PreGameConfig& choices = Game::Instance()->Players()[seat]->PreGameConfig();
        const GameDatabaseAssetId clan = heroes[seat]->HeroConfig.ClanAssetId;
        choices.SetChosenHeroAssetId(heroes[seat]->AssetId());
        choices.SetChosenSignetId(PickItem(database, LoadoutItemType::Signet, clan, random));
        choices.SetChosenAmuletId(PickItem(database, LoadoutItemType::Amulet, clan, random));
    }
}

MatchResult MatchRun::Play() {
    const Game* game = Game::Instance();
    bool isMoving = !_setup.Network || _setup.Network->BeginMatch();
    // Only the authority begins the setup; the other processes run frames until it reaches them
    // and the game leaves PreGame.
    if (game->IsAuthority()) Game::Instance()->BeginSetupGameAsAuthority(_setup.Seed);
    while (isMoving && game->State() == GameState::PreGame) isMoving = RunFrame();
    if (isMoving && _setup.Network) isMoving = _setup.Network->TakeSeat();
    if (_setup.HasSlowScreens) _screen = std::make_unique<SlowScreen>(_setup.Seed * 4 + int(LocalSeat()));
    // Comes before Start, as it comes before Continue in SaveAndLoad.
    Game::Instance()->InitGameplayMessageRegisters();
    Game::Instance()->Start();
    while (isMoving && Game::Instance()->State() == GameState::Play) {
        isMoving = RunFrame();
        if (_setup.BetweenFrames) _setup.BetweenFrames();
    }
    return Result();
}

bool MatchRun::RunFrame() {
    // Saving replaces the Game, so it happens here, between frames, where no call from the old one
    // is still running.
    if (_isSaveDue) SaveAndLoad();
    if (_setup.Network && Game::Instance()->State() == GameState::Play)
        Game::Instance()->NetworkGameEventManager()->DetectNMA();
    // While the slow screen is busy the frame counts as moving even if nothing else happens, and
    // the step that takes the next message isn't reached.
    if (_screen && _screen->RunFrame()) {
        if (_setup.Network) _setup.Network->ReceiveIfAny();
        if (!_screen->IsLate()) Move();
        return _events < _setup.MaxEvents;
    }
    // The processes stay in step because each does all that follows from a message before it takes the next.
    const bool isMoving =
        Move() || (_setup.Network && Game::Instance()->NetworkGameEventManager()->GiveUpOnMisleader()) ||
        (_setup.Network && _setup.Network->ReceiveNext());
    // Each step above is tried only if the one before it did nothing. When all fail the match
    // can't go on, and Result calls it stalled unless it has ended.
    return isMoving && _events < _setup.MaxEvents;
}

bool MatchRun::Move() {
    // A step may finish events without leaving work in the pump, so either one counts as movement.
    const int eventsBefore = _events;
    Game::Instance()->Step();
    const bool hasRun = _pump.RunNext();
    return hasRun || _events != eventsBefore;
}

void MatchRun::SaveAndLoad() {
    _isSaveDue = false;
    // Zero switches saving off, so the loaded match isn't saved again.
    _setup.SaveAt = 0;
    const std::string savedGame = Game::SaveGameState();
    // Work left in the pump belongs to the old game and must not run on the loaded one.
    _pump.Clear();
    _answers.reset();
    _presenter.reset();
    Game::Instance()->ClearAndReset();
    if (!Game::LoadGame(GameMode::SingleplayerMatch, &_config, nullptr, savedGame))
        Log::FatalError("The match can't be loaded again");
    Attend();
    BeginProcessing();
    Game::Instance()->InitGameplayMessageRegisters();
    Game::Instance()->Continue();
}

void MatchRun::OnFinishedEvent(const NetworkGameEvent* networkGameEvent) {
    // Counted before all else, so the first line of digests is number 1 and LeaveIfDue sees this
    // event included.
    ++_events;
    const bool isPlaying = Game::Instance()->State() == GameState::Play;
    if (_setup.Network && isPlaying) _setup.Network->LeaveIfDue(_events, *networkGameEvent);
    // The digest is made only when a file or the peers want it, and one text serves both.
    if (!_digests.is_open() && !_setup.Network) return;
    const std::string digest = DigestReport(*networkGameEvent);
    if (_digests.is_open()) _digests << _events << ' ' << digest << '\n';
    if (_setup.Network) _setup.Network->Report(digest);
}

void MatchRun::OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr transaction) {
    // The king's turn is passed over; the next player's turn or the start of a round gives another
    // chance.
    if (turnTaker->Creature() != Game::Instance()->King()) SaveIfDue(transaction);
}

// The match waits with the transaction until it is saved from the top of the loop.
void MatchRun::SaveIfDue(const TransactionPtr& transaction) {
    // The save may come later than asked: with SaveAt 100, reached in mid-turn, it falls on the
    // next turn or round that allows it.
    if (_setup.SaveAt == 0 || _events < _setup.SaveAt) return;
    // With events still waiting the state isn't settled, so a later turn or round tries again.
    if (Game::Instance()->NetworkGameEventManager()->HasWaitingEvents()) return;
    transaction->Accept();
    // Only marked here, because the caller is the very game that saving will replace.
    _isSaveDue = true;
}

MatchResult MatchRun::Result() const {
    const Game& game = *Game::Instance();
    MatchResult result;
    // Covers both a match that stood still and one cut off by the event limit.
    result.IsStalled = game.State() != GameState::End;
    result.Victory = result.IsStalled ? VictoryType::None : game.GameVictoryType();
    if (const Player* winner = game.Winner()) {
        result.Winner = NameOf(winner->Info().Id);
        if (winner->Creature() && winner->Creature()->CreatureConfig())
            result.Hero = winner->Creature()->CreatureConfig()->AssetIdString;
    }
    // The index starts at 0, the count shown at 1.
    result.Rounds = game.RoundIndex() + 1;
    for (const Player* player : game.Players()) result.Turns += player->SelfTurnCount();
    result.Events = _events;
    result.Refused = _refusedEvents;
    // Otherwise the digest keeps its default, which spares callers that don't read it the work.
    if (_setup.HasFinalDigest) result.Digest = Game::StateDigest();
    return result;
}

}  // namespace Veskaran::QuorvelEngine
