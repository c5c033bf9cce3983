#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "common/saving/Saved.h"

namespace Vantle {

// One recording: a file of its bank, 16-bit WAV or Ogg Vorbis.
struct SoundTake {
    std::string File;
    float Length = 0;  // seconds

    SAVED_RECORD(SoundTake)
};

// The influence of parameters on a factor. Each has a line through points [value, factor] that stays level
// beyond its ends; the factors of all parameters multiply. A parameter that was never set is 0.
using SoundResponse = std::map<std::string, std::vector<std::array<float, 2>>>;

// One voice of an event, which plays one of its takes.
struct SoundLayer {
    std::vector<SoundTake> Takes;
    std::string PickedBy;  // the parameter that picks the take; without one, any but the last one played
    int FirstPick = 0;     // its value for the first take
    SoundResponse Gain;
    SoundResponse Pitch;

    SAVED_RECORD(SoundLayer)
};

// A sound as the game asks for it.
struct SoundEvent {
    std::string Path;  // "event:/UI/Click"
    std::string Id;    // an optional second name, in braces
    std::vector<SoundLayer> Layers;
    std::vector<std::string> Controls;  // "vca:/SFX"; their volumes multiply
    bool Loop = false;
    bool Is3D = false;
    float FadeIn = 0;
    float FadeOut = 0.05f;
    float PitchSpread = 0;              // in semitones up and down, drawn for each play
    int MaxInstances = 6;               // one more ends the oldest
    std::map<std::string, float> Duck;  // the factors on these controls while it plays
    std::string Cue;                    // the event that TriggerCue adds

    // Of its longest take, in seconds.
    float Length() const;

    SAVED_RECORD(SoundEvent)
};

// Events that are loaded together.
struct SoundBank {
    static constexpr int PresentVersion = 1;

    int Version = PresentVersion;
    std::vector<SoundEvent> Events;

    SAVED_RECORD(SoundBank)
};

}  // namespace Vantle
