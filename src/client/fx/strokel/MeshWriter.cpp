/*
 * Builds quads from ribbon segments and single squares and appends them to two meshes, one for the
 * shapes and one for their caps. AddSegment and AddSquare only work out a start and an end edge;
 * AddQuad makes corners and triangles of them. The meshes are emptied on construction, so one
 * writer has to serve a whole build.
 */
#include "client/fx/strokel/MeshWriter.h"

#include <algorithm>

#include "stage/render/Mesh.h"

namespace Strokel {

MeshWriter::MeshWriter(Vantle::Mesh& main, Vantle::Mesh& caps, std::optional<Vector3> viewer)
    : _main(main), _caps(caps), _viewer(viewer) {
    main.Clear();
    caps.Clear();
}

void MeshWriter::AddSegment(std::span<const Vector3> positions, size_t first, const Style& style, Vector2 u,
                            bool correction, Caps caps) {
    const Vector3 &a = positions[first], &b = positions[first + 1];
    const Vector3 side =
        (_viewer ? (b - a).Cross(*_viewer - a) : Vector3{a.y - b.y, b.x - a.x, 0}).Normalized();
    const float widest = std::max(style.Widths[first], style.Widths[first + 1]);
    const auto edgeAt = [&](size_t index, float along) {
        const float width = style.Widths[index];
        // With widths 4 and 2 the narrow end gets an inset of 2 / 8 = 0.25, so v runs from 0.25 to
        // 0.75 there and the texture keeps its scale.
        const float inset = correction ? (widest - width) / (2 * widest) : 0;
        return Edge{positions[index], side * (width / 2), along, inset, style.Colors[index]};
    };
    AddQuad(_main, edgeAt(first, u.x), edgeAt(first + 1, u.y));

    const auto beyond = [&](size_t index, float direction, Cap cap) {
        // A cap is as long as the ribbon is wide at that end. Its u runs from 1 (Right) or 0
        // (Left) at the outer edge to 0.5 at the ribbon.
        Edge edge = edgeAt(index, cap == Cap::Right ? 1 : 0);
        edge.Middle += (b - a).Normalized() * (direction * style.Widths[index]);
        return edge;
    };
    if (caps.Start != Cap::None) AddQuad(_caps, beyond(first, -1, caps.Start), edgeAt(first, 0.5f));
    if (caps.End != Cap::None) AddQuad(_caps, edgeAt(first + 1, 0.5f), beyond(first + 1, 1, caps.End));
}

void MeshWriter::AddSquare(const Vector3& middle, const Vector3& a, const Vector3& b, float u,
                           const Color& color) {
    const Vector3 up = (a + b) / 2, along = (b - a) / 2;
    AddQuad(_main, {middle - along, up, 0, 0, color}, {middle + along, up, u, 0, color});
}

void MeshWriter::AddQuad(Vantle::Mesh& mesh, const Edge& start, const Edge& end) {
    // Taken before the corners are added, since indices count from the start of the mesh: a third
    // quad starts at 8.
    const uint32_t first = uint32_t(mesh.Positions.size());
    const auto addCorner = [&](const Edge& edge, bool isLeft) {
        mesh.Positions.push_back(isLeft ? edge.Middle + edge.Half : edge.Middle - edge.Half);
        mesh.Uvs.push_back({edge.U, isLeft ? 1 - edge.Inset : edge.Inset});
        mesh.Colors.push_back(Vantle::Color32(edge.Color));
    };
    addCorner(start, true);
    addCorner(end, true);
    addCorner(end, false);
    addCorner(start, false);
    for (const uint32_t corner : {0, 1, 3, 3, 1, 2}) mesh.Indices.push_back(first + corner);
}

}  // namespace Strokel
