#pragma once

#include <filesystem>
#include <memory>
#include <optional>

#include "vantle/math/Vector3.h"

namespace Vantle {

class SoundReader;

// Where a listener is, which way it faces and how it moves.
struct SoundListener {
    Vector3 Position;
    Vector3 Forward = Vector3::Forward;
    Vector3 Up = Vector3::Up;
    Vector3 Velocity{};
};

// Makes the mixer heard. It only follows: lengths and completions are the mixer's own business.
class SoundOutput {
public:
    // One take on its way out. It ends with this object, which must go before its output.
    class Voice {
    public:
        virtual ~Voice() = default;
        // Once a frame, which also keeps it fed. Without a position it plays as it was recorded. Returns
        // false once it has played to its end.
        virtual bool Update(float gain, float pitch, const std::optional<Vector3>& position) = 0;
    };

    // Both are null where that can't be had. One output may be open at a time.
    static std::unique_ptr<SoundOutput> OpenDevice();
    // Writes what a device would play, on the game's clock, into a WAV file.
    static std::unique_ptr<SoundOutput> OpenRecording(const std::filesystem::path& file);

    virtual ~SoundOutput() = default;

    // Null when all voices are taken.
    virtual std::unique_ptr<Voice> Begin(std::unique_ptr<SoundReader> reader, bool loop) = 0;
    virtual void SetListener(const SoundListener& listener) = 0;
    virtual void SetSuspended(bool) {}
    // Whether the output's device has gone, such as a headset that was unplugged, and is never heard again.
    virtual bool IsLost() const { return false; }
    // After the voices of a frame that long have been updated.
    virtual void EndFrame(float /*seconds*/) {}
};

}  // namespace Vantle
