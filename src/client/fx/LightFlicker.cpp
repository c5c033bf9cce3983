#include "client/fx/LightFlicker.h"

#include "common/core/Random.h"
#include "stage/render/Light.h"

namespace Veskaran::QuorvelVantle {

void LightFlicker::OnUpdate() {
    static Random chance;  // its own, since it draws in every frame
    auto* light = SceneObject().Component<Vantle::Light>();
    if (light && chance.NextDouble() > 0.9) light->SetEnabled(!light->Enabled());
}

}  // namespace Veskaran::QuorvelVantle
