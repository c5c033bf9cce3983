/*
 * Writes a picture as a PNG with a palette of at most 256 colours, or with its full colours when
 * much of it is half transparent. The pixels are sorted and counted into distinct colours, which
 * start as a single Blend. The Blend with the largest error is split at its mean until there are
 * 256 or none can be split. Each Blend then gives one palette entry, and each pixel the index of
 * the Blend that holds its colour.
 */
#include "bake/pictures/Palette.h"

#include <png.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <stdexcept>
#include <unordered_map>

namespace Bake {
namespace {

constexpr size_t MostColours = 256;

// Channel 3, the top byte, is the alpha.
int ChannelOf(uint32_t pixel, int channel) { return int(pixel >> 8 * channel & 0xFF); }

struct Colour {
    uint32_t Pixel;
    int Count;
};

// Colours that become one.
struct Blend {
    // A view into the vector that ToSmallPng holds, which must outlive the blends and keep its
    // size.
    std::span<Colour> Colours;
    std::array<double, 4> Mean{};
    int Widest = 0;    // the channel in which they differ most
    double Error = 0;  // in that channel, squared, over all their pixels

    explicit Blend(std::span<Colour> colours) : Colours(colours) {
        double count = 0;
        std::array<double, 4> squares{};
        for (const Colour& colour : Colours) {
            count += colour.Count;
            for (int channel = 0; channel < 4; ++channel) {
                const double value = ChannelOf(colour.Pixel, channel);
                Mean[channel] += value * colour.Count;
                squares[channel] += value * value * colour.Count;
            }
        }
        for (int channel = 0; channel < 4; ++channel) {
            Mean[channel] /= count;
            // The sum of squared distances from the mean, without a second pass: values 10 and 20,
            // once each, give 500 - 15 * 15 * 2 = 50.
            const double error = squares[channel] - Mean[channel] * Mean[channel] * count;
            if (error > Error) Error = error, Widest = channel;
        }
    }

    bool CanSplit() const { return Colours.size() > 1 && Error > 0; }

    // Keeps what lies below the mean, and gives the others.
    Blend Split() {
        // An error above 0 means that values differ here, so neither side ends up empty. Only this
        // blend's stretch of the shared vector is reordered, so the other spans keep their
        // colours.
        const auto others = std::ranges::partition(Colours, [this](const Colour& colour) {
            return ChannelOf(colour.Pixel, Widest) <= Mean[Widest];
        });
        const std::span<Colour> rest(others.begin(), others.end());
        *this = Blend(Colours.first(Colours.size() - rest.size()));
        return Blend(rest);
    }

    uint32_t Pixel() const {
        uint32_t pixel = 0;
        for (int channel = 0; channel < 4; ++channel)
            pixel |= uint32_t(std::lround(Mean[channel])) << 8 * channel;
        return pixel;
    }
};

// More than the smoothed edges of things is half transparent.
bool HasSoftLight(const Bitmap& picture) {
    const auto alpha = [](uint32_t pixel) { return ChannelOf(pixel, 3); };
    // Clear pixels don't count: among 600 others, 61 soft ones are enough and 60 are not.
    const auto soft = std::ranges::count_if(
        picture.Pixels, [](int value) { return value > 0 && value < 255; }, alpha);
    const auto clear = std::ranges::count(picture.Pixels, 0, alpha);
    return soft * 10 > std::ssize(picture.Pixels) - clear;
}

std::vector<Colour> ColoursOf(const Bitmap& picture) {
    std::vector<uint32_t> pixels = picture.Pixels;
    std::ranges::sort(pixels);
    std::vector<Colour> colours;
    for (const uint32_t pixel : pixels)
        if (colours.empty() || colours.back().Pixel != pixel)
            colours.push_back({pixel, 1});
        else
            ++colours.back().Count;
    return colours;
}

std::vector<Blend> MixFrom(std::span<Colour> colours) {
    std::vector<Blend> blends{Blend(colours)};
    while (blends.size() < MostColours) {
        const auto worst = std::ranges::max_element(blends, {}, &Blend::Error);
        // When the largest error is 0, each blend holds one colour, so a picture of up to 256
        // colours keeps them exactly.
        if (!worst->CanSplit()) break;
        Blend other = worst->Split();
        blends.push_back(std::move(other));
    }
    return blends;
}

}  // namespace

std::string ToSmallPng(const Bitmap& picture) {
    if (HasSoftLight(picture)) return picture.ToPng();
    std::vector<Colour> colours = ColoursOf(picture);
    const std::vector<Blend> blends = MixFrom(colours);
    std::vector<uint32_t> palette;
    std::unordered_map<uint32_t, uint8_t> places;
    for (const Blend& blend : blends) {
        // The size before the push is this blend's own index, at most 255.
        for (const Colour& colour : blend.Colours) places[colour.Pixel] = uint8_t(palette.size());
        palette.push_back(blend.Pixel());
    }
    std::vector<uint8_t> indices;
    indices.reserve(picture.Pixels.size());
    for (const uint32_t pixel : picture.Pixels) indices.push_back(places.at(pixel));

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = picture.Width;
    image.height = picture.Height;
    image.format = PNG_FORMAT_RGBA_COLORMAP;
    image.colormap_entries = uint32_t(palette.size());
    // An upper bound for the buffer; the write puts the real length in size.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string png(size, '\0');
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, indices.data(), 0, palette.data()))
        throw std::runtime_error(image.message);
    png.resize(size);
    return png;
}

}  // namespace Bake
