#pragma once

#include <optional>

#include "client/fx/strokel/Shape.h"
#include "stage/Forward.h"

namespace Strokel {

// Writes the quads of all kinds of shapes. A quad's corners are: start left, end left, end right, start
// right.
class MeshWriter {
public:
    // Empties the meshes. With a viewer, quads turn towards it; without one they lie in the plane of x and y.
    MeshWriter(Vantle::Mesh& main, Vantle::Mesh& caps, std::optional<Vector3> viewer);

    Vantle::Mesh& Main() const { return _main; }
    const std::optional<Vector3>& Viewer() const { return _viewer; }

    // The ribbon from this position to the next, with its texture between two values of u, and its caps.
    void AddSegment(std::span<const Vector3> positions, size_t first, const Style& style, Vector2 u,
                    bool correction, Caps caps);
    // The square's corners lie a and b away from its middle, and as far the other way.
    void AddSquare(const Vector3& middle, const Vector3& a, const Vector3& b, float u, const Color& color);

private:
    struct Edge {
        Vector3 Middle, Half;
        float U, Inset;
        Strokel::Color Color;
    };
    static void AddQuad(Vantle::Mesh& mesh, const Edge& start, const Edge& end);

    Vantle::Mesh &_main, &_caps;
    std::optional<Vector3> _viewer;
};

}  // namespace Strokel
