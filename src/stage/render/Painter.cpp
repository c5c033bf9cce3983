/*
 * Sends meshes to OpenGL at once. Use picks the program for the material's keywords and the
 * features, then sets the matrices, the state and the winding; Draw adds the mesh and its range of
 * indices. DrawFullScreen takes the same path through a temporary Painter with its own matrix.
 * Clipping is state of the context, so it holds for other painters too until it is switched off.
 */
#include "stage/render/Painter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "stage/render/Gl.h"
#include "stage/render/shaders/ShaderProgram.h"

namespace Vantle {

namespace {

bool IsMirroring(const Matrix4& m) {
    const auto axis = [&](int i) { return Vector3{m(0, i), m(1, i), m(2, i)}; };
    // The sign of the determinant: a scale of (-1, 1, 1) gives -1 and swaps left and right.
    return axis(0).Cross(axis(1)).Dot(axis(2)) < 0;
}

}  // namespace

Painter::Painter(const Vantle::Camera* camera, const Matrix4& worldToClip, const Rect& viewport,
                 ShaderFeatures features)
    : _camera(camera), _worldToClip(worldToClip), _viewport(viewport), _features(features) {}

ShaderProgram* Painter::Use(const Material& material, const Matrix4& toWorld, ShaderFeatures features) {
    ShaderProgram& program = material.Shader().Program(material.Keywords(), _features | features);
    if (!program.IsSound()) return nullptr;
    static const PropertyId ToClipId("ToClip"), ToWorldId("ToWorld"), ViewportId("Viewport");
    Gl::Values().SetMatrix(ToClipId, _worldToClip);
    Gl::Values().SetMatrix(ToWorldId, toWorld);
    Gl::Values().SetVector(ViewportId, {_viewport.x, _viewport.y, 1 / _viewport.width, 1 / _viewport.height});
    program.Use(material);
    Gl::Apply(material.State);
    // Front faces are clockwise, but a mirroring matrix reverses them; without the switch, culling
    // would remove the wrong side.
    glFrontFace(IsMirroring(toWorld) ? GL_CCW : GL_CW);
    return &program;
}

void Painter::Draw(const Mesh& mesh, const Material& material, const Matrix4& toWorld, size_t firstIndex,
                   size_t indexCount) {
    // Also keeps the subtraction below from wrapping around. With 12 indices and a first of 6, the
    // default count is cut to 6.
    if (firstIndex >= mesh.Indices.size() || indexCount == 0) return;
    if (Use(material, toWorld) && mesh.Bind())
        Gl::DrawTriangles(firstIndex, std::min(indexCount, mesh.Indices.size() - firstIndex));
}

void Painter::DrawFullScreen(const Material& material, const Mesh& part) {
    // The quad lies on the near plane, so that it passes any depth test.
    const Matrix4 toClip = Matrix4::Transform({0, 0, -1}, Quaternion::Identity, {2, 2, 1});
    // Doubling the quad's -.5 to .5 fills clip space from -1 to 1.
    Painter(_camera, toClip, _viewport, _features).Draw(part, material);
}

void Painter::Clip(const Vector3& corner, const Vector3& oppositeCorner) {
    const auto toPixel = [&](const Vector3& p) {
        const Matrix4& m = _worldToClip;
        // A corner behind the camera has a w of zero or less, which would divide by zero or flip
        // the point to the other side.
        const float w = std::max(m(3, 0) * p.x + m(3, 1) * p.y + m(3, 2) * p.z + m(3, 3), 1e-6f);
        // Maps -w to w onto 0 to 1: an x of 1 with a w of 2 gives .75. The clamp below then keeps
        // the corner within the viewport.
        const Vector2 part = m.TransformPoint(p).XY() / (2 * w) + Vector2{.5f, .5f};
        return std::pair(int(std::lround(_viewport.x + std::clamp(part.x, 0.f, 1.f) * _viewport.width)),
                         int(std::lround(_viewport.y + std::clamp(part.y, 0.f, 1.f) * _viewport.height)));
    };
    const auto [x0, y0] = toPixel(corner);
    const auto [x1, y1] = toPixel(oppositeCorner);
    glEnable(GL_SCISSOR_TEST);
    // The corners may come out in either order, while the scissor wants the lower left one and a
    // size that isn't negative.
    glScissor(std::min(x0, x1), std::min(y0, y1), std::abs(x1 - x0), std::abs(y1 - y0));
}

void Painter::StopClipping() { glDisable(GL_SCISSOR_TEST); }

}  // namespace Vantle
