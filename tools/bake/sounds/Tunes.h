#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "bake/sounds/Recording.h"

namespace Bake {

// The ABC text of every tune below a folder, by its title.
std::map<std::string, std::string> ReadTunes(const std::filesystem::path& folder);

// Has it played by abc2midi and FluidSynth. Returns the frame at which its last bar ends; the instruments
// ring on beyond it. Throws for every mistake in the notes.
size_t PlayTune(const std::string& abc, float gain, Recording& recording);

std::string EncodeOgg(const std::string& wav);

}  // namespace Bake
