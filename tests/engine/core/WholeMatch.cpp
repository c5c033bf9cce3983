/*
 * Builds a whole four-seat match without any client: it authors a small set of game content in
 * memory, creates or loads the Game on it, and drives it step by step. Both constructors author
 * the content first, because the Game and the EngineDataManager are handed pointers into this
 * object's members. Play then sets up a new match or continues a loaded one, and RunStep advances
 * it through the pump that the presenter and the local player's answers share. The destructor
 * clears the Game before those members go.
 */
#include "tests/engine/core/WholeMatch.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "common/text/Format.h"
#include "data/EngineDataManager.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/HexGrid.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEventManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int SeatCount = 4;

// PerQuadrant serves as both minimum and maximum in the tile config, so the number of tiles of a
// kind is fixed rather than drawn from a range.
struct TileKind {
    TileType Type;
    TileCategory Category;
    int PerQuadrant;
};

// The base kinds add up to 3 + 2 + 3 + 2 = 10 tiles for each quadrant. The other kinds are listed
// with a quantity of zero.
constexpr TileKind TileKinds[] = {{TileType::Plains, TileCategory::Base, 3},
                                  {TileType::Swamp, TileCategory::Base, 2},
                                  {TileType::Forest, TileCategory::Base, 3},
                                  {TileType::Mountains, TileCategory::Base, 2},
                                  {TileType::StoneCircle, TileCategory::Feature, 0},
                                  {TileType::Settlement, TileCategory::Feature, 0},
                                  {TileType::Dungeon, TileCategory::Feature, 0},
                                  {TileType::ClanCastle, TileCategory::ClanCastle, 0},
                                  {TileType::KingsPalaceNorth, TileCategory::Palace, 0},
                                  {TileType::KingsPalaceEast, TileCategory::Palace, 0},
                                  {TileType::KingsPalaceSouth, TileCategory::Palace, 0},
                                  {TileType::KingsPalaceWest, TileCategory::Palace, 0},
                                  {TileType::King, TileCategory::Palace, 0}};

// One set for everybody: the heroes, the king, his guards and the banes.
constexpr StatsConfig Stats{.Fight = 3,
                            .Health = 5,
                            .Body = 5,
                            .Rot = 0,
                            .RefillActionPoints = 3,
                            .ShouldLoseAllAPOnPalaceTiles = false};

// Item and Treasure have no case of their own and come out as Equip.
CardAction ActionOf(CardType type) {
    switch (type) {
        case CardType::Follower: return CardAction::Follower;
        case CardType::Spell: return CardAction::Instant;
        case CardType::Trickery: return CardAction::Peril;
        default: return CardAction::Equip;
    }
}

// Works on records that have both fields. The id is made from the name, so two records of one kind
// need different names.
template <class Record>
void Name(Record& record, const std::string& name) {
    record.AssetId = GameDatabaseAssetId(name);
    record.AssetIdString = name;
}

}  // namespace

// Hands the event straight back to this device's own manager as if it had arrived from outside,
// with the original sender kept. The call is direct, so the event is received before SendToAll
// returns.
void LonelyNetwork::SendToAll(const NetworkGameEventPtr& networkGameEvent, Road) {
    Game::Instance()->NetworkGameEventManager()->OnRemoteEvent(networkGameEvent,
                                                               networkGameEvent->FromPlayer);
}

WholeMatch::WholeMatch(int seed, GameMode mode, AILevel level) : _seed(seed) {
    // Must come before the Game is created, which gets the address of _config.
    AuthorData();
    Game* game = Game::Create(mode, GameLobbyType::None, &_config, nullptr, "match");
    Attend();
    game->SetLocalPlayerId(PlayerId::Player1);
    game->PlayerManager()->InitLocalPlayer({.Name = "Player",
                                            .PlayerId = PlayerId::Player1,
                                            .NetworkPlayerId = {},
                                            .HostPlayerId = PlayerId::Invalid});
    game->SeedInstanceIdGeneratorOnLocalPlayerId();
    // Only a multiplayer match gets the network and a second human; the computer players then
    // start at seat 3 instead of 2.
    if (game->IsMultiplayer()) {
        game->NetworkGameEventManager()->SetNetwork(&_network);
        game->PlayerManager()->InitRemotePlayer({.Name = "Friend",
                                                 .PlayerId = PlayerId::Player2,
                                                 .NetworkPlayerId = {},
                                                 .HostPlayerId = PlayerId::Invalid});
    }
    // The first free seat is worked out once, before the loop adds players. With one human the
    // loop fills seats 2, 3 and 4; with two it fills 3 and 4.
    for (int seat = int(game->Players().size()) + 1; seat <= SeatCount; ++seat)
        game->PlayerManager()->InitAIPlayer(PlayerId(seat))->SetAILevel(level);
    // Seat 1 plays Hero0, seat 2 Hero1 and so on. This relies on all four players existing, so it
    // follows the loop above.
    for (int i = 0; i < SeatCount; ++i)
        game->Players()[size_t(i)]->PreGameConfig().SetChosenHeroAssetId(_heroConfigs[size_t(i)].AssetId);
    game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    game->NetworkGameEventManager()->BeginProcessing();
}

WholeMatch::WholeMatch(const std::string& savedGame) {
    AuthorData();
    Game* game = Game::LoadGame(GameMode::SingleplayerMatch, &_config, nullptr, savedGame);
    // A refused save leaves this object without presenter or answers. Callers have to ask
    // Game::HasInstance() before they use the match.
    if (!game) return;
    Attend();
    game->SetLocalPlayerId(PlayerId::Player1);
    game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    game->NetworkGameEventManager()->BeginProcessing();
}

WholeMatch::~WholeMatch() {
    // Undoes Attend in reverse while the Game still exists. The Game goes next, since its config
    // and records live in members that are destroyed after this body.
    _answers.reset();
    _presenter.reset();
    if (Game::HasInstance()) Game::Instance()->ClearAndReset();
}

void WholeMatch::Attend() {
    _presenter = std::make_unique<MatchPresenter>(_pump);
    _answers = std::make_unique<LocalPlayerAnswers>(_pump);
}

void WholeMatch::Play() {
    Game* game = Game::Instance();
    // Remembered here because the set-up below changes the state, and the choice between Start and
    // Continue at the end still needs the answer.
    const bool isNew = game->State() == GameState::PreGame;
    if (isNew) {
        game->BeginSetupGameAsAuthority(_seed);
        // The set-up runs over several steps, so it has to be driven to its end before the match
        // can start.
        RunUntil([game] { return game->State() == GameState::SetupComplete; });
        game->NPCManager()->SetBanesPerNight(0);
    }
    game->InitGameplayMessageRegisters();
    if (isNew)
        game->Start();
    else
        game->Continue();
}

void WholeMatch::RunToLocalTurn() {
    const bool isThere = RunUntil([] {
        const Game* game = Game::Instance();
        return game->LocalPlayer()->TurnState() == TurnState::TakingTurn &&
               game->GameplayState() == GameplayState::TakingTurn;
    });
    // In a helper, a failed assertion only leaves this function. The calling test is marked as
    // failed but runs on.
    ASSERT_TRUE(isThere);
}

// The set-up is stepped; everything later runs from the answers that wait.
bool WholeMatch::RunStep() {
    // The state is read before the step. A step that completes the set-up therefore still counts
    // as progress, even if nothing waits in the pump yet. Later, an empty pump means that the
    // match stands still, and RunUntil gives up.
    Game* game = Game::Instance();
    const bool isSettingUp = game->State() == GameState::PreGame;
    game->Step();
    return _pump.RunNext() || isSettingUp;
}

// Pointers to the records are kept in _config and in the EngineDataManager, so no vector may grow
// once the addresses of its elements have been taken. The vectors are sized or filled first and
// pointed into afterwards.
void WholeMatch::AuthorData() {
    Name(_npcConfig, "Creature");
    _config.BaneCreatureConfig = _config.KingsGuardCreatureConfig = _config.KingCreatureConfig = &_npcConfig;
    _config.BaneStatsConfig = _config.KingsGuardStatsConfig = _config.KingStatsConfig = Stats;
    _creatureConfigs.resize(SeatCount);
    _heroConfigs.resize(SeatCount);
    for (int i = 0; i < SeatCount; ++i) {
        Name(_creatureConfigs[size_t(i)], Common::Format("Hero{0}", i));
        HeroConfig& hero = _heroConfigs[size_t(i)];
        // A hero shares the id of his creature config; that same id is what the constructor puts
        // in as the chosen hero.
        hero.AssetId = _creatureConfigs[size_t(i)].AssetId;
        hero.StatsConfig = Stats;
        hero.Wits = hero.Spirit = 3;
    }
    for (const CardType type :
         {CardType::Follower, CardType::Item, CardType::Treasure, CardType::Spell, CardType::Trickery}) {
        CardDefinition definition;
        definition.AssetIdString = NameOf(type);
        definition.Type = type;
        definition.DeckCount = 12;
        definition.Action = ActionOf(type);
        definition.Cost.StatsType = CreatureStatsType::Gold;
        // Trickery is the one type aimed at a tile. It names a dice symbol for its peril, while
        // the others target a creature.
        if (type == CardType::Trickery) {
            definition.TargetType = CardTargetType::Peril;
            definition.TileTarget = TileTypeFlags::AnyWorldTile;
            definition.PerilSymbols = {DiceSymbol::Sun};
        } else {
            definition.TargetType = CardTargetType::Creature;
            definition.CreatureTarget =
                type == CardType::Spell ? CardCreatureTarget::Hero : CardCreatureTarget::Self;
        }
        // Each card has its own allocation, so its address holds while _cards grows and can go
        // into the card list at once.
        _cards.push_back(std::make_unique<Card>(definition));
        _cards.back()->AssetId = GameDatabaseAssetId(definition.AssetIdString);
        _config.CardList.push_back(_cards.back().get());
    }
    for (int i = 0; i < 2 * _config.KingMaxTier; ++i) {
        _declarations.emplace_back();
        Name(_declarations.back(), Common::Format("Declaration{0}", i));
        // Two declarations for each tier: i = 0 and 1 give tier 1, i = 2 and 3 give tier 2, up to
        // KingMaxTier.
        _declarations.back().Tier = i / 2 + 1;
    }
    for (const KingsDeclarationInfo& declaration : _declarations)
        _config.KingsDeclarationList.push_back(&declaration);
    AuthorBoard();
    AuthorQuests();

    // Collected last, when every container has its final size.
    std::vector<const EngineData*> records{&_npcConfig};
    for (const CreatureConfig& config : _creatureConfigs) records.push_back(&config);
    for (const HeroConfig& config : _heroConfigs) records.push_back(&config);
    for (const auto& card : _cards) records.push_back(card.get());
    for (const KingsDeclarationInfo& declaration : _declarations) records.push_back(&declaration);
    for (const QuestInfo& quest : _quests) records.push_back(&quest);
    EngineDataManager::Initialize(records, {});
}

// Three quests of every tier for each stat. Nobody is offered Body first.
void WholeMatch::AuthorQuests() {
    constexpr CreatureStatsType Tests[] = {CreatureStatsType::Wits, CreatureStatsType::Fight,
                                           CreatureStatsType::Spirit, CreatureStatsType::Body};
    constexpr CardType Rewards[] = {CardType::Follower, CardType::Treasure, CardType::Item};
    const int lastTier = _config.QuestManagerConfig.QuestTierCount;
    for (int tier = 1; tier <= lastTier; ++tier)
        for (const CreatureStatsType test : Tests)
            for (const CardType reward : Rewards) {
                // Leaves tier 1 with 3 stats times 3 rewards = 9 quests, while each higher tier
                // has 12.
                if (tier == 1 && test == CreatureStatsType::Body) continue;
                QuestInfo& quest = _quests.emplace_back();
                quest.AssetId = GameDatabaseAssetId(Common::Format("Quest{0}{1}{2}", tier, test, reward));
                quest.Tier = tier;
                quest.TestStat = test;
                quest.TestReward.Type = QuestRewardType::RandomCard;
                quest.TestReward.CardType = reward;
                quest.Actions.resize(1);
            }
    // A separate pass, because emplace_back above may move the quests already made.
    for (const QuestInfo& quest : _quests) _config.QuestList.push_back(&quest);
}

// Every hex belongs to the quadrant of the clan castle that is nearest to it, save those of the palace and of
// the castles with their grounds.
void WholeMatch::AuthorBoard() {
    for (const TileKind& kind : TileKinds)
        _config.TileConfigList.push_back({.Type = kind.Type,
                                          .Category = kind.Category,
                                          .QuantityPerQuadrantMin = kind.PerQuadrant,
                                          .QuantityPerQuadrantMax = kind.PerQuadrant});
    const HexGrid grid(_config.NumXTiles, _config.NumYTiles);
    // The order matters: the index of the nearest castle is cast to a Quadrant below.
    const Pos castles[] = {grid.TopLeftPos(), grid.TopRightPos(), grid.BottomRightPos(),
                           grid.BottomLeftPos()};
    const Pos middle = grid.MiddlePos();
    const Pos palace[] = {middle + Pos{1, -1}, middle, middle + Pos{0, 1}, middle + Pos{1, 0}};
    for (const Pos pos : grid.Grid()) {
        // With equal distances min_element keeps the first, so a hex between two castles goes to
        // the one listed earlier.
        const auto nearest = std::min_element(std::begin(castles), std::end(castles), [&](Pos a, Pos b) {
            return Pos::HexDistance(pos, a) < Pos::HexDistance(pos, b);
        });
        const bool isTaken = pos == *nearest || std::ranges::count(palace, pos) > 0;
        _config.QuadrantPosListDictionary[isTaken ? Quadrant::None : Quadrant(nearest - std::begin(castles))]
            .push_back(pos);
        // Around the spot where the four palace tiles meet; each row lies half a tile further.
        const Pos fromMiddle = pos - middle;
        // The palace tiles centre on half a tile right of the middle, hence the 0.5 taken off;
        // 0.87 is about half the root of 3, the distance between rows. The middle itself gives
        // atan2(0, -0.5), which is pi, its right neighbour gives 0, and middle + {0, 1} gives half
        // of pi.
        _config.PosAngleDictionary[pos] =
            std::atan2(float(fromMiddle.y) * 0.87f, float(fromMiddle.x) + float(fromMiddle.y) * 0.5f - 0.5f);
    }
}

}  // namespace Veskaran::QuorvelEngine
