/*
 * Turns a piece's distance field into triangles. SurfaceNet samples the field on a grid and weaves
 * a closed net, CutAlongPaint splits it along hard paint edges, Simplify thins it out, and
 * SplitLongEdges adds points back to fine pieces. Triangulate runs them in this order, since the
 * cuts have to exist before simplifying. Painters stays empty until the cut and from then on runs
 * parallel to Points, which SplitEdges relies on.
 */
#include "bake/models/Surface.h"

#include <meshoptimizer.h>

#include <optional>
#include <unordered_map>
#include <utility>

namespace Bake::Models {

namespace {

// A piece's distances on a grid, and the net of points where they change sign.
class SurfaceNet {
public:
    // The grid starts 1.37 cells below the bounds, so a flat face on their lower side falls
    // between two samples. It ends at least one cell above them: 10.4 cells make 13 samples, the
    // last at 12. A surface within the bounds thus never reaches the border, and the net closes.
    SurfaceNet(const Piece& piece, float cell)
        : _piece(piece), _cell(cell), _origin(piece.Bounds.Min - All(cell * 1.37f)) {
        const Vector3 cells = (piece.Bounds.Max - _origin) / cell;
        _size = {int(cells.x) + 3, int(cells.y) + 3, int(cells.z) + 3};
        _stride = {1, _size[0], _size[0] * _size[1]};
        _distances.resize(size_t(_stride[2]) * size_t(_size[2]));
        _pointOfCell.resize(_distances.size());
    }

    void Weave(Surface& surface) {
        // All samples have to be there before the first visit, as a cell reads corners from
        // neighbouring blocks. Cells stop one short of the samples because each needs a corner
        // beyond itself.
        ForEach({}, _size, BlockSize, [&](const Cell& block) { Sample(block); });
        ForEach({}, {_size[0] - 1, _size[1] - 1, _size[2] - 1}, 1, [&](const Cell& c) { Visit(c, surface); });
    }

private:
    using Cell = std::array<int, 3>;
    static constexpr int BlockSize = 4;

    static void ForEach(const Cell& from, const Cell& to, int step, auto visit) {
        for (int z = from[2]; z < to[2]; z += step)
            for (int y = from[1]; y < to[1]; y += step)
                for (int x = from[0]; x < to[0]; x += step) visit(Cell{x, y, z});
    }
    static Cell Corner(int i) { return {i & 1, i >> 1 & 1, i >> 2}; }
    static Vector3 AsVector(const Cell& c) { return {float(c[0]), float(c[1]), float(c[2])}; }
    int Index(const Cell& c) const { return c[0] + c[1] * _stride[1] + c[2] * _stride[2]; }

    // One sample stands for a block far from the surface.
    void Sample(const Cell& block) {
        // The middle of four samples is at 1.5, and the farthest of them is about 2.6 cells from
        // it. Beyond 6 cells none can be on the other side of the surface, and there only the sign
        // matters.
        const float middle = _piece.Distance(_origin + (AsVector(block) + All(1.5f)) * _cell);
        Cell end;
        for (int axis = 0; axis < 3; ++axis) end[axis] = std::min(block[axis] + BlockSize, _size[axis]);
        ForEach(block, end, 1, [&](const Cell& c) {
            _distances[Index(c)] =
                std::abs(middle) > 6 * _cell ? middle : _piece.Distance(_origin + AsVector(c) * _cell);
        });
    }

    void Visit(const Cell& c, Surface& surface) {
        const int here = Index(c);
        std::array<float, 8> d;
        int inside = 0;
        for (int i = 0; i < 8; ++i) inside += (d[i] = _distances[here + Index(Corner(i))]) < 0;
        // A cell wholly inside or outside gets no point. Its entry in _pointOfCell stays 0 and
        // isn't read, because all four cells around a crossed edge have points.
        if (inside % 8 == 0) return;

        const uint32_t point = _pointOfCell[here] = uint32_t(surface.Points.size());
        surface.Points.push_back(PointIn(c, d));
        // An edge belongs to four cells, and the one that has it at corner 0 makes its two
        // triangles. The other three lie lower along u and v, so the order of ForEach has already
        // given them their points.
        for (int axis = 0; axis < 3; ++axis) {
            int u = (axis + 1) % 3, v = (axis + 2) % 3;
            if ((d[0] < 0) == (d[1 << axis] < 0) || !c[u] || !c[v]) continue;
            // With corner 0 inside, the triangles face up the axis. Swapping u and v turns them
            // round for the opposite case.
            if (d[0] >= 0) std::swap(u, v);
            const uint32_t opposite = _pointOfCell[here - _stride[u] - _stride[v]];
            surface.Triangles.push_back({point, _pointOfCell[here - _stride[u]], opposite});
            surface.Triangles.push_back({point, opposite, _pointOfCell[here - _stride[v]]});
        }
    }

    // The middle of where the surface crosses the cell's edges, drawn onto the surface.
    Vector3 PointIn(const Cell& c, const std::array<float, 8>& d) const {
        Vector3 sum;
        float crossings = 0;
        // Where the bit is already set, other equals i and is skipped, so each of the twelve edges
        // counts once.
        for (int i = 0; i < 8; ++i)
            for (const int other : {i | 1, i | 2, i | 4}) {
                if ((d[i] < 0) == (d[other] < 0)) continue;
                // Distances of -1 and 3 put the crossing at a quarter of the edge.
                sum += Lerp(AsVector(Corner(i)), AsVector(Corner(other)), d[i] / (d[i] - d[other]));
                ++crossings;
            }
        const Vector3 p = _origin + (AsVector(c) + sum / crossings) * _cell;
        // The step is held to half a cell, so a point can't leap far from its cell where the field
        // is uneven.
        return p - _piece.Normal(p, _cell * .2f) * std::clamp(_piece.Distance(p), -_cell / 2, _cell / 2);
    }

    const Piece& _piece;
    float _cell;
    Vector3 _origin;
    Cell _size, _stride;
    std::vector<float> _distances;
    std::vector<uint32_t> _pointOfCell;
};

// Splits each edge where the function says, as a fraction of its length.
void SplitEdges(Surface& s, auto where) {
    // Keyed by both ends, lower index first, so the two triangles at an edge share one new point
    // and no crack opens.
    std::unordered_map<uint64_t, uint32_t> made;
    const auto oldCount = uint32_t(s.Points.size());
    std::vector<Surface::Triangle> open = std::exchange(s.Triangles, {});
    const auto split = [&](const Surface::Triangle& t, int edge) {
        const uint32_t from = t[edge], to = t[(edge + 1) % 3], apex = t[(edge + 2) % 3];
        const auto [a, b] = std::minmax(from, to);
        // Only edges between points from before this call are split, so the work ends. The
        // fraction runs from the lower index to the higher.
        const std::optional<float> fraction = b < oldCount ? where(a, b) : std::nullopt;
        if (!fraction) return false;
        const auto [middle, isNew] = made.try_emplace(uint64_t(a) << 32 | b, uint32_t(s.Points.size()));
        if (isNew) s.Points.push_back(Lerp(s.Points[a], s.Points[b], *fraction));
        if (isNew && !s.Painters.empty()) s.Painters.push_back(s.Painters[a]);
        open.push_back({from, middle->second, apex});
        open.push_back({middle->second, to, apex});
        return true;
    };
    while (!open.empty()) {
        const Surface::Triangle t = open.back();
        open.pop_back();
        // One split at a time: the halves go back to the open list for their other edges. A
        // triangle split on all three sides ends as four.
        if (!split(t, 0) && !split(t, 1) && !split(t, 2)) s.Triangles.push_back(t);
    }
}

// Gives each patch of paint its own points. The simplifier keeps such seams, so paint edges stay crisp.
void CutAlongPaint(Surface& s, const Piece& piece) {
    std::vector<std::pair<int, std::vector<float>>> patches;  // the solid, and its distance from each point
    const auto measure = [&](int solid, std::vector<float>& d) {
        while (d.size() < s.Points.size()) d.push_back(piece.Solids[solid].Distance(s.Points[d.size()]));
    };
    for (int i = 0; i < int(piece.Solids.size()); ++i) {
        if (piece.Solids[i].Role != Solid::Roles::Paint || piece.Solids[i].Soft > 0) continue;
        std::vector<float>& d = patches.emplace_back(i, std::vector<float>()).second;
        measure(i, d);
        SplitEdges(s, [&](uint32_t a, uint32_t b) -> std::optional<float> {
            if ((d[a] < 0) == (d[b] < 0)) return std::nullopt;
            // Keeps the new point off both ends, so no edge shrinks to nothing.
            return std::clamp(d[a] / (d[a] - d[b]), .01f, .99f);
        });
        // The new points lie on this patch's edge and count as exactly 0, where measuring could
        // put them slightly on either side. Points made for later patches are measured after the
        // loop.
        d.resize(s.Points.size(), 0);
    }
    for (auto& [solid, d] : patches) measure(solid, d);

    const std::vector<Vector3> shared = std::exchange(s.Points, {});
    std::unordered_map<uint64_t, uint32_t> made;
    for (Surface::Triangle& t : s.Triangles) {
        // Solid 0 paints what no patch covers, and of overlapping patches the last wins. After the
        // cuts a triangle's corners lie on one side or on the edge, so the sum tells which: 0, 0,
        // -2 is inside.
        int painter = 0;
        for (const auto& [solid, d] : patches)
            if (d[t[0]] + d[t[1]] + d[t[2]] < 0) painter = solid;
        for (uint32_t& corner : t) {
            const auto [copy, isNew] = made.try_emplace(uint64_t(painter) << 32 | corner, s.Points.size());
            if (isNew) s.Points.push_back(shared[corner]), s.Painters.push_back(painter);
            corner = copy->second;
        }
    }
}

void Simplify(Surface& s, float tolerance) {
    constexpr size_t FewestIndices = 24;
    // Also keeps an empty mesh away from the element accesses below.
    if (s.Triangles.size() * 3 <= FewestIndices) return;
    const float* points = &s.Points[0].x;
    const float extent = meshopt_simplifyScale(points, s.Points.size(), sizeof(Vector3));
    uint32_t* indices = s.Triangles[0].data();
    // The library takes its error relative to the mesh's extent, so the tolerance is divided by
    // it. Points that drop out of use stay in the list.
    const size_t left = meshopt_simplify(indices, indices, s.Triangles.size() * 3, points, s.Points.size(),
                                         sizeof(Vector3), FewestIndices, tolerance / extent, 0, nullptr);
    s.Triangles.resize(left / 3);
}

// Baked shading needs points to live on.
void SplitLongEdges(Surface& s) {
    // A pass halves an edge once. With a tolerance of .2 the limit is 15, and an edge of 100
    // shrinks to 50, 25 and 12.5.
    for (int pass = 0; pass < 3; ++pass)
        SplitEdges(s, [&](uint32_t a, uint32_t b) {
            return Norm(s.Points[a] - s.Points[b]) > 3 + 60 * s.Tolerance ? std::optional(.5f) : std::nullopt;
        });
}

}  // namespace

Surface Triangulate(const Piece& piece, float tolerance) {
    float thickness = Endless;
    for (const Solid& solid : piece.Solids)
        if (solid.Role == Solid::Roles::Add) thickness = std::min(thickness, solid.Thickness);
    // At a tolerance of 1 and a Fine of 1, a piece with a solid thinner than .8 is left out.
    if (thickness * piece.Fine < tolerance * .8f) return {};

    Surface s;
    s.Tolerance = std::min(tolerance / piece.Fine, thickness * .45f);
    // A cell is at most .7 of the thinnest solid, so the grid doesn't step over it. The lower
    // limit comes last and wins: it keeps the longest side to about 160 cells.
    s.Cell = std::max(std::min(std::sqrt(s.Tolerance) * 2.2f / piece.Fine, thickness * .7f),
                      Most(piece.Bounds.Max - piece.Bounds.Min) / 160);
    SurfaceNet(piece, s.Cell).Weave(s);
    CutAlongPaint(s, piece);
    // In a single pass, large flat faces outvote the seams, and circles turn into hexagons.
    Simplify(s, s.Tolerance / 8);
    Simplify(s, s.Tolerance);
    if (s.IsFine() && !piece.Solids[0].Color.IsGround) SplitLongEdges(s);
    return s;
}

}  // namespace Bake::Models
