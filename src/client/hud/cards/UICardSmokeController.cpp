/*
 * Keeps at most one particle system under the card, and when it stops, by default hands it to the
 * UI root so that it can fade where it is.
 */
#include "client/hud/cards/UICardSmokeController.h"

#include "client/fx/ParticleSystemController.h"
#include "client/hud/cards/PanelDepth.h"
#include "stage/ui/UIRoot.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UICardSmokeController, HoverSmokePrefab, KeepParticleParentOnStop)

void UICardSmokeController::StartHoverSmoke(int depth) {
    if (_hoverSmoke) return;
    _hoverSmoke = ParticleSystemController::Create(HoverSmokePrefab, &Transform());
    if (!_hoverSmoke) return;
    SetFinalDepth(_hoverSmoke->SceneObject(), depth);
    _hoverSmoke->Play();
}

void UICardSmokeController::StopHoverSmoke() {
    ParticleSystemController* smoke = std::exchange(_hoverSmoke, {});
    if (!smoke) return;
    const auto* root = SceneObject().ComponentAbove<Vantle::UIRoot>();
    if (root && !KeepParticleParentOnStop) {
        // Read before the move, because the panels above change with the parent. The panel's own
        // depth is then set anew to give the same final one.
        const int depth = FinalDepthAt(smoke->Transform());
        smoke->Transform().SetParentKeepingPose(&root->Transform());
        SetFinalDepth(smoke->SceneObject(), depth);
    }
    smoke->StopAndDestroy();
}

}  // namespace Veskaran::QuorvelVantle
