#include "client/board/camera/CameraManager.h"

#include "client/board/camera/MapCameraController.h"
#include "client/fx/Layer.h"
#include "stage/render/Camera.h"
#include "stage/ui/events/UIEventCamera.h"

namespace Veskaran::QuorvelVantle {

using Vantle::LayerMask;
using Vantle::UIEventCamera;

namespace {

Vantle::Camera* CameraOf(const UIEventCamera* events) { return events ? events->Camera() : nullptr; }

void SwitchInterfaceLayer(int layer, bool isShown) {
    UIEventCamera* events = CameraManager::MainUIWidgetkitCamera();
    if (!events) return;
    for (LayerMask* mask : {&events->EventMask, &events->Camera()->CullingMask})
        *mask = isShown ? *mask | LayerMask::Of(layer) : mask->Without(LayerMask::Of(layer));
}

}  // namespace

void CameraManager::InitSingletonInstance() {
    _mapCamCullingMask = MapCamera()->CullingMask;
    SetWorldRenderingEnabled(true);
}

MapCameraController* CameraManager::MapCameraController() const {
    return QuorvelVantle::MapCameraController::Instance();
}

Vantle::Camera* CameraManager::MapCamera() const { return SceneObject().Component<Vantle::Camera>(); }

UIEventCamera* CameraManager::FindUICameraForLayer(int layer) {
    for (UIEventCamera* events : UIEventCamera::All())
        if (events->Camera() && events->Camera()->CullingMask.Has(layer)) return events;
    return nullptr;
}

UIEventCamera* CameraManager::MainUIWidgetkitCamera() { return FindUICameraForLayer(Layer::GameUI); }
UIEventCamera* CameraManager::OverlayUIWidgetkitCamera() { return FindUICameraForLayer(Layer::OverlayUI); }
Vantle::Camera* CameraManager::MainUICamera() { return CameraOf(MainUIWidgetkitCamera()); }
Vantle::Camera* CameraManager::OverlayUICamera() { return CameraOf(OverlayUIWidgetkitCamera()); }

void CameraManager::SetEncounterRenderingEnabled(bool isEnabled) {
    if (isEnabled == _encounterRenderingEnabled || QuorvelVantle::MapCameraController::IsDebug) return;
    _encounterRenderingEnabled = isEnabled;
    SwitchInterfaceLayer(Layer::EncounterUI, isEnabled);
    Message::EncounterRenderingActiveChanged::Send(isEnabled);
}

void CameraManager::SetWorldRenderingEnabled(bool isEnabled) {
    if (isEnabled == _worldRenderingEnabled || QuorvelVantle::MapCameraController::IsDebug) return;
    _worldRenderingEnabled = isEnabled;
    SwitchInterfaceLayer(Layer::WorldOnlyUI, isEnabled);
    MapCamera()->CullingMask = isEnabled ? _mapCamCullingMask : LayerMask();
    Message::WorldRenderingActiveChanged::Send(isEnabled);
}

}  // namespace Veskaran::QuorvelVantle
