/*
 * Reads and writes PNG files through libpng's simplified interface and pastes one bitmap into
 * another. Errors from libpng become exceptions with its message.
 */
#include "bake/pictures/Bitmap.h"

#include <png.h>

#include <algorithm>
#include <stdexcept>

namespace Bake {

Bitmap Bitmap::FromPng(std::string_view png) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size()))
        throw std::runtime_error(image.message);
    // Set between the two reading steps, this has libpng convert whatever the file holds to four
    // bytes a pixel, which fits one element of Pixels.
    image.format = PNG_FORMAT_RGBA;
    Bitmap bitmap(int(image.width), int(image.height));
    if (!png_image_finish_read(&image, nullptr, bitmap.Pixels.data(), 0, nullptr))
        throw std::runtime_error(image.message);
    return bitmap;
}

std::string Bitmap::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = Width;
    image.height = Height;
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the buffer. Writing puts the true size in its place, and the string is
    // cut to that.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string png(size, '\0');
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, Pixels.data(), 0, nullptr))
        throw std::runtime_error(image.message);
    png.resize(size);
    return png;
}

// The margin has to fit into this bitmap too, as At checks no range. With a width of 4 and a
// margin of 2, x = -2 reads column 0 and x = 5 reads column 3.
void Bitmap::Paste(const Bitmap& other, int left, int top, int margin) {
    for (int y = -margin; y < other.Height + margin; ++y)
        for (int x = -margin; x < other.Width + margin; ++x)
            At(left + x, top + y) =
                other.At(std::clamp(x, 0, other.Width - 1), std::clamp(y, 0, other.Height - 1));
}

}  // namespace Bake
