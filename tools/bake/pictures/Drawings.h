#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

namespace Bake {

class Cache;

// One picture before it is baked.
struct Drawing {
    static constexpr int PixelsPerUnit = 2;

    std::string Name;
    std::string Place;  // its file and line
    // A document that stands alone. Of the library it holds just the parts and styles that it uses.
    std::string Svg;
    int Width = 0, Height = 0;     // in interface units
    std::array<float, 4> Slice{};  // left, top, right, bottom
    bool Tiles = false;

    // As a PNG file.
    std::string Print(const Cache& cache) const;
};

// All pictures of a folder, sorted by name: one for each SVG file outside lib/ and each of its variants, and
// one for each part that a file of lib/ publishes. Throws with a line for each mistake.
std::vector<Drawing> ReadDrawings(const std::filesystem::path& folder);

// Turns a document into a PNG file, this many times as large.
std::string Rasterise(const std::string& svg, int zoom);

}  // namespace Bake
