#pragma once

#include <functional>
#include <map>
#include <optional>

#include "common/core/Enum.h"
#include "stage/audio/SoundInstance.h"
#include "stage/audio/SoundOutput.h"

namespace Vantle {

struct SoundLayer;

ENUM(BankResult, int, Loaded, AlreadyLoaded, WrongVersion, Damaged)

// Plays sound events under volume controls. Their time passes in Update alone, so that they last as long
// without an output as with one; without one no sample is read.
class Mixer : public Trackable {
public:
    // Gives a file that a bank names.
    using FileReader = std::function<std::optional<std::string>(std::string_view file)>;

    // The seed varies takes and pitches.
    explicit Mixer(std::unique_ptr<SoundOutput> output = nullptr, uint32_t seed = 1);
    ~Mixer();
    // The newest one, or null.
    static Mixer* Current();

    bool HasLostOutput() const { return _output && _output->IsLost(); }
    // Sounds that play go on over the new output. It may be null, as it must be before another can be opened.
    void SetOutput(std::unique_ptr<SoundOutput> output);

    // The text is a SoundBank in JSON. Its files are read when they are first heard.
    BankResult LoadBank(std::string_view text, const FileReader& readFile);
    // Loads a native library, which stays as long as the mixer. Returns whether it could.
    bool LoadPlugin(const std::string& file);
    // By its path or its id; null when no bank has it.
    std::shared_ptr<const SoundEvent> FindEvent(std::string_view name) const;

    // Null without an event.
    std::shared_ptr<SoundInstance> CreateInstance(std::shared_ptr<const SoundEvent> event);
    // Returns whether there is such an event.
    bool PlayOneShot(std::string_view path, float volume = 1, const Vector3& position = {});
    // The sounds that play or fade, the oldest first.
    const std::vector<std::shared_ptr<SoundInstance>>& Instances() const { return _instances; }

    // Controls are named by the events under them: "vca:/Music". Returns whether there is such a control.
    bool SetControlVolume(std::string_view control, float volume);
    // The control's volume as it is heard, lowered by the events that duck it.
    float ControlVolume(std::string_view control) const;

    const SoundListener& Listener() const { return _listener; }
    void SetListener(const SoundListener& listener);
    // Everything stands still while it is suspended.
    void SetSuspended(bool suspended);
    void Update(float seconds);

private:
    friend class SoundInstance;

    struct File {
        FileReader Read;
        std::weak_ptr<const std::string> Content{};  // shared by the voices that play it
    };

    void Add(std::shared_ptr<SoundInstance> instance);
    const SoundTake& PickTake(const SoundLayer& layer, float parameter);
    float PickPitch(float spread);
    uint32_t NextRandom();
    std::unique_ptr<SoundReader> Open(const SoundTake& take);
    std::unique_ptr<SoundOutput::Voice> Begin(const SoundTake& take, float time, bool loop);

    std::vector<std::shared_ptr<void>> _plugins;
    std::unique_ptr<SoundOutput> _output;
    SoundListener _listener;
    std::map<std::string, std::shared_ptr<const SoundEvent>, std::less<>> _events;
    std::map<std::string, File, std::less<>> _files;
    std::map<std::string, float, std::less<>> _controls;
    std::map<const SoundLayer*, size_t> _lastTakes;
    std::vector<std::shared_ptr<SoundInstance>> _instances;
    uint32_t _random;
    bool _isSuspended = false;
};

// For widgets and whatever else only names a sound: PlaySound("event:/UI/Click"). Silent without a mixer or
// such an event.
void PlaySound(std::string_view path, float volume = 1);

}  // namespace Vantle
