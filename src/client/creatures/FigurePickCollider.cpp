#include "client/creatures/FigurePickCollider.h"

#include "client/board/tiles/TilePickColliders.h"
#include "client/creatures/CreatureController.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

std::optional<float> FigurePickCollider::IntersectLocal(const Vantle::Ray& ray) const {
    const std::optional<float> distance = BoxPickCollider::IntersectLocal(ray);
    const auto* view = SceneObject().Component<CreatureController>();
    const Vantle::Camera* board = Vantle::Camera::Main();
    if (!distance || !view || !board || !EndsOnReachableTile(Transform(), ray)) return distance;
    const Vantle::Matrix4 toWorld = Transform().LocalToWorld();
    const Vantle::Ray inWorld{toWorld.TransformPoint(ray.Origin),
                              toWorld.TransformVector(ray.Direction).Normalized()};
    const bool isSeen =
        view->LastActualAlpha() > 0 && Vantle::Meet(view->Figure(), inWorld, board->Transform().Rotation());
    return isSeen ? distance : std::nullopt;
}

}  // namespace Veskaran::QuorvelVantle
