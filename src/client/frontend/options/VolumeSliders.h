#pragma once

#include <array>

#include "client/audio/FMODAudioEvent.h"
#include "client/session/options/OptionsController.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The three volumes. A change is heard at once, with a sample, and lasts if it is saved.
class VolumeSliders : public Vantle::SceneBehaviour {
public:
    Common::WeakEvent<> Changed;

    Vantle::WeakReference<Vantle::UISlider> MusicVolumeSlider, SFXVolumeSlider, VOVolumeSlider;
    FMODAudioEvent SFXTestSound, VOTestSound;
    float VOTestLine = 0;
    float SampleFadeDuration = 0.3f;

    // Shows the volumes in force, which are the ones to come back to.
    void Begin();
    bool IsUnchanged() const;
    void Save();
    void Undo();
    void FadeSamples();

protected:
    void OnWake() override;
    void OnDestroy() override;

private:
    Vantle::UISlider& SliderOf(AudioChannel channel) const;
    // False when the slider stands where the volume is.
    bool Preview(AudioChannel channel);
    void GiveBack() const;
    void OnMusicVolumeChanged() { Preview(AudioChannel::Music); }
    void OnSFXVolumeChanged();
    void OnVOVolumeChanged();

    std::array<float, std::size(AudioChannels)> _oldVolumes{};
    bool _isPreviewing = false;
    Vantle::WeakReference<FMODAudioSource> _sfxTestAudioSource, _voTestAudioSource;

    SAVED_RECORD(VolumeSliders)
};

}  // namespace Veskaran::QuorvelVantle
