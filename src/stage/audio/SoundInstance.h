#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "vantle/core/Trackable.h"
#include "vantle/math/Vector3.h"

namespace Vantle {

class Mixer;
class SoundReader;
struct SoundEvent;
struct SoundTake;

enum class SoundState { Stopped, Playing, Stopping };

// The levels of a sound's channels, from 0 to 1, before any volume control.
struct SoundLevels {
    int Channels = 0;
    float TotalPeak = 0;
    float TotalRms = 0;
};

// One play of an event. Once started it plays on to its end, whether or not anybody keeps it.
class SoundInstance : public std::enable_shared_from_this<SoundInstance> {
public:
    SoundInstance(Mixer& mixer, std::shared_ptr<const SoundEvent> event);
    ~SoundInstance();

    const SoundEvent& Event() const { return *_event; }
    SoundState State() const { return _state; }

    // From the beginning, with the takes that the parameters pick now.
    void Start();
    // The event's own fade-out still plays.
    void Stop();
    // Adds the event's cue to it.
    void TriggerCue();

    float Volume() const { return _volume; }
    void SetVolume(float volume);
    // A parameter that the event doesn't answer to changes nothing.
    void SetParameter(std::string_view name, float value);
    float Parameter(std::string_view name) const;
    // In the world; it counts for 3D events only.
    const Vector3& Position() const { return _position; }
    void SetPosition(const Vector3& position) { _position = position; }

    // Of the layers that its parameters let be heard.
    std::vector<const SoundTake*> HeardTakes() const;
    // Of the first layer, at this moment.
    SoundLevels Levels();

private:
    friend class Mixer;
    struct Layer;

    // Lets that much time pass.
    void Advance(float seconds);
    // Brings its voices up to date. Returns whether one of them still sounds.
    bool Sound(float controlVolume, float seconds);
    void Silence();
    // The sound's voices end. Over the next output they begin where it is by then.
    void LeaveOutput();

    WeakReference<Mixer> _mixer;
    std::shared_ptr<const SoundEvent> _event;
    std::vector<Layer> _layers;
    std::vector<std::pair<std::string, float>> _parameters;
    std::unique_ptr<SoundReader> _meter;
    SoundState _state = SoundState::Stopped;
    Vector3 _position;
    float _volume = 1;
    float _pitch = 1;
    float _fade = 0;
    bool _isFresh = false;  // started in this frame, or met an output
};

}  // namespace Vantle
