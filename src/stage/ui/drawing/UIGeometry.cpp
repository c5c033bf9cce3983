/*
 * Builds a widget's mesh quad by quad and keeps Runs in step with Vertices, so that each run
 * covers neighbouring quads of one texture.
 */
#include "stage/ui/drawing/UIGeometry.h"

namespace Vantle {

void UIGeometry::Clear() {
    Vertices.clear();
    Runs.clear();
    Solid.reset();
}

void UIGeometry::AddQuad(const TexturePtr& texture, const std::array<Vertex, 4>& corners) {
    // Only the last run is compared: textures A, A, B, A give three runs, ending at vertices 8, 12
    // and 16.
    if (Runs.empty() || Runs.back().Texture.lock() != texture)
        Runs.push_back({texture, int(Vertices.size())});
    Vertices.insert(Vertices.end(), corners.begin(), corners.end());
    Runs.back().EndVertex = int(Vertices.size());
}

void UIGeometry::AddQuad(const TexturePtr& texture, const Span& place, const Span& uv, Color32 color) {
    if (place.Size().x <= 0 || place.Size().y <= 0) return;
    const auto corner = [&](float x, float y) {
        return Vertex{place.At({x, y}).AddZ(0), uv.At({x, y}), color};
    };
    AddQuad(texture, {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
}

}  // namespace Vantle
