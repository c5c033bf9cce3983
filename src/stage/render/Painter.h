#pragma once

#include "stage/Forward.h"
#include "stage/render/Material.h"
#include "stage/render/Mesh.h"
#include "vantle/math/Rect.h"

namespace Vantle {

// Draws at once into a camera's picture, in the order of the calls. Renderers and a camera's hooks get one.
class Painter {
public:
    // The viewport is in pixels of the target that is bound.
    Painter(const Vantle::Camera* camera, const Matrix4& worldToClip, const Rect& viewport,
            ShaderFeatures features = ShaderFeatures::None);

    // Null while drawing on top of all cameras.
    const Vantle::Camera* Camera() const { return _camera; }
    const Matrix4& WorldToClip() const { return _worldToClip; }
    const Rect& Viewport() const { return _viewport; }

    // All its triangles, or so many indices from the first.
    void Draw(const Mesh& mesh, const Material& material, const Matrix4& toWorld = {}, size_t firstIndex = 0,
              size_t indexCount = SIZE_MAX);
    // Covers the viewport, or a part of it that is given within Mesh::Quad; the texture coordinates run from
    // 0 to 1.
    void DrawFullScreen(const Material& material, const Mesh& part = *Mesh::Quad());
    // Until the renderer or hook is done, nothing is drawn outside the pixels that these two corners in the
    // world span. It costs nothing, unlike clipping in a shader.
    void Clip(const Vector3& corner, const Vector3& oppositeCorner);
    void StopClipping();

    // Makes a material the current one, for renderers that send triangles of their own. Null when its shader
    // is broken.
    ShaderProgram* Use(const Material& material, const Matrix4& toWorld,
                       ShaderFeatures features = ShaderFeatures::None);

private:
    const Vantle::Camera* _camera;
    Matrix4 _worldToClip;
    Rect _viewport;
    ShaderFeatures _features;
};

}  // namespace Vantle
