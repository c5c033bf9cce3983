#pragma once

#include <SDL.h>

#include <memory>

#include "stage/window/Window.h"

namespace Vantle {

using SystemSurface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// The pixels as the window system takes them, still in their owner's memory. Empty when there are none.
inline SystemSurface SurfaceOf(const PixelView& pixels) {
    const int rowBytes = pixels.Width * 4;
    if (pixels.Bytes.empty() || pixels.Bytes.size() < size_t(rowBytes) * size_t(pixels.Height))
        return {nullptr, SDL_FreeSurface};
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.Bytes.data()), pixels.Width,
                                               pixels.Height, 32, rowBytes, SDL_PIXELFORMAT_RGBA32),
            SDL_FreeSurface};
}

}  // namespace Vantle
