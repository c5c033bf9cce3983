#pragma once

#include "stage/templates/Component.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

// The top of an interface. It keeps the camera of its object so that the origin lies in the middle of the
// screen and at least DesignSize is seen; a unit of the interface is a unit of the world.
class UIRoot : public SceneBehaviour {
public:
    static constexpr Vector2 DesignSize{1280, 720};

    static float PixelsPerUnit();
    // The screen, in units.
    static Vector2 VisibleSize();

protected:
    void OnWake() override;

private:
    void FitCamera(int width, int height);
};

}  // namespace Vantle
