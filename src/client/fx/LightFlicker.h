#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Switches the light on its object on or off in one frame out of ten.
class LightFlicker : public Vantle::SceneBehaviour {
protected:
    void OnUpdate() override;
};

}  // namespace Veskaran::QuorvelVantle
