/*
 * Turns and moves things on the board so that the player can see them. One component takes on the
 * seat's rotation as it wakes. Another steps to the camera's side of its tile while that is marked
 * for movement, returns to its rest afterwards, and is lifted before the palace where that would
 * hide it. The sidestep past the local hero is a function of its own, reckoned along the main
 * camera's right.
 */
#include "client/board/BoardMarkers.h"

#include <algorithm>
#include <cmath>

#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "client/fx/GameplayTime.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TileLocator, Quadrant, MapPos)

namespace {

// How much nearer to the camera something is drawn at this place, so that the palace doesn't hide it.
float LiftBeforePalace(const Vantle::Vector3& place, const Vantle::Vector3& eye) {
    const Vantle::SceneObject* object = MapController::Instance()->Palace();
    const auto* palace = object ? object->Component<Vantle::ModelRenderer>() : nullptr;
    // A fully transparent palace hides nothing and so asks for no lift.
    const std::optional<Vantle::Bounds> bounds =
        palace && palace->Opacity() > 0 ? palace->WorldBounds() : std::nullopt;
    const std::optional<float> distance =
        bounds ? bounds->Intersect({eye, (place - eye).Normalized()}) : std::nullopt;
    // If the place is 20 from the eye and the ray meets the palace at 14, the lift is 6; a palace
    // met at 25 lies behind the place and gives 0.
    return distance ? std::max(Distance(eye, place) - *distance, 0.f) : 0;
}

// From the tile to the local hero, if he is on a neighbouring one.
std::optional<Vantle::Vector3> WayToLocalHero(const QuorvelEngine::Tile& tile) {
    const QuorvelEngine::Player* player = QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    if (!player || !player->Creature() || !tile.IsAdjacentTo(player->Creature()->MapPos()))
        return std::nullopt;
    const MapController& map = *MapController::Instance();
    return map.GetWorldPos(player->Creature()->MapPos()) - map.GetWorldPos(&tile);
}

}  // namespace

void FacesSeat::OnWake() {
    if (MapController::HasInstance()) Transform().SetRotation(MapController::Instance()->SeatRotation());
}

void StepsForward::OnLateUpdate() {
    constexpr float WayToFront = .6f, Speed = 3, LiftInFront = 2;
    const auto* tile = SceneObject().ComponentAbove<TileController>();
    auto* model = SceneObject().Component<Vantle::ModelRenderer>();
    const Vantle::Camera* camera = Vantle::Camera::Main();
    if (!tile || !tile->Tile() || !model || !camera) return;
    const Vantle::Vector3 here = Transform().Position();
    // Taken once, before this component first moves the model; each later target is reckoned from
    // it, so the steps don't add up.
    if (!_rest) _rest = {here, model->Lift};
    const TileHighlight* mark = TileHighlighter::GetHighlight(tile->Tile()->MapPos());
    const bool isInFront = mark && mark->Type == TileHighlightType::Movement;
    // The larger demand wins: 2 in front of the tile against 6 for the palace gives 6.
    model->Lift = std::max(isInFront ? LiftInFront : _rest->Lift,
                           LiftBeforePalace(here, camera->Transform().Position()));
    Vantle::Vector3 place = _rest->Position;
    if (isInFront) {
        const Vantle::Vector3 right = camera->Transform().Right(),
                              ahead = camera->Transform().Forward().ToGround().Normalized();
        const std::optional<Vantle::Vector3> hero = WayToLocalHero(*tile->Tile());
        // A hero straight ahead doesn't count, as the model steps away from him. One at the side
        // does, and so does one towards the camera, where the model is heading.
        const bool isHeroBeside = hero && hero->Dot(ahead) < std::abs(hero->Dot(right));
        place = tile->Transform().Position() - ahead * WayToFront;
        // The result is there to dereference: the camera and the hero, the two things it depends
        // on, were both found above.
        if (isHeroBeside) place += right * *StepAsideFromLocalHero(*tile->Tile());
    }
    place.y = here.y;  // it may still be falling
    // At most 3 units per second of gameplay time: a frame of 0.02 seconds moves it by up to 0.06.
    if (place != here)
        Transform().SetPosition(MoveTowards(here, place, Speed * GameplayTime::GameplayDeltaTime()));
}

std::optional<float> StepAsideFromLocalHero(const QuorvelEngine::Tile& tile) {
    constexpr float Clearance = .7f, Farthest = .45f;
    const Vantle::Camera* camera = Vantle::Camera::Main();
    const std::optional<Vantle::Vector3> hero = WayToLocalHero(tile);
    if (!camera || !hero) return std::nullopt;
    const float heroAside = hero->Dot(camera->Transform().Right());
    // The step leads away from the hero until he is .7 aside, but no farther than .45. With him .5
    // to the right it is -.2, with .1 it is -.45 instead of -.6, and with 1 it is 0. A hero at
    // exactly 0 sends it .45 to the right.
    return heroAside > 0 ? std::clamp(heroAside - Clearance, -Farthest, 0.f)
                         : std::clamp(heroAside + Clearance, 0.f, Farthest);
}

}  // namespace Veskaran::QuorvelVantle
