#include "client/creatures/FigurePickCollider.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/tiles/TilePickColliders.h"
#include "client/creatures/ClearSight.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/TargetOutlines.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Ray;

namespace {

Vantle::Quaternion BoardView() {
    const Vantle::Camera* board = Vantle::Camera::Main();
    return board ? board->Transform().Rotation() : Vantle::Quaternion();
}

bool IsSeenAlong(const CreatureController& view, const Ray& ray) {
    return view.LastActualAlpha() > 0 && Vantle::Meet(view.Figure(), ray, BoardView());
}

// On what the hero may step, or whom he may strike.
bool DoesAnythingShineAlong(const Ray& ray) {
    const auto isMet = [&](const auto& view) { return IsTarget(*view) && IsSeenAlong(*view, ray); };
    return ReachableTileAlong(ray) ||
           (CreatureControllerManager::HasInstance() &&
            std::ranges::any_of(CreatureControllerManager::Instance()->CreatureControllers(), isMet));
}

// The King is faint while he hides a hero, who is the one to be found there, unless only the King can be
// struck.
bool ShowsHeroBehind(const CreatureController& view, const Ray& ray) {
    if (!view.Creature()->IsKing() || view.LastActualAlpha() == 1) return false;
    const bool isTarget = IsTarget(view);
    return std::ranges::any_of(CreatureControllerManager::Instance()->CreatureControllers(),
                               [&](const auto& other) {
                                   return other.Target() != &view && other->Creature()->IsHero() &&
                                          (!isTarget || IsTarget(*other)) && IsSeenAlong(*other, ray);
                               });
}

// The King may stand behind his castle. Others are faint where they hide what can be chosen.
bool IsSolid(const CreatureController& view) {
    return IsTarget(view) ||
           (view.LastActualAlpha() > 0 && !view.Creature()->IsKing() && !ClearSight::IsFaint(view));
}

}  // namespace

std::optional<float> FigurePickCollider::IntersectLocal(const Ray& ray) const {
    const std::optional<float> distance = BoxPickCollider::IntersectLocal(ray);
    const auto* view = SceneObject().Component<CreatureController>();
    if (!view->Creature()) return distance;
    // A dragged card may be meant for the tile behind a head.
    if (!distance && PlayerInput::HasInstance() && PlayerInput::Instance()->IsDraggingCard()) return distance;
    const Ray inWorld = RayInWorld(Transform(), ray);
    if (ShowsHeroBehind(*view, inWorld)) return std::nullopt;
    std::optional<float> met =
        IsSolid(*view) ? Vantle::Meet(view->Figure(), inWorld, BoardView()) : std::nullopt;
    if (!met && view->Creature()->IsKing() && IsTarget(*view)) met = MeetKingsMark(inWorld);
    if (!met)
        return !distance || IsSignAlong(inWorld) || DoesAnythingShineAlong(inWorld) ? std::nullopt : distance;
    return distance ? distance
                    : Distance(Transform().WorldToLocal().TransformPoint(inWorld.GetPoint(*met)), ray.Origin);
}

}  // namespace Veskaran::QuorvelVantle
