#pragma once

#include "bake/pictures/Bitmap.h"

namespace Bake {

// A PNG file with the 256 colours that suit a picture best: prints have few, so it is a third as large. Soft
// light would fall into steps, and keeps all of its colours.
std::string ToSmallPng(const Bitmap& picture);

}  // namespace Bake
