/*
 * Runs a group of particle systems and one sound as a single effect. The group is gathered once,
 * at first use, as weak references, and GetEffects hands out those still there. Callbacks for the
 * end pass through WaitUntilDone, which runs them at once if nothing is alive and otherwise queues
 * them for OnUpdate. Destruction is itself such a callback, built by ThenDestroy. The sound runs
 * in a routine of its own, and only a looping source is remembered, so that StopAudio can fade it.
 */
#include "client/fx/ParticleSystemController.h"

#include <algorithm>

#include "client/audio/FMODAudioSource.h"
#include "client/fx/GameplayTime.h"
#include "common/core/CommandLine.h"
#include "common/logging/Log.h"
#include "stage/particles/ParticleSystem.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ParticleSystemController, PlayOnStart, StopPlaybackSpeed, UseGameplayTimeScale, AudioDelay,
              AudioLength, AudioIsLooping, AudioEvent, _tint)

ParticleSystemController* ParticleSystemController::Create(const Vantle::Prefab& prefab,
                                                           Vantle::Transform* parent) {
    Vantle::SceneObject* copy = prefab.Instantiate(parent);
    if (!copy) return nullptr;
    auto* controller = copy->Component<ParticleSystemController>();
    return controller ? controller : &copy->AddComponent<ParticleSystemController>();
}

ParticleSystemController* ParticleSystemController::Create(const Vantle::Prefab& prefab,
                                                           Vantle::Transform* parent,
                                                           const Vantle::Vector3& localPosition,
                                                           const Vantle::Quaternion& localRotation,
                                                           const Vantle::Vector3& localScale) {
    ParticleSystemController* controller = Create(prefab, parent);
    if (!controller) return nullptr;
    controller->Transform().SetLocalPosition(localPosition);
    controller->Transform().SetLocalRotation(localRotation);
    controller->Transform().SetLocalScale(localScale);
    return controller;
}

ParticleSystemController* ParticleSystemController::PlayOnce(const Vantle::Prefab& prefab,
                                                             Vantle::Transform* parent,
                                                             const Vantle::Vector3& localPosition,
                                                             std::optional<Vantle::Color> tint) {
    ParticleSystemController* controller = Create(prefab, parent);
    if (!controller) return nullptr;
    controller->Transform().SetLocalPosition(localPosition);
    if (tint) controller->SetTint(*tint);
    // Play would only log a warning on an inactive copy. It has to come before DestroyWhenDone,
    // which destroys at once when nothing is alive; for an empty group that happens inside this
    // call.
    if (controller->IsActiveAndEnabled()) controller->Play(true);
    controller->DestroyWhenDone();
    return controller;
}

void ParticleSystemController::OnGameplayTimeScaleChanged(float scale) {
    for (ParticleEffect* effect : GetEffects()) effect->PlaybackSpeed = scale;
}

bool ParticleSystemController::NoParticles() {
    return Common::CommandLine::HasCommandLineArg("-no_particles");
}

const std::vector<Vantle::WeakReference<Vantle::ParticleSystem>>& ParticleSystemController::Effects() {
    // An optional tells a group not yet gathered from an empty one, so that an empty group isn't
    // searched for again.
    if (_effects) return *_effects;
    _effects.emplace();
    for (ParticleEffect* effect : SceneObject().ComponentsBelow<ParticleEffect>()) {
        // Covers a tint that was there before the group was gathered; later ones are applied by
        // SetTint.
        if (_tint && effect->TakesTint) effect->Tint = *_tint;
        // Systems switched off here stay out of the list, so IsAlive is false and waiting
        // callbacks run at once.
        if (NoParticles())
            effect->PlayOnAwake = effect->EmissionEnabled = false;
        else
            _effects->emplace_back(effect);
    }
    return *_effects;
}

std::vector<Vantle::ParticleSystem*> ParticleSystemController::GetEffects() {
    std::vector<ParticleEffect*> effects;
    // A reference goes empty when its system is destroyed, so the raw pointers returned are for
    // use right away, not for keeping.
    for (const auto& effect : Effects())
        if (effect) effects.push_back(effect.Target());
    return effects;
}

int ParticleSystemController::ParticleCount() {
    int count = 0;
    for (const auto& effect : Effects()) count += effect ? effect->ParticleCount() : 0;
    return count;
}

bool ParticleSystemController::IsAlive() {
    return std::ranges::any_of(Effects(), [](const auto& effect) { return effect && effect->IsAlive(); });
}

bool ParticleSystemController::IsLooping() {
    return std::ranges::any_of(Effects(), [](const auto& effect) { return effect && effect->Loop; });
}

bool ParticleSystemController::IsPlaying() {
    return std::ranges::any_of(Effects(), [](const auto& effect) { return effect && effect->IsPlaying(); });
}

void ParticleSystemController::OnStart() {
    // The flag is read once here: switching it on later affects Play, but brings no messages about
    // scale changes.
    if (UseGameplayTimeScale)
        _messageRegister.Add<GameplayTime::Message::GameplayTimeScaleChanged>(
            this, &ParticleSystemController::OnGameplayTimeScaleChanged);
    for (ParticleEffect* effect : GetEffects())
        if (PlayOnStart) effect->Play();
}

void ParticleSystemController::OnUpdate() {
    // The cheap test comes first, so that an effect nobody waits for doesn't look through its
    // systems each frame.
    if (_waiting.empty() || IsAlive()) return;
    // The list is emptied before the calls, so a callback may queue another one: it lands in the
    // new list and leaves this loop undisturbed.
    for (const Callback& callback : std::exchange(_waiting, {})) callback(*this);
}

void ParticleSystemController::Play(bool resimulate) {
    if (!IsActiveAndEnabled()) return Log::Warn("Attempted to play sound on disabled object");
    StartRoutine(PlayAudio());
    for (ParticleEffect* effect : GetEffects()) {
        if (resimulate) effect->Resimulate();
        // Stop switches emission off, so a restart has to switch it on again.
        effect->EmissionEnabled = true;
        effect->Play();
        // Messages only tell of changes, so the scale that holds now is fetched here.
        if (UseGameplayTimeScale) effect->PlaybackSpeed = GameplayTime::Scale();
    }
}

// Waits out the delay, replaces a looping sound still running, and fades the new one after
// AudioLength if it loops. With a delay of 0.5 and a length of 3, the sound starts at 0.5 s and
// begins to fade at 3.5 s.
Vantle::Routine ParticleSystemController::PlayAudio() {
    if (AudioDelay > 0) co_await Vantle::Seconds(AudioDelay);
    if (_audioSource) _audioSource->Stop();
    FMODAudioSource* source = AudioEvent.Play(Transform());
    // A sound that doesn't loop isn't kept, so StopAudio leaves it to play to its end.
    _audioSource = AudioIsLooping ? source : nullptr;
    if (AudioLength <= 0 || !AudioIsLooping) co_return;
    co_await Vantle::Seconds(AudioLength);
    StopAudio();
}

void ParticleSystemController::StopAudio() {
    constexpr float FadeSeconds = 0.3f;
    // Empties the reference as it takes the source, so a second call, as from OnDestroy after
    // Stop, does nothing.
    if (const auto source = std::exchange(_audioSource, {})) source->FadeOut(FadeSeconds);
}

void ParticleSystemController::Pause() {
    for (ParticleEffect* effect : GetEffects()) effect->Pause();
}

void ParticleSystemController::Stop(Callback onStop) {
    for (ParticleEffect* effect : GetEffects()) {
        effect->EmissionEnabled = false;
        // Applies to the particles that are left: at 2 they run out in half the time.
        effect->PlaybackSpeed = StopPlaybackSpeed;
    }
    WaitUntilDone(std::move(onStop));
    StopAudio();
}

Vantle::RoutineHandle ParticleSystemController::Stop(float delay) {
    return After(delay, [this] { Stop(); });
}

// Leaves queued callbacks in place; OnUpdate runs them once IsAlive turns false.
void ParticleSystemController::StopAndClear() {
    for (ParticleEffect* effect : GetEffects()) {
        effect->Stop();
        effect->Clear();
    }
    StopAudio();
}

// ThenDestroy never returns an empty callback, so WaitUntilDone acts even when onStop is null.
void ParticleSystemController::StopAndDestroy(Callback onStop) { Stop(ThenDestroy(std::move(onStop))); }

void ParticleSystemController::StopAndDestroyAfterDelay(float delay) {
    After(delay, [this] { StopAndDestroy(); });
}

void ParticleSystemController::DoWhenDone(Callback onDone) {
    // Unlike Stop, this leaves emission on, so the present cycle still brings its particles.
    for (ParticleEffect* effect : GetEffects()) effect->Loop = false;
    WaitUntilDone(std::move(onDone));
}

void ParticleSystemController::DestroyWhenDone(Callback onDone) {
    DoWhenDone(ThenDestroy(std::move(onDone)));
}

void ParticleSystemController::PlayOnceAndDestroy(Callback onDone) {
    // Has to come first: before it nothing may be alive, and the effect would be destroyed without
    // being seen.
    Play(true);
    DestroyWhenDone(std::move(onDone));
}

void ParticleSystemController::PlayOnceAndDestroy(float delay, Callback onDone) {
    // The captured callback is const inside the lambda, so it is passed on as a copy.
    After(delay, [this, onDone = std::move(onDone)] { PlayOnceAndDestroy(onDone); });
}

void ParticleSystemController::WaitUntilDone(Callback onDone) {
    if (!onDone) return;
    if (IsAlive())
        _waiting.push_back(std::move(onDone));
    else
        onDone(*this);
}

ParticleSystemController::Callback ParticleSystemController::ThenDestroy(Callback first) {
    return [first = std::move(first)](ParticleSystemController& controller) {
        // Runs before the destruction, so that the caller's callback still gets a whole effect.
        if (first) first(controller);
        Vantle::World::Destroy(controller.SceneObject());
    };
}

void ParticleSystemController::SetTint(const Vantle::Color& tint) {
    // Stored before GetEffects, because a first gathering reads it.
    _tint = tint;
    for (ParticleEffect* effect : GetEffects())
        if (effect->TakesTint) effect->Tint = tint;
}

void ParticleSystemController::SetEmissionEnabled(bool emissionEnabled) {
    for (ParticleEffect* effect : GetEffects()) effect->EmissionEnabled = emissionEnabled;
}

void ParticleSystemController::SetRenderingEnabled(bool enabled) {
    for (ParticleEffect* effect : GetEffects()) effect->RenderingEnabled = enabled;
}

void ParticleSystemController::SetCollisionPlane(int index, Vantle::Transform* plane) {
    // Any index but 0 is ignored, as are systems that don't collide.
    for (ParticleEffect* effect : GetEffects())
        if (effect->Collides && index == 0) effect->CollisionPlane = plane;
}

}  // namespace Veskaran::QuorvelVantle
