#pragma once

#include <span>
#include <string>
#include <vector>

#include "stage/window/Window.h"

namespace Vantle {

// A baked picture cut out of its page, for the window system: an icon, a cursor.
struct PicturePixels {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Bytes;

    PixelView View() const { return {Width, Height, Bytes}; }

    // One for each name, empty where there is no such picture, with so many pixels to a unit as far as it was
    // baked with them. Pictures on one page are best read together.
    static std::vector<PicturePixels> Read(std::span<const std::string> names, float pixelsPerUnit);
};

}  // namespace Vantle
