/*
 * Plays one match between computer players frame by frame. The constructor creates the game, seats
 * the players and starts the event processing; Play then sets the game up and steps it until it
 * ends or stalls. Message handlers count the finished events and may ask for a save, which the
 * next frame carries out. The game is reached through one shared instance, so runs must follow one
 * another, not overlap.
 */
#include "client/terminal/MatchRun.h"

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/MatchConfig.h"
#include "common/core/Random.h"
#include "data/GameDatabase.h"
#include "engine/ai/AIPlayer.h"
#include "engine/core/Game.h"
#include "engine/core/PlayerManager.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/quests/King.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The longest match takes some ten thousand events; a hundred times as many will never end.
constexpr int MaxEvents = 1'000'000;

GameDatabaseAssetId PickItem(const GameDatabase& database, LoadoutItemType type, GameDatabaseAssetId clan,
                             Random& random) {
    std::vector<GameDatabaseAssetId> items;
    for (const LoadoutItemAsset* item : database.GetAssets<LoadoutItemAsset>())
        if (item->Data.Type == type && item->Data.IsAvailableToClan(clan)) items.push_back(item->AssetId());
    return random.Pick(items);
}

}  // namespace

MatchRun::MatchRun(const GameDatabase& database, const GameConfig& config, const MatchSetup& setup)
    : _config(config), _setup(setup) {
    if (!setup.DigestFile.empty()) {
        _digests.open(setup.DigestFile);
        // The match goes on without digests then, as OnFinishedEvent writes only to an open file.
        if (!_digests) Log::Error("The digests can't be written to {0}", setup.DigestFile);
    }
    Game* game = Game::Create(GameMode::SingleplayerMatch, GameLobbyType::None, &config, nullptr,
                              std::to_string(setup.Seed));
    SetupDefaultGameplayModifiers(database, *game);
    _presenter = std::make_unique<MatchPresenter>(_pump);
    // Listening begins before BeginProcessing, so that the first event is counted too.
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &MatchRun::OnFinishedEvent);
    _messages.Add<TurnManager::Message::ActivateNewTurnTaker>(this, &MatchRun::OnActivateNewTurnTaker);
    _messages.Add<Game::Message::StartRound>(this, &MatchRun::OnStartRound);

    game->SetLocalPlayerId(PlayerId::Player1);
    game->SeedInstanceIdGeneratorOnLocalPlayerId();
    for (int seat = 1; seat <= setup.Players; ++seat) game->PlayerManager()->InitAIPlayer(PlayerId(seat));
    ChooseHeroes(database);
    BeginProcessing();
}

// The handlers go first, so that clearing the game can't call back into a run that is ending.
MatchRun::~MatchRun() {
    _messages.Clear();
    _presenter.reset();
    if (Game::HasInstance()) Game::Instance()->ClearAndReset();
}

// This device speaks for the first seat, which makes it the authority of a match without people.
void MatchRun::BeginProcessing() {
    Game* game = Game::Instance();
    game->SetLocalPlayerId(PlayerId::Player1);
    game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    game->NetworkGameEventManager()->BeginProcessing();
}

void MatchRun::ChooseHeroes(const GameDatabase& database) {
    // The first draws hardly tell neighbouring seeds apart.
    Random random(int(uint32_t(_setup.Seed) * 2654435761u));
    std::vector<HeroAsset*> heroes = database.GetAssets<HeroAsset>();
    random.Shuffle(heroes);
    // Each seat takes the next entry of the shuffled list, so no two seats share one. Seats beyond
    // the list are left without a choice.
    for (size_t seat = 0; seat < Game::Instance()->Players().size() && seat < heroes.size(); ++seat) {
        PreGameConfig& choices = Game::Instance()->Players()[seat]->PreGameConfig();
        const GameDatabaseAssetId clan = heroes[seat]->HeroConfig.ClanAssetId;
        choices.SetChosenHeroAssetId(heroes[seat]->AssetId());
        choices.SetChosenSignetId(PickItem(database, LoadoutItemType::Signet, clan, random));
        choices.SetChosenAmuletId(PickItem(database, LoadoutItemType::Amulet, clan, random));
    }
}

// Stalling in the setup skips the second loop as well, and Result then reports a stall. That loop
// asks for the instance each time, because SaveAndLoad may put another game there.
MatchResult MatchRun::Play() {
    const Game* game = Game::Instance();
    Game::Instance()->BeginSetupGameAsAuthority(_setup.Seed);
    bool isMoving = true;
    while (isMoving && game->State() == GameState::PreGame) isMoving = RunFrame();
    Game::Instance()->InitGameplayMessageRegisters();
    Game::Instance()->Start();
    while (isMoving && Game::Instance()->State() == GameState::Play) isMoving = RunFrame();
    return Result();
}

// A frame counts as moving if the pump ran something or an event finished. At a million events it
// gives up, which is a stall unless the game has just ended.
bool MatchRun::RunFrame() {
    if (_isSaveDue) SaveAndLoad();
    Game* game = Game::Instance();
    const int eventsBefore = _events;
    game->Step();
    const bool hasRun = _pump.RunNext();
    return (hasRun || _events != eventsBefore) && _events < MaxEvents;
}

// Setting SaveAt to 0 keeps SaveIfDue from asking again, so there is at most one save in a match.
// The pump and the presenter are emptied before the game is cleared, and the loaded game needs its
// processing and message registers started like a new one.
void MatchRun::SaveAndLoad() {
    _isSaveDue = false;
    _setup.SaveAt = 0;
    const std::string savedGame = Game::SaveGameState();
    _pump.Clear();
    _presenter.reset();
    Game::Instance()->ClearAndReset();
    if (!Game::LoadGame(GameMode::SingleplayerMatch, &_config, nullptr, savedGame))
        Log::FatalError("The match can't be loaded again");
    _presenter = std::make_unique<MatchPresenter>(_pump);
    BeginProcessing();
    Game::Instance()->InitGameplayMessageRegisters();
    Game::Instance()->Continue();
}

// Each line holds the count, the event's class and the state's digest, so two runs can be compared
// event by event.
void MatchRun::OnFinishedEvent(const NetworkGameEvent* networkGameEvent) {
    ++_events;
    if (_digests.is_open())
        _digests << _events << ' ' << networkGameEvent->Class().Name() << ' ' << Game::StateDigest() << '\n';
}

void MatchRun::OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (turnTaker->Creature() != Game::Instance()->King()) SaveIfDue(transaction);
}

void MatchRun::OnStartRound(TransactionPtr transaction) { SaveIfDue(transaction); }

// The match waits with the transaction until it is saved from the top of the loop.
void MatchRun::SaveIfDue(const TransactionPtr& transaction) {
    // With SaveAt at 500, a turn that starts after 490 events passes; the first turn or round
    // start from 500 on is taken, if no events wait.
    if (_setup.SaveAt == 0 || _events < _setup.SaveAt) return;
    if (Game::Instance()->NetworkGameEventManager()->HasWaitingEvents()) return;
    transaction->Accept();
    _isSaveDue = true;
}

MatchResult MatchRun::Result() const {
    const Game& game = *Game::Instance();
    MatchResult result;
    result.IsStalled = game.State() != GameState::End;
    result.Victory = result.IsStalled ? VictoryType::None : game.GameVictoryType();
    if (const Player* winner = game.Winner()) {
        result.Winner = NameOf(winner->Info().Id);
        if (winner->Creature() && winner->Creature()->CreatureConfig())
            result.Hero = winner->Creature()->CreatureConfig()->AssetIdString;
    }
    // The index counts from zero: index 4 is the fifth round.
    result.Rounds = game.RoundIndex() + 1;
    for (const Player* player : game.Players()) result.Turns += player->SelfTurnCount();
    result.Events = _events;
    result.Digest = Game::StateDigest();
    return result;
}

}  // namespace Veskaran::QuorvelEngine
