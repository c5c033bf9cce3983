#pragma once

#include <functional>
#include <vector>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Finds ways over the board, counted in the action points that a creature with the given stats would spend.
// All peers must find the same way, so the order in which tiles are visited is a rule; the way is not always
// the cheapest.
class MapAStar {
public:
    using TileValidator = std::function<bool(Tile*)>;

    // The tiles from the first step to the end; none when there is no way or nowhere to go.
    std::vector<Tile*> GetPath(Tile* start, Tile* end, const std::vector<Tile*>& blockedList,
                               const BaseCreatureStats* stats, const TileValidator& tileValidator = nullptr);
    // The start and every tile that the points suffice for, in the order in which they are reached.
    std::vector<Tile*> GetTilesInApRange(Tile* start, int ap, const std::vector<Tile*>& blockedList,
                                         const BaseCreatureStats* stats,
                                         const TileValidator& tileValidator = nullptr);
    // The action points that the way to the end costs; 0 when there is no way.
    int GetApCost(Tile* start, Tile* end, const std::vector<Tile*>& blockedList,
                  const BaseCreatureStats* stats, const TileValidator& tileValidator = nullptr);

private:
    struct PathNode {
        QuorvelEngine::Tile* Tile;
        int Parent;  // index of the node it was reached from, -1 for the start
        int MovementCost;
        int PathCost;
        int RemainCost;
        bool IsClosed = false;

        int TotalCost() const { return PathCost + RemainCost; }
    };
    struct Search {
        Tile* End;  // null to reach whatever the points suffice for
        int AvailableAp;
        const std::vector<Tile*>& BlockedList;
        const BaseCreatureStats* Stats;
        const TileValidator& IsValid;
    };

    // Index of the last node that was closed.
    int Run(Tile* start, const Search& search);
    void Push(Tile* tile, int parent, int movementCost, const Search& search);
    void Expand(int index, const Search& search);
    void Improve(PathNode& node, int parent);
    PathNode* FindNode(const Tile* tile);

    // Kept from search to search for their memory.
    std::vector<PathNode> _nodes;
    std::vector<int> _openList;    // indexes of nodes, by total cost at the time they were added
    std::vector<int> _closedList;  // in the order of expansion
};

}  // namespace Veskaran::QuorvelEngine
