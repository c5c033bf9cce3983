#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Bake {

inline constexpr int SampleRate = 44100;

constexpr size_t FramesOf(float seconds) { return seconds > 0 ? size_t(double(seconds) * SampleRate) : 0; }

// Chance that falls alike on every machine.
class Chance {
public:
    explicit Chance(uint32_t seed) : _state(seed * 2654435761u + 1) {}
    // From -1 to 1.
    float Next() {
        _state ^= _state << 13, _state ^= _state >> 17, _state ^= _state << 5;
        return float(int32_t(_state)) / 2147483648.0f;
    }

private:
    uint32_t _state;
};

// Lets a band pass. Its centre may move while it runs.
class BandFilter {
public:
    // The higher q, the narrower the band.
    float Pass(float sample, float hertz, float q);

private:
    float _band = 0;
    float _low = 0;
};

// A sound in the making: one or two channels of the same length.
class Recording {
public:
    explicit Recording(size_t channels) : _channels(channels) {}

    size_t ChannelCount() const { return _channels.size(); }
    size_t Frames() const { return _channels.front().size(); }
    float Seconds() const { return float(Frames()) / SampleRate; }
    const std::vector<float>& Channel(size_t index) const { return _channels[index]; }

    // Grows as needed. Pan goes from -1 on the left to 1.
    void Mix(const std::vector<float>& samples, size_t start, float gain, float pan = 0);
    // Adds this much of a hall's echo.
    void AddRoom(float amount);
    // Ends it where it has died away.
    void Trim();
    // Makes a loop of that length: what sounds beyond the end is added onto the start.
    void Wrap(size_t frames);
    // Sets the loudness, in decibels below full scale, of the whole or of its loudest tenth of a second; less
    // where its peak would come near full scale. Throws for silence.
    void Normalise(float decibels, bool ofWhole);

    std::string ToWav() const;

private:
    void Resize(size_t frames);
    float Peak() const;
    float Loudness(size_t window) const;

    std::vector<std::vector<float>> _channels;
};

}  // namespace Bake
