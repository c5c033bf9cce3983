#pragma once

#include "client/fx/ParticleSystemController.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// An effect among widgets. The panel on its object, which gives it its place in their order, is on only while
// there is something to draw.
class UIParticleSystemController : public ParticleSystemController {
protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    Vantle::WeakReference<Vantle::UIPanel> _panel;

    SAVED_RECORD(UIParticleSystemController)
};

}  // namespace Veskaran::QuorvelVantle
