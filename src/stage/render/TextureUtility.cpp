#include "stage/render/TextureUtility.h"

#include <algorithm>
#include <bit>

namespace Vantle::TextureUtility {

// Depths have 24 bits, which cards keep in 32.
int GetTextureFormatBitsPerPixel(TextureFormat format) { return format == TextureFormat::Alpha8 ? 8 : 32; }

int64_t CalculateSize(int width, int height, int mipmapCount, int bitsPerPixel) {
    int64_t pixels = 0;
    for (int level = 0; level < mipmapCount; ++level) {
        pixels += int64_t(width) * height;
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    return pixels * bitsPerPixel / 8;
}

int64_t GetSize(const Texture& texture) {
    const auto longerSide = unsigned(std::max(texture.Width(), texture.Height()));
    const int levels = texture.Filter() == FilterMode::Mipmaps ? int(std::bit_width(longerSide)) : 1;
    return CalculateSize(texture.Width(), texture.Height(), levels,
                         GetTextureFormatBitsPerPixel(texture.Format()));
}

}  // namespace Vantle::TextureUtility
