/*
 * Decides what a picking ray meets on the board: a tile, a sign on it, a marked tile's scenery or
 * the palace. Rays are taken into the world first, so that one ray can be tried against many
 * tiles. TilePickCollider answers with the distance to its ground or signs, and at times its
 * scenery, but gives way to the mark on the king's tile. The palace gives way to that mark too,
 * and to whatever ReachableTileAlong or IsSignAlong finds, however far behind it lies.
 */
#include "client/board/tiles/TilePickColliders.h"

#include <algorithm>
#include <cmath>

#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "engine/board/Tile.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "vantle/math/Plane.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Ray;

namespace {

// An Invalid highlight counts as none, so callers only need to test for null.
const TileHighlight* MarkAt(QuorvelEngine::Pos pos) {
    const TileHighlight* mark = TileHighlighter::GetHighlight(pos);
    return mark && mark->State != TileHighlightState::Invalid ? mark : nullptr;
}

// The first hit is compared with itself, as nearest is still empty then; without a hit it stays
// empty.
std::optional<float> MeetSign(const TileController& view, const Ray& inWorld) {
    std::optional<float> nearest;
    for (const Vantle::Transform* sign : view.GetSignTransforms())
        for (const Vantle::ModelRenderer* model :
             sign->SceneObject().ComponentsBelow<Vantle::ModelRenderer>())
            if (const std::optional<float> distance = Vantle::Meet(*model, inWorld, {}))
                nearest = std::min(*distance, nearest.value_or(*distance));
    return nearest;
}

// A tree lets the next tile's mark be seen around it. Houses, towers and peaks hide it.
bool HasTreesAtMost(const QuorvelEngine::Tile& tile) {
    return tile.Category() == QuorvelEngine::TileCategory::Base &&
           tile.Type() != QuorvelEngine::TileType::Mountains;
}

}  // namespace

Ray RayInWorld(const Vantle::Transform& space, const Ray& ray) {
    const Vantle::Matrix4 toWorld = space.LocalToWorld();
    return {toWorld.TransformPoint(ray.Origin), toWorld.TransformVector(ray.Direction).Normalized()};
}

std::optional<float> MeetKingsMark(const Ray& ray) {
    constexpr float FrameReach = .75f, Height = .03f;  // of the drawn mark, from its middle to its sides
    const auto* view = MapController::HasInstance()
                           ? MapController::Instance()->GetTileController(QuorvelEngine::Pos::KingPos)
                           : nullptr;
    if (!view || !MarkAt(QuorvelEngine::Pos::KingPos)) return std::nullopt;
    const Vantle::Matrix4 toTile = view->Transform().WorldToLocal();
    // The direction isn't normalised, so that the distance found also holds on the ray that was
    // passed in.
    const Ray onTile{toTile.TransformPoint(ray.Origin), toTile.TransformVector(ray.Direction)};
    const std::optional<float> distance =
        Vantle::Plane{Vantle::Vector3::Up, Vantle::Vector3::Up * Height}.Intersect(onTile);
    if (!distance) return std::nullopt;
    const Vantle::Vector3 place = onTile.GetPoint(*distance);
    // Absolute values fold the hexagon into one quarter, where only the side across x and one
    // slanting side are left to test. At x = 0.6 and z = 0.5 the slope is 0.3 + 0.433 = 0.733,
    // inside 0.75; at z = 0.6 it is 0.82, outside.
    const float side = std::abs(place.x), slope = side * .5f + std::abs(place.z) * .866f;
    return std::max(side, slope) < FrameReach ? distance : std::nullopt;
}

const TileHighlight* ReachableTileAlong(const Ray& ray) {
    if (!MapController::HasInstance()) return nullptr;
    if (MeetKingsMark(ray)) return MarkAt(QuorvelEngine::Pos::KingPos);
    // The first tile met in the controllers' order is returned, not the nearest. Marks of the type
    // Card don't count as reachable.
    for (const auto& view : MapController::Instance()->TileControllers()) {
        const TileHighlight* mark = MarkAt(view->Tile()->MapPos());
        if (mark && mark->Type != TileHighlightType::Card && view->Collider() &&
            view->Collider()->Intersect(ray))
            return mark;
    }
    return nullptr;
}

bool IsSignAlong(const Ray& ray) {
    return MapController::HasInstance() &&
           std::ranges::any_of(MapController::Instance()->TileControllers(),
                               [&](const TileController* view) { return MeetSign(*view, ray).has_value(); });
}

std::optional<float> TilePickCollider::MeetGround(const Ray& inWorld) const {
    const Vantle::Matrix4 toTile = Transform().WorldToLocal();
    // Called by its class name, since a plain call would run the override below, which calls
    // MeetGround again.
    const std::optional<float> ground = ConvexPickCollider::IntersectLocal(
        {toTile.TransformPoint(inWorld.Origin), toTile.TransformVector(inWorld.Direction)});
    const auto* view = SceneObject().Component<TileController>();
    const std::optional<float> sign = view && view->Tile() ? MeetSign(*view, inWorld) : std::nullopt;
    return sign ? std::min(*sign, ground.value_or(*sign)) : ground;
}

// The view of a tile is as large as the world has it, so distances are the same in both.
std::optional<float> TilePickCollider::IntersectLocal(const Ray& ray) const {
    const auto isMarked = [](const TileController& view) { return MarkAt(view.Tile()->MapPos()); };
    const Ray inWorld = RayInWorld(Transform(), ray);
    if (MeetKingsMark(inWorld)) return std::nullopt;
    std::optional<float> nearest = MeetGround(inWorld);
    const auto* own = SceneObject().Component<TileController>();
    // Scenery counts only on a marked tile; any other is picked by its ground and signs alone.
    if (!own->Tile() || !isMarked(*own) || !own->TileModel()) return nearest;
    const bool isSeenThrough = HasTreesAtMost(*own->Tile());
    // The tile itself is among these views. With trees at most, a ray that meets marked ground,
    // its own included, keeps the distance found so far; with other scenery only a marked tile's
    // sign does that. Otherwise a house met at 8 in front of its ground at 10 gives 8.
    for (const auto& view : MapController::Instance()->TileControllers()) {
        const auto* other = isMarked(*view) ? view->SceneObject().Component<TilePickCollider>() : nullptr;
        if (other && (isSeenThrough ? other->MeetGround(inWorld) : MeetSign(*view, inWorld))) return nearest;
    }
    for (const Vantle::ModelRenderer* scenery : own->TileModel()->ComponentsBelow<Vantle::ModelRenderer>())
        if (const std::optional<float> distance = Vantle::Meet(*scenery, inWorld, {}))
            nearest = std::min(*distance, nearest.value_or(*distance));
    return nearest;
}

std::optional<float> PalacePickCollider::IntersectLocal(const Ray& ray) const {
    const auto* forwards = SceneObject().Component<Vantle::UIForwardEvents>();
    const Vantle::SceneObject* king = forwards ? forwards->Target.Target() : nullptr;
    const auto* figure = king ? king->Component<Vantle::PickCollider>() : nullptr;
    // The palace can't be picked while the king's own collider is switched off. Without a target
    // or a collider there, its own shape decides.
    if (figure && !figure->Enabled()) return std::nullopt;
    const std::optional<float> distance = ConvexPickCollider::IntersectLocal(ray);
    if (!distance) return distance;
    const Ray inWorld = RayInWorld(Transform(), ray);
    // Asked only after the palace's own shape is met, which spares most rays the search through
    // all tiles.
    return ReachableTileAlong(inWorld) || IsSignAlong(inWorld) ? std::nullopt : distance;
}

}  // namespace Veskaran::QuorvelVantle
