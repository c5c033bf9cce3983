/*
 * Holds the steps that turn mixed samples into a finished WAV. Mix adds sounds and lengthens the
 * recording as needed, AddRoom lays echoes over them, Trim or Wrap settles the length, Normalise
 * sets the level and ToWav writes it. All channels keep the same length, since Resize changes them
 * together.
 */
#include "bake/sounds/Recording.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "stage/audio/SoundReader.h"

namespace Bake {
namespace {

constexpr float HighestPeak = 0.6f;

// Feeds a delayed and dulled copy of the samples back into them.
std::vector<float> Echoes(const std::vector<float>& dry, size_t delay) {
    std::vector<float> wet(dry.size());
    float dulled = 0;
    for (size_t i = delay; i < wet.size(); ++i) {
        // Each round loses height first and then loudness, and as 0.83 is below 1, the echoes die
        // away.
        dulled += (wet[i - delay] - dulled) * 0.6f;
        wet[i] = dry[i - delay] + dulled * 0.83f;
    }
    return wet;
}

// Smears every echo in time and leaves its colour.
void Diffuse(std::vector<float>& samples, size_t delay) {
    std::vector<float> line(delay);
    for (size_t i = 0; i < samples.size(); ++i) {
        // The slot still holds the value from delay samples ago, so it is read before it is
        // overwritten.
        const float delayed = line[i % delay];
        line[i % delay] = samples[i] + delayed * 0.5f;
        // Both factors must be the same, or some pitches would grow louder than others. A single 1
        // gives -0.5 at once and 0.75 after the delay.
        samples[i] = delayed - line[i % delay] * 0.5f;
    }
}

}  // namespace

float BandFilter::Pass(float sample, float hertz, float q) {
    // Tan shoots up near half the sample rate, hence the limit.
    const float g = std::tan(std::numbers::pi_v<float> * std::min(hertz, 18000.0f) / SampleRate);
    const float band = (_band + g * (sample - _low)) / (1 + g * (g + 1 / q));
    // _band and _low carry over to the next sample, so each signal needs a filter of its own.
    _band = 2 * band - _band;
    _low += 2 * g * band;
    // The band's peak is q times too high; dividing makes it 1 at the chosen pitch.
    return band / q;
}

void Recording::Mix(const std::vector<float>& samples, size_t start, float gain, float pan) {
    Resize(std::max(Frames(), start + samples.size()));
    for (size_t channel = 0; channel < ChannelCount(); ++channel) {
        // The squares of both shares add up to 1, so a sound is equally loud wherever it stands:
        // about 0.71 each in the middle. Pan has to stay from -1 to 1.
        const float share = ChannelCount() == 1 ? 1 : std::sqrt((1 + (channel ? pan : -pan)) / 2);
        for (size_t i = 0; i < samples.size(); ++i)
            _channels[channel][start + i] += samples[i] * gain * share;
    }
}

void Recording::AddRoom(float amount) {
    if (amount <= 0) return;
    // Makes space for the echoes to fade in.
    Resize(Frames() + FramesOf(1.6f));
    size_t skew = 0;
    for (std::vector<float>& dry : _channels) {
        std::vector<float> wet(dry.size());
        for (const size_t delay : {1123u, 1279u, 1361u, 1493u, 1559u, 1741u})
            std::ranges::transform(wet, Echoes(dry, delay + skew), wet.begin(), std::plus());
        for (const size_t delay : {557u, 347u, 211u}) Diffuse(wet, delay);
        for (size_t i = 0; i < dry.size(); ++i) dry[i] += wet[i] * amount / 4;
        // Other delays for the next channel make the room sound wide.
        skew += 29;
    }
}

void Recording::Trim() {
    // About 52 decibels below the peak. A silent recording ends up empty, and Normalise then
    // refuses it.
    const float floor = Peak() / 400;
    size_t end = 0;
    for (const std::vector<float>& samples : _channels)
        for (size_t i = end; i < samples.size(); ++i)
            if (std::abs(samples[i]) > floor) end = i + 1;
    Resize(end);
    // At most a quarter of the sound fades, so a very short one keeps its start.
    const size_t fade = std::min(end / 4, FramesOf(0.05f));
    for (std::vector<float>& samples : _channels)
        for (size_t i = 0; i < fade; ++i) samples[end - 1 - i] *= float(i) / float(fade);
}

void Recording::Wrap(size_t frames) {
    // With 1000 frames, sample 2300 is added to sample 300.
    for (std::vector<float>& samples : _channels)
        for (size_t i = frames; i < samples.size(); ++i) samples[i % frames] += samples[i];
    Resize(frames);
}

void Recording::Normalise(float decibels, bool ofWhole) {
    const float loudness = Loudness(ofWhole ? Frames() : FramesOf(0.1f));
    // Written this way round to catch the NaN that an empty loop gives, 0 / 0.
    if (!(loudness > 0)) throw std::runtime_error("it is silent");
    // The peak has the last word. At -20 decibels, loudness 0.05 and peak 0.5, the gain is the
    // smaller of 0.1 / 0.05 = 2 and 0.6 / 0.5 = 1.2.
    const float gain = std::min(std::pow(10.0f, decibels / 20) / loudness, HighestPeak / Peak());
    for (std::vector<float>& samples : _channels)
        for (float& sample : samples) sample *= gain;
}

std::string Recording::ToWav() const {
    std::string wav =
        Vantle::SoundReader::WavHead(int(ChannelCount()), SampleRate, Frames() * ChannelCount());
    for (size_t i = 0; i < Frames(); ++i)
        for (const std::vector<float>& samples : _channels) {
            // Needs samples from -1 to 1, which Normalise sees to. The low byte goes first, as WAV
            // wants.
            const long value = std::lround(samples[i] * 32767);
            wav += char(value), wav += char(value >> 8);
        }
    return wav;
}

void Recording::Resize(size_t frames) {
    for (std::vector<float>& samples : _channels) samples.resize(frames);
}

float Recording::Peak() const {
    float peak = 0;
    for (const std::vector<float>& samples : _channels)
        for (const float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

float Recording::Loudness(size_t window) const {
    double sum = 0, loudest = 0;
    for (size_t i = 0; i < Frames(); ++i) {
        // Adds the new sample's square and drops the one that leaves the window, so a single pass
        // is enough.
        for (const std::vector<float>& samples : _channels)
            sum += samples[i] * samples[i] - (i >= window ? samples[i - window] * samples[i - window] : 0);
        loudest = std::max(loudest, sum);
    }
    // Divides by the full window even if the sound is shorter: one of steady 0.2 that fills half
    // of it counts as about 0.14.
    return float(std::sqrt(loudest / double(window * ChannelCount())));
}

}  // namespace Bake
