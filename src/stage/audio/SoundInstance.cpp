/*
 * Runs one play of an event. Start draws a take for each layer that has some and hands the
 * instance to the mixer; Advance moves the layers' clocks, the fade and the state, and Sound turns
 * these into gains and pitches for the voices. Advance never looks at a voice, so the play's
 * length doesn't hang on the output. Start and LeaveOutput set _isFresh and Advance clears it, so
 * Sound has to come before the next Advance, or a one-shot gets no voice.
 */
#include "stage/audio/SoundInstance.h"

#include <algorithm>
#include <cmath>

#include "stage/audio/Mixer.h"
#include "stage/audio/SoundBank.h"
#include "stage/audio/SoundReader.h"

namespace Vantle {
namespace {

// A layer's gain takes this long from 0 to 1, so that a parameter's jump becomes a cross-fade.
constexpr float GainGlideSeconds = 1.2f;
constexpr size_t MeterSamples = 1024;

// The points must ascend by value. With [0, 1] and [10, 0] a value of 4 lies 0.4 of the way and
// gives 0.6. The search is for a point strictly above the value, so the divisor can't be 0 even
// where two points share a value.
float FactorAt(const std::vector<std::array<float, 2>>& points, float value) {
    if (points.empty()) return 1;
    const auto above = std::ranges::find_if(points, [value](const auto& point) { return point[0] > value; });
    if (above == points.begin()) return points.front()[1];
    if (above == points.end()) return points.back()[1];
    const auto& below = *std::prev(above);
    return std::lerp(below[1], (*above)[1], (value - below[0]) / ((*above)[0] - below[0]));
}

float FactorOf(const SoundResponse& response, const SoundInstance& instance) {
    float factor = 1;
    for (const auto& [name, points] : response) factor *= FactorAt(points, instance.Parameter(name));
    return factor;
}

}  // namespace

// Record points into the event, which the instance keeps alive through _event. IsBegun outlasts
// the voice, so that a take that has played out isn't begun again.
struct SoundInstance::Layer {
    const SoundLayer* Record;
    const SoundTake* Take;
    float Time = 0;  // within the take
    float Gain = 0;
    bool IsBegun = false;
    std::unique_ptr<SoundOutput::Voice> Voice{};
};

SoundInstance::SoundInstance(Mixer& mixer, std::shared_ptr<const SoundEvent> event)
    : _mixer(&mixer), _event(std::move(event)) {}

SoundInstance::~SoundInstance() = default;

void SoundInstance::Start() {
    if (!_mixer) return;
    Silence();
    for (const SoundLayer& layer : _event->Layers)
        if (!layer.Takes.empty())
            _layers.push_back({&layer, &_mixer->PickTake(layer, Parameter(layer.PickedBy))});
    _pitch = _mixer->PickPitch(_event->PitchSpread);
    // Starting at 1 without a fade-in also keeps Advance from dividing by a FadeIn of 0.
    _fade = _event->FadeIn > 0 ? 0 : 1;
    _isFresh = true;
    _mixer->Add(shared_from_this());
    _state = SoundState::Playing;
}

void SoundInstance::Stop() {
    if (_state == SoundState::Playing) _state = SoundState::Stopping;
}

void SoundInstance::TriggerCue() {
    if (_state == SoundState::Playing) _mixer->PlayOneShot(_event->Cue, _volume, _position);
}

void SoundInstance::SetVolume(float volume) { _volume = volume > 0 ? volume : 0; }

void SoundInstance::SetParameter(std::string_view name, float value) {
    // Start asks for the empty name when a layer has no PickedBy, and has to get 0.
    if (name.empty() || !std::isfinite(value)) return;
    for (auto& parameter : _parameters)
        if (parameter.first == name) return void(parameter.second = value);
    _parameters.emplace_back(name, value);
}

float SoundInstance::Parameter(std::string_view name) const {
    for (const auto& parameter : _parameters)
        if (parameter.first == name) return parameter.second;
    return 0;
}

std::vector<const SoundTake*> SoundInstance::HeardTakes() const {
    std::vector<const SoundTake*> takes;
    for (const Layer& layer : _layers)
        if (FactorOf(layer.Record->Gain, *this) > 0) takes.push_back(layer.Take);
    return takes;
}

SoundLevels SoundInstance::Levels() {
    if (_layers.empty()) return {};
    if (!_meter) _meter = _mixer->Open(*_layers.front().Take);
    if (!_meter) return {};

    // The array starts as silence, so near the end of the take the missing samples count as zeros.
    std::array<int16_t, MeterSamples> samples{};
    _meter->Seek(_layers.front().Time);
    _meter->Read(samples);
    SoundLevels levels{_meter->Channels()};
    const size_t channels = size_t(levels.Channels);
    for (size_t channel = 0; channel < channels; ++channel) {
        float peak = 0, squares = 0;
        for (size_t i = channel; i < samples.size(); i += channels) {
            const float sample = float(samples[i]) / 32768 * _volume;
            peak = std::max(peak, std::abs(sample));
            squares += sample * sample;
        }
        levels.TotalPeak += peak;
        levels.TotalRms += std::sqrt(squares / float(samples.size() / channels));
    }
    return levels;
}

void SoundInstance::Advance(float seconds) {
    // The frame in which it starts has passed before it.
    if (std::exchange(_isFresh, false) || _state == SoundState::Stopped) return;

    // With a FadeOut of 0.05 and frames of 0.016 seconds each takes off 0.32, so a full sound is
    // gone in the fourth.
    if (_state == SoundState::Stopping)
        _fade -= _event->FadeOut > 0 ? seconds / _event->FadeOut : 1;
    else if (_fade < 1)
        _fade = std::min(1.0f, _fade + seconds / _event->FadeIn);
    if (_state == SoundState::Stopping && _fade <= 0) _fade = 0, _state = SoundState::Stopped;

    bool isOver = !_event->Loop;
    for (Layer& layer : _layers) {
        layer.Time += seconds * _pitch * FactorOf(layer.Record->Pitch, *this);
        // A take of 4 seconds at 10.5 goes on at 2.5. A length of 0 would make the time NaN.
        if (_event->Loop && layer.Take->Length > 0) layer.Time = std::fmod(layer.Time, layer.Take->Length);
        isOver &= layer.Time >= layer.Take->Length;
    }
    if (isOver) _state = SoundState::Stopped;
}

bool SoundInstance::Sound(float controlVolume, float seconds) {
    const std::optional<Vector3> position = _event->Is3D ? std::optional(_position) : std::nullopt;
    bool sounds = false;
    for (Layer& layer : _layers) {
        const float wanted = FactorOf(layer.Record->Gain, *this);
        // A new play's gains start at 0, and a step as large as the goal takes them there at once.
        const float step = _isFresh ? wanted : seconds / GainGlideSeconds;
        layer.Gain = std::clamp(wanted, layer.Gain - step, layer.Gain + step);

        // A loop's layer takes a voice only while its parameters let it be heard.
        if (layer.Gain > 0 && (_isFresh || _event->Loop) && !std::exchange(layer.IsBegun, true))
            layer.Voice = _mixer->Begin(*layer.Take, layer.Time, _event->Loop);
        const float gain = layer.Gain * _fade * _volume * controlVolume;
        const float pitch = _pitch * FactorOf(layer.Record->Pitch, *this);
        if (layer.Voice && !layer.Voice->Update(gain, pitch, position)) layer.Voice.reset();
        // Clearing IsBegun lets a loop's layer take a voice again, at its present time, once it is
        // heard.
        if (layer.Gain <= 0) layer.Voice.reset(), layer.IsBegun = false;
        sounds |= layer.Voice != nullptr;
    }
    return sounds && _fade > 0;
}

void SoundInstance::Silence() {
    _state = SoundState::Stopped;
    _layers.clear();
    _meter.reset();
}

void SoundInstance::LeaveOutput() {
    // The layers keep their times, and _isFresh lets one-shots begin a second time from there.
    for (Layer& layer : _layers) layer.Voice.reset(), layer.IsBegun = false;
    _isFresh = true;
}

}  // namespace Vantle
