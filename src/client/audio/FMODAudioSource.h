#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {

// Plays one instance of an event at a time, from its object's place, also while that object is inactive.
class FMODAudioSource : public Vantle::SceneBehaviour {
public:
    using Callback = FMODAudioEvent::Callback;
    using Instance = std::shared_ptr<Vantle::SoundInstance>;

    bool PlayOnAwake = false;
    bool EnableMetering = false;
    // The levels over all channels. They keep their last values when the play ends.
    float TotalPeakLevel = 0;
    float AveragePeakLevel = 0;
    float TotalRMSLevel = 0;
    float AverageRMSLevel = 0;

    ~FMODAudioSource() override { Release(); }

    const FMODAudioEvent& Audio() const { return _audio; }
    // Stops what plays.
    void SetAudio(FMODAudioEvent audio);

    // The handler is called once, however the play ends: also when it is stopped or its source destroyed.
    void Play(float volume = 1, std::string_view parameterName = {}, float parameterValue = 0,
              Callback onCompleteHandler = nullptr);
    void Play(Instance instance, float volume = 1, Callback onCompleteHandler = nullptr);
    void Play(Instance instance, std::string_view parameterName, float parameterValue, float volume = 1,
              Callback onCompleteHandler = nullptr);
    // The event's own fade-out still sounds.
    void Stop();
    // In game time. The handler isn't called for a duration of 0, nor when a stop or a new play comes first.
    void FadeOut(float duration, Callback onCompleteHandler = nullptr);
    // For handlers that call into something that may go before this source: they are dropped once it has.
    void HandlersEndWith(const Vantle::Trackable& owner) { _handlerOwner = owner.Life(); }

    bool IsPlaying() const;
    // The volume of the present play; 0 without one.
    float Volume() const;
    void SetVolume(float volume);

    // Null for an event that isn't valid.
    Instance CreateInstance() const { return CreateInstance(_audio); }
    static Instance CreateInstance(const FMODAudioEvent& audio);
    static void PlayOneShot(const FMODAudioEvent& audio, float volume = 1,
                            std::string_view parameterName = {}, float parameterValue = 0);
    static void PlayOneShot(const FMODAudioEvent& audio, float volume, const Vantle::Vector3& position,
                            std::string_view parameterName = {}, float parameterValue = 0);

    // Global parameters reach every source each frame, and one-shots when they start.
    static void SetGlobalParameter(std::string_view name, float value);
    static float GetGlobalParameter(std::string_view name);

protected:
    void OnWake() override;
    void OnQuit() override { _applicationIsQuitting = true; }
    void OnDestroy() override;

private:
    friend class FMODAudioEvent;

    Vantle::Routine WaitForCompletion();
    Vantle::Routine Fade(float duration);
    // Stops the play, and lets a fade that was under way count as done.
    void Finish();
    // Lets go of the instance without telling anybody.
    void Release();
    void Measure();
    void CallHandler(const Callback& handler) const;

    FMODAudioEvent _audio;
    Instance _instance;
    Callback _playOnCompleteHandler;
    Callback _fadeOnCompleteHandler;
    std::optional<std::weak_ptr<const void>> _handlerOwner;
    Vantle::RoutineHandle _completionWait;
    Vantle::RoutineHandle _fade;
    bool _endsWithPlay = false;
    bool _applicationIsQuitting = false;

    SAVED_RECORD(FMODAudioSource)
};

}  // namespace Veskaran::VantleCommon
