/*
 * Searches outward from a start tile, closing the open node with the lowest estimate first. Run
 * takes nodes from the front of the open list and passes them to Expand, which pushes new
 * neighbours and improves those still open. GetPath then follows the parents back from the end,
 * GetApCost adds up that path, and GetTilesInApRange reads the closed list. Nodes refer to each
 * other by index, since a growing vector may move them. Run clears the shared lists, so a
 * validator must not start another search on the same object.
 */
#include "engine/board/MapAStar.h"

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/board/Tile.h"

namespace Veskaran::QuorvelEngine {

std::vector<Tile*> MapAStar::GetPath(Tile* start, Tile* end, const std::vector<Tile*>& blockedList,
                                     const BaseCreatureStats* stats, const TileValidator& tileValidator) {
    std::vector<Tile*> path;
    if (!start || !end) return path;
    const int last = Run(start, {end, 0, blockedList, stats, tileValidator});
    // The open list ran dry before the end was reached. When start and end are the same tile, the
    // path below is empty too, as the start is left out.
    if (_nodes[size_t(last)].Tile != end) return path;
    for (int index = last; _nodes[size_t(index)].Parent >= 0; index = _nodes[size_t(index)].Parent)
        path.push_back(_nodes[size_t(index)].Tile);
    std::reverse(path.begin(), path.end());
    return path;
}

std::vector<Tile*> MapAStar::GetTilesInApRange(Tile* start, int ap, const std::vector<Tile*>& blockedList,
                                               const BaseCreatureStats* stats,
                                               const TileValidator& tileValidator) {
    std::vector<Tile*> tiles;
    if (!start) return tiles;
    // The start is closed without a check of its cost, so it is in the result even with 0 points.
    Run(start, {nullptr, ap, blockedList, stats, tileValidator});
    for (const int index : _closedList) tiles.push_back(_nodes[size_t(index)].Tile);
    return tiles;
}

int MapAStar::GetApCost(Tile* start, Tile* end, const std::vector<Tile*>& blockedList,
                        const BaseCreatureStats* stats, const TileValidator& tileValidator) {
    int cost = 0;
    for (const Tile* tile : GetPath(start, end, blockedList, stats, tileValidator))
        cost += tile->GetMovementCost(stats);
    return cost;
}

int MapAStar::Run(Tile* start, const Search& search) {
    _nodes.clear();
    _openList.clear();
    _closedList.clear();
    Push(start, -1, 0, search);
    int current = 0;
    while (!_openList.empty()) {
        current = _openList.front();
        _openList.erase(_openList.begin());
        _nodes[size_t(current)].IsClosed = true;
        _closedList.push_back(current);
        if (_nodes[size_t(current)].Tile == search.End) break;
        Expand(current, search);
    }
    return current;
}

void MapAStar::Push(Tile* tile, int parent, int movementCost, const Search& search) {
    const int pathCost = parent < 0 ? 0 : _nodes[size_t(parent)].PathCost + movementCost;
    const int remainCost = search.End ? Pos::HexDistance(tile->MapPos(), search.End->MapPos()) : 0;
    _nodes.push_back({tile, parent, movementCost, pathCost, remainCost});
    // Going in before the first dearer node puts a node behind those of equal cost, so ties are
    // taken in the order they were pushed.
    const auto dearer = std::find_if(_openList.begin(), _openList.end(), [&](int index) {
        return _nodes[size_t(index)].TotalCost() > pathCost + remainCost;
    });
    _openList.insert(dearer, int(_nodes.size()) - 1);
}

void MapAStar::Expand(int index, const Search& search) {
    for (Tile* neighbour : _nodes[size_t(index)].Tile->AdjacentTiles()) {
        PathNode* known = FindNode(neighbour);
        if (known) {
            if (!known->IsClosed) Improve(*known, index);
            continue;
        }
        // The end gets no exception: if it is blocked or refused by the validator, there is no
        // path. The start is never tested.
        if (Common::Contains(search.BlockedList, neighbour)) continue;
        if (search.IsValid && !search.IsValid(neighbour)) continue;
        const int movementCost = neighbour->GetMovementCost(search.Stats);
        // Points limit only a search without an end. A tile too dear from here gets no node, so a
        // cheaper neighbour can still add it later.
        const bool isInRange = _nodes[size_t(index)].PathCost + movementCost <= search.AvailableAp;
        if (search.End || isInRange) Push(neighbour, index, movementCost, search);
    }
}

// The node keeps its place in the open list whatever it costs now.
void MapAStar::Improve(PathNode& node, int parent) {
    // Entering a tile costs the same from any side, so comparing the parents is enough. If a
    // parent at 2 replaces one at 3 for a tile that costs 2, its path drops from 5 to 4. Only open
    // nodes come here, and they have no children yet whose costs would need updating.
    const int cost = _nodes[size_t(parent)].PathCost;
    const int oldCost = node.Parent < 0 ? 0 : _nodes[size_t(node.Parent)].PathCost;
    if (cost >= oldCost) return;
    node.Parent = parent;
    node.PathCost = cost + node.MovementCost;
}

// Expand looks here before it pushes, so a tile has at most one node. The pointer is good only
// until the next Push.
MapAStar::PathNode* MapAStar::FindNode(const Tile* tile) {
    return Common::FindBy(_nodes, tile, &PathNode::Tile);
}

}  // namespace Veskaran::QuorvelEngine
