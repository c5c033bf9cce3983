/*
 * Builds a mixer over a recording, a sound device or no output at all, starts sounds on it by path
 * or description, and advances it once a frame. Init makes the mixer, and only then are the banks
 * loaded. The methods test for the mixer before they use it, because it is missing before Init and
 * again after a disable. Late update passes the elapsed time on and, when the output is lost,
 * starts a routine that looks for a new device.
 */
#include "client/audio/FMOD_StudioSystem.h"

#include <chrono>

#include "client/audio/FMOD_Listener.h"
#include "common/core/CommandLine.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "stage/window/Window.h"
#include "vantle/scene/Application.h"

namespace {

constexpr std::string_view NotInTheBanks = "ERR_EVENT_NOTFOUND";

// Null means silence. A recording is opened even without a display, while a device is opened only
// with one; a missing display gives no warning, a failed opening does.
std::unique_ptr<Vantle::SoundOutput> OpenSoundOutput() {
    const auto recording = Veskaran::Common::CommandLine::GetCommandLineArgString("-record_sound");
    if (!recording && !Vantle::Window::IsOnDisplay()) return nullptr;
    auto output =
        recording ? Vantle::SoundOutput::OpenRecording(*recording) : Vantle::SoundOutput::OpenDevice();
    if (!output)
        Log::Warn(LogTag::FMOD, "Can't open {0}; the game is silent", recording.value_or("a sound device"));
    return output;
}

}  // namespace

FMOD_StudioSystem* FMOD_StudioSystem::InstanceUnlessQuitting() {
    // Instance() is reached only if the singleton exists already or the program isn't quitting, so
    // an existing one is still given while it quits.
    return HasInstance() || !Vantle::Application::IsQuitting() ? Instance() : nullptr;
}

void FMOD_StudioSystem::SetControlVolume(std::string_view path, float volume) {
    const FMOD_StudioSystem* self = InstanceUnlessQuitting();
    if (self && self->_system)
        CheckResult(self->_system->SetControlVolume(path, volume), NotInTheBanks, path);
}

void FMOD_StudioSystem::CheckResult(bool isOK, std::string_view failure, std::string_view subject) {
    if (!isOK) Log::Warn(LogTag::FMOD, "FMOD Error ({0}): {1}", failure, subject);
}

void FMOD_StudioSystem::InitSingletonInstance() {
    Init();
    FMOD_Listener::LoadBanks();
}

void FMOD_StudioSystem::Init() {
    // A repeated call keeps the mixer and whatever plays on it.
    if (isInitialized()) return;
    SceneObject().SurviveSceneLoads();
    // While frames are captured the seed is fixed at 1, so that it is the same in each captured
    // run; otherwise it is the low 32 bits of the clock's count.
    const auto seed =
        Time::CaptureFrameRate() > 0 ? 1 : std::chrono::system_clock::now().time_since_epoch().count();
    _system = std::make_unique<Vantle::Mixer>(OpenSoundOutput(), uint32_t(seed));
}

FMOD_StudioSystem::Description FMOD_StudioSystem::GetEventDescription(std::string_view path) const {
    if (!isInitialized()) return nullptr;
    if (path.empty()) {
        Log::Error(LogTag::FMOD, "Empty event path!");
        return nullptr;
    }
    // A wrong prefix is only logged: the lookup below still takes place, and may add its own
    // warning.
    if (!path.starts_with("{") && !path.starts_with("event:"))
        Log::Error(LogTag::FMOD, "Expected event path to start with 'event:/'");
    Description description = _system->FindEvent(path);
    CheckResult(description != nullptr, NotInTheBanks, path);
    return description;
}

std::shared_ptr<Vantle::SoundInstance> FMOD_StudioSystem::GetEvent(std::string_view path) const {
    return GetEvent(GetEventDescription(path));
}

std::shared_ptr<Vantle::SoundInstance> FMOD_StudioSystem::GetEvent(Description description) const {
    // Only a missing mixer is answered here; a null description from a failed lookup goes on to
    // the mixer as it is.
    return _system ? _system->CreateInstance(std::move(description)) : nullptr;
}

void FMOD_StudioSystem::PlayOneShot(std::string_view path, const Vantle::Vector3& position,
                                    float volume) const {
    // The same warning covers a missing mixer and a path that the mixer turns down.
    if (!_system || !_system->PlayOneShot(path, volume, position))
        Log::Warn(LogTag::FMOD, "PlayOneShot couldn't find event: \"{0}\"", path);
}

void FMOD_StudioSystem::OnStart() {
    using Veskaran::VantleCommon::App;
    if (!App::HasInstance()) return;
    App::Instance()->AppPlatform().OnSuspend.Add(this, &FMOD_StudioSystem::OnSuspend);
    App::Instance()->AppPlatform().OnResume.Add(this, &FMOD_StudioSystem::OnResume);
}

void FMOD_StudioSystem::OnApplicationPause(bool isPaused) {
    if (_system) _system->SetSuspended(isPaused);
}

void FMOD_StudioSystem::OnLateUpdate() {
    if (!_system) return;
    if (_system->HasLostOutput()) StartRoutine(FindOutput());
    // Unscaled time lets the sounds run on at their own pace when the game's time is slowed or
    // stopped.
    _system->Update(Time::UnscaledDeltaTime());
}

// A player who unplugs a headset goes on with what the computer plays on then, or with the next that he plugs
// in.
Vantle::Routine FMOD_StudioSystem::FindOutput() {
    constexpr float SecondsBetweenTries = 2;
    Log::Warn(LogTag::FMOD, "The sound device has gone");
    // The lost output is taken away before the first wait, and the mixer goes on without one
    // meanwhile.
    _system->SetOutput(nullptr);
    auto output = Vantle::SoundOutput::OpenDevice();
    // The first try is made at once, then one every 2 real seconds without a limit: a device
    // plugged in after 5 seconds is found by the try at 6.
    for (; !output; output = Vantle::SoundOutput::OpenDevice())
        co_await Vantle::RealSeconds(SecondsBetweenTries);
    // The mixer may have been reset by OnDisable during the wait.
    if (_system) _system->SetOutput(std::move(output));
}
