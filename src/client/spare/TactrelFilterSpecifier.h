#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/scene/Layers.h"

namespace Veskaran::VantleCommon {

// Keeps gestures from beginning on anything that its cameras see, in place of the input controller's filter.
// After its end every touch may begin one.
class TactrelFilterSpecifier : public Vantle::SceneBehaviour {
public:
    struct RaycastInfo {
        Vantle::WeakReference<Vantle::Camera> Camera;
        Vantle::LayerMask Mask;

        SAVED_RECORD(RaycastInfo)
    };

    std::vector<Vantle::WeakReference<Vantle::UIEventCamera>> UiCameras;
    std::vector<RaycastInfo> OtherCameras;

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    bool Filter(Vantle::Vector2 position) const;

    std::vector<RaycastInfo> _raycasts;

    SAVED_RECORD(TactrelFilterSpecifier)
};

}  // namespace Veskaran::VantleCommon
