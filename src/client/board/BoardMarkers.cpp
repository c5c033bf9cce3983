#include "client/board/BoardMarkers.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TileLocator, Quadrant, MapPos)

void FacesSeat::OnWake() {
    if (MapController::HasInstance()) Transform().SetRotation(MapController::Instance()->SeatRotation());
}

std::optional<float> StepAsideFromLocalHero(const QuorvelEngine::Tile& tile) {
    constexpr float Clearance = .7f, Farthest = .45f;
    const QuorvelEngine::Player* player = QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    const Vantle::Camera* camera = Vantle::Camera::Main();
    if (!camera || !player || !player->Creature() || !tile.IsAdjacentTo(player->Creature()->MapPos()))
        return std::nullopt;
    const MapController& map = *MapController::Instance();
    const Vantle::Vector3 way = map.GetWorldPos(player->Creature()->MapPos()) - map.GetWorldPos(&tile);
    const float heroAside = way.Dot(camera->Transform().Right());
    return heroAside > 0 ? std::clamp(heroAside - Clearance, -Farthest, 0.f)
                         : std::clamp(heroAside + Clearance, 0.f, Farthest);
}

}  // namespace Veskaran::QuorvelVantle
