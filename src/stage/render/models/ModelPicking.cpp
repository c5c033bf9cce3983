/*
 * Finds how far along a ray a model is met. The Meet for a renderer brings the ray from the world
 * into the model's space, leaning included, and hands it to the Meet for the data, which tries the
 * coarse triangles of each part that isn't hidden at rest. Current poses play no role. Leaning
 * also serves ModelRenderer::Prepare.
 */
#include "stage/render/models/ModelPicking.h"

#include <algorithm>
#include <cmath>

#include "stage/render/models/ModelRenderer.h"
#include "vantle/math/Angles.h"

namespace Vantle {
namespace {

// Seen from any higher, in degrees, a figure shows its scalp.
constexpr float SteepestView = 28;

// Solves for the weights u of b and v of c at the point where the ray crosses the plane. Either
// side of the triangle counts. With a = (0, 0, 0), b = (1, 0, 0), c = (0, 1, 0) and a ray from
// (.25, .25, -2) along +z, the slope is -1, u and v are .25 and the distance is 2.
std::optional<float> MeetTriangle(const Ray& ray, const Vector3& a, const Vector3& b, const Vector3& c) {
    const Vector3 ab = b - a, ac = c - a, across = ray.Direction.Cross(ac);
    const float slope = ab.Dot(across);
    if (std::abs(slope) < 1e-9f) return std::nullopt;
    const Vector3 fromA = ray.Origin - a, around = fromA.Cross(ab);
    const float u = fromA.Dot(across) / slope, v = ray.Direction.Dot(around) / slope;
    const float distance = ac.Dot(around) / slope;
    return u >= 0 && v >= 0 && u + v <= 1 && distance >= 0 ? std::optional(distance) : std::nullopt;
}

bool IsHidden(const ModelData& model, int node) {
    return node >= 0 &&
           (model.Nodes[size_t(node)].IsHidden || IsHidden(model, model.Nodes[size_t(node)].Parent));
}

}  // namespace

std::optional<float> Meet(const ModelData& model, const Ray& ray) {
    if (!model.Bounds.Intersect(ray)) return std::nullopt;
    std::optional<float> nearest;
    for (const ModelPart& part : model.Parts) {
        if (IsHidden(model, part.Node)) continue;
        const Matrix4 toPart = part.Node < 0 ? Matrix4() : model.RestMatrix(part.Node).Inverse();
        // The ray's direction isn't of length one where a part is scaled, so that distances stay the model's.
        const Ray own{toPart.TransformPoint(ray.Origin), toPart.TransformVector(ray.Direction)};
        const auto& [vertices, indices] = part.Mesh(ModelDetail::Coarse);
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            const auto corner = [&](size_t index) { return vertices[indices[i + index]].Position(); };
            const std::optional<float> distance = MeetTriangle(own, corner(0), corner(1), corner(2));
            if (distance) nearest = std::min(*distance, nearest.value_or(*distance));
        }
    }
    return nearest;
}

std::optional<float> Meet(const ModelRenderer& model, const Ray& ray, const Quaternion& view) {
    if (!model.Model()) return std::nullopt;
    const bool leans = model.Leans && model.Model()->Kind == ModelKind::Figure;
    const Matrix4 toWorld = model.Transform().LocalToWorld();
    const Matrix4 toModel = (leans ? Leaning(toWorld, view) : toWorld).Inverse();
    const Vector3 way = toModel.TransformVector(ray.Direction);
    // In a model scaled by 2 the way has length .5, so 3 units there are 3 / .5 = 6 in the world.
    const float scale = way.Length();
    const std::optional<float> distance =
        Meet(*model.Model(), {toModel.TransformPoint(ray.Origin), way / scale});
    return distance ? std::optional(*distance / scale) : std::nullopt;
}

Matrix4 Leaning(const Matrix4& toWorld, const Quaternion& view) {
    // Rounding can push the sine slightly past 1, for which asin gives no number.
    const float pitch = std::asin(std::clamp(-(view * Vector3::Forward).y, -1.f, 1.f)) * DegreesPerRadian;
    if (pitch <= SteepestView) return toWorld;
    const Quaternion lean = Quaternion::AngleAxis(pitch - SteepestView, view * Vector3::Right);
    // Turns about the object's own position, which stays where it is. A camera looking down at 50
    // degrees gives a lean of 22.
    return Matrix4::Transform(toWorld.Position() - lean * toWorld.Position(), lean) * toWorld;
}

}  // namespace Vantle
