#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Vantle {
class SoundInstance;
}

namespace Piloting {

// Counts the sounds that begin to be heard. One that plays at volume 0 or under a silenced control doesn't.
class Ear {
public:
    // Once a frame.
    void Listen();
    // By a sound's path after "event:/", or by the start of it: "Dice/Hit", "Voice/King".
    bool HasHeard(std::string_view name) const;
    // A line for each sound, with the number of its plays.
    std::string Describe() const;
    void Forget() { _plays.clear(); }

private:
    std::vector<const Vantle::SoundInstance*> _sounding;
    std::map<std::string, int, std::less<>> _plays;
};

}  // namespace Piloting
