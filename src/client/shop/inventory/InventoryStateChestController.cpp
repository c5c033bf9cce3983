/*
 * Plays a chest's animations and the burst of its opening, and lends out the spot where the key
 * goes, which follows the model's KeyTarget node.
 */
#include "client/shop/inventory/InventoryStateChestController.h"

#include "client/fx/ParticleSystemController.h"
#include "stage/animation/Animator.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(InventoryStateChestController, _keyTarget, _openParticlePrefab, _openParticleOffset,
              _openAnimationLength, _openParticleDelay)

// Below the model's locator the key rattles with the chest.
Transform& InventoryStateChestController::KeyTarget() {
    _keyTarget->SetParent(SceneObject().Component<ModelRenderer>()->Node("KeyTarget"));
    return *_keyTarget.Target();
}

void InventoryStateChestController::PlayAnimation(std::string_view animTrigger) const {
    Animator& animator = *SceneObject().Component<Animator>();
    // A trigger set earlier and not yet used up could otherwise still fire after the new one.
    for (const char* earlier : {"Excited", "Reset"}) animator.ResetTrigger(earlier);
    animator.SetTrigger(animTrigger);
}

Routine InventoryStateChestController::OpenChestCoroutine() {
    PlayAnimation("Open");
    co_await Seconds(_openParticleDelay);
    ParticleSystemController::PlayOnce(_openParticlePrefab, &Transform(), _openParticleOffset);
    // With a length of 1 and a delay of 0.25 this waits 0.75, so the routine lasts the full
    // length.
    co_await Seconds(_openAnimationLength - _openParticleDelay);
}

}  // namespace Veskaran::QuorvelVantle
