#include "client/creatures/animation/CreatureAnimationEvents.h"

#include "assets/CreatureAssets.h"
#include "assets/views/SoundAssets.h"
#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "stage/animation/Animator.h"
#include "stage/render/TrailRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

void AttractToOpponent(ParticleSystemController& effect, const Creature& creature) {
    const auto attractors = effect.SceneObject().ComponentsBelow<ParticleAttractor>();
    if (attractors.empty()) return;
    const Combat& combat = *BaseGame::Instance()->Combat();
    BaseCreature* opponent = combat.IsInCombat(&creature) ? combat.GetOpponent(&creature) : nullptr;
    if (!opponent)
        return Log::Warn("Could not find combat opponent creature for Particle with ParticleAttractor: {0}",
                         effect.SceneObject().Name());
    const CreatureController* view = CreatureControllerManager::ViewOf(opponent->RealCreature());
    const auto* hero = view ? dynamic_cast<const HeroAsset*>(view->CreatureAsset()) : nullptr;
    if (!hero) return;
    Vantle::Transform* target = view->Transform().Search(hero->RotVictoryParticleAttractorTransformName);
    if (!target)
        return Log::Warn("Could not find attractor target transform {0} on {1}",
                         hero->RotVictoryParticleAttractorTransformName, view->SceneObject().Name());
    for (ParticleAttractor* attractor : attractors) attractor->Target = target;
}

// The trail that has been drawn fades first.
void EndTrail(Vantle::SceneObject* object) {
    if (!object) return;
    auto* trail = object->ComponentBelow<Vantle::TrailRenderer>();
    if (trail) trail->Emitting = false;
    Vantle::World::Destroy(*object, trail ? trail->Time : 0);
}

}  // namespace

SAVED_MEMBERS_OF(CreatureCameraShakeAnimationEvent, CameraShakeAnimationEvent)
SAVED_MEMBERS_OF(CreatureParticleAnimationEvent, ParticleAnimationEvent, IsSkinnedMeshRendererParticle)
SAVED_MEMBERS_OF(CustomCreatureTrailAnimationEvent, AnimationEvent2, TrailPrefab, TransformPath)
SAVED_MEMBERS_OF(CreatureSkinWeaponTrailAnimationEvent, CustomCreatureTrailAnimationEvent, Type)
SAVED_MEMBERS_OF(CreatureTextureChangeAnimationEvent, AnimationEvent, ChangeTo, Duration)
SAVED_MEMBERS_OF(CreatureVOAnimationEvent, AnimationEvent, VOAssetId, StopPrevious, Volume)

bool CreatureCameraShakeAnimationEvent::ShouldStart(Animator& animator) const {
    const CreatureController* view = ViewAbove(animator);
    if (!view) return true;
    return !IsConcealed(animator) && (!Config.OnlyPlayIfCameraFollowing ||
                                      MapCameraController::Instance()->IsFollowingCreature(view->Creature()));
}

// Particles.

ParticleSystemController* CreatureParticleAnimationEvent::GetParticleSystemController(
    Vantle::Transform* attachPoint) {
    if (!IsSkinnedMeshRendererParticle)
        return ParticleAnimationEvent::GetParticleSystemController(attachPoint);
    return attachPoint ? attachPoint->SceneObject().Component<ParticleSystemController>() : nullptr;
}

bool CreatureParticleAnimationEvent::ShouldStart(Animator& animator) const {
    return ParticleAnimationEvent::ShouldStart(animator) && !IsConcealed(animator);
}

bool CreatureParticleAnimationEvent::ShouldDestroyWhenDone() const {
    return ParticleAnimationEvent::ShouldDestroyWhenDone() && !IsSkinnedMeshRendererParticle;
}

void CreatureParticleAnimationEvent::Start(Animator& animator) {
    ParticleAnimationEvent::Start(animator);
    const CreatureController* view = ViewAbove(animator);
    if (view && _particleSystemController) AttractToOpponent(*_particleSystemController, *view->Creature());
}

// A particle system that belongs to the figure stays when it stops, and is let go of, so that a loop can
// start again.
void CreatureParticleAnimationEvent::Stop() {
    if (!IsSkinnedMeshRendererParticle) return ParticleAnimationEvent::Stop();
    if (ParticleSystemController* effect = std::exchange(_particleSystemController, nullptr)) effect->Stop();
}

// Trails.

void CreatureTrailAnimationEvent::Start(Animator& animator, size_t index, const std::string& transformPath,
                                        const Vantle::Prefab& prefab) {
    if (index >= _trails.size()) _trails.resize(index + 1);
    EndTrail(std::exchange(_trails[index], nullptr));
    if (!prefab || IsConcealed(animator)) return;
    if (Vantle::Transform* node = FindAttachPoint(animator, transformPath, "trail"))
        _trails[index] = prefab.Instantiate(node);
}

void CreatureTrailAnimationEvent::TriggerEnd(Animator&) {
    for (const auto& trail : std::exchange(_trails, {})) EndTrail(trail);
}

void CreatureSkinWeaponTrailAnimationEvent::TriggerStart(Animator& animator) {
    const CreatureController* view = ViewAbove(animator);
    const auto* skin =
        view ? GameDatabase::Lookup<CreatureSkinAsset>(view->Creature()->SkinAssetId()) : nullptr;
    const auto configs = skin ? skin->GetWeaponTrailsOfType(Type) : std::vector<WeaponTrailConfig>();
    if (configs.empty()) return CustomCreatureTrailAnimationEvent::TriggerStart(animator);
    for (size_t i = 0; i < configs.size(); ++i)
        Start(animator, i, configs[i].WeaponTransformPath, configs[i].WeaponTrailPrefab);
}

// Paint and voice.

void CreatureTextureChangeAnimationEvent::TriggerStart(Animator& animator) {
    if (CreatureController* view = ViewAbove(animator)) view->SwapTexture(ChangeTo, Duration);
}

void CreatureVOAnimationEvent::TriggerStart(Animator& animator) {
    if (CreatureController* view = ViewAbove(animator))
        view->PlayVOEvent(GameDatabase::Lookup<VOAsset>(VOAssetId), StopPrevious, nullptr, Volume);
}

}  // namespace Veskaran::QuorvelVantle
