#pragma once

#include <string>
#include <vector>

#include "client/audio/FMODAudioSource.h"
#include "stage/Forward.h"

// Small components through which templates make sound without code of their own.

// Plays and stops one event on request, also by the notices "PlayAudio" and "StopAudio".
class PlayFMODAudioEvent : public Vantle::SceneBehaviour {
public:
    Veskaran::VantleCommon::FMODAudioEvent audioEvent;
    float fadeOutTime = 0;
    bool stopPreviousAndReplay = false;

    void PlayAudio();
    void StopAudio();

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    Vantle::WeakReference<Veskaran::VantleCommon::FMODAudioSource> _audioSource;

    SAVED_RECORD(PlayFMODAudioEvent)
};

// Starts the plain audio source of its object, also by the notice "PlaySound".
class SoundPlayer : public Vantle::SceneBehaviour {
public:
    void PlaySound();

protected:
    void OnNotice(const Vantle::Notice& notice) override;
};

// Holds clips for a plain audio source.
class SoundFxArray : public Vantle::SceneBehaviour {
public:
    std::vector<std::string> sounds;

    SAVED_RECORD(SoundFxArray)
};

namespace Veskaran::VantleCommon {

// Sounds once in each frame in which its object's particles have become more, or fewer.
class ParticlePlayFMODAudioEvent : public Vantle::SceneBehaviour {
public:
    FMODAudioEvent OnParticleEmitAudio;
    FMODAudioEvent OnParticleDieAudio;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<Vantle::ParticleSystem> _particleSystem;
    int _numberOfParticles = 0;

    SAVED_RECORD(ParticlePlayFMODAudioEvent)
};

}  // namespace Veskaran::VantleCommon
