#include "client/match/LocalHero.h"

#include "client/match/GateChance.h"
#include "engine/board/MapAStar.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Ground that leads to the goal, and that nobody has closed or guards today.
bool IsOpen(const Tile& tile, const Tile& goal) {
    const bool isPalace = tile.Category() == TileCategory::Palace;
    if (!tile.CanMoveFrom() || (!isPalace && StepBringsBounty(LocalHero::Creature(), tile))) return false;
    return &tile == &goal || (!isPalace && !tile.IsOccupiedByKingsguard() &&
                              !BaseGame::Instance()->TileManager()->IsDisabledForPrologue(tile.MapPos()));
}

bool IsPassable(const Tile& tile, const Tile& goal) {
    const Creature* creature = tile.GetCreature();
    return IsOpen(tile, goal) && (&tile == &goal || !creature || !creature->IsVisibleToLocalPlayer());
}

// From the first step on, around swamps, dungeons and perils unless that takes him far out of his way; empty
// when he stands there or can't get there.
std::vector<Tile*> WayTo(Tile& goal) {
    const Creature& hero = LocalHero::Creature();
    Tile* here = hero.GetTile();
    if (!here || &goal == here) return {};
    const auto isReachable = [&goal](const Tile* tile) { return IsPassable(*tile, goal); };
    const auto isOpen = [&](const Tile* tile) {
        return tile == &goal || (isReachable(tile) && tile->Type() != TileType::Dungeon && !tile->HasPeril());
    };
    const auto isHarmless = [&](const Tile* tile) { return isOpen(tile) && tile->Type() != TileType::Swamp; };
    MapAStar ways;
    const auto* stats = hero.CreatureStats();
    constexpr int LongestDetour = 3;
    const int shortest = ways.GetApCost(here, &goal, {}, stats, isReachable);
    for (const MapAStar::TileValidator& isGood :
         {MapAStar::TileValidator(isHarmless), MapAStar::TileValidator(isOpen)}) {
        const std::vector<Tile*> way = ways.GetPath(here, &goal, {}, stats, isGood);
        if (!way.empty() && ways.GetApCost(here, &goal, {}, stats, isGood) <= shortest + LongestDetour)
            return way;
    }
    return ways.GetPath(here, &goal, {}, stats, isReachable);
}

}  // namespace

Player& LocalHero::Player() { return *BaseGame::Instance()->LocalPlayer(); }
Creature& LocalHero::Creature() { return *Player().Creature(); }

Tile* LocalHero::QuestTile() {
    const PlayerQuestData* quests = BaseGame::Instance()->LocalPlayerQuestData();
    return quests && quests->ActiveQuest ? quests->ActiveQuest->Tile() : nullptr;
}

Tile* LocalHero::NextTile() {
    Tile* goal = QuestTile();
    const std::vector<Tile*> way = goal ? WayTo(*goal) : std::vector<Tile*>();
    return way.empty() ? nullptr : way.front();
}

Tile* LocalHero::WayToThrone() {
    const BaseGame& game = *BaseGame::Instance();
    if (game.IsPrologue() || !Creature().HasActiveStatus(SpecialStatusType::SpiritWalker)) return nullptr;
    Tile* throne = game.TileManager()->GetTile(Pos::KingPos);
    return throne && throne->IsAdjacentTo(Creature().MapPos()) ? throne : BestGate();
}

Tile* LocalHero::GoalBeside() {
    for (Tile* goal : {WayToThrone(), QuestTile()})
        if (goal && goal->IsAdjacentTo(Creature().MapPos()) && !IsStepHopeless(*goal)) return goal;
    return nullptr;
}

int LocalHero::ActionPointsTo(Tile& goal, bool entersPerils) {
    const auto* stats = Creature().CreatureStats();
    const auto isOpen = [&](const Tile* tile) {
        const bool isGate = tile->Category() == TileCategory::Palace;
        return IsOpen(*tile, goal) && (entersPerils || isGate || !tile->HasPeril());
    };
    int points = 0;
    for (const Tile* tile : MapAStar().GetPath(Creature().GetTile(), &goal, {}, stats, isOpen))
        // A step into the palace takes all that is left, however little it is.
        points += tile->Category() == TileCategory::Palace ? 1 : tile->GetMovementCost(stats);
    return points;
}

bool LocalHero::IsOutOfActionPoints() {
    return Creature().CreatureStats()->GetStat(CreatureStatsType::ActionPoints) == 0;
}

Player* PlayerOfHero(GameDatabaseAssetId heroAssetId) {
    if (BaseGame::HasInstance())
        for (Player* player : BaseGame::Instance()->Players())
            if (player->Creature() && player->Creature()->AssetId() == heroAssetId) return player;
    return nullptr;
}

Card* FindInHand(const Player& player, GameDatabaseAssetId cardAssetId) {
    const auto found = std::ranges::find(player.Cards(), cardAssetId, &Card::AssetId);
    return found == player.Cards().end() ? nullptr : *found;
}

Card* PutIntoHand(Player& player, GameDatabaseAssetId cardAssetId, bool isFocused) {
    BaseGame& game = *BaseGame::Instance();
    Card* card = game.DeckManager()->CreateTemporaryCard(cardAssetId, game.GenerateInstanceId());
    if (card)
        player.AddCard(card, CardSource::Prologue,
                       isFocused ? CardDisplayState::CardDrawFocused : CardDisplayState::Idle);
    return card;
}

bool MakeAffordable(Player& player, const Card& card) {
    if (card.CanAfford(player.Hero())) return false;
    CreatureStats& stats = *player.Creature()->CreatureStats();
    const CreatureStatsType type = card.Cost().StatsType;
    stats.ChangeStatRelative(type, card.GetCurrentCostValue(player.Hero()) - stats.GetStat(type));
    return true;
}

}  // namespace Veskaran::QuorvelVantle
