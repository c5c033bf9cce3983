#pragma once

#include <optional>

#include "stage/Forward.h"
#include "vantle/math/Matrix4.h"
#include "vantle/math/Ray.h"

namespace Vantle {

struct ModelData;

// How far along a ray in the model's space the model is met, as it shows at rest. The coarse triangles do for
// a pointer.
std::optional<float> Meet(const ModelData& model, const Ray& ray);
// How far along a ray in the world the model is met, as a camera with this rotation sees it.
std::optional<float> Meet(const ModelRenderer& model, const Ray& ray, const Quaternion& view);

// Where a figure outdoors is drawn: it leans away from a camera high above, to show its face.
Matrix4 Leaning(const Matrix4& toWorld, const Quaternion& view);

}  // namespace Vantle
