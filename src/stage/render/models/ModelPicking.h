#pragma once

#include <optional>

#include "stage/Forward.h"
#include "vantle/math/Matrix4.h"
#include "vantle/math/Ray.h"

namespace Vantle {

struct ModelData;

// How far along a ray, both in the model's space, it meets what the model shows at rest. The coarse triangles
// do for a pointer.
std::optional<float> Meet(const ModelData& model, const Ray& ray);
// The same in the world, as a camera with this rotation sees the model.
std::optional<float> Meet(const ModelRenderer& model, const Ray& ray, const Quaternion& view);

// Where a figure outdoors is drawn: it leans away from a camera high above, to show its face.
Matrix4 Leaning(const Matrix4& toWorld, const Quaternion& view);

}  // namespace Vantle
