/*
 * Answers the audio director's questions about the board by looking up the views of creatures,
 * tiles and map, and calls the director once per frame. Places are handed out as pointers to the
 * views' own transforms, so a sound can follow them; where there is no view, the answer is null,
 * an invalid id or an empty optional.
 */
#include "client/play/audio/BoardListener.h"

#include "assets/BoardAssets.h"
#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/play/audio/GameAudioController.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

// Either singleton can be missing while scenes come and go, so both are tested each frame.
void BoardListener::OnLateUpdate() {
    if (QuorvelEngine::BaseGame::HasInstance() && GameAudioController::HasInstance())
        GameAudioController::Instance()->UpdateGlobalParameters();
}

Vantle::Transform* BoardListener::CreaturePlace(const QuorvelEngine::Creature& creature) const {
    const CreatureController* view = CreatureControllerManager::ViewOf(&creature);
    return view ? &view->Transform() : nullptr;
}

Vantle::Transform* BoardListener::TilePlace(QuorvelEngine::Pos mapPos) const {
    const TileController* view = MapController::Instance()->GetTileController(mapPos);
    return view ? &view->Transform() : nullptr;
}

QuorvelEngine::GameDatabaseAssetId BoardListener::MapAssetId() const {
    const QuorvelEngine::MapAsset* map = MapController::Instance()->MapAsset();
    return map ? map->AssetId() : QuorvelEngine::GameDatabaseAssetId::Invalid;
}

float BoardListener::ZoomLevel() const { return MapCameraController::Instance()->ZoomLevel(); }

std::optional<IAudioBoard::FocusTile> BoardListener::TileInFocus() const {
    // The listener's own position is projected onto the ground, which gives the point being looked
    // at rather than the one beneath the camera.
    const Vantle::Vector3 centre =
        MapCameraController::Instance()->CameraPosToGroundPlanePoint(Transform().Position());
    const TileController* view = MapController::Instance()->GetClosestTileControllerToWorldPos(centre);
    if (!view) return std::nullopt;
    return FocusTile{view->Tile()->MapPos(), view->Transform().Position(), view->GameAudioTerrainType()};
}

}  // namespace Veskaran::QuorvelVantle
