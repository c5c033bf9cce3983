#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Vantle {

// Gives the samples of a sound file in memory, piece by piece.
class SoundReader {
public:
    static constexpr size_t WavHeadSize = 44;

    // Null for anything but Ogg Vorbis or a plain 16-bit WAV, in one or two channels.
    static std::unique_ptr<SoundReader> Open(std::shared_ptr<const std::string> file);
    // The head of a WAV file with that many samples.
    static std::string WavHead(int channels, int rate, size_t sampleCount);

    virtual ~SoundReader() = default;

    int Channels() const { return _channels; }
    int Rate() const { return _rate; }
    // Interleaved. Returns how many it has filled: fewer only at the end.
    virtual size_t Read(std::span<int16_t> samples) = 0;
    virtual void Seek(float seconds) = 0;

protected:
    int _channels = 0;
    int _rate = 0;
};

}  // namespace Vantle
