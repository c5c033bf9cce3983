#pragma once

#include <string_view>

#include "bake/sounds/Synth.h"

namespace Bake {

// An old, deep voice that has the text's rhythm, vowels and melody, and none of its words.
void Murmur(std::string_view text, Performance& performance, Recording& recording);

}  // namespace Bake
