/*
 * Names the members that are saved for each record of a sound bank, and measures an event by its
 * longest take.
 */
#include "stage/audio/SoundBank.h"

#include <algorithm>

namespace Vantle {

SAVED_MEMBERS(SoundTake, File, Length)
SAVED_MEMBERS(SoundLayer, Takes, PickedBy, FirstPick, Gain, Pitch)
SAVED_MEMBERS(SoundEvent, Path, Id, Layers, Controls, Loop, Is3D, FadeIn, FadeOut, PitchSpread, MaxInstances,
              Duck, Cue)
SAVED_MEMBERS(SoundBank, Version, Events)

float SoundEvent::Length() const {
    // Stays 0 for an event without takes.
    float length = 0;
    for (const SoundLayer& layer : Layers)
        for (const SoundTake& take : layer.Takes) length = std::max(length, take.Length);
    return length;
}

}  // namespace Vantle
