/*
 * Decodes sound files that lie whole in memory into 16-bit samples. Open picks the decoder by the
 * file's first bytes, and each constructor leaves the rate and channels at 0 when it can't read
 * its file, which is how Open learns of it. WavHead serves both ways: to write a head and to check
 * one.
 */
#include "stage/audio/SoundReader.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace Vantle {
namespace {

class WavReader final : public SoundReader {
public:
    explicit WavReader(std::shared_ptr<const std::string> file) : _file(std::move(file)) {
        if (_file->size() < WavHeadSize) return;
        const int channels = Field<uint16_t>(22);
        const int rate = Field<int32_t>(24);
        // The head is built anew from the file's own fields and has to be the same byte for byte,
        // which shuts out other sample sizes, further chunks and a wrong length.
        if (_file->starts_with(WavHead(channels, rate, SampleCount()))) _channels = channels, _rate = rate;
    }

    size_t Read(std::span<int16_t> samples) override {
        const size_t count = std::min(samples.size(), SampleCount() - _next);
        std::memcpy(samples.data(), _file->data() + WavHeadSize + _next * 2, count * 2);
        _next += count;
        return count;
    }
    void Seek(float seconds) override {
        // Rounds down to whole frames before it multiplies by the channels, so that left and right
        // don't change places: 0.5 seconds at 44100 Hz in stereo is sample 44100.
        _next = std::min(size_t(seconds * float(_rate)) * size_t(_channels), SampleCount());
    }

private:
    template <class T>
    T Field(size_t offset) const {
        T value;
        std::memcpy(&value, _file->data() + offset, sizeof value);
        return value;
    }
    size_t SampleCount() const { return (_file->size() - WavHeadSize) / 2; }

    std::shared_ptr<const std::string> _file;
    size_t _next = 0;
};

class OggReader final : public SoundReader {
public:
    explicit OggReader(std::shared_ptr<const std::string> file) : _file(std::move(file)) {
        // Vorbisfile keeps this address for its callbacks, so the reader must not move. It gets no
        // close callback, as the file is shared.
        _isOpen = ov_open_callbacks(this, &_ogg, nullptr, 0, {&ReadBytes, &SeekBytes, nullptr, &Tell}) == 0;
        if (!_isOpen) return;
        _channels = ov_info(&_ogg, -1)->channels;
        _rate = int(ov_info(&_ogg, -1)->rate);
    }
    ~OggReader() override {
        if (_isOpen) ov_clear(&_ogg);
    }

    size_t Read(std::span<int16_t> samples) override {
        size_t count = 0;
        while (count < samples.size()) {
            char* place = reinterpret_cast<char*>(samples.data() + count);
            // One call gives at most a packet's worth, hence the loop. The arguments ask for
            // little-endian, signed 16-bit samples.
            const long bytes = ov_read(&_ogg, place, int(samples.size() - count) * 2, 0, 2, 1, nullptr);
            if (bytes <= 0) break;
            count += size_t(bytes) / 2;
        }
        return count;
    }
    void Seek(float seconds) override { ov_time_seek(&_ogg, seconds); }

private:
    static size_t ReadBytes(void* target, size_t size, size_t count, void* reader) {
        OggReader& self = *static_cast<OggReader*>(reader);
        const size_t copied = self._file->copy(static_cast<char*>(target), size * count, self._offset);
        self._offset += copied;
        return copied / size;
    }
    static int SeekBytes(void* reader, ogg_int64_t offset, int origin) {
        OggReader& self = *static_cast<OggReader*>(reader);
        if (origin == SEEK_CUR) offset += ogg_int64_t(self._offset);
        if (origin == SEEK_END) offset += ogg_int64_t(self._file->size());
        // The end itself is allowed, since Vorbisfile seeks there to learn the length. Further on,
        // the string's copy in ReadBytes would throw.
        if (offset < 0 || size_t(offset) > self._file->size()) return -1;
        self._offset = size_t(offset);
        return 0;
    }
    static long Tell(void* reader) { return long(static_cast<OggReader*>(reader)->_offset); }

    std::shared_ptr<const std::string> _file;
    size_t _offset = 0;
    OggVorbis_File _ogg{};
    bool _isOpen = false;
};

}  // namespace

std::unique_ptr<SoundReader> SoundReader::Open(std::shared_ptr<const std::string> file) {
    if (!file) return nullptr;
    std::unique_ptr<SoundReader> reader;
    if (file->starts_with("OggS"))
        reader = std::make_unique<OggReader>(std::move(file));
    else
        reader = std::make_unique<WavReader>(std::move(file));
    if (reader->_rate <= 0 || reader->_channels < 1 || reader->_channels > 2) return nullptr;
    return reader;
}

std::string SoundReader::WavHead(int channels, int rate, size_t sampleCount) {
    std::string head;
    const auto add = [&head](size_t number, int bytes) {
        // Lowest byte first: 44100 becomes 44 AC 00 00.
        for (int i = 0; i < bytes; ++i) head += char(number >> 8 * i);
    };
    const size_t frameSize = size_t(channels) * 2;
    // RIFF's size leaves out its own first 8 bytes: 4 samples give 36 + 8 = 44.
    head += "RIFF", add(WavHeadSize - 8 + sampleCount * 2, 4);
    head += "WAVEfmt ", add(16, 4), add(1, 2), add(size_t(channels), 2), add(size_t(rate), 4);
    add(size_t(rate) * frameSize, 4), add(frameSize, 2), add(16, 2);
    head += "data", add(sampleCount * 2, 4);
    return head;
}

}  // namespace Vantle
