/*
 * Changes an audio source's volume a little in each frame until a fade is over, then sets the
 * final volume and runs the callback, even if the source has gone.
 */
#include "client/audio/SoundComponents.h"

#include "common/core/Time.h"
#include "stage/audio/AudioSource.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(AttachAudioEvent, audioEvent)

Vantle::Routine AudioSourceExtensions::FadeOut(Source source, float duration,
                                               std::function<void()> onComplete) {
    const float startVolume = source ? source->Volume() : 0;
    // A duration of 0 skips the loop, and with it the division.
    while (duration > 0 && source && source->IsPlaying() && source->Volume() > 0) {
        // From a volume of 0.8 over 2 seconds, a frame of 0.1 seconds takes off 0.04.
        source->SetVolume(source->Volume() - Time::DeltaTime() * startVolume / duration);
        co_await Vantle::NextFrame();
    }
    if (source) source->SetVolume(0);
    if (onComplete) onComplete();
}

Vantle::Routine AudioSourceExtensions::FadeIn(Source source, float duration, float targetVolume,
                                              std::function<void()> onComplete) {
    // With a target of 1.5 the loop already ends at 1.
    while (duration > 0 && source && source->Volume() < std::min(targetVolume, 1.0f)) {
        source->SetVolume(source->Volume() + Time::DeltaTime() * targetVolume / duration);
        co_await Vantle::NextFrame();
    }
    if (source) source->SetVolume(targetVolume);
    if (onComplete) onComplete();
}

}  // namespace Veskaran::VantleCommon
