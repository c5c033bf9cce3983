#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Vantle {
class SoundInstance;
struct SoundTake;
}  // namespace Vantle

namespace Piloting {

// Counts the sounds that begin to be heard. One that plays at volume 0 or under a silenced control doesn't.
class Ear {
public:
    // Once a frame.
    void Listen();
    // By a sound's path after "event:/", or by the start of it: "Dice/Hit", "Voice/King".
    bool HasHeard(std::string_view name) const;
    // A line for each sound, with the number of its plays, and one for each recording of a loop.
    std::string Describe() const;
    void Forget() { _plays.clear(), _recordings.clear(); }

private:
    std::map<const Vantle::SoundInstance*, std::vector<const Vantle::SoundTake*>> _sounding;
    std::map<std::string, int, std::less<>> _plays;
    std::map<std::string, int> _recordings;
};

}  // namespace Piloting
