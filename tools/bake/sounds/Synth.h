#pragma once

#include <string_view>

#include "bake/sounds/Recording.h"

namespace Bake {

// What differs from one take of a sound to the next.
struct Performance {
    Chance Luck;
    float Semitones = 0;
    size_t LoopFrames = 0;  // 0 for a sound that ends
};

// Plays one line of an effect into the recording: "bell E5 B5 every .08 decay .6". art/sounds/README.md lists
// the words. Throws for one that it doesn't know.
void PlayPart(std::string_view line, Performance& performance, Recording& recording);

}  // namespace Bake
