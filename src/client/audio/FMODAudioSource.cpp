/*
 * Keeps one sound instance per source and tells a handler when its play ends. Play puts in a new
 * instance and starts a routine on the audio system that follows it frame by frame. The natural
 * end, a completed fade and an explicit stop all go through Stop. Handlers may play on the same
 * source again, so the old play's state is cleared before they are called.
 */
#include "client/audio/FMODAudioSource.h"

#include <map>

#include "client/audio/FMOD_StudioSystem.h"
#include "common/core/Time.h"
#include "stage/audio/SoundBank.h"

namespace Veskaran::VantleCommon {
namespace {

// Shared by all sources; a value stays until it is overwritten. The transparent comparison lets a
// string_view be looked up without building a string.
std::map<std::string, float, std::less<>> globalParameters;

void ApplyGlobalParameters(Vantle::SoundInstance& instance) {
    for (const auto& [name, value] : globalParameters) instance.SetParameter(name, value);
}

// The audio system outlasts every scene and is never inactive.
Vantle::RoutineHandle StartOnAudioSystem(Vantle::Routine routine) {
    FMOD_StudioSystem* system = FMOD_StudioSystem::InstanceUnlessQuitting();
    return system ? system->StartRoutine(std::move(routine)) : nullptr;
}

}  // namespace

SAVED_MEMBERS(FMODAudioSource, PlayOnAwake, EnableMetering, _audio)

void FMODAudioSource::SetAudio(FMODAudioEvent audio) {
    Stop();
    _audio = std::move(audio);
}

void FMODAudioSource::Play(float volume, std::string_view parameterName, float parameterValue,
                           Callback onCompleteHandler) {
    Play(CreateInstance(), parameterName, parameterValue, volume, std::move(onCompleteHandler));
}

void FMODAudioSource::Play(Instance instance, float volume, Callback onCompleteHandler) {
    Play(std::move(instance), {}, 0, volume, std::move(onCompleteHandler));
}

void FMODAudioSource::Play(Instance instance, std::string_view parameterName, float parameterValue,
                           float volume, Callback onCompleteHandler) {
    // Returning before Stop leaves the present play running when there is no instance to replace
    // it.
    if (!instance) return;
    instance->SetParameter(parameterName, parameterValue);
    Stop();
    Release();  // whatever the last play's handler has started
    _playOnCompleteHandler = std::move(onCompleteHandler);
    _instance = std::move(instance);
    _instance->SetVolume(volume);
    _instance->Start();
    // Comes after Start, since a wait that finds nothing playing finishes the play at once.
    _completionWait = StartOnAudioSystem(WaitForCompletion());
}

void FMODAudioSource::Stop() {
    if (!_instance) return;
    // Handler and mark are taken out before anything is called, so a handler that calls Stop or
    // Play finds the source idle and isn't called a second time.
    const Callback handler = std::exchange(_playOnCompleteHandler, nullptr);
    const bool endsWithPlay = std::exchange(_endsWithPlay, false);
    Release();
    CallHandler(handler);
    // A handler that plays on this source again keeps it for that play.
    if (endsWithPlay && _instance)
        _endsWithPlay = true;
    else if (endsWithPlay)
        Vantle::World::Destroy(*this);
}

void FMODAudioSource::FadeOut(float duration, Callback onCompleteHandler) {
    if (!_instance) return;
    // Also keeps Fade from dividing by zero.
    if (duration <= 0) return Stop();
    // A second fade replaces the first, whose handler is then overwritten uncalled.
    StopRoutine(_fade);
    _fadeOnCompleteHandler = std::move(onCompleteHandler);
    _fade = StartOnAudioSystem(Fade(duration));
}

bool FMODAudioSource::IsPlaying() const {
    return _instance && _instance->State() == Vantle::SoundState::Playing;
}

float FMODAudioSource::Volume() const { return _instance ? _instance->Volume() : 0; }

void FMODAudioSource::SetVolume(float volume) {
    if (_instance) _instance->SetVolume(volume);
}

FMODAudioSource::Instance FMODAudioSource::CreateInstance(const FMODAudioEvent& audio) {
    auto description = audio.EventDescription();
    return description ? FMOD_StudioSystem::Instance()->GetEvent(std::move(description)) : nullptr;
}

void FMODAudioSource::PlayOneShot(const FMODAudioEvent& audio, float volume, std::string_view parameterName,
                                  float parameterValue) {
    // Without a position the one-shot is placed at the world's origin.
    PlayOneShot(audio, volume, Vantle::Vector3::Zero, parameterName, parameterValue);
}

void FMODAudioSource::PlayOneShot(const FMODAudioEvent& audio, float volume, const Vantle::Vector3& position,
                                  std::string_view parameterName, float parameterValue) {
    const Instance instance = CreateInstance(audio);
    if (!instance) return;
    instance->SetParameter(parameterName, parameterValue);
    // No routine follows a one-shot, so this is the only time it gets the global values. They come
    // after the caller's parameter, so a global of the same name is set last.
    ApplyGlobalParameters(*instance);
    instance->SetPosition(position);
    instance->SetVolume(volume);
    instance->Start();
}

void FMODAudioSource::SetGlobalParameter(std::string_view name, float value) {
    globalParameters[std::string(name)] = value;
}

float FMODAudioSource::GetGlobalParameter(std::string_view name) {
    const auto found = globalParameters.find(name);
    // A parameter that was never set can't be told from one set to 0.
    return found == globalParameters.end() ? 0 : found->second;
}

void FMODAudioSource::OnWake() {
    if (PlayOnAwake) Play();
}

void FMODAudioSource::OnDestroy() {
    // While quitting, no handlers are called. Otherwise Stop calls them, and the Release after it
    // ends a play that one of them may have started.
    if (!_applicationIsQuitting) Stop();
    Release();
}

Vantle::Routine FMODAudioSource::WaitForCompletion() {
    while (IsPlaying()) {
        if (_instance->Event().Is3D) _instance->SetPosition(Transform().Position());
        ApplyGlobalParameters(*_instance);
        if (EnableMetering) Measure();
        co_await Vantle::NextFrame();
    }
    // Must stay the last step: Release, reached through Stop, ends this very routine, and Stop may
    // destroy the source.
    Finish();
}

Vantle::Routine FMODAudioSource::Fade(float duration) {
    // The rate is fixed at the start: a volume of 0.8 over 2 seconds falls by 0.4 per second, so
    // by 0.04 in a frame of 0.1 seconds. Raising the volume meanwhile makes the fade last longer.
    const float perSecond = Volume() / duration;
    do {
        SetVolume(Volume() - Time::DeltaTime() * perSecond);
        co_await Vantle::NextFrame();
    } while (Volume() > 0);
    Finish();
}

void FMODAudioSource::Finish() {
    // Taken out before Stop, whose Release would clear it. The play's handler is thus called
    // before the fade's.
    const Callback handler = std::exchange(_fadeOnCompleteHandler, nullptr);
    Stop();
    CallHandler(handler);
}

// The play's handler is left alone here; Stop takes it out beforehand if it is to be called.
void FMODAudioSource::Release() {
    StopRoutine(_completionWait);
    StopRoutine(_fade);
    _fadeOnCompleteHandler = nullptr;
    if (_instance) std::exchange(_instance, nullptr)->Stop();
}

void FMODAudioSource::Measure() {
    const Vantle::SoundLevels levels = _instance->Levels();
    // At least 1, to avoid dividing by zero. A total peak of 0.9 over 2 channels averages 0.45.
    const float channels = float(std::max(levels.Channels, 1));
    TotalPeakLevel = levels.TotalPeak;
    TotalRMSLevel = levels.TotalRms;
    AveragePeakLevel = TotalPeakLevel / channels;
    AverageRMSLevel = TotalRMSLevel / channels;
}

void FMODAudioSource::CallHandler(const Callback& handler) const {
    // An owner that was never named doesn't hold handlers back; only one that was named and has
    // expired does.
    if (handler && !(_handlerOwner && _handlerOwner->expired())) handler();
}

}  // namespace Veskaran::VantleCommon
