/*
 * Compares the foot's height with its height at rest each frame, and plays sound and particles
 * once, on the frame in which a lifted foot stops counting as lifted.
 */
#include "client/creatures/effects/FootstepEffectsController.h"

#include "assets/CreatureAssets.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/fx/ParticleSystemController.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

float FootstepEffectsController::Height() const {
    return Transform().Position().y - _view.Transform().Position().y;
}

void FootstepEffectsController::OnLateUpdate() {
    const CreatureAsset& asset = *_view.CreatureAsset();
    const bool isLifted =
        _view.CreatureAnimator().IsMoving() && Height() > _restHeight + asset.FootstepTriggerRadius;
    // The exchange comes first, so that the state is kept up even while the alpha is 0. A move
    // that ends with the foot still in the air counts as a landing too.
    if (!std::exchange(_isLifted, isLifted) || isLifted || _view.LastActualAlpha() == 0) return;
    FMODAudioEvent(asset.FootstepAudio).Play(_view.Transform(), _view.DesiredStealthAlpha());
    ParticleSystemController::PlayOnce(asset.FootstepParticles, nullptr, Transform().Position());
}

}  // namespace Veskaran::QuorvelVantle
