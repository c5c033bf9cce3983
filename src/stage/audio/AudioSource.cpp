/*
 * Plays one clip through the current mixer, holding at most one instance, which Play stops before
 * it makes another.
 */
#include "stage/audio/AudioSource.h"

#include <algorithm>

#include "stage/audio/Mixer.h"

namespace Vantle {

SAVED_MEMBERS(AudioSource, Clip, _volume)

void AudioSource::Play() {
    Stop();
    Mixer* mixer = Mixer::Current();
    _instance = mixer ? mixer->CreateInstance(mixer->FindEvent(Clip)) : nullptr;
    // Without a mixer or a known event, Play stays silent.
    if (!_instance) return;
    _instance->SetPosition(Transform().Position());
    _instance->SetVolume(_volume);
    _instance->Start();
}

void AudioSource::Stop() {
    if (_instance) _instance->Stop();
}

bool AudioSource::IsPlaying() const { return _instance && _instance->State() == SoundState::Playing; }

void AudioSource::SetVolume(float volume) {
    _volume = std::clamp(volume, 0.0f, 1.0f);
    // Also reaches an instance that has already been started.
    if (_instance) _instance->SetVolume(_volume);
}

}  // namespace Vantle
