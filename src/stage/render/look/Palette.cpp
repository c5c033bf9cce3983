/*
 * Defines the built-in palettes for day, night and the studio, and blends two palettes into one.
 * Lighting takes Studio when there is no atmosphere. Members that a palette doesn't name keep the
 * defaults of the struct: Day has no halo and a haze depth of 2.
 */
#include "stage/render/look/Palette.h"

#include <cmath>

#include "common/saving/SavedMath.h"
#include "data/content/ContentColor.h"
#include "stage/render/Image.h"

namespace Vantle {

namespace {

// Takes red from the top byte: 0xFFE6BC gives 255, 230 and 188.
constexpr Color Hex(uint32_t rgb) {
    return Color32(uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb)).ToColor();
}

}  // namespace

// Names every member of Palette; a new one belongs here and in Lerp.
SAVED_MEMBERS(Palette, Sun, SunStrength, SunAngles, Sky, Bounce, Rim, Haze, HazeDepth, Deep, Shallow, Halo)

const Palette Palette::Day{.Sun = Hex(0xFFE6BC),
                           .SunStrength = 1.45f,
                           .SunAngles = {-54, 39},
                           .Sky = Hex(0x7F92C6),
                           .Bounce = Hex(0x947A65),
                           .Rim = Hex(0xB9CCE4),
                           .Haze = Hex(0xA0D4DC),
                           .Deep = Hex(0x145080),
                           .Shallow = Hex(0x38B0B4)};

const Palette Palette::Night{.Sun = Hex(0xA4C4FF),
                             .SunStrength = .85f,
                             .SunAngles = {48, 46},
                             .Sky = Hex(0x4B509B),
                             .Bounce = Hex(0x353060),
                             .Rim = Hex(0x6B93D5),
                             .Haze = Hex(0x1C2450),
                             .Deep = Hex(0x1C3454),
                             .Shallow = Hex(0x387C8C),
                             .Halo = .55f};

const Palette Palette::Studio{.Sun = Hex(0xFFECD0),
                              .SunStrength = 1.15f,
                              .SunAngles = {-38, 30},
                              .Sky = Hex(0x8494BD),
                              .Bounce = Hex(0xA07D5F),
                              .Rim = Hex(0xDFFFFF),
                              .Haze = Hex(0x3C5C6C),
                              .HazeDepth = 1.3f,
                              .Deep = Hex(0x4A2C20),
                              .Shallow = Hex(0x8A5A38),
                              .Halo = .25f};

// Halfway from Day to Night the sun's strength is 1.15 and the halo .275.
Palette Lerp(const Palette& from, const Palette& to, float fraction) {
    Palette mixed;
    // Lists members by pointer, sorted by type. One left out would keep its default in the mix
    // instead of blending.
    for (const auto color : {&Palette::Sun, &Palette::Sky, &Palette::Bounce, &Palette::Rim, &Palette::Haze,
                             &Palette::Deep, &Palette::Shallow})
        mixed.*color = Lerp(from.*color, to.*color, fraction);
    for (const auto number : {&Palette::SunStrength, &Palette::HazeDepth, &Palette::Halo})
        mixed.*number = std::lerp(from.*number, to.*number, fraction);
    // Angles blend as plain numbers: from -54 to 48 the sun passes behind the camera, at -3
    // halfway.
    mixed.SunAngles = Lerp(from.SunAngles, to.SunAngles, fraction);
    return mixed;
}

}  // namespace Vantle
