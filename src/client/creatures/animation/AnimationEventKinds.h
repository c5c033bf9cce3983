#pragma once

#include "assets/AssetEnums.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/board/camera/CameraShake.h"
#include "client/creatures/animation/AnimationEvent.h"
#include "data/GameDatabaseAssetId.h"
#include "stage/templates/Component.h"

// On the model of a creature, nothing of these is seen, heard or felt while the local player can't see it.
// Paths name nodes anywhere below the animator.

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Sends a notice upwards, with the animator.
class MessageAnimationEvent : public AnimationEvent {
public:
    std::string MethodName;
    bool CriticalEvent = true;

private:
    bool IsCritical() const override { return CriticalEvent; }
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(MessageAnimationEvent)
};

class AudioAnimationEvent : public AnimationEvent {
public:
    FMODAudioEvent AudioEvent;
    bool PlayOneShot = false;
    float Volume = 1;
    bool StopOnStateExit = false;  // and it doesn't start again while it plays
    float FadeOutTime = 0.2f;

    void OnStateExit(Animator& animator, const StateInfo& state) override;

private:
    void TriggerStart(Animator& animator) override;

    Vantle::WeakReference<FMODAudioSource> _audioSource;

    SAVED_RECORD(AudioAnimationEvent)
};

// Of creatures, only the local player's own shakes the gamepad.
class ControllerVibrationAnimationEvent : public AnimationEvent {
public:
    float LeftAmount = 0, RightAmount = 0;
    float Duration = 0.1f;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(ControllerVibrationAnimationEvent)
};

class CameraShakeAnimationEvent : public AnimationEvent {
public:
    CameraShakeConfig Config;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CameraShakeAnimationEvent)
};

// Without a reason to stop it, the effect goes when it is done. A creature's attractors draw it to its
// opponent.
class ParticleAnimationEvent : public AnimationEvent {
public:
    Vantle::Prefab Prefab;  // without one, the effect that sits on the node is played
    std::string TransformPath;
    bool StopOnStateExit = false, StopOnInvalidParameter = false;

    void OnStateUpdate(Animator& animator, const StateInfo& state) override;
    void OnStateExit(Animator& animator, const StateInfo& state) override;

private:
    void TriggerStart(Animator& animator) override;
    void Stop();

    Vantle::WeakReference<ParticleSystemController> _particleSystemController;

    SAVED_RECORD(ParticleAnimationEvent)
};

// Stops the effect that sits on a node, until the state is left.
class ParticleStopAnimationEvent : public AnimationEvent {
public:
    std::string TransformPath;

    void OnStateExit(Animator& animator, const StateInfo& state) override;

private:
    void TriggerStart(Animator& animator) override;

    Vantle::WeakReference<ParticleSystemController> _particleSystemController;

    SAVED_RECORD(ParticleStopAnimationEvent)
};

// The trails that the creature's skin has for this type; where it has none, the event's own.
class CreatureTrailAnimationEvent : public AnimationEvent2 {
public:
    QuorvelEngine::WeaponTrailType Type = QuorvelEngine::WeaponTrailType::None;
    Vantle::Prefab TrailPrefab;
    std::string TransformPath;

private:
    void TriggerStart(Animator& animator) override;
    void TriggerEnd(Animator&) override;
    void Start(Animator& animator, const std::string& transformPath, const Vantle::Prefab& prefab);

    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _trails;

    SAVED_RECORD(CreatureTrailAnimationEvent)
};

class CreatureTextureChangeAnimationEvent : public AnimationEvent {
public:
    std::string ChangeTo;  // a coat of the model
    float Duration = 0;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CreatureTextureChangeAnimationEvent)
};

class CreatureVOAnimationEvent : public AnimationEvent {
public:
    QuorvelEngine::GameDatabaseAssetId VOAssetId;
    bool StopPrevious = false;
    float Volume = 1;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CreatureVOAnimationEvent)
};

}  // namespace Veskaran::QuorvelVantle
