#pragma once

#include <cstdint>

#include "stage/render/Texture.h"

// Estimates of what textures take up on the graphics card.
namespace Vantle::TextureUtility {

int GetTextureFormatBitsPerPixel(TextureFormat format);
// In bytes. Each further level has half the width and height of the one before, and at least one pixel.
int64_t CalculateSize(int width, int height, int mipmapCount, int bitsPerPixel);
// In bytes, with its mipmaps.
int64_t GetSize(const Texture& texture);

}  // namespace Vantle::TextureUtility
