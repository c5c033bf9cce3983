#pragma once

#include <fstream>
#include <map>
#include <string>

namespace Piloting {

// Writes down each text that was on the screen, and for how long. The files of two runs with the same seed
// show what a change has made of the game's words.
class Transcript {
public:
    explicit Transcript(const std::string& file);
    ~Transcript();

    // Once a frame.
    void Look();

private:
    std::ofstream _file;
    int _frames = 0;
    std::map<std::string, int> _looksByText;
};

}  // namespace Piloting
