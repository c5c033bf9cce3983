#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Bake {

// Pixels with the bytes red, green, blue and alpha, row by row from the top.
struct Bitmap {
    int Width = 0, Height = 0;
    std::vector<uint32_t> Pixels;

    Bitmap(int width, int height) : Width(width), Height(height), Pixels(size_t(width) * height) {}
    // Throws for what isn't a PNG file.
    static Bitmap FromPng(std::string_view png);
    std::string ToPng() const;

    uint32_t& At(int x, int y) { return Pixels[size_t(y) * Width + x]; }
    uint32_t At(int x, int y) const { return Pixels[size_t(y) * Width + x]; }
    // Copies the other here, and repeats its outermost pixels over a margin around it.
    void Paste(const Bitmap& other, int left, int top, int margin);
};

}  // namespace Bake
