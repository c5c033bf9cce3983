#pragma once

#include <functional>
#include <vector>

namespace Veskaran::QuorvelEngine {

class BaseCreatureStats;
class Tile;

// Finds ways over the board, counted in the action points that a creature with the given stats would spend.
// All peers must find the same way, so the order in which tiles are visited is a rule; the way is not always
// the cheapest.
class MapAStar {
public:
    using TileValidator = std::function<bool(Tile*)>;

    // The tiles from the first step to the end; none when there is no way or nowhere to go.
    std::vector<Tile*> GetPath(Tile* start, Tile* end, const std::vector<Tile*>& blockedList,
                               const BaseCreatureStats* stats, const TileValidator& tileValidator = nullptr);
    // The start and every tile that the points suffice for, nearest first.
    std::vector<Tile*> GetTilesInApRange(Tile* start, int ap, const std::vector<Tile*>& blockedList,
                                         const BaseCreatureStats* stats,
                                         const TileValidator& tileValidator = nullptr);
    // What the way to the end costs; 0 when there is none.
    int GetApCost(Tile* start, Tile* end, const std::vector<Tile*>& blockedList,
                  const BaseCreatureStats* stats, const TileValidator& tileValidator = nullptr);

private:
    struct PathNode {
        QuorvelEngine::Tile* Tile;
        int Parent;  // index of the node it was reached from, -1 for the start
        int PathCost;
        int RemainCost;
        int TotalCost() const { return PathCost + RemainCost; }
    };
    struct Search;

    std::vector<PathNode> _nodes;
    std::vector<int> _openList;  // indexes into the nodes, by total cost
    std::vector<int> _closedList;
};

}  // namespace Veskaran::QuorvelEngine
