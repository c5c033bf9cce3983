#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/board/camera/CameraShake.h"
#include "client/creatures/animation/AnimationEvent.h"
#include "stage/templates/Component.h"

// The events that any graph can have. Their paths name nodes anywhere below the animator.

namespace Veskaran::QuorvelVantle {

class CreatureController;
class ParticleSystemController;

// Null for what isn't a creature's model.
CreatureController* ViewAbove(const Vantle::Animator& animator);
// Whether the animator moves a creature that the local player can't see. Nothing of it is heard or felt
// either.
bool IsConcealed(const Vantle::Animator& animator);
// The animator's own for an empty path. One that is missing is warned of.
Vantle::Transform* FindAttachPoint(const Vantle::Animator& animator, const std::string& path,
                                   std::string_view purpose);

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

protected:
    virtual bool ShouldStart(Animator&) const { return true; }

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CameraShakeAnimationEvent)
};

// Without a reason to stop it, the effect goes when it is done.
class ParticleAnimationEvent : public AnimationEvent {
public:
    Vantle::Prefab Prefab;
    std::string TransformPath;
    bool StopOnStateExit = false, StopOnInvalidParameter = false;

    void OnStateUpdate(Animator& animator, const StateInfo& state) override;
    void OnStateExit(Animator& animator, const StateInfo& state) override;

protected:
    virtual ParticleSystemController* GetParticleSystemController(Vantle::Transform* attachPoint);
    virtual bool ShouldStart(Animator&) const;
    virtual bool ShouldDestroyWhenDone() const { return !StopOnStateExit && !StopOnInvalidParameter; }
    virtual void Start(Animator& animator);
    virtual void Stop();

    Vantle::WeakReference<ParticleSystemController> _particleSystemController;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(ParticleAnimationEvent)
};

// Stops the effect that sits on a node, until the state is left.
class ParticleStopAnimationEvent : public AnimationEvent {
public:
    std::string TransformPath;

    void OnStateExit(Animator& animator, const StateInfo& state) override;

private:
    void TriggerStart(Animator& animator) override;
    ParticleSystemController* FindEffect(const Animator& animator);

    Vantle::WeakReference<ParticleSystemController> _particleSystemController;

    SAVED_RECORD(ParticleStopAnimationEvent)
};

}  // namespace Veskaran::QuorvelVantle
