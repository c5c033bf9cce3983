#include "client/board/tiles/TilePickColliders.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "engine/board/Tile.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Ray;

namespace {

const TileHighlight* MarkAt(QuorvelEngine::Pos pos) {
    const TileHighlight* mark =
        TileHighlighter::HasInstance() ? TileHighlighter::Instance()->GetHighlight(pos) : nullptr;
    return mark && mark->State != TileHighlightState::Invalid ? mark : nullptr;
}

}  // namespace

Ray RayInWorld(const Vantle::Transform& space, const Ray& ray) {
    const Vantle::Matrix4 toWorld = space.LocalToWorld();
    return {toWorld.TransformPoint(ray.Origin), toWorld.TransformVector(ray.Direction).Normalized()};
}

const TileHighlight* ReachableTileAlong(const Ray& ray) {
    if (!MapController::HasInstance()) return nullptr;
    for (const auto& view : MapController::Instance()->TileControllers()) {
        const TileHighlight* mark = view && view->Tile() ? MarkAt(view->Tile()->MapPos()) : nullptr;
        if (mark && mark->Type != TileHighlightType::Card && view->Collider() &&
            view->Collider()->Intersect(ray))
            return mark;
    }
    return nullptr;
}

// The view of a tile is as large as the world has it, so distances are the same in both.
std::optional<float> TilePickCollider::IntersectLocal(const Ray& ray) const {
    std::optional<float> nearest = ConvexPickCollider::IntersectLocal(ray);
    const auto* view = SceneObject().Component<TileController>();
    if (!view || !view->Tile() || !view->TileModel() || !MarkAt(view->Tile()->MapPos())) return nearest;
    const Ray inWorld = RayInWorld(Transform(), ray);
    for (const Vantle::ModelRenderer* scenery : view->TileModel()->ComponentsBelow<Vantle::ModelRenderer>())
        if (const std::optional<float> distance = Vantle::Meet(*scenery, inWorld, {}))
            nearest = std::min(*distance, nearest.value_or(*distance));
    return nearest;
}

std::optional<float> PalacePickCollider::IntersectLocal(const Ray& ray) const {
    const auto* forwards = SceneObject().Component<Vantle::UIForwardEvents>();
    const Vantle::SceneObject* king = forwards ? forwards->Target.Target() : nullptr;
    const auto* figure = king ? king->Component<Vantle::PickCollider>() : nullptr;
    if (figure && !figure->Enabled()) return std::nullopt;
    const std::optional<float> distance = ConvexPickCollider::IntersectLocal(ray);
    const bool givesWay =
        distance && !MarkAt(QuorvelEngine::Pos::KingPos) && ReachableTileAlong(RayInWorld(Transform(), ray));
    return givesWay ? std::nullopt : distance;
}

}  // namespace Veskaran::QuorvelVantle
