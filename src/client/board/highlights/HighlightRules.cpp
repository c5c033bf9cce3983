#include "client/board/highlights/HighlightRules.h"

#include <set>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Walks every path within a hero's action points, depth first.
class ReachSearch {
public:
    explicit ReachSearch(const Player& player)
        : _hero(*player.Creature()),
          _stats(*_hero.CreatureStats()),
          _moveContext(ActiveMoveValidator::MakeContext(&player)) {}

    std::vector<TileHighlight> Run() {
        _closedPositions.insert(_hero.MapPos());
        if (const Tile* start = _hero.GetTile()) CalculateMovementHighlightsRecursive(*start, 0);
        return std::move(_highlights);
    }

private:
    void CalculateMovementHighlightsRecursive(const Tile& from, int cost) {
        if (from.MapPos() == Pos::KingPos || !_expanded.emplace(&from, cost).second) return;
        for (const Tile* tile : from.AdjacentTiles()) {
            if (IsStepRefused && IsStepRefused(*tile)) continue;
            const int total = cost + StepCost(*tile, _stats.ActionPoints() - cost);
            if (total > _stats.ActionPoints()) continue;
            CalculateMovementHighlightsRecursive(*tile, total);
            if (!_closedPositions.insert(tile->MapPos()).second) continue;
            const TileHighlightType type = CalculateHighlightType(*tile, total);
            if (type != TileHighlightType::None)
                _highlights.push_back({tile->MapPos(), type, TileHighlightState::Valid});
        }
    }

    int StepCost(const Tile& tile, int pointsLeft) const {
        return tile.TakesAllActionPoints(_stats) ? std::max(1, pointsLeft) : tile.GetMovementCost(&_stats);
    }

    TileHighlightType CalculateHighlightType(const Tile& tile, int cost) const {
        if (_validator.ValidateAnyNotEqual({cost, tile.MapPos()}, _moveContext, ValidationCode::NotAdjacent))
            return TileHighlightType::None;
        const Creature* occupant = tile.GetCreature();
        const bool isFoeSeen = occupant && occupant->IsCurrentlyVisibleTo(&_hero);
        return isFoeSeen ? TileHighlightType::Combat : TileHighlightType::Movement;
    }

    const Creature& _hero;
    const CreatureStats& _stats;
    const ActiveMoveValidator _validator;
    const ValidationContext _moveContext;
    std::set<std::pair<const Tile*, int>>
        _expanded;  // a tile reached again at the same cost shows nothing new
    std::set<Pos, PosComparer> _closedPositions;
    std::vector<TileHighlight> _highlights;
};

// Whether a card can't be played on the target, since it is taking its turn. The highlight doesn't tell of a
// turn that is hidden.
bool IsSeenTakingItsTurn(const Creature* target, const Creature& hero) {
    return target && target != &hero && target->TurnState() != TurnState::OffTurn &&
           target->IsVisibleToLocalPlayer();
}

}  // namespace

std::vector<TileHighlight> CalculateMovementHighlights(const Player& player) {
    return ReachSearch(player).Run();
}

void CalculateCardHighlights(const Creature& hero, const Card& card,
                             const std::optional<TileHighlight>& dropHighlight, CardHighlights& highlights) {
    highlights.Targets.clear();
    highlights.WithinDistance.clear();
    if (card.GoesIntoSlot()) return;

    const ValidationContext context = PlaceCardValidator::MakeContext(&hero, &card);
    for (const Tile* tile : BaseGame::Instance()->TileManager()->Tiles()) {
        const Pos pos = tile->MapPos();
        if (pos == Pos::KingPos) continue;
        if (ValidationDelegates::IsCardWithinValidDistance(pos, context))
            highlights.WithinDistance.push_back(pos);
        if (dropHighlight && dropHighlight->Pos == pos)
            highlights.Targets.push_back(*dropHighlight);
        else if (ValidationDelegates::IsCardInRange(pos, context) &&
                 ValidationDelegates::IsValidCardTarget(pos, context) &&
                 ValidationDelegates::IsNotEnemyClanCastle(pos, context) &&
                 !(card.AffectsCreatureOnTile() && IsSeenTakingItsTurn(tile->GetCreature(), hero)) &&
                 ValidationDelegates::IsLocalPlayerInClanGrounds(pos, context))
            highlights.Targets.push_back({pos, TileHighlightType::Card, TileHighlightState::Valid});
    }
}

}  // namespace Veskaran::QuorvelVantle
