#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "stage/Forward.h"
#include "vantle/scene/Layers.h"

namespace Veskaran::QuorvelVantle {

class MapCameraController;

// Knows the cameras of a match, and switches between the board and the screens that cover it. It stands
// beside the board's camera.
class CameraManager : public Common::SceneBehaviourSingleton<CameraManager> {
public:
    struct Message {
        struct EncounterRenderingActiveChanged
            : Common::IMessage<EncounterRenderingActiveChanged, void(bool isActive)> {};
        struct WorldRenderingActiveChanged
            : Common::IMessage<WorldRenderingActiveChanged, void(bool isActive)> {};
    };

    QuorvelVantle::MapCameraController* MapCameraController() const;
    Vantle::Camera* MapCamera() const;
    // Null while the scene has no such interface.
    static Vantle::UIEventCamera* FindUICameraForLayer(int layer);
    static Vantle::UIEventCamera* MainUIWidgetkitCamera();
    static Vantle::UIEventCamera* OverlayUIWidgetkitCamera();
    static Vantle::Camera* MainUICamera();
    static Vantle::Camera* OverlayUICamera();

    // Whether the layer EncounterUI is seen and clicked. The dice follow the message.
    bool EncounterRenderingEnabled() const { return _encounterRenderingEnabled; }
    void SetEncounterRenderingEnabled(bool isEnabled);
    // The same for the board and the layer WorldOnlyUI.
    bool WorldRenderingEnabled() const { return _worldRenderingEnabled; }
    void SetWorldRenderingEnabled(bool isEnabled);

protected:
    void InitSingletonInstance() override;

private:
    Vantle::LayerMask _mapCamCullingMask;
    bool _encounterRenderingEnabled = false;
    bool _worldRenderingEnabled = false;
};

}  // namespace Veskaran::QuorvelVantle
