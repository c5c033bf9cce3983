/*
 * Recreates an SVG filter on pixels that are already drawn. TakeFrom finds the filter in the
 * document, checks its steps and takes the class off, so that the rest can be drawn plain; the
 * Press that it returns holds the filter's numbers. Print then works on the drawn Bitmap, with the
 * zoom it was drawn at: each pixel is fetched from a place that one noise shifts, and a second
 * noise blends it towards the paper's colour.
 */
#include "bake/pictures/Press.h"

#include <algorithm>
#include <cmath>

#include "bake/pictures/PartLibrary.h"

namespace Bake {
namespace {

// Red, green, blue and alpha from 0 to 1, the colours multiplied by alpha.
using Ink = std::array<float, 4>;

// Red is in a pixel's lowest byte and alpha in its highest. Weighting by alpha keeps the unseen
// colour of a clear pixel out of the mix.
void Add(Ink& sum, uint32_t pixel, float share) {
    const float alpha = share * float(pixel >> 24) / 255;
    for (int channel = 0; channel < 3; ++channel)
        sum[channel] += alpha * float(pixel >> 8 * channel & 0xFF) / 255;
    sum[3] += alpha;
}

// Between the middles of four pixels; there is nothing outside the picture.
Ink InkAt(const Bitmap& picture, double x, double y) {
    // Rounds down below zero too: x = -0.25 gives column -1 and 0.75 across, so the picture's edge
    // fades out.
    const int left = int(std::floor(x)), top = int(std::floor(y));
    const float across = float(x - left), down = float(y - top);
    Ink ink{};
    for (const int column : {0, 1})
        for (const int row : {0, 1})
            if (left + column >= 0 && left + column < picture.Width && top + row >= 0 &&
                top + row < picture.Height)
                Add(ink, picture.At(left + column, top + row),
                    (column ? across : 1 - across) * (row ? down : 1 - down));
    return ink;
}

uint32_t PixelOf(const Ink& ink) {
    const auto byte = [](float value) { return uint32_t(std::lround(std::clamp(value, 0.f, 1.f) * 255)); };
    uint32_t pixel = byte(ink[3]) << 24;
    // An alpha that rounds to 0 leaves the whole pixel 0, which also avoids dividing by an alpha
    // of 0.
    if (pixel != 0)
        for (int channel = 0; channel < 3; ++channel) pixel |= byte(ink[channel] / ink[3]) << 8 * channel;
    return pixel;
}

bool HasSteps(pugi::xml_node filter) {
    // The constructor picks its nodes by this exact order, so a change here needs one there.
    constexpr std::string_view Steps[] = {"feTurbulence", "feDisplacementMap", "feTurbulence",
                                          "feColorMatrix", "feComposite"};
    return std::ranges::equal(filter.children(), Steps, {}, &pugi::xml_node::name);
}

}  // namespace

Press::Grain::Grain(pugi::xml_node turbulence)
    : Pattern(turbulence.attribute("seed").as_int()), Octaves(turbulence.attribute("numOctaves").as_int()) {
    const std::vector<float> frequency = NumbersOf(turbulence.attribute("baseFrequency"));
    // A single number counts for both directions, as front and back are then the same. The list
    // must not be empty.
    Frequency = {frequency.front(), frequency.back()};
}

double Press::Grain::At(int channel, double x, double y) const {
    return Pattern.At(channel, x * Frequency[0], y * Frequency[1], Octaves);
}

std::optional<Press> Press::TakeFrom(pugi::xml_node picture) {
    pugi::xml_node last = picture.last_child();
    const std::string name = last.attribute("class").value();
    const auto draws = [](pugi::xml_node node) {
        constexpr std::string_view Silent[] = {"style", "defs", "title"};
        return std::ranges::find(Silent, node.name()) == std::end(Silent);
    };
    // The filter has to cover everything that is drawn, so a second drawn element beside the last
    // rules it out.
    if (name.empty() || std::ranges::count_if(picture.children(), draws) != 1) return std::nullopt;
    const pugi::xml_node filter = picture.child("defs").find_child_by_attribute("filter", "id", name.c_str());
    if (!filter || !HasSteps(filter)) return std::nullopt;
    // Comes after the checks, so a refused picture still has its filter.
    last.remove_attribute("class");
    return Press(picture, filter);
}

Press::Press(pugi::xml_node picture, pugi::xml_node filter)
    : _waves(filter.first_child()), _flecks(filter.child("feDisplacementMap").next_sibling()) {
    const std::vector<float> box = NumbersOf(picture.attribute("viewBox"));
    _origin = {box.at(0), box.at(1)};
    _reach = filter.child("feDisplacementMap").attribute("scale").as_double();
    // The matrix's last row makes alpha of the first channel; the others hold the paper's colour.
    const std::vector<float> matrix = NumbersOf(filter.child("feColorMatrix").attribute("values"));
    _paper = {matrix.at(4), matrix.at(9), matrix.at(14)};
    _fleckGain = matrix.at(15);
    _fleckFloor = matrix.at(19);
}

void Press::Print(Bitmap& picture, int zoom) const {
    // Shifted places reach pixels that the loop has already overwritten, hence the copy.
    const Bitmap drawn = picture;
    for (int row = 0; row < picture.Height; ++row)
        for (int column = 0; column < picture.Width; ++column) {
            const double x = _origin[0] + double(column) / zoom, y = _origin[1] + double(row) / zoom;
            // Noise of 0.5 means no shift. With a reach of 4 and a zoom of 2, noise of 0.75 shifts
            // by 4 * 2 * 0.25 = 2 pixels.
            const auto shift = [&](int side) { return _reach * zoom * (_waves.At(side, x, y) - 0.5); };
            Ink ink = InkAt(drawn, column + shift(0), row + shift(1));
            if (ink[3] > 0) {
                const float fleck =
                    std::clamp(_fleckGain * float(_flecks.At(0, x, y)) + _fleckFloor, 0.f, 1.f);
                // The paper is multiplied by alpha like the ink, and alpha itself stays. With
                // alpha 0.5, paper 0.8, ink 0.1 and fleck 0.5, the ink becomes 0.1 + (0.4 - 0.1) *
                // 0.5 = 0.25.
                for (int channel = 0; channel < 3; ++channel)
                    ink[channel] += (_paper[channel] * ink[3] - ink[channel]) * fleck;
            }
            picture.At(column, row) = PixelOf(ink);
        }
}

}  // namespace Bake
