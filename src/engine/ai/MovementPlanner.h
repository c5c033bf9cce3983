#pragma once

#include <array>
#include <vector>

#include "engine/Forward.h"
#include "engine/ai/EstimatedBattleInformation.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

struct AIConfig;

// Finds the way that pays most over the next turns. Every tile has a score for this player, from what lies
// and stands there and from its distance to the goal; the search goes over tiles and the action points that
// are left on arrival.
class MovementPlanner {
public:
    // Without a player only for a saved match.
    explicit MovementPlanner(const OldAIPlayer* player = nullptr) : _player(player) {}

    // The tile that the player heads for, or Pos::InvalidPos.
    Pos MetaGoal() const { return _metaGoal; }
    void SetMetaGoal(Pos pos) { _metaGoal = pos; }
    void NewTurn() { _visitedNodes.clear(); }
    // The best route from where the creature stands, without that tile; empty when staying is best. It draws
    // the player to tiles that it hasn't been to in this turn.
    std::vector<Pos> Path();
    // What the tile is worth to the player by the last search, or 0.
    float GetBestScore(Pos pos) const;

private:
    static constexpr int NoNode = -1;

    struct MovementPlanningNode {
        Pos Position;
        int APCost = 1;
        bool TakesAllAP = false;  // of the turn in which it is entered
        int HealthMod = 0;
        bool Impassable = false;
        bool Visited = false;
        float StandardScore = 0;  // counts at every visit
        float OneOffScore = 0;    // counts at the first
        float MetaGoalScore = 0;
        float BestNodeScore = 0;
        std::array<int, 6> Adjacent{};
    };
    // A tile and the action points left over all the turns that are planned.
    struct NodeAP {
        int Node = NoNode;
        int AP = 0;

        bool operator==(const NodeAP&) const = default;
    };
    // The best way found so far to arrive somewhere with so many action points left.
    struct Arrival {
        float Score;
        NodeAP Parent;
        int Health;
        bool MetaGoalClaimed = false;
    };
    // A point of a route in time: the action points left in its turn, and whether that is the first turn.
    struct TurnPosition {
        int LeftThisTurn;
        bool IsFirstTurn;
    };

    // Scores.
    void InitTiles();
    void CalculateScore(MovementPlanningNode& node, Tile* tile) const;
    void ScoreEntry(MovementPlanningNode& node, Tile* tile) const;
    void ScoreTileType(MovementPlanningNode& node, const Tile* tile) const;
    float ScoreSettlement(const Tile* tile) const;
    float ScoreDistanceToGoal(Pos pos) const;
    void ScoreCreatures();
    float ScoreFight(const QuorvelEngine::Creature& opponent) const;
    float ScoreWonFight(const QuorvelEngine::Creature& opponent,
                        const EstimatedBattleInformation& battle) const;
    float ScoreLostFight(const EstimatedBattleInformation& battle) const;

    // Search.
    NodeAP FindBestArrival();
    float Visit(NodeAP state);
    float ScoreHealth(const MovementPlanningNode& node, Arrival& arrival) const;
    bool IsRepeat(NodeAP state) const;
    void Expand(NodeAP state, float score);
    float RouteTotal(NodeAP state, float score) const;
    std::vector<Pos> RouteTo(NodeAP state) const;

    int FindNode(Pos pos) const;
    bool IsStart(NodeAP state) const { return state.AP >= _window; }
    Arrival& ArrivalAt(NodeAP state) { return _arrivals[size_t(state.Node * _window + state.AP)]; }
    const Arrival& ArrivalAt(NodeAP state) const {
        return _arrivals[size_t(state.Node * _window + state.AP)];
    }
    TurnPosition PositionInTurns(int actionPoints) const;
    float Discount(int actionPoints) const;
    const QuorvelEngine::AIConfig& AIConfig() const;
    const QuorvelEngine::Creature& Creature() const;

    const OldAIPlayer* _player;
    Pos _metaGoal = Pos::InvalidPos;
    std::vector<Pos> _visitedNodes;

    // The state of the last search.
    std::vector<MovementPlanningNode> _nodes;  // one for each tile, by its index
    std::vector<Arrival> _arrivals;
    std::vector<NodeAP> _queue;
    int _window = 0;  // the action points of all the turns that are planned
    int _refill = 0;  // those of one turn

    SAVED_RECORD(MovementPlanner)
};

}  // namespace Veskaran::QuorvelEngine
