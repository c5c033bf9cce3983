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
    const auto before = std::exchange(_sounding, {});
    const Vantle::Mixer* mixer = Vantle::Mixer::Current();
    if (!mixer) return;
    for (const auto& sound : mixer->Instances()) {
        if (!IsAudible(*sound, *mixer)) continue;
        _sounding.push_back(sound.get());
        const std::string& path = sound->Event().Path;
        if (std::ranges::count(before, sound.get()) == 0) ++_plays[path.substr(path.find('/') + 1)];
    }
}

bool Ear::HasHeard(std::string_view name) const {
    const auto first = _plays.lower_bound(name);
    return first != _plays.end() && first->first.starts_with(name);
}

std::string Ear::Describe() const {
    std::string text;
    for (const auto& [name, count] : _plays) text += Veskaran::Common::Format("{0,5} {1}\n", count, name);
    return text;
}

}  // namespace Piloting
