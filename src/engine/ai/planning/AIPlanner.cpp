/*
 * Searches on simulated copies for the walk that a computer player is to follow, then hands it out
 * node by node. PathTo starts the search as a task spread over many frames: paths grow tile by
 * tile from the hero's position, those that reach the goal get card plays inserted, and the best
 * valid one by score becomes the active path. The copies are shared by all these steps, so each
 * simulated move is taken back before the next is tried. A goal that changes meanwhile ends the
 * growth of paths. SetPresetPath fills the active path without a search.
 */
#include "engine/ai/planning/AIPlanner.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/planning/PathWalk.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameClient.h"

namespace Veskaran::QuorvelEngine {

using Vantle::NextFrame;
using Vantle::Routine;

SAVED_MEMBERS(AIPlanner, _metaGoal)

namespace {

// The action points that a path may cost beyond one for each step of the shortest way.
constexpr int DetourActionPoints = 2;

// The client's scheduler knows nothing of matches, and may step a search whose planner is gone.
Routine StepWhileAlive(std::weak_ptr<const void> life, Routine search) {
    while (!life.expired() && search.Step()) co_await NextFrame();
}

// The palace is entered only where it is the goal, or on the way to the King.
bool IsOnTheWay(const Tile* tile, Pos toPos) {
    // With InvalidPos as the goal, no palace tile passes this test.
    return tile->Category() != TileCategory::Palace || tile->MapPos() == toPos || toPos == Pos::KingPos;
}

}  // namespace

// The King is reached through a palace side, so the way to or from him is the way to the nearest
// side and one step more: a side 3 tiles away makes 4. Without any palace tiles the result is
// 32767, too much for any walk, yet small enough that adding to it does not overflow an int.
int AIPlanner::StepsBetween(Pos from, Pos to) {
    if (from == to || (from != Pos::KingPos && to != Pos::KingPos)) return Pos::HexDistance(from, to);
    int steps = std::numeric_limits<int16_t>::max();
    for (const Tile* side : BaseGame::Instance()->TileManager()->GetPalaceTiles(false))
        steps = std::min(steps, Pos::HexDistance(from == Pos::KingPos ? to : from, side->MapPos()) + 1);
    return steps;
}

// Setting the same goal again does not disturb a running search; a different one makes it stop.
// PathTo clears the flag, so the goal belongs before that call.
void AIPlanner::SetMetaGoal(Pos goal) {
    if (std::exchange(_metaGoal, goal) != goal) _invalidatePlanning = true;
}

// The search.

void AIPlanner::PathTo(Pos toPos, TransactionPtr onCompleteTransaction) {
    onCompleteTransaction->Accept();
    // The copies must match the real match before the search starts, because it reads the hero's
    // position and action points from them.
    _aiPlayer->RefreshSimTargets();
    _activePathIndex = 0;
    _isPlanning = true;
    _invalidatePlanning = false;
    GameClient::Instance()->RegisterTask(StepWhileAlive(Life(), Search(toPos)),
                                         [this, life = Life(), onCompleteTransaction] {
                                             // The captured this may be used only while the
                                             // planner lives, so the test comes before any member
                                             // is touched.
                                             if (life.expired()) return;
                                             _isPlanning = false;
                                             onCompleteTransaction->Complete();
                                         });
}

Routine AIPlanner::Search(Pos toPos) {
    const SimCreature& creature = _aiPlayer->SimPlayer().SimCreature();
    _currentPlanningPaths.assign(1, {});
    _currentPlanningPaths[0].Nodes.push_back(
        std::make_shared<PlanningNode>(PlanningNodeType::Start, creature.MapPos()));
    // Without a goal, the walk is bounded by the hero's action points. With one, it is bounded by
    // the shortest way and the detour, even beyond this turn: 4 steps allow a cost of 6.
    const int maxAP = toPos == Pos::InvalidPos ? creature.SimCreatureStats().ActionPoints()
                                               : StepsBetween(creature.MapPos(), toPos) + DetourActionPoints;
    co_await EvaluateNodesRecursive(0, toPos, maxAP);
    // Leaves before any scoring, so _activePath stays what it was. The exchange also resets the
    // flag for the next search.
    if (std::exchange(_invalidatePlanning, false)) {
        Log::Warn(LogTag::AI, "Planning was invalidated, returning the default Path");
        co_return;
    }

    // The loop holds references into the list across frames, so no path may be added to it from
    // here on. Only paths that end at the goal are worth the cost of trying cards.
    for (PlanningPath& path : _currentPlanningPaths) {
        if (path.EndPos() != _metaGoal) continue;
        const std::vector<Card*> cards = CardsWorthPlayingOn(path);
        for (Card* card : cards) co_await InsertBestCardPlay(&path, card);
    }
    // Scoring follows the insertion of cards, so that the plays count in the totals.
    for (PlanningPath& path : _currentPlanningPaths) co_await ScorePath(&path);
    ChooseActivePath();
}

// Every beginning of a walk is a path of its own.
Routine AIPlanner::EvaluateNodesRecursive(size_t pathIndex, Pos toPos, int maxAP) {
    SimPlayer& own = _aiPlayer->SimPlayer();
    const Pos cameFrom = _currentPlanningPaths[pathIndex].GetLastMovementPos();
    const std::vector<Tile*>& neighbours =
        BaseGame::Instance()->TileManager()->GetAdjacentTiles(_currentPlanningPaths[pathIndex].EndPos());
    for (Tile* tile : neighbours) {
        // Tested before each neighbour, since the goal can change during the frames that pass in
        // between. Leaving here is clean for the copies: the last move has already been taken
        // back.
        if (_invalidatePlanning || !_aiPlayer->HasRoomForStep()) co_return;
        const Pos pos = tile->MapPos();
        if (pos == cameFrom || !IsOnTheWay(tile, toPos)) continue;
        // The King takes all action points, however many they are.
        const int cost =
            pos == Pos::KingPos ? 1 : tile->GetMovementCost(own.SimCreature().BaseCreatureStats());
        const int newMaxAP = maxAP - cost;
        // Drops a step after which the goal is out of reach. With 6 points and the goal 4 steps
        // away, a sideways step of cost 3 leaves 3 points for 4 steps and is dropped; the same
        // cost towards the goal leaves 3 for 3 and is kept.
        if (newMaxAP < (toPos == Pos::InvalidPos ? 0 : StepsBetween(pos, toPos))) continue;

        const bool hasSucceeded = ExtendPath(pathIndex, tile) == TileEncounterResult::Success;
        // Has to be read before the recursion, which adds further paths behind this one.
        const size_t newPathIndex = _currentPlanningPaths.size() - 1;
        co_await NextFrame();
        // Banishing a bane succeeds from where the hero stands.
        const bool hasArrived = own.SimCreature().MapPos() == pos;
        if (hasArrived) CheckCardPlay();
        if (hasSucceeded && hasArrived && newMaxAP > 0 && pos != toPos)
            co_await EvaluateNodesRecursive(newPathIndex, toPos, newMaxAP);
        // Pairs with the simulated move in ExtendPath and is needed after failed moves too, or the
        // next neighbour would be tried from the wrong place.
        own.RevertCurrentSimChange();
    }
}

// Adds the longer path. The copies stay where the move has taken them, until the caller takes it back.
TileEncounterResult AIPlanner::ExtendPath(size_t pathIndex, Tile* tile) {
    // While this is set, AddCombatPlanningNode and AddPerilPlanningNode collect nodes; at other
    // times they ignore the call, so replaying a path adds nothing to it.
    _isExtendingPath = true;
    const TileEncounterResult result =
        _aiPlayer->SimPlayer().SimulateTileEncounter(tile, TileEncounterType::ActiveMove).TileEncounterResult;
    _isExtendingPath = false;

    // The new path copies the list but shares the nodes themselves with the path it extends.
    // Combat goes before the movement and perils after it; the exchanges empty the pending lists
    // for the next step.
    PlanningPath::NodeList nodes = _currentPlanningPaths[pathIndex].Nodes;
    for (const auto& combat : std::exchange(_pendingPreMoveSubPlanningNodes, {})) nodes.push_back(combat);
    nodes.push_back(std::make_shared<PlanningNode>(PlanningNodeType::Movement, tile->MapPos()));
    for (const auto& peril : std::exchange(_pendingPostMoveSubPlanningNodes, {})) nodes.push_back(peril);
    _currentPlanningPaths.push_back({std::move(nodes)});
    return result;
}

void AIPlanner::AddCombatPlanningNode(SimCreature& attacker, SimCreature& defender) {
    if (!_isExtendingPath) return;
    if (defender.MapPos() == Pos::KingPos && _metaGoal != Pos::KingPos)
        Log::Warn(LogTag::AI,
                  "Adding CombatPlanningNode for KingPos, we better be planning to attack the King!!!");
    _pendingPreMoveSubPlanningNodes.push_back(std::make_shared<PlanningNode>(attacker, defender));
}

void AIPlanner::AddPerilPlanningNode(Pos pos, Card* card, SimChangeResult result) {
    if (!_isExtendingPath) return;
    PlanningNode& node = *_pendingPostMoveSubPlanningNodes.emplace_back(
        std::make_shared<PlanningNode>(PlanningNodeType::Peril, pos));
    node.Card = card;
    node.SimChangeResult = std::move(result);
}

// The card is played right after the move of this turn from which it does most; of equal ones the earlier.
Routine AIPlanner::InsertBestCardPlay(PlanningPath* path, Card* card) {
    SimPlayer& own = _aiPlayer->SimPlayer();
    std::shared_ptr<PlanningNode> best;
    float bestScore = 0;
    size_t insertIndex = 0;
    PathWalk walk(*_aiPlayer, *path);
    while (const PlanningNode* node = walk.Advance(false)) {
        // A path may be longer than the turn, and the points go below 0 once it is. A move that
        // uses up the last point still belongs to this turn.
        const bool isInThisTurn = own.SimCreature().SimCreatureStats().ActionPoints() >= 0;
        const auto* play = node->Type == PlanningNodeType::Movement && isInThisTurn
                               ? FindPlayBetterThan(bestScore, card)
                               : nullptr;
        if (play) {
            Creature* target = BaseGame::Instance()->GetCreatureByInstanceId(play->Target.CreatureInstanceId);
            // Uses the position of the target's copy at this point of the walk, which can differ
            // from where the real creature stands.
            best = std::make_shared<PlanningNode>(PlanningNodeType::CardPlayToCreature,
                                                  _aiPlayer->GetSimTarget(*target).MapPos());
            best->Card = card;
            best->CreatureTarget = target;
            bestScore = play->Score;
            insertIndex = walk.NodeIndex() + 1;
            own.SetBestCardPlayScore(card, bestScore);
        }
        co_await NextFrame();
    }
    // The copies go back to the start first, and the node is inserted only now because the walk
    // was still reading the list.
    walk.Undo();
    if (best) path->Nodes.insert(path->Nodes.begin() + ptrdiff_t(insertIndex), best);
}

// Every node adds the whole score of the player there, less that of whomever it strikes.
Routine AIPlanner::ScorePath(PlanningPath* path) {
    float total = 0;
    PathWalk walk(*_aiPlayer, *path);
    while (walk.Advance(true)) {
        // A player's score of 5 at one node and of 6 at the next, where it strikes a target worth
        // 2, makes 5 + 4 = 9.
        total += _aiPlayer->SimPlayer().GetScore() - (walk.Target() ? walk.Target()->GetScore() : 0);
        co_await NextFrame();
    }
    walk.Undo();
    // Rounded to two decimals, so that tiny differences in the sums do not decide between paths:
    // 3.14159 becomes 3.14.
    path->TotalScore = float(std::nearbyint(double(total) * 100) / 100);
}

void AIPlanner::ChooseActivePath() {
    // The negated score puts the highest total first, so the first path that is not invalid is the
    // best one. If all are invalid, the old active path remains.
    Common::SortBy(_currentPlanningPaths, [](const PlanningPath& path) { return -path.TotalScore; });
    const auto best = std::ranges::find(_currentPlanningPaths, false, &PlanningPath::IsInvalid);
    if (best != _currentPlanningPaths.end()) _activePath = *best;
}

// Following the plan.

const PlanningNode* AIPlanner::CurrentNode() const {
    // The index may be -1 before the first step of a preset path or lie past the end; both give
    // null.
    const bool isOnPath = _activePathIndex >= 0 && _activePathIndex < int(_activePath.Nodes.size());
    return isOnPath ? _activePath.Nodes[size_t(_activePathIndex)].get() : nullptr;
}

const PlanningNode* AIPlanner::AdvanceToNextNode() {
    ++_activePathIndex;
    // Running off the end also ends the preset path.
    if (!CurrentNode()) _presetPath = false;
    return CurrentNode();
}

void AIPlanner::SetPresetPath(const std::vector<Pos>& path) {
    _activePath = {};
    for (const Pos pos : path)
        _activePath.Nodes.push_back(std::make_shared<PlanningNode>(PlanningNodeType::Movement, pos));
    // The path has no node for the start.
    _activePathIndex = -1;
    // The index before the first node means that AdvanceToNextNode has to be called once to reach
    // the first position.
    _presetPath = true;
}

// The index can stay as it is, since CurrentNode gives null for an empty path whatever the index.
void AIPlanner::DropActivePath() {
    _activePath = {};
    _presetPath = false;
}

}  // namespace Veskaran::QuorvelEngine
