#include "client/terminal/MatchRun.h"

#include "assets/CreatureAssets.h"
#include "assets/MatchConfig.h"
#include "common/core/Random.h"
#include "common/text/TextHash.h"
#include "data/GameDatabase.h"
#include "engine/ai/AIPlayer.h"
#include "engine/core/Game.h"
#include "engine/core/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEventManager.h"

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

MatchRun::MatchRun(const GameDatabase& database, const GameConfig& config, int seed, int playerCount)
    : _seed(seed) {
    Game* game = Game::Create(GameMode::SingleplayerMatch, GameLobbyType::None, &config, nullptr,
                              std::to_string(seed));
    SetupDefaultGameplayModifiers(database, *game);
    _presenter = std::make_unique<MatchPresenter>(_pump);
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &MatchRun::OnFinishedEvent);

    // This device speaks for the first seat, which makes it the authority of a match without people.
    game->SetLocalPlayerId(PlayerId::Player1);
    game->SeedInstanceIdGeneratorOnLocalPlayerId();
    for (int seat = 1; seat <= playerCount; ++seat) game->PlayerManager()->InitAIPlayer(PlayerId(seat));
    ChooseHeroes(database, seed);
    game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    game->NetworkGameEventManager()->BeginProcessing();
}

MatchRun::~MatchRun() {
    _messages.Clear();
    _presenter.reset();
    if (Game::HasInstance()) Game::Instance()->ClearAndReset();
}

void MatchRun::ChooseHeroes(const GameDatabase& database, int seed) {
    Random random(seed);
    std::vector<HeroAsset*> heroes = database.GetAssets<HeroAsset>();
    random.Shuffle(heroes);
    for (size_t seat = 0; seat < Game::Instance()->Players().size() && seat < heroes.size(); ++seat) {
        PreGameConfig& choices = Game::Instance()->Players()[seat]->PreGameConfig();
        const GameDatabaseAssetId clan = heroes[seat]->HeroConfig.ClanAssetId;
        choices.SetChosenHeroAssetId(heroes[seat]->AssetId());
        choices.SetChosenSignetId(PickItem(database, LoadoutItemType::Signet, clan, random));
        choices.SetChosenAmuletId(PickItem(database, LoadoutItemType::Amulet, clan, random));
    }
}

MatchResult MatchRun::Play() {
    Game* game = Game::Instance();
    game->BeginSetupGameAsAuthority(_seed);
    bool isMoving = true;
    while (isMoving && game->State() == GameState::PreGame) isMoving = RunFrame();
    game->InitGameplayMessageRegisters();
    game->Start();
    while (isMoving && game->State() == GameState::Play) isMoving = RunFrame();
    return Result();
}

bool MatchRun::RunFrame() {
    Game* game = Game::Instance();
    const int eventsBefore = _events;
    game->Step();
    const bool hasRun = _pump.RunNext();
    return (hasRun || _events != eventsBefore) && _events < MaxEvents;
}

void MatchRun::OnFinishedEvent(const NetworkGameEvent*) { ++_events; }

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
    result.Rounds = game.RoundIndex() + 1;
    for (const Player* player : game.Players()) result.Turns += player->SelfTurnCount();
    result.Events = _events;
    return result;
}

}  // namespace Veskaran::QuorvelEngine
