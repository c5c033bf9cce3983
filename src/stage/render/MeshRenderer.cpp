/*
 * Draws a mesh and gives its box in the world, both through its object's matrix; without a mesh it
 * does neither.
 */
#include "stage/render/MeshRenderer.h"

#include "stage/render/Painter.h"

namespace Vantle {

std::optional<Bounds> MeshRenderer::WorldBounds() const {
    if (!Mesh) return std::nullopt;
    return TransformBounds(Transform().LocalToWorld(), Mesh->Bounds());
}

void MeshRenderer::Draw(Painter& painter) {
    if (Mesh) painter.Draw(*Mesh, SharedMaterial(), Transform().LocalToWorld());
}

}  // namespace Vantle
