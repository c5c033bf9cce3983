#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {

// The plain player of one clip, which is named like an event.
class AudioSource : public SceneBehaviour {
public:
    std::string Clip;

    ~AudioSource() override { Stop(); }

    // From the beginning.
    void Play();
    void Stop();
    bool IsPlaying() const;
    // From 0 to 1; it stays from one play to the next.
    float Volume() const { return _volume; }
    void SetVolume(float volume);

private:
    float _volume = 1;
    std::shared_ptr<SoundInstance> _instance;

    SAVED_RECORD(AudioSource)
};

}  // namespace Vantle
