#pragma once

#include "bake/models/Sculpture.h"
#include "bake/models/Surface.h"
#include "stage/render/models/ModelData.h"

namespace Bake::Models {

// A point on a sculpture, with all that its paint depends on but the colours.
struct Spot {
    Vector3 Position, Normal;
    size_t Piece = 0;
    int Painter = 0;
    float Height = 0;     // from 0 at the piece's bottom to 1 at its top
    float Highlight = 0;  // of a dry brush over a ridge
    float Openness = 1;   // to the sky
    std::array<uint8_t, 3> Skin{};

    Vantle::ModelPaint PaintIn(const Sculpture& coat) const;
};

struct ShadedMesh {
    std::vector<Spot> Spots;
    std::vector<uint32_t> Indices;  // clockwise in the game's axes
};

// The triangles of a part that can be seen. Scenery has no underside.
ShadedMesh ShadePart(const Sculpture& sculpture, int part, float tolerance, bool isScenery);

}  // namespace Bake::Models
