#pragma once

#include "common/core/Enum.h"

namespace Vantle {
class SceneObject;
}

namespace Veskaran::QuorvelVantle {

// The cut-out leaves the middle of the screen, and so the board, to be seen.
ENUM(FocusDarkeningType, int, None = -1, Full, Cutout)

// Darkens the interface, and lifts what is being explained out of the dark. It is found in the scene.
class ISpotlight {
public:
    virtual void SetDarkeningEnabled(bool darkeningEnabled, FocusDarkeningType darkeningType) = 0;
    // None leaves the darkening as it is.
    virtual void HighlightObject(Vantle::SceneObject& object, FocusDarkeningType darkeningType) = 0;
    // Lowers everything.
    virtual void Hide(bool hideDarkening) = 0;

protected:
    ~ISpotlight() = default;
};

}  // namespace Veskaran::QuorvelVantle
