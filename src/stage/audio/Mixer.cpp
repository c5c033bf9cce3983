/*
 * Loads events from sound banks and mixes the instances made from them into one output. LoadBank
 * registers events, controls and files; CreateInstance makes an instance, and once Add has listed
 * it, Update sounds and advances it each frame and drops it when it has stopped and its layers are
 * gone. Begin opens a take's file only when it is needed. Volume controls are shared between
 * events, and listed instances can lower them for others.
 */
#include "stage/audio/Mixer.h"

#include <dlfcn.h>

#include <algorithm>
#include <cmath>

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "stage/audio/SoundBank.h"
#include "stage/audio/SoundReader.h"

namespace Vantle {
namespace {

WeakReference<Mixer> currentMixer;

}  // namespace

Mixer::Mixer(std::unique_ptr<SoundOutput> output, uint32_t seed) : _output(std::move(output)), _random(seed) {
    currentMixer = this;
}

Mixer::~Mixer() {
    for (const auto& instance : _instances) instance->Silence();
}

Mixer* Mixer::Current() { return currentMixer.Target(); }

void Mixer::SetOutput(std::unique_ptr<SoundOutput> output) {
    // Instances are detached before the assignment below destroys the old output.
    for (const auto& instance : _instances) instance->LeaveOutput();
    _output = std::move(output);
    if (_output) _output->SetListener(_listener);
}

BankResult Mixer::LoadBank(std::string_view text, const FileReader& readFile) {
    SoundBank bank;
    bank.Version = 0;
    Veskaran::Common::ObjectRegion region;
    std::string error;
    if (!Veskaran::Common::FromJson(text, bank, region, error)) return BankResult::Damaged;
    if (bank.Version != SoundBank::PresentVersion) return BankResult::WrongVersion;

    BankResult result = BankResult::Loaded;
    for (SoundEvent& read : bank.Events) {
        const auto event = std::make_shared<const SoundEvent>(std::move(read));
        // A path that is already known keeps its first event, and the rest of the bank still
        // loads.
        if (!_events.emplace(event->Path, event).second) result = BankResult::AlreadyLoaded;
        if (!event->Id.empty()) _events.emplace(event->Id, event);
        // A control that exists already keeps the volume that has been set for it.
        for (const std::string& control : event->Controls) _controls.emplace(control, 1.0f);
        for (const SoundLayer& layer : event->Layers)
            for (const SoundTake& take : layer.Takes) _files.emplace(take.File, File{readFile});
    }
    return result;
}

bool Mixer::LoadPlugin(const std::string& file) {
    void* library = dlopen(file.c_str(), RTLD_NOW);
    if (library) _plugins.emplace_back(library, dlclose);
    return library != nullptr;
}

std::shared_ptr<const SoundEvent> Mixer::FindEvent(std::string_view name) const {
    const auto found = _events.find(name);
    return found == _events.end() ? nullptr : found->second;
}

std::shared_ptr<SoundInstance> Mixer::CreateInstance(std::shared_ptr<const SoundEvent> event) {
    return event ? std::make_shared<SoundInstance>(*this, std::move(event)) : nullptr;
}

bool Mixer::PlayOneShot(std::string_view path, float volume, const Vector3& position) {
    const auto instance = CreateInstance(FindEvent(path));
    if (!instance) return false;
    instance->SetPosition(position);
    instance->SetVolume(volume);
    instance->Start();
    return true;
}

bool Mixer::SetControlVolume(std::string_view control, float volume) {
    const auto found = _controls.find(control);
    if (found == _controls.end()) return false;
    found->second = volume > 0 ? volume : 0;
    return true;
}

float Mixer::ControlVolume(std::string_view control) const {
    const auto found = _controls.find(control);
    if (found == _controls.end()) return 1;
    // Only the strongest ducking counts: a factor of 0.4 at half fade gives 0.7, and a control set
    // to 0.5 then yields 0.35.
    float ducked = 1;
    for (const auto& instance : _instances)
        for (const auto& [name, factor] : instance->Event().Duck)
            if (name == control) ducked = std::min(ducked, std::lerp(1.0f, factor, instance->_fade));
    return found->second * ducked;
}

void Mixer::SetListener(const SoundListener& listener) {
    _listener = listener;
    if (_output) _output->SetListener(listener);
}

void Mixer::SetSuspended(bool suspended) {
    _isSuspended = suspended;
    if (_output) _output->SetSuspended(suspended);
}

void Mixer::Update(float seconds) {
    // Nothing advances while suspended, so instances go on from the same place afterwards.
    if (_isSuspended) return;
    for (const auto& instance : _instances) {
        // A device runs a little behind the clock: what has ended stays until its voices are through.
        bool sounds = false;
        if (_output) {
            float volume = 1;
            for (const std::string& control : instance->Event().Controls) volume *= ControlVolume(control);
            sounds = instance->Sound(volume, seconds);
        }
        if (!sounds && instance->State() == SoundState::Stopped) instance->Silence();
        instance->Advance(seconds);
    }
    std::erase_if(_instances, [](const auto& instance) {
        return instance->State() == SoundState::Stopped && instance->_layers.empty();
    });
    if (_output) _output->EndFrame(seconds);
}

void Mixer::Add(std::shared_ptr<SoundInstance> instance) {
    // A restarted instance is taken out first, so it is neither listed twice nor counted as its
    // own rival.
    std::erase(_instances, instance);
    const auto isRival = [&](const std::shared_ptr<SoundInstance>& other) {
        return other->_event == instance->_event && other->State() == SoundState::Playing;
    };
    // With a limit of 2, a third start stops the playing one that was listed longest ago.
    if (std::ranges::count_if(_instances, isRival) >= std::max(1, instance->Event().MaxInstances))
        (*std::ranges::find_if(_instances, isRival))->Stop();
    _instances.push_back(std::move(instance));
}

const SoundTake& Mixer::PickTake(const SoundLayer& layer, float parameter) {
    const size_t count = layer.Takes.size();
    if (!layer.PickedBy.empty()) {
        // With FirstPick 1, a parameter of 2.6 rounds to 3 and picks index 2; values beyond the
        // ends take the first or last.
        const float pick = std::round(parameter) - float(layer.FirstPick);
        return layer.Takes[size_t(std::clamp(pick, 0.0f, float(count - 1)))];
    }
    if (count == 1) return layer.Takes.front();
    size_t& last = _lastTakes[&layer];
    // The step is from 1 to count - 1, so no take comes twice in a row: of 3 takes, index 2 with a
    // step of 2 leads to index 1.
    last = (last + 1 + NextRandom() % (count - 1)) % count;
    return layer.Takes[last];
}

float Mixer::PickPitch(float spread) {
    // The random part runs from -1 to 1; a spread of 2 at the top gives 2 semitones, a factor of
    // about 1.12.
    const float semitones = spread * (float(NextRandom() % 2001) / 1000 - 1);
    return std::exp2(semitones / 12);
}

uint32_t Mixer::NextRandom() {
    _random = _random * 1664525 + 1013904223;
    // The low bits of such a generator repeat after short cycles, so they are dropped.
    return _random >> 12;
}

std::unique_ptr<SoundReader> Mixer::Open(const SoundTake& take) {
    const auto found = _files.find(take.File);
    if (found == _files.end()) return nullptr;
    // Only a weak reference is kept, so takes of one file share its content while it is in use,
    // and it is freed afterwards.
    std::shared_ptr<const std::string> content = found->second.Content.lock();
    if (!content) {
        content = std::make_shared<const std::string>(found->second.Read(take.File).value_or(""));
        found->second.Content = content;
    }
    auto reader = SoundReader::Open(content);
    if (!reader) {
        Log::Error(LogTag::Audio, "The sound file {0} is missing or damaged", take.File);
        // Later takes of this file then end at the first check, and the error isn't logged each
        // time.
        _files.erase(found);
    }
    return reader;
}

std::unique_ptr<SoundOutput::Voice> Mixer::Begin(const SoundTake& take, float time, bool loop) {
    auto reader = Open(take);
    if (!reader) return nullptr;
    if (time > 0) reader->Seek(time);
    return _output->Begin(std::move(reader), loop);
}

void PlaySound(std::string_view path, float volume) {
    if (Mixer* mixer = Mixer::Current()) mixer->PlayOneShot(path, volume);
}

}  // namespace Vantle
