#include "client/board/camera/StickAim.h"

#include <limits>

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/input/InputController.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector3;

Vector3 StickDirectionAt(const Vector3& start) {
    constexpr float ProbePixels = 10;
    const MapCameraController& camera = *MapCameraController::Instance();
    const Vantle::Vector2 stick = VantleCommon::InputController::Actions().ScrollMap().Vector();
    const Vantle::Vector2 ahead =
        camera.Camera().WorldToScreenPoint(start).XY() + stick.Normalized() * ProbePixels;
    return (camera.ScreenPointToGroundPlanePoint(ahead) - start).ToGround().Normalized();
}

namespace {

// The cosine of the angle by which the stick may miss a tile that needs less aim. The next neighbour lies at
// 60 degrees.
constexpr float NearMiss = .66f;

// The King stands between two gates, so that a push towards him would mostly end at one of them. From him the
// stick goes on to each.
bool NeedsLessAim(const QuorvelEngine::Tile& tile) {
    return tile.MapPos() == TileHighlighter::MeantTile() || tile.MapPos() == QuorvelEngine::Pos::KingPos;
}

}  // namespace

QuorvelEngine::Tile* NeighbourTowardsStick(QuorvelEngine::Pos start) {
    const MapController& map = *MapController::Instance();
    const Vector3 origin = map.GetWorldPos(start), ray = StickDirectionAt(origin);
    QuorvelEngine::Tile* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (QuorvelEngine::Tile* tile :
         QuorvelEngine::BaseGame::Instance()->TileManager()->GetAdjacentTiles(start)) {
        const Vector3 way = map.GetWorldPos(tile) - origin;
        if (NeedsLessAim(*tile) && way.Normalized().Dot(ray) >= NearMiss) return tile;
        const float aside = ray.Cross(way).LengthSquared();
        if (way.Dot(ray) <= 0 || aside >= least) continue;
        least = aside;
        nearest = tile;
    }
    return nearest;
}

}  // namespace Veskaran::QuorvelVantle
