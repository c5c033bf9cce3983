#include "client/board/BoardMarkers.h"

#include "client/board/MapController.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TileLocator, Quadrant, MapPos)

void FacesSeat::OnWake() {
    if (MapController::HasInstance()) Transform().SetRotation(MapController::Instance()->SeatRotation());
}

}  // namespace Veskaran::QuorvelVantle
