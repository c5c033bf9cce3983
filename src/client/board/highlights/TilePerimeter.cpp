#include "client/board/highlights/TilePerimeter.h"

#include <algorithm>
#include <set>

#include "client/board/tiles/TileMeasurements.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Pos;
using Vantle::Vector3;

void TilePerimeter::AddTile(Pos pos, const Vector3& centre) {
    static const TileMeasurements tile({2, 1});
    const auto corner = [&](int index) {
        return VertexAt(centre + Vantle::Quaternion::Euler(0, 90, 0) * tile.GetCornerOffset(index % 6));
    };
    for (int side = 0; side < 6; ++side) {
        const size_t start = corner(side);
        _tileEdges[pos][size_t(side)] = EdgeBetween(start, corner(side + 1));
    }
}

size_t TilePerimeter::VertexAt(const Vector3& corner) {
    constexpr float SameCorner = 0.4f;
    for (size_t vertex = 0; vertex < _edgeVertices.size(); ++vertex)
        if (Distance(_edgeVertices[vertex], corner) < SameCorner) return vertex;
    _edgeVertices.push_back(corner);
    return _edgeVertices.size() - 1;
}

size_t TilePerimeter::EdgeBetween(size_t start, size_t end) {
    for (size_t edge = 0; edge < _edges.size(); ++edge)
        if (_edges[edge].Touches(start) && _edges[edge].Touches(end)) return edge;
    _edges.push_back({start, end});
    return _edges.size() - 1;
}

std::vector<Vector3> TilePerimeter::Around(const std::vector<Pos>& positions) const {
    // A side that two of the tiles share lies inside.
    std::set<size_t> boundary;
    for (const auto& [pos, sides] : _tileEdges)
        if (std::ranges::count(positions, pos) > 0)
            for (const size_t side : sides)
                if (!boundary.erase(side)) boundary.insert(side);
    if (boundary.empty()) return {};

    auto next = std::prev(boundary.end());
    size_t vertex = _edges[*next].StartVertex;
    std::vector points{_edgeVertices[vertex]};
    while (next != boundary.end()) {
        const Edge& edge = _edges[*next];
        boundary.erase(next);
        vertex = vertex == edge.StartVertex ? edge.EndVertex : edge.StartVertex;
        points.push_back(_edgeVertices[vertex]);
        next = std::ranges::find_if(boundary, [&](size_t side) { return _edges[side].Touches(vertex); });
    }
    return points;
}

}  // namespace Veskaran::QuorvelVantle
