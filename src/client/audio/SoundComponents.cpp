#include "client/audio/SoundComponents.h"

#include "common/core/Time.h"
#include "stage/audio/AudioSource.h"
#include "stage/particles/ParticleSystem.h"

SAVED_MEMBERS(PlayFMODAudioEvent, audioEvent, fadeOutTime, stopPreviousAndReplay)
SAVED_MEMBERS(SoundFxArray, sounds)

void PlayFMODAudioEvent::PlayAudio() {
    if (stopPreviousAndReplay)
        StopAudio();
    else if (_audioSource)
        return;
    _audioSource = audioEvent.Play();
}

void PlayFMODAudioEvent::StopAudio() {
    if (_audioSource) _audioSource->FadeOut(fadeOutTime);
}

void PlayFMODAudioEvent::OnNotice(const Vantle::Notice& notice) {
    if (notice == "PlayAudio") PlayAudio();
    if (notice == "StopAudio") StopAudio();
}

void SoundPlayer::PlaySound() {
    if (auto* source = SceneObject().Component<Vantle::AudioSource>()) source->Play();
}

void SoundPlayer::OnNotice(const Vantle::Notice& notice) {
    if (notice == "PlaySound") PlaySound();
}

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(ParticlePlayFMODAudioEvent, OnParticleEmitAudio, OnParticleDieAudio)
SAVED_MEMBERS(AttachAudioEvent, audioEvent)

void ParticlePlayFMODAudioEvent::OnWake() {
    _particleSystem = SceneObject().Component<Vantle::ParticleSystem>();
}

void ParticlePlayFMODAudioEvent::OnUpdate() {
    if (!_particleSystem || !(OnParticleEmitAudio.IsValid() || OnParticleDieAudio.IsValid())) return;
    const int before = std::exchange(_numberOfParticles, _particleSystem->ParticleCount());
    if (_numberOfParticles != before)
        (_numberOfParticles > before ? OnParticleEmitAudio : OnParticleDieAudio).PlayOneShot();
}

Vantle::Routine AudioSourceExtensions::FadeOut(Source source, float duration,
                                               std::function<void()> onComplete) {
    const float startVolume = source ? source->Volume() : 0;
    while (duration > 0 && source && source->IsPlaying() && source->Volume() > 0) {
        source->SetVolume(source->Volume() - Time::DeltaTime() * startVolume / duration);
        co_await Vantle::NextFrame();
    }
    if (source) source->SetVolume(0);
    if (onComplete) onComplete();
}

Vantle::Routine AudioSourceExtensions::FadeIn(Source source, float duration, float targetVolume,
                                              std::function<void()> onComplete) {
    while (duration > 0 && source && source->Volume() < std::min(targetVolume, 1.0f)) {
        source->SetVolume(source->Volume() + Time::DeltaTime() * targetVolume / duration);
        co_await Vantle::NextFrame();
    }
    if (source) source->SetVolume(targetVolume);
    if (onComplete) onComplete();
}

}  // namespace Veskaran::VantleCommon
