/*
 * Compares the audible sounds of each frame with those of the frame before, and counts the ones
 * that are new. Listen does this and fills the two tallies, which HasHeard and Describe read.
 */
#include "piloting/Ear.h"

#include <algorithm>
#include <utility>

#include "common/text/Format.h"
#include "stage/audio/Mixer.h"
#include "stage/audio/SoundBank.h"

namespace Piloting {
namespace {

bool IsAudible(const Vantle::SoundInstance& sound, const Vantle::Mixer& mixer) {
    return sound.State() == Vantle::SoundState::Playing && sound.Volume() > 0 &&
           std::ranges::all_of(sound.Event().Controls,
                               [&](const std::string& control) { return mixer.ControlVolume(control) > 0; });
}

}  // namespace

void Ear::Listen() {
    // Taken over even without a mixer, so no sound counts as known afterwards. One that was muted
    // for a frame likewise counts as a new play when it returns.
    const auto before = std::exchange(_sounding, {});
    const Vantle::Mixer* mixer = Vantle::Mixer::Current();
    if (!mixer) return;
    for (const auto& sound : mixer->Instances()) {
        if (!IsAudible(*sound, *mixer)) continue;
        const auto& takes = _sounding[sound.get()] = sound->HeardTakes();
        const auto known = before.find(sound.get());
        const std::string& path = sound->Event().Path;
        // "event:/Dice/Hit" is counted as "Dice/Hit". A path without a slash stays whole, since
        // npos + 1 is 0.
        if (known == before.end()) ++_plays[path.substr(path.find('/') + 1)];
        if (!sound->Event().Loop) continue;
        for (const Vantle::SoundTake* take : takes)
            if (known == before.end() || std::ranges::count(known->second, take) == 0)
                ++_recordings[take->File];
    }
}

bool Ear::HasHeard(std::string_view name) const {
    // In sorted order the names that start with this one come first from here on, so one look is
    // enough.
    const auto first = _plays.lower_bound(name);
    return first != _plays.end() && first->first.starts_with(name);
}

std::string Ear::Describe() const {
    std::string text;
    const auto list = [&](const auto& plays) {
        for (const auto& [name, count] : plays) text += Veskaran::Common::Format("{0,5} {1}\n", count, name);
    };
    list(_plays);
    list(_recordings);
    return text;
}

}  // namespace Piloting
