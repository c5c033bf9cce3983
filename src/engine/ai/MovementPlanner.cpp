/*
 * Plans a creature's route over several turns by searching states made of a tile and the action
 * points left on arrival. Path sets up the tiles and the budget, FindBestArrival spreads out from
 * the start, and RouteTo follows the parents back from the best state. Visit scores a state and
 * Expand passes that score on to the neighbours, so each depends on the arrival that the other
 * wrote. The tile scores stay behind for GetBestScore until the next plan.
 */
#include "engine/ai/MovementPlanner.h"

#include <algorithm>
#include <limits>

#include "engine/ai/OldAIPlayer.h"
#include "engine/board/HexGrid.h"
#include "engine/board/MapManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

// The goal and the visited tiles outlast a plan, while the budget, arrivals and queue are set anew
// by each call of Path.
SAVED_MEMBERS(MovementPlanner, _metaGoal, _visitedNodes)

namespace {

// For a float, min() would be the smallest positive value, so lowest() is needed to be below every
// score.
constexpr float LowestScore = std::numeric_limits<float>::lowest();
constexpr float DeathPenalty = 1000;
// Prospects beyond the first turn may still change.
constexpr float LaterTurnFactor = 0.5f;
// The larger, the less it matters how soon something is reached.
constexpr float DiscountOffset = 6;

}  // namespace

std::vector<Pos> MovementPlanner::Path() {
    const Pos start = Creature().MapPos();
    _visitedNodes.push_back(start);
    // A goal that has been reached is dropped before planning, so it can't hold the creature in
    // place.
    if (start == _metaGoal) _metaGoal = Pos::InvalidPos;

    const CreatureStats& stats = *Creature().CreatureStats();
    _refill = stats.RefillActionPoints();
    // The current turn adds what is left of it and later turns a full refill: 2 turns with a
    // refill of 3 and 2 points left give 3 + 2 = 5.
    _window = _refill * (AIConfig().DefaultTurnsPlannedCount - 1) + stats.ActionPoints();
    InitTiles();
    ScoreCreatures();
    return FindNode(start) == NoNode ? std::vector<Pos>() : RouteTo(FindBestArrival());
}

// Returns the best score from the latest plan, and 0 for a position without a node.
float MovementPlanner::GetBestScore(Pos pos) const {
    const int node = FindNode(pos);
    return node == NoNode ? 0 : _nodes[size_t(node)].BestNodeScore;
}

int MovementPlanner::FindNode(Pos pos) const {
    const int index = BaseGame::Instance()->MapManager()->HexGrid()->PosToIndex(pos);
    return index < int(_nodes.size()) ? index : NoNode;
}

const AIConfig& MovementPlanner::AIConfig() const { return _player->AIConfig(); }
const Creature& MovementPlanner::Creature() const { return *_player->Creature(); }

// A state is looked at again whenever a better way to it is found. Every tile costs at least one action
// point, so this comes to an end.
MovementPlanner::NodeAP MovementPlanner::FindBestArrival() {
    // There are slots for 0 to _window - 1 points. The start holds the full _window and so has no
    // arrival, which is why IsStart is asked before ArrivalAt.
    _arrivals.assign(_nodes.size() * size_t(_window),
                     {LowestScore, NodeAP(), Creature().CreatureStats()->Health()});
    _queue.assign(1, {FindNode(Creature().MapPos()), _window});
    NodeAP best = _queue.front();
    float bestTotal = LowestScore;
    for (size_t next = 0; next < _queue.size(); ++next) {
        // Copied, because Expand appends to the queue and may move its storage.
        const NodeAP state = _queue[next];
        const float score = Visit(state);
        const float total = RouteTotal(state, score);
        // Among equal totals the state found first wins.
        if (total > bestTotal) {
            best = state;
            bestTotal = total;
        }
        Expand(state, score);
    }
    return best;
}

// The score of the route up to and with this state.
float MovementPlanner::Visit(NodeAP state) {
    MovementPlanningNode& node = _nodes[size_t(state.Node)];
    float score = node.StandardScore;
    float routeScore = 0;
    if (!IsStart(state)) {
        Arrival& arrival = ArrivalAt(state);
        routeScore = arrival.Score;
        score += ScoreHealth(node, arrival);
        if (node.Position == _metaGoal && !arrival.MetaGoalClaimed) {
            arrival.MetaGoalClaimed = true;
            score += node.MetaGoalScore;
        }
    }
    const bool isRepeat = IsRepeat(state);
    if (!isRepeat) score += node.OneOffScore;
    // Only gains are halved in later turns; losses keep their full weight.
    if (score > 0 && !PositionInTurns(state.AP).IsFirstTurn) score *= LaterTurnFactor;

    const float discount = Discount(state.AP);
    // The bonus for a repeat is added after the discount, so it is the same early and late.
    const float stepScore = discount * score + (isRepeat ? AIConfig().RepeatVisitBonus : 0);
    node.BestNodeScore = std::max(node.BestNodeScore, stepScore + discount * node.MetaGoalScore);
    return routeScore + stepScore;
}

float MovementPlanner::ScoreHealth(const MovementPlanningNode& node, Arrival& arrival) const {
    if (node.HealthMod == 0) return 0;
    const int body = Creature().CreatureStats()->Body();
    // Only the change that fits between 0 and body counts: +3 at health 3 with body 4 scores as 1.
    const int before = std::exchange(arrival.Health, std::clamp(arrival.Health + node.HealthMod, 0, body));
    const float score = float(arrival.Health - before) * AIConfig().HealthMod;
    return arrival.Health == 0 ? score - DeathPenalty : score;
}

// The start has no arrival to follow, so its node must already be marked as visited. For other
// states the walk back ends, as each parent has more points left.
bool MovementPlanner::IsRepeat(NodeAP state) const {
    if (_nodes[size_t(state.Node)].Visited) return true;
    for (NodeAP earlier = ArrivalAt(state).Parent; !IsStart(earlier); earlier = ArrivalAt(earlier).Parent)
        if (earlier.Node == state.Node) return true;
    return false;
}

float MovementPlanner::RouteTotal(NodeAP state, float score) const {
    const MovementPlanningNode& node = _nodes[size_t(state.Node)];
    const bool isClaimed = !IsStart(state) && ArrivalAt(state).MetaGoalClaimed;
    const float goalWeight = PositionInTurns(state.AP).IsFirstTurn ? 1 : LaterTurnFactor;
    // A route that hasn't claimed the goal is credited with the goal score of its last tile.
    // Points left over count against it, including those of later turns.
    return score + (isClaimed ? 0 : node.MetaGoalScore * goalWeight) -
           float(state.AP) * AIConfig().UnspentAPPenalty;
}

void MovementPlanner::Expand(NodeAP state, float score) {
    const int leftThisTurn = PositionInTurns(state.AP).LeftThisTurn;
    for (const int neighbour : _nodes[size_t(state.Node)].Adjacent) {
        if (neighbour == NoNode || _nodes[size_t(neighbour)].Impassable) continue;
        const MovementPlanningNode& node = _nodes[size_t(neighbour)];
        // A step that this turn can't pay for is taken in the next one; the rest of this turn is lost.
        const int cost = node.TakesAllAP ? std::max(1, leftThisTurn) : node.APCost;
        // With a refill of 3, 4 points left and a price of 2, the single point of this turn is
        // lost: 4 - 2 - 1 = 1.
        const NodeAP next{neighbour, state.AP - cost - (cost > leftThisTurn ? leftThisTurn : 0)};
        if (next.AP < 0) continue;
        Arrival& arrival = ArrivalAt(next);
        // Only a strictly better score replaces an arrival, so an equal route isn't searched
        // again.
        if (score <= arrival.Score) continue;
        arrival.Score = score;
        arrival.Parent = state;
        // Neighbours of the start keep the current health and unclaimed goal that every arrival
        // began with.
        if (!IsStart(state)) {
            arrival.Health = ArrivalAt(state).Health;
            arrival.MetaGoalClaimed = ArrivalAt(state).MetaGoalClaimed;
        }
        _queue.push_back(next);
    }
}

// The start itself isn't part of the route, so staying put gives an empty one.
std::vector<Pos> MovementPlanner::RouteTo(NodeAP state) const {
    std::vector<Pos> route;
    for (; !IsStart(state); state = ArrivalAt(state).Parent)
        route.push_back(_nodes[size_t(state.Node)].Position);
    std::reverse(route.begin(), route.end());
    return route;
}

MovementPlanner::TurnPosition MovementPlanner::PositionInTurns(int actionPoints) const {
    // Without a refill there are no turns to divide by, and the modulo below would fail.
    if (_refill < 1) return {0, false};
    const int rest = actionPoints % _refill;
    // With a refill of 3 and 2 turns, 3 points mean that the first turn is just used up: the tile
    // still counts as reached in it, but the next step has 3 points. At 2 points the second turn
    // has begun.
    const bool isTurnFull = rest == 0 && actionPoints != 0;
    return {isTurnFull ? _refill : rest, actionPoints / _refill + 1 == AIConfig().DefaultTurnsPlannedCount};
}

float MovementPlanner::Discount(int actionPoints) const {
    // It is 1 at the start and falls as points are spent: with a window of 6, a state with none
    // left counts 6 / 12 = 0.5.
    return (float(actionPoints) + DiscountOffset) / (float(_window) + DiscountOffset);
}

}  // namespace Veskaran::QuorvelEngine
