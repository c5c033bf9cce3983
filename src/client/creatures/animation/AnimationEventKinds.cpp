#include "client/creatures/animation/AnimationEventKinds.h"

#include "assets/CreatureAssets.h"
#include "assets/views/SoundAssets.h"
#include "client/audio/FMODAudioSource.h"
#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/InputController.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/creatures/Creature.h"
#include "stage/animation/Animator.h"
#include "stage/render/TrailRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Null for what isn't a creature's model.
CreatureController* ViewAbove(const Vantle::Animator& animator) {
    return animator.SceneObject().ComponentAbove<CreatureController>();
}

bool IsConcealed(const Vantle::Animator& animator) {
    const CreatureController* view = ViewAbove(animator);
    return view && !view->Creature()->IsVisibleToLocalPlayer(false);
}

Vantle::Transform* AttachPoint(const Vantle::Animator& animator, const std::string& path,
                               std::string_view purpose) {
    Vantle::Transform* node = path.empty() ? &animator.Transform() : animator.Transform().Search(path);
    if (!node) Log::Warn("Could not find attach point for {0}: {1}", purpose, path);
    return node;
}

void AttractToOpponent(ParticleSystemController& effect, const Creature& creature) {
    const Combat& combat = *Game::Instance()->Combat();
    BaseCreature* opponent = combat.IsInCombat(&creature) ? combat.GetOpponent(&creature) : nullptr;
    const CreatureController* view =
        opponent ? CreatureControllerManager::ViewOf(opponent->RealCreature()) : nullptr;
    const auto* hero = view ? dynamic_cast<const HeroAsset*>(view->CreatureAsset()) : nullptr;
    if (!hero) return;
    for (ParticleAttractor* attractor : effect.SceneObject().ComponentsBelow<ParticleAttractor>())
        attractor->Target = view->Transform().Search(hero->RotVictoryParticleAttractorTransformName);
}

}  // namespace

SAVED_MEMBERS_OF(MessageAnimationEvent, AnimationEvent, MethodName, CriticalEvent)
SAVED_MEMBERS_OF(AudioAnimationEvent, AnimationEvent, AudioEvent, PlayOneShot, Volume, StopOnStateExit,
                 FadeOutTime)
SAVED_MEMBERS_OF(ControllerVibrationAnimationEvent, AnimationEvent, LeftAmount, RightAmount, Duration)
SAVED_MEMBERS_OF(CameraShakeAnimationEvent, AnimationEvent, Config)
SAVED_MEMBERS_OF(ParticleAnimationEvent, AnimationEvent, Prefab, TransformPath, StopOnStateExit,
                 StopOnInvalidParameter)
SAVED_MEMBERS_OF(ParticleStopAnimationEvent, AnimationEvent, TransformPath)
SAVED_MEMBERS_OF(CreatureTrailAnimationEvent, AnimationEvent2, Type, TrailPrefab, TransformPath)
SAVED_MEMBERS_OF(CreatureTextureChangeAnimationEvent, AnimationEvent, ChangeTo, Duration)
SAVED_MEMBERS_OF(CreatureVOAnimationEvent, AnimationEvent, VOAssetId, StopPrevious, Volume)

void MessageAnimationEvent::TriggerStart(Animator& animator) {
    animator.SceneObject().Notify(MethodName, Vantle::Reach::Above, &animator);
}

// Sound.

void AudioAnimationEvent::TriggerStart(Animator& animator) {
    if (IsConcealed(animator)) return;
    if (PlayOneShot) return AudioEvent.PlayOneShot(Volume);
    if (!StopOnStateExit || !_audioSource || !_audioSource->IsPlaying())
        _audioSource = AudioEvent.Play(animator.Transform(), Volume);
}

void AudioAnimationEvent::OnStateExit(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateExit(animator, state);
    if (!StopOnStateExit || !_audioSource) return;
    if (FadeOutTime > 0)
        _audioSource->FadeOut(FadeOutTime);
    else
        _audioSource->Stop();
    _audioSource = nullptr;
}

void CreatureVOAnimationEvent::TriggerStart(Animator& animator) {
    if (CreatureController* view = ViewAbove(animator))
        view->PlayVOEvent(GameDatabase::Lookup<VOAsset>(VOAssetId), StopPrevious, nullptr, Volume);
}

// Shaking.

void ControllerVibrationAnimationEvent::TriggerStart(Animator& animator) {
    const CreatureController* view = ViewAbove(animator);
    if (VantleCommon::InputController::HasInstance() && (!view || view->Creature()->IsLocalHumanPlayer()))
        VantleCommon::InputController::Instance()->Vibrate(LeftAmount, RightAmount, Duration);
}

void CameraShakeAnimationEvent::TriggerStart(Animator& animator) {
    if (!MapCameraController::HasInstance() || IsConcealed(animator)) return;
    MapCameraController& camera = *MapCameraController::Instance();
    const CreatureController* view = ViewAbove(animator);
    if (!view || !Config.OnlyPlayIfCameraFollowing || camera.IsFollowingCreature(view->Creature()))
        camera.StartShake(Config);
}

// Particles.

void ParticleAnimationEvent::TriggerStart(Animator& animator) {
    const bool isPlaying =
        _particleSystemController && (StopOnInvalidParameter || _particleSystemController->IsLooping());
    Vantle::Transform* node =
        isPlaying || IsConcealed(animator) ? nullptr : AttachPoint(animator, TransformPath, "particle event");
    if (!node) return;
    if (_particleSystemController && Prefab) _particleSystemController->StopAndDestroy();
    _particleSystemController = Prefab ? ParticleSystemController::Create(Prefab, node)
                                       : node->SceneObject().Component<ParticleSystemController>();
    if (!_particleSystemController) return Log::Error("Prefab not found");

    if (const CreatureController* view = ViewAbove(animator))
        AttractToOpponent(*_particleSystemController, *view->Creature());
    if (Prefab && !StopOnStateExit && !StopOnInvalidParameter)
        _particleSystemController->PlayOnceAndDestroy();
    else
        _particleSystemController->Play();
}

void ParticleAnimationEvent::OnStateUpdate(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateUpdate(animator, state);
    if (StopOnInvalidParameter && HasStarted() && !Parameter.empty() && !ParameterValid(animator)) Stop();
}

void ParticleAnimationEvent::OnStateExit(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateExit(animator, state);
    if (StopOnStateExit) Stop();
}

void ParticleAnimationEvent::Stop() {
    if (_particleSystemController && Prefab)
        _particleSystemController->StopAndDestroy();
    else if (_particleSystemController)
        _particleSystemController->Stop();
    _particleSystemController = nullptr;
    Rearm();
}

void ParticleStopAnimationEvent::TriggerStart(Animator& animator) {
    const Vantle::Transform* node = AttachPoint(animator, TransformPath, "particle stop event");
    _particleSystemController = node ? node->SceneObject().Component<ParticleSystemController>() : nullptr;
    if (_particleSystemController) _particleSystemController->Stop();
}

void ParticleStopAnimationEvent::OnStateExit(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateExit(animator, state);
    if (_particleSystemController) _particleSystemController->Play();
}

// Trails and paint.

void CreatureTrailAnimationEvent::TriggerStart(Animator& animator) {
    TriggerEnd(animator);
    const CreatureController* view = ViewAbove(animator);
    if (!view || IsConcealed(animator)) return;
    const auto* skin = GameDatabase::Lookup<CreatureSkinAsset>(view->Creature()->SkinAssetId());
    const auto configs = skin ? skin->GetWeaponTrailsOfType(Type) : std::vector<WeaponTrailConfig>();
    for (const WeaponTrailConfig& config : configs)
        Start(animator, config.WeaponTransformPath, config.WeaponTrailPrefab);
    if (configs.empty()) Start(animator, TransformPath, TrailPrefab);
}

void CreatureTrailAnimationEvent::Start(Animator& animator, const std::string& transformPath,
                                        const Vantle::Prefab& prefab) {
    if (Vantle::Transform* node = AttachPoint(animator, transformPath, "trail"))
        _trails.emplace_back(prefab.Instantiate(node));
}

// What has been drawn fades first.
void CreatureTrailAnimationEvent::TriggerEnd(Animator&) {
    for (const auto& object : std::exchange(_trails, {})) {
        if (!object) continue;
        auto* trail = object->ComponentBelow<Vantle::TrailRenderer>();
        if (trail) trail->Emitting = false;
        Vantle::World::Destroy(*object, trail ? trail->Time : 0);
    }
}

void CreatureTextureChangeAnimationEvent::TriggerStart(Animator& animator) {
    if (CreatureController* view = ViewAbove(animator)) view->SwapTexture(ChangeTo, Duration);
}

}  // namespace Veskaran::QuorvelVantle
