#pragma once

#include <set>
#include <string>

namespace Piloting {

// Reads the screen now and then, and warns of each text that shows a key or a placeholder to the player.
class Proofreader {
public:
    // Once a frame.
    void Look();

private:
    int _frames = 0;
    std::set<std::string> _read;
};

}  // namespace Piloting
