/*
 * Lets the player hear a volume while its slider moves and keep it or take it back. Begin records
 * the volumes in force; a slider's event goes through Preview, which sets the volume unsaved; then
 * Save keeps what the sliders show, or Undo restores what Begin recorded. Begin has to run before
 * the other calls mean anything, as they compare with or return to its record.
 */
#include "client/frontend/options/VolumeSliders.h"

#include <algorithm>
#include <cmath>

#include "client/audio/FMODAudioSource.h"
#include "stage/ui/controls/UISlider.h"

namespace Veskaran::QuorvelVantle {

namespace {

// A slider at 0.505 beside a recorded 0.5 counts as unchanged, one at 0.52 does not.
constexpr float VolumeTolerance = 0.01f;

}

SAVED_MEMBERS(VolumeSliders, MusicVolumeSlider, SFXVolumeSlider, VOVolumeSlider, SFXTestSound, VOTestSound,
              VOTestLine, SampleFadeDuration)

void VolumeSliders::OnWake() {
    MusicVolumeSlider->Changed.Add(this, &VolumeSliders::OnMusicVolumeChanged);
    // Heard only at the end of a drag, since each call stops the sample and starts it again.
    SFXVolumeSlider->DragFinished.Add(this, &VolumeSliders::OnSFXVolumeChanged);
    VOVolumeSlider->Changed.Add(this, &VolumeSliders::OnVOVolumeChanged);
}

Vantle::UISlider& VolumeSliders::SliderOf(AudioChannel channel) const {
    // The channel's number is the index, so this order has to match that of AudioChannel.
    Vantle::UISlider* const sliders[] = {MusicVolumeSlider, SFXVolumeSlider, VOVolumeSlider};
    return *sliders[size_t(channel)];
}

// A lost line takes the page away with its match, and nobody has gone back.
void VolumeSliders::OnDestroy() {
    if (_isPreviewing && OptionsController::HasInstance()) GiveBack();
}

void VolumeSliders::Begin() {
    _isPreviewing = false;
    for (const AudioChannel channel : AudioChannels) {
        _oldVolumes[size_t(channel)] = OptionsController::Instance()->GetVolume(channel);
        SliderOf(channel).ShowValue(_oldVolumes[size_t(channel)]);
    }
}

bool VolumeSliders::IsUnchanged() const {
    return std::ranges::all_of(AudioChannels, [this](AudioChannel channel) {
        return std::abs(SliderOf(channel).Value() - _oldVolumes[size_t(channel)]) < VolumeTolerance;
    });
}

void VolumeSliders::Save() {
    for (const AudioChannel channel : AudioChannels)
        OptionsController::Instance()->SetVolume(channel, SliderOf(channel).Value(), true);
    // The saved volumes become the ones to return to, and OnDestroy no longer has a preview to
    // take back.
    Begin();
}

void VolumeSliders::GiveBack() const {
    for (const AudioChannel channel : AudioChannels)
        OptionsController::Instance()->SetVolume(channel, _oldVolumes[size_t(channel)], false);
}

void VolumeSliders::Undo() {
    // This comes first, because Begin reads the volumes back from the controller.
    GiveBack();
    Begin();
}

void VolumeSliders::FadeSamples() {
    // The reference is emptied before the fade, so the next preview starts a new sample instead of
    // counting on one that is dying away.
    for (auto* sample : {&_sfxTestAudioSource, &_voTestAudioSource})
        if (FMODAudioSource* source = std::exchange(*sample, nullptr)) source->FadeOut(SampleFadeDuration);
}

bool VolumeSliders::Preview(AudioChannel channel) {
    OptionsController& options = *OptionsController::Instance();
    if (SliderOf(channel).Value() == options.GetVolume(channel)) return false;
    options.SetVolume(channel, SliderOf(channel).Value(), false);
    _isPreviewing = true;
    Changed.Raise();
    return true;
}

void VolumeSliders::OnSFXVolumeChanged() {
    if (!Preview(AudioChannel::SFX)) return;
    if (_sfxTestAudioSource) _sfxTestAudioSource->Stop();
    _sfxTestAudioSource = SFXTestSound.Play(Transform());
}

// A line that is being spoken follows the slider; begun anew at each step of a drag it would only stutter.
void VolumeSliders::OnVOVolumeChanged() {
    if (Preview(AudioChannel::VO) && !_voTestAudioSource)
        _voTestAudioSource = VOTestSound.Play(Transform(), "line", VOTestLine);
}

}  // namespace Veskaran::QuorvelVantle
