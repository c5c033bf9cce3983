#pragma once

#include "stage/render/Mesh.h"
#include "stage/render/Renderer.h"

namespace Vantle {

// Draws a mesh at its object's place; the unit quad until it is given another.
class MeshRenderer : public Renderer {
public:
    MeshPtr Mesh = Vantle::Mesh::Quad();

    std::optional<Bounds> WorldBounds() const override;
    void Draw(Painter& painter) override;
};

}  // namespace Vantle
