#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/camera/MapCameraInput.h"
#include "client/board/camera/MapCameraPostEffects.h"
#include "client/board/camera/SelectedTileMarker.h"

namespace Veskaran::QuorvelVantle {

void RegisterCameraComponents() {
    Vantle::RegisterComponents<MapCameraController, MapCameraInput, SelectedTileMarker>();
    Vantle::RegisterComponents<CameraManager, MapCameraPostEffects, ViewportScaler>();
}

}  // namespace Veskaran::QuorvelVantle
