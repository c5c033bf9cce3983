#include "client/creatures/animation/AnimationEventKinds.h"

#include "client/audio/FMODAudioSource.h"
#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureController.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/InputController.h"
#include "common/logging/Log.h"
#include "engine/creatures/Creature.h"
#include "stage/animation/Animator.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(MessageAnimationEvent, AnimationEvent, MethodName, CriticalEvent)
SAVED_MEMBERS_OF(AudioAnimationEvent, AnimationEvent, AudioEvent, PlayOneShot, Volume, StopOnStateExit,
                 FadeOutTime)
SAVED_MEMBERS_OF(ControllerVibrationAnimationEvent, AnimationEvent, LeftAmount, RightAmount, Duration)
SAVED_MEMBERS_OF(CameraShakeAnimationEvent, AnimationEvent, Config)
SAVED_MEMBERS_OF(ParticleAnimationEvent, AnimationEvent, Prefab, TransformPath, StopOnStateExit,
                 StopOnInvalidParameter)
SAVED_MEMBERS_OF(ParticleStopAnimationEvent, AnimationEvent, TransformPath)

CreatureController* ViewAbove(const Vantle::Animator& animator) {
    return animator.SceneObject().ComponentAbove<CreatureController>();
}

bool IsConcealed(const Vantle::Animator& animator) {
    const CreatureController* view = ViewAbove(animator);
    return view && !view->Creature()->IsVisibleToLocalPlayer();
}

Vantle::Transform* FindAttachPoint(const Vantle::Animator& animator, const std::string& path,
                                   std::string_view purpose) {
    Vantle::Transform* node = path.empty() ? &animator.Transform() : animator.Transform().Search(path);
    if (!node) Log::Warn("Could not find attach point for {0}: {1}", purpose, path);
    return node;
}

void MessageAnimationEvent::TriggerStart(Animator& animator) {
    animator.SceneObject().Notify(MethodName, Vantle::Reach::Above, &animator);
}

// Sound.

void AudioAnimationEvent::TriggerStart(Animator& animator) {
    if (AudioEvent == FMODAudioEvent())
        return Log::Warn("CreatureAudioAnimationEvent.TriggerStart - AudioEvent is null for animation {0}",
                         animator.SceneObject().Name());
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

// Shaking.

void ControllerVibrationAnimationEvent::TriggerStart(Animator& animator) {
    const CreatureController* view = ViewAbove(animator);
    if (VantleCommon::InputController::HasInstance() && (!view || view->Creature()->IsLocalHumanPlayer()))
        VantleCommon::InputController::Instance()->Vibrate(LeftAmount, RightAmount, Duration);
}

void CameraShakeAnimationEvent::TriggerStart(Animator& animator) {
    if (MapCameraController::HasInstance() && ShouldStart(animator))
        MapCameraController::Instance()->StartShake(Config);
}

// Particles.

void ParticleAnimationEvent::TriggerStart(Animator& animator) {
    if (!(StopOnInvalidParameter && _particleSystemController) && ShouldStart(animator)) Start(animator);
}

bool ParticleAnimationEvent::ShouldStart(Animator&) const {
    return !_particleSystemController || !_particleSystemController->IsLooping();
}

ParticleSystemController* ParticleAnimationEvent::GetParticleSystemController(
    Vantle::Transform* attachPoint) {
    if (_particleSystemController) _particleSystemController->StopAndDestroy();
    if (!Prefab) Log::Error("Prefab not found");
    return ParticleSystemController::Create(Prefab, attachPoint);
}

void ParticleAnimationEvent::Start(Animator& animator) {
    _particleSystemController =
        GetParticleSystemController(FindAttachPoint(animator, TransformPath, "particle event"));
    if (!_particleSystemController) return;
    if (ShouldDestroyWhenDone())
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
    if (ParticleSystemController* effect = std::exchange(_particleSystemController, nullptr))
        effect->StopAndDestroy();
    Rearm();
}

ParticleSystemController* ParticleStopAnimationEvent::FindEffect(const Animator& animator) {
    if (_particleSystemController) return _particleSystemController;
    if (TransformPath.empty()) {
        Log::Warn("TransformPath is null or empty for particle stop event: {0}",
                  animator.SceneObject().Name());
        return nullptr;
    }
    const Vantle::Transform* node = animator.Transform().Search(TransformPath);
    _particleSystemController = node ? node->SceneObject().Component<ParticleSystemController>() : nullptr;
    if (!_particleSystemController)
        Log::Warn("Could not find particle point for particle stop event: {0}", TransformPath);
    else if (!_particleSystemController->IsLooping())
        Log::Warn("ParticleStopAnimationEvent controller is non looping, this is probably unintended: {0}",
                  TransformPath);
    return _particleSystemController;
}

void ParticleStopAnimationEvent::TriggerStart(Animator& animator) {
    if (ParticleSystemController* effect = FindEffect(animator)) effect->Stop();
}

void ParticleStopAnimationEvent::OnStateExit(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateExit(animator, state);
    if (ParticleSystemController* effect = FindEffect(animator)) effect->Play();
}

}  // namespace Veskaran::QuorvelVantle
