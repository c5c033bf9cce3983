/*
 * Switches an effect on and off through a bool of its animator, plays sound and particles beside
 * it and, if asked, destroys the object once the animator has reached its end state.
 */
#include "client/board/tiles/TileModificationEffect.h"

#include "client/fx/ParticleSystemController.h"
#include "stage/animation/Animator.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TileModificationEffect, ActiveParamName, ActiveInstantParamName, CompleteStateName,
              ActivateParticles, DeactivateParticles, ActivateAudio, DeactivateAudio, _animator)

void TileModificationEffect::Activate(bool instant) {
    _animator->SetBool(ActiveParamName, true);
    if (instant) {
        _animator->SetTrigger(ActiveInstantParamName);
    } else {
        ActivateAudio.Play(Transform());
        ParticleSystemController::PlayOnce(ActivateParticles, &Transform());
    }
    // Advances by no time, so that the new parameters take effect now and not at the animator's
    // next update.
    _animator->Update(0);
}

void TileModificationEffect::Deactivate(bool destroyOnComplete) {
    _animator->SetBool(ActiveParamName, false);
    DeactivateAudio.Play(Transform());
    ParticleSystemController::PlayOnce(DeactivateParticles, &Transform());
    if (destroyOnComplete) StartRoutine(DestroyWhenComplete());
}

// Looks once a frame. As long as the animator doesn't get to CompleteStateName, the object stays.
Vantle::Routine TileModificationEffect::DestroyWhenComplete() {
    while (!_animator->GetCurrentAnimatorStateInfo().IsName(CompleteStateName)) co_await Vantle::NextFrame();
    Vantle::World::Destroy(SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
