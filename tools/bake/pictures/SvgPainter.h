#pragma once

#include <string_view>

#include "bake/pictures/Bitmap.h"

namespace Bake {

// Draws a document, this many times as large. Several threads may do so at once. Throws for what isn't SVG.
Bitmap PaintSvg(std::string_view svg, int zoom);

}  // namespace Bake
