#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Bake {

class Cache;
class SvgFile;

// One picture before it is baked.
struct Drawing {
    static constexpr int PixelsPerUnit = 2;  // of most pictures

    std::string Name;
    std::string Place;  // its file and line
    // A document that stands alone. Of the library it holds just the parts and styles that it uses.
    std::string Svg;
    int Width = 0, Height = 0;     // in interface units
    std::array<float, 4> Slice{};  // left, top, right, bottom
    bool Tiles = false;

    // How many pixels the baked picture has for each unit.
    int Zoom() const;
    // As a PNG file.
    std::string Print(const Cache& cache) const;
};

// All pictures of a folder but the puppets, sorted by name: one for each SVG file outside lib/ and each of
// its variants, and one for each part that a file of lib/ publishes. Throws with a line for each mistake.
std::vector<Drawing> ReadDrawings(const std::filesystem::path& folder);

// Puts other colours into a finished document, and so also into what comes from the library.
using Dye = std::function<void(std::string& svg)>;

// Calls with the name of a picture, and for <svg data-coat="other #B5382A #CFE6F2"> once more with
// NAME-other and a dye of the second colour for the first. There an element with data-coat="#F2C45E" has that
// color, and data-coat="only" marks elements that the first picture lacks. With data-mood="night" the second
// picture is in that mood, and without a coat its name is NAME-night.
void ForEachCoat(const std::string& name, SvgFile& file,
                 const std::function<void(const std::string& name, const Dye& dye)>& make);

// Turns a document into a PNG file, this many times as large.
std::string Rasterise(const std::string& svg, int zoom);

}  // namespace Bake
