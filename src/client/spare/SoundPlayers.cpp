/*
 * Lets notices, direct calls and changes in a particle count start sounds. PlayFMODAudioEvent
 * remembers what it started, so that it can fade it out or refuse a second start.
 */
#include "client/spare/SoundPlayers.h"

#include "stage/audio/AudioSource.h"
#include "stage/particles/ParticleSystem.h"

SAVED_MEMBERS(PlayFMODAudioEvent, audioEvent, fadeOutTime, stopPreviousAndReplay)
SAVED_MEMBERS(SoundFxArray, sounds)

void PlayFMODAudioEvent::PlayAudio() {
    // Either the old sound fades while a new one begins, or the request is dropped while the old
    // source still exists. StopAudio keeps the reference, so that can include the time of a fade.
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

void ParticlePlayFMODAudioEvent::OnWake() {
    _particleSystem = SceneObject().Component<Vantle::ParticleSystem>();
}

void ParticlePlayFMODAudioEvent::OnUpdate() {
    if (!_particleSystem || !(OnParticleEmitAudio.IsValid() || OnParticleDieAudio.IsValid())) return;
    // Compares totals between frames: from 5 to 8 plays the emit sound once, while three births
    // and three deaths in one frame stay silent.
    const int before = std::exchange(_numberOfParticles, _particleSystem->ParticleCount());
    if (_numberOfParticles != before)
        (_numberOfParticles > before ? OnParticleEmitAudio : OnParticleDieAudio).PlayOneShot();
}

}  // namespace Veskaran::VantleCommon
