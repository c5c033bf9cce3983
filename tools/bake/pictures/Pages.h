#pragma once

#include "bake/Baker.h"

namespace Bake {

// The bundle that Vantle::Pictures reads: "pages/<number>.png", and "index.txt" with a line for each picture.
Files BakePictures(const Job& job);

}  // namespace Bake
