/*
 * Plays takes through OpenAL, either on a sound device or, by a loopback device that renders on
 * request, into a WAV file. Begin gives each voice a source and a reader; the voice's Update sets
 * gain, pitch and place and keeps decoded buffers queued ahead of the source. The calls go to one
 * current context, which the output's constructor sets and its destructor takes away, so voices
 * have to be destroyed before their output.
 */
#include "stage/audio/SoundOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <array>
#include <fstream>
#include <vector>

#include "stage/audio/SoundReader.h"

namespace Vantle {
namespace {

// OpenAL's z points backwards.
std::array<float, 3> RightHanded(const Vector3& v) { return {v.x, v.y, -v.z}; }

class StreamedVoice final : public SoundOutput::Voice {
public:
    StreamedVoice(ALuint source, std::unique_ptr<SoundReader> reader, bool loop)
        : _source(source), _reader(std::move(reader)), _loop(loop) {
        // By OpenAL's default distance model a source 28 away is heard at 14 / (14 + 0.6 * 14) =
        // 0.625, and one within 14 at full gain.
        alSourcef(_source, AL_REFERENCE_DISTANCE, FullVolumeDistance);
        alSourcef(_source, AL_ROLLOFF_FACTOR, 0.6f);
    }
    ~StreamedVoice() override {
        // The source goes first, since OpenAL doesn't delete a buffer that is still queued.
        alDeleteSources(1, &_source);
        alDeleteBuffers(ALsizei(_buffers.size()), _buffers.data());
    }

    bool Update(float gain, float pitch, const std::optional<Vector3>& position) override {
        alSourcef(_source, AL_GAIN, gain);
        alSourcef(_source, AL_PITCH, pitch);
        // Without a position the source stands on the listener, relative and at zero, so it is
        // neither panned nor lowered by distance.
        alSourcei(_source, AL_SOURCE_RELATIVE, !position);
        alSourcefv(_source, AL_POSITION, RightHanded(position.value_or(Vector3::Zero)).data());

        // Asked before the played buffers are taken out, or a source that ran dry would repeat the last.
        const bool isPlaying = Get(AL_SOURCE_STATE) == AL_PLAYING;
        for (int played = Get(AL_BUFFERS_PROCESSED); played > 0; --played)
            alSourceUnqueueBuffers(_source, 1, &_free.emplace_back());
        for (int i = 0; i < BuffersPerFrame; ++i) QueueBuffer();
        // The played buffers are out by now, so an empty queue means that the reader has no more
        // to give.
        if (Get(AL_BUFFERS_QUEUED) == 0) return false;
        // This starts the source the first time, and also after late frames let its queue run dry,
        // which stops it.
        if (!isPlaying) alSourcePlay(_source);
        return true;
    }

private:
    static constexpr float FullVolumeDistance = 14;
    // Four seconds ahead outlast the loading of a scene; they are decoded over several frames.
    static constexpr size_t BufferSamples = 22050;
    // At 44100 Hz in stereo a buffer lasts 0.25 seconds and sixteen last 4. With two a frame, a
    // new voice has them queued after about eight frames.
    static constexpr size_t BufferCount = 16;
    static constexpr int BuffersPerFrame = 2;

    int Get(ALenum property) const {
        ALint value = 0;
        alGetSourcei(_source, property, &value);
        return value;
    }

    void QueueBuffer() {
        if (_isRead || (_free.empty() && _buffers.size() == BufferCount)) return;
        std::array<int16_t, BufferSamples> samples;
        size_t count = _reader->Read(samples);
        // The rest of the buffer is filled from the take's start, so that a loop has no gap. A
        // loop ends by itself only when it gives no samples at all.
        if (count < samples.size() && _loop) {
            _reader->Seek(0);
            count += _reader->Read(std::span(samples).subspan(count));
        }
        _isRead = count == 0;
        if (_isRead) return;

        if (_free.empty()) {
            alGenBuffers(1, &_buffers.emplace_back());
            _free.push_back(_buffers.back());
        }
        const ALenum format = _reader->Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16;
        alBufferData(_free.back(), format, samples.data(), ALsizei(count * 2), _reader->Rate());
        alSourceQueueBuffers(_source, 1, &_free.back());
        _free.pop_back();
    }

    ALuint _source;
    std::unique_ptr<SoundReader> _reader;
    bool _loop;
    bool _isRead = false;
    std::vector<ALuint> _buffers;
    std::vector<ALuint> _free;
};

class OpenALOutput : public SoundOutput {
public:
    OpenALOutput(ALCdevice* device, const ALCint* attributes)
        : _device(device), _context(device ? alcCreateContext(device, attributes) : nullptr) {
        alcMakeContextCurrent(_context);
    }
    ~OpenALOutput() override {
        // The current context belongs to the whole process: were a newer output open already, this
        // would silence it.
        alcMakeContextCurrent(nullptr);
        if (_context) alcDestroyContext(_context);
        if (_device) alcCloseDevice(_device);
    }
    bool IsOpen() const { return _context != nullptr; }

    std::unique_ptr<Voice> Begin(std::unique_ptr<SoundReader> reader, bool loop) override {
        ALuint source = 0;
        // Clears an older error, so that the check below speaks of this source alone.
        alGetError();
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) return nullptr;
        return std::make_unique<StreamedVoice>(source, std::move(reader), loop);
    }
    void SetListener(const SoundListener& listener) override {
        const std::array orientation{RightHanded(listener.Forward), RightHanded(listener.Up)};
        alListenerfv(AL_POSITION, RightHanded(listener.Position).data());
        alListenerfv(AL_VELOCITY, RightHanded(listener.Velocity).data());
        alListenerfv(AL_ORIENTATION, orientation.front().data());
    }

protected:
    ALCdevice* _device;

private:
    ALCcontext* _context;
};

class DeviceOutput final : public OpenALOutput {
public:
    DeviceOutput() : OpenALOutput(alcOpenDevice(nullptr), nullptr) {}
    void SetSuspended(bool suspended) override {
        suspended ? alcDevicePauseSOFT(_device) : alcDeviceResumeSOFT(_device);
    }
    bool IsLost() const override {
        // Stays true where the query fails, so that such a device doesn't count as lost.
        ALCint isConnected = ALC_TRUE;
        alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
        return !isConnected;
    }
};

class RecordingOutput final : public OpenALOutput {
public:
    explicit RecordingOutput(const std::filesystem::path& file)
        : OpenALOutput(alcLoopbackOpenDeviceSOFT(nullptr), Attributes), _file(file, std::ios::binary) {
        // Holds the place of the head, whose length is fixed; the destructor writes it again with
        // the true count.
        _file << SoundReader::WavHead(2, Rate, 0);
    }
    ~RecordingOutput() override { _file.seekp(0) << SoundReader::WavHead(2, Rate, _frames * 2); }
    bool IsWritable() const { return _file.good(); }

    void EndFrame(float seconds) override {
        _seconds += seconds;
        // Counted from the whole time, so that rounding doesn't add up: frames of 1/64 second are
        // 689.0625 samples long, and after fifteen of 689 the sixteenth gets 690.
        const size_t frames = size_t(_seconds * Rate) - _frames;
        _samples.resize(frames * 2);
        alcRenderSamplesSOFT(_device, _samples.data(), ALCsizei(frames));
        _file.write(reinterpret_cast<const char*>(_samples.data()), std::streamsize(_samples.size() * 2));
        _frames += frames;
    }

private:
    static constexpr int Rate = 44100;
    // Has to agree with _samples and WavHead, which take 16-bit stereo for granted.
    static constexpr ALCint Attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                            ALC_STEREO_SOFT,
                                            ALC_FORMAT_TYPE_SOFT,
                                            ALC_SHORT_SOFT,
                                            ALC_FREQUENCY,
                                            Rate,
                                            0};

    std::ofstream _file;
    std::vector<int16_t> _samples;
    double _seconds = 0;
    size_t _frames = 0;
};

}  // namespace

std::unique_ptr<SoundOutput> SoundOutput::OpenDevice() {
    auto output = std::make_unique<DeviceOutput>();
    return output->IsOpen() ? std::move(output) : nullptr;
}

std::unique_ptr<SoundOutput> SoundOutput::OpenRecording(const std::filesystem::path& file) {
    auto output = std::make_unique<RecordingOutput>(file);
    return output->IsOpen() && output->IsWritable() ? std::move(output) : nullptr;
}

}  // namespace Vantle
