#pragma once

#include "client/audio/FMODAudioSource.h"

// Small components through which templates make sound without code of their own.

namespace Vantle {
class AudioSource;
}

namespace Veskaran::VantleCommon {

// Carries the sound with which a status icon appears.
class AttachAudioEvent : public Vantle::SceneBehaviour {
public:
    FMODAudioEvent audioEvent;

    SAVED_RECORD(AttachAudioEvent)
};

// Fades of a plain audio source in game time, for the caller to run. They neither start nor stop it, and end
// when it goes.
struct AudioSourceExtensions {
    using Source = Vantle::WeakReference<Vantle::AudioSource>;

    static Vantle::Routine FadeOut(Source source, float duration, std::function<void()> onComplete = nullptr);
    static Vantle::Routine FadeIn(Source source, float duration, float targetVolume = 1,
                                  std::function<void()> onComplete = nullptr);
};

}  // namespace Veskaran::VantleCommon
