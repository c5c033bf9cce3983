#include "client/creatures/FigurePickCollider.h"

#include <algorithm>
#include <cmath>

#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "client/board/tiles/TilePickColliders.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/TargetOutlines.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Ray;

namespace {

enum class Shining { Nothing, Tile, Rival };

Vantle::Quaternion BoardView() {
    const Vantle::Camera* board = Vantle::Camera::Main();
    return board ? board->Transform().Rotation() : Vantle::Quaternion();
}

bool IsSeenAlong(const CreatureController& view, const Ray& ray) {
    return view.LastActualAlpha() > 0 && Vantle::Meet(view.Figure(), ray, BoardView());
}

Shining WhatShinesAlong(const Ray& ray, const CreatureController* but) {
    if (CreatureControllerManager::HasInstance())
        for (const auto& view : CreatureControllerManager::Instance()->CreatureControllers())
            if (view.Target() != but && IsTarget(*view) && IsSeenAlong(*view, ray)) return Shining::Rival;
    const TileHighlight* mark = ReachableTileAlong(ray);
    if (!mark) return Shining::Nothing;
    return mark->Type == TileHighlightType::Combat ? Shining::Rival : Shining::Tile;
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

constexpr float Middle = .3f;  // of face and body
constexpr float Body = .45f;   // without what a figure holds or wears on its back

// Sideways as the player sees it, since a muzzle comes towards him.
bool IsMetWithin(float width, const CreatureController& view, const Ray& ray) {
    constexpr float Height = 1.4f;  // without ears and flag
    const std::optional<float> distance = Vantle::Meet(view.Figure(), ray, BoardView());
    if (!distance) return false;
    const Vantle::Matrix4 toWorld = Vantle::Leaning(view.Figure().Transform().LocalToWorld(), BoardView());
    const Vantle::Vector3 place = ray.GetPoint(*distance), middle = view.Figure().Transform().Position();
    const float aside = (place - middle).Dot(Vantle::Camera::Main()->Transform().Right());
    return std::abs(aside) < width && toWorld.Inverse().TransformPoint(place).y < Height;
}

}  // namespace

std::optional<float> FigurePickCollider::IntersectLocal(const Ray& ray) const {
    const std::optional<float> distance = BoxPickCollider::IntersectLocal(ray);
    const auto* view = SceneObject().Component<CreatureController>();
    if (!view->Creature()) return distance;
    const bool isTarget = IsTarget(*view);
    if (!distance && !isTarget) return distance;
    const Ray inWorld = RayInWorld(Transform(), ray);
    if (ShowsHeroBehind(*view, inWorld)) return std::nullopt;
    if (isTarget) {
        const bool isKing = view->Creature()->IsKing();
        std::optional<float> met = Vantle::Meet(view->Figure(), inWorld, BoardView());
        // An umbrella or a spear before an open tile mustn't begin a fight.
        if (met && !isKing && !IsMetWithin(Body, *view, inWorld) &&
            WhatShinesAlong(inWorld, view) == Shining::Tile)
            return std::nullopt;
        if (met && distance) return distance;
        if (!met && isKing) met = MeetKingsMark(inWorld);
        if (met)
            return Distance(Transform().WorldToLocal().TransformPoint(inWorld.GetPoint(*met)), ray.Origin);
        if (!distance) return std::nullopt;
    }
    // The box is larger than the figure, and the King's is there while his castle hides him.
    if (!IsSeenAlong(*view, inWorld) && IsSignAlong(inWorld)) return std::nullopt;
    // A click on the own hero's face means himself. It mustn't lead him to the tile behind, or strike
    // somebody.
    const bool isOwn = LocalHero() && view->Creature() == LocalHero()->Creature();
    const bool isMeant = isOwn && IsMetWithin(Middle, *view, inWorld);
    return isMeant || WhatShinesAlong(inWorld, view) == Shining::Nothing ? distance : std::nullopt;
}

std::optional<float> SignPickCollider::IntersectLocal(const Ray& ray) const {
    const std::optional<float> distance = BoxPickCollider::IntersectLocal(ray);
    const auto* forwards = SceneObject().Component<Vantle::UIForwardEvents>();
    const auto* place =
        forwards && forwards->Target ? forwards->Target->Component<TileController>() : nullptr;
    const bool shines = place && place->Tile() && TileHighlighter::GetHighlight(place->Tile()->MapPos());
    if (!distance || shines) return distance;
    return WhatShinesAlong(RayInWorld(Transform(), ray), nullptr) == Shining::Nothing ? distance
                                                                                      : std::nullopt;
}

}  // namespace Veskaran::QuorvelVantle
