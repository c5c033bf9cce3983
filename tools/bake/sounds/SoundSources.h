#pragma once

#include <filesystem>

#include "stage/audio/SoundBank.h"

namespace Bake {

// A layer of an event as it is authored: how its takes are made.
struct LayerSource : Vantle::SoundLayer {
    std::vector<std::string> Parts;  // lines for the synthesiser
    std::vector<std::string> Tunes;  // titles, one for each take
    std::vector<std::string> Says;   // what is murmured, one text for each take
    std::vector<float> Semitones;    // one for each take, by which parts and murmurs are transposed
    float Seconds = 0;               // of a loop without a tune
    bool Stereo = false;
    float Room = 0;
    float Level = -20;  // decibels; of a loop as a whole, else of its loudest moment

    size_t TakeCount() const;

    SAVED_RECORD(LayerSource)
};

struct EventSource {
    Vantle::SoundEvent Event;
    std::vector<LayerSource> Layers;
};

// The events of one bank. Throws with the line of every mistake.
std::vector<EventSource> ReadSoundSources(const std::filesystem::path& file);

}  // namespace Bake
