#pragma once

#include <array>
#include <map>
#include <vector>

#include "engine/board/Pos.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::QuorvelVantle {

// The corners and sides that the tiles of a board share, from which it finds the line around any set of them.
class TilePerimeter {
public:
    void AddTile(QuorvelEngine::Pos pos, const Vantle::Vector3& centre);
    // One closed loop, its first point repeated at its end. Positions that weren't added don't count.
    std::vector<Vantle::Vector3> Around(const std::vector<QuorvelEngine::Pos>& positions) const;

private:
    struct Edge {
        size_t StartVertex, EndVertex;

        bool Touches(size_t vertex) const { return vertex == StartVertex || vertex == EndVertex; }
    };

    // Both add what isn't there yet.
    size_t VertexAt(const Vantle::Vector3& corner);
    size_t EdgeBetween(size_t start, size_t end);

    std::vector<Vantle::Vector3> _edgeVertices;
    std::vector<Edge> _edges;
    std::map<QuorvelEngine::Pos, std::array<size_t, 6>, QuorvelEngine::PosComparer> _tileEdges;
};

}  // namespace Veskaran::QuorvelVantle
