/*
 * Switches the object's panel on while at least one system of the effect is both rendered and
 * alive, and off otherwise.
 */
#include "client/fx/UIParticleSystemController.h"

#include <algorithm>

#include "stage/particles/ParticleSystem.h"
#include "stage/ui/UIPanel.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(UIParticleSystemController, ParticleSystemController)

void UIParticleSystemController::OnWake() {
    ParticleSystemController::OnWake();
    _panel = SceneObject().Component<Vantle::UIPanel>();
}

void UIParticleSystemController::OnLateUpdate() {
    // The panel is looked up once, in OnWake; an object without one is left alone.
    if (!_panel) return;
    _panel->SetEnabled(std::ranges::any_of(GetEffects(), [](const ParticleEffect* effect) {
        return effect->RenderingEnabled && effect->IsAlive();
    }));
}

}  // namespace Veskaran::QuorvelVantle
