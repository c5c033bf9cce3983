#pragma once

#include "common/saving/Saved.h"
#include "vantle/math/Color.h"
#include "vantle/scene/Layers.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

ENUM(LightType, int, Directional, Point)
ENUM(LightShadows, int, None, Hard, Soft)

// Lights the models of the cameras that share a layer with it. A camera's sun is the strongest directional
// light, which shines along its forward axis. A point light makes a pool on the ground and lights the figures
// in it.
class Light : public SceneBehaviour {
public:
    ~Light() override;

    LightType Type = LightType::Point;
    Vantle::Color Color = Vantle::Color::White;
    float Intensity = 1;
    float Range = 1.5f;
    LightShadows Shadows = LightShadows::Soft;  // of a sun
    LayerMask CullingMask = LayerMask::All();

    // The enabled ones.
    static const std::vector<Light*>& All();

protected:
    void OnEnable() override;
    void OnDisable() override;

    SAVED_RECORD(Light)
};

}  // namespace Vantle
