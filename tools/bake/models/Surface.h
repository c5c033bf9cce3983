#pragma once

#include <array>

#include "bake/models/Field.h"

namespace Bake::Models {

// The triangles of one piece. Seen from outside they run anticlockwise in the axes of the sources.
struct Surface {
    using Triangle = std::array<uint32_t, 3>;

    std::vector<Vector3> Points;
    std::vector<int> Painters;  // for each point, the solid whose colour it wears
    std::vector<Triangle> Triangles;
    float Cell = 0;       // how far apart the field was sampled
    float Tolerance = 0;  // how far the triangles may stray from it

    // Whether it has points enough for highlights on its edges.
    bool IsFine() const { return Tolerance < .5f; }
};

// The tolerance is the one knob for detail. A piece that is too thin for it has no triangles.
Surface Triangulate(const Piece& piece, float tolerance);

}  // namespace Bake::Models
