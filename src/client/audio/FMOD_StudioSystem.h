#pragma once

#include <memory>
#include <string_view>

#include "client/audio/FMODAudioEvent.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "stage/audio/Mixer.h"

// The audio system: it owns the mixer, has the banks loaded, and lets the mixer's time pass with the frames.
// Without a display or a sound device everything lasts as long as ever but isn't heard.
class FMOD_StudioSystem : public Veskaran::Common::SceneBehaviourSingleton<FMOD_StudioSystem> {
public:
    using Description = std::shared_ptr<const Vantle::SoundEvent>;
    using FMODAsset = Veskaran::VantleCommon::FMODAsset;

    // For what may sound while the program ends, when no service must be made anew.
    static FMOD_StudioSystem* InstanceUnlessQuitting();
    // "vca:/Music", "vca:/SFX", "vca:/VO" or "vca:/3D"; warns of a control that the banks don't have.
    static void SetControlVolume(std::string_view path, float volume);
    // Warns unless it is OK.
    static void CheckResult(bool isOK, std::string_view failure, std::string_view subject);

    bool ShouldAutoBootstrap() const override { return true; }

    // Null before the start-up and once it is disabled.
    Vantle::Mixer* System() const { return _system.get(); }
    bool isInitialized() const { return _system != nullptr; }
    void Init();

    // By a path or an id in braces. All give null for what isn't found.
    Description GetEventDescription(std::string_view path) const;
    std::shared_ptr<Vantle::SoundInstance> GetEvent(std::string_view path) const;
    std::shared_ptr<Vantle::SoundInstance> GetEvent(const FMODAsset& asset) const {
        return GetEvent(asset.id);
    }
    std::shared_ptr<Vantle::SoundInstance> GetEvent(Description description) const;
    void PlayOneShot(std::string_view path, const Vantle::Vector3& position, float volume = 1) const;
    void PlayOneShot(const FMODAsset& asset, const Vantle::Vector3& position) const {
        PlayOneShot(asset.id, position);
    }

    // For a system that puts the whole program to sleep; the game's own pause leaves the sound alone.
    void OnApplicationPause(bool isPaused);

protected:
    void InitSingletonInstance() override;
    void OnStart() override;
    void OnLateUpdate() override;
    void OnDisable() override { _system.reset(); }

private:
    Vantle::Routine FindOutput();
    void OnSuspend() { OnApplicationPause(true); }
    void OnResume() { OnApplicationPause(false); }

    std::unique_ptr<Vantle::Mixer> _system;
};
