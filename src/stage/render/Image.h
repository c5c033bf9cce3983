#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "vantle/math/Color.h"

namespace Vantle {

// A colour in four bytes.
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
        : r(red), g(green), b(blue), a(alpha) {}
    constexpr Color32(const Color& c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}

    constexpr Color ToColor() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr uint8_t Byte(float part) {
        return part >= 1 ? 255 : part > 0 ? uint8_t(part * 255 + .5f) : 0;
    }
};

// Pixels in memory. As everywhere, y runs upwards: row 0 is the lowest.
struct Image {
    static constexpr int MaxSide = 16384;
    static constexpr size_t MaxPixels = 64 << 20;  // of a file, which may be tiny

    int Width = 0, Height = 0;
    std::vector<Color32> Pixels;

    Image() = default;
    Image(int width, int height, Color32 fill = {0, 0, 0, 0})
        : Width(width), Height(height), Pixels(size_t(width) * size_t(height), fill) {}

    // From the content of a PNG or JPEG file. Nothing when it is damaged or too large.
    static std::optional<Image> Decode(std::string_view file);
    std::string EncodePng() const;
    bool SavePng(const std::filesystem::path& file) const;

    Color32& At(int x, int y) { return Pixels[size_t(y) * size_t(Width) + size_t(x)]; }
    Color32 At(int x, int y) const { return Pixels[size_t(y) * size_t(Width) + size_t(x)]; }
    // Multiplies each colour by its opacity.
    void Premultiply();
};

}  // namespace Vantle
