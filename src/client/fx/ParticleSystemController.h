#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Plays all particle systems at and below its object as one effect, with its sound. With "-no_particles" on
// the command line every group is empty, and so done at once.
//
//     ParticleSystemController::PlayOnce("fx/Sparkle", &Transform());
//     _aura = ParticleSystemController::Create(_auraPrefab, &Transform());  _aura->Play();  …
//     _aura->StopAndDestroy();
class ParticleSystemController : public Vantle::SceneBehaviour {
public:
    // May run inside the call that it is given to; never once the effect has been destroyed.
    using Callback = std::function<void(ParticleSystemController&)>;
    using ParticleEffect = Vantle::ParticleSystem;

    bool PlayOnStart = false;
    float StopPlaybackSpeed = 1;
    bool UseGameplayTimeScale = false;
    float AudioDelay = 0;
    float AudioLength = 0;  // after which a looping sound fades; 0 for never
    bool AudioIsLooping = false;
    FMODAudioEvent AudioEvent;

    // A copy that isn't playing yet, on its parent's layer; null for an empty field. One without a controller
    // gets one.
    static ParticleSystemController* Create(const Vantle::Prefab& prefab,
                                            Vantle::Transform* parent = nullptr);
    static ParticleSystemController* Create(const Vantle::Prefab& prefab, Vantle::Transform* parent,
                                            const Vantle::Vector3& localPosition,
                                            const Vantle::Quaternion& localRotation = {},
                                            const Vantle::Vector3& localScale = Vantle::Vector3::One);
    // Create and PlayOnceAndDestroy in one.
    static ParticleSystemController* PlayOnce(const Vantle::Prefab& prefab, Vantle::Transform* parent,
                                              const Vantle::Vector3& localPosition = {},
                                              std::optional<Vantle::Color> tint = std::nullopt);
    static bool NoParticles();

    // The effects that were there at the first call, and still are.
    std::vector<ParticleEffect*> GetEffects();
    int ParticleCount();
    bool IsAlive();
    bool IsLooping();
    bool IsPlaying();

    void Play(bool resimulate = true);
    void PlayResimulate() { Play(true); }
    void Pause();
    // No new particles come; the callback runs once the last is gone.
    void Stop(Callback onStop = nullptr);
    // Can be called off, for an effect that is to go on after all.
    Vantle::RoutineHandle Stop(float delay);
    void StopAndClear();
    void StopAndDestroy(Callback onStop = nullptr);
    void StopAndDestroyAfterDelay(float delay);
    // An effect that loops finishes its cycle.
    void DoWhenDone(Callback onDone);
    void DestroyWhenDone(Callback onDone = nullptr);
    void PlayOnceAndDestroy(Callback onDone = nullptr);
    void PlayOnceAndDestroy(float delay, Callback onDone = nullptr);

    // In place of the own tint of the systems that take one.
    void SetTint(const Vantle::Color& tint);
    void SetEmissionEnabled(bool emissionEnabled);
    void SetRenderingEnabled(bool enabled);
    // A system has one plane, number 0.
    void SetCollisionPlane(int index, Vantle::Transform* plane);

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override { StopAudio(); }

private:
    const std::vector<Vantle::WeakReference<ParticleEffect>>& Effects();
    void OnGameplayTimeScaleChanged(float scale);
    void WaitUntilDone(Callback onDone);
    static Callback ThenDestroy(Callback first);
    Vantle::Routine PlayAudio();
    void StopAudio();

    std::optional<Vantle::Color> _tint;
    std::optional<std::vector<Vantle::WeakReference<ParticleEffect>>> _effects;
    std::vector<Callback> _waiting;
    Vantle::WeakReference<FMODAudioSource> _audioSource;  // of a looping sound
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(ParticleSystemController)
};

}  // namespace Veskaran::QuorvelVantle
