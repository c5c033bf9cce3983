#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/core/Enum.h"

// A small library that lays a subset of HTML out into lines and pages. It measures and draws through the
// device that its host registers with HtEngine.
namespace Hypertype {

// In a layout, Y is the top edge and grows upwards.
struct HtRect {
    int X = 0, Y = 0, Width = 0, Height = 0;

    int Left() const { return X; }
    int Right() const { return X + Width; }
    int Top() const { return Y; }
    int Bottom() const { return Y + Height; }
    HtRect Offset(int dx, int dy) const { return {X + dx, Y + dy, Width, Height}; }
    std::string ToString() const;
    bool operator==(const HtRect&) const = default;
};

struct HtSize {
    int Width = 0, Height = 0;

    std::string ToString() const;
    bool operator==(const HtSize&) const = default;
};

struct HtPoint {
    int X = 0, Y = 0;

    std::string ToString() const;
};

struct HtColor {
    uint8_t R = 0, G = 0, B = 0, A = 0;

    static const HtColor transparent, _error, maroon, red, orange, yellow, olive, purple, fuchsia, white,
        lime, green, navy, blue, aqua, teal, black, silver, gray;

    static constexpr HtColor RGBA(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) { return {r, g, b, a}; }
    // "#RGB", "#RRGGBB", "#RRGGBBAA", or the name of one of the constants.
    static HtColor Parse(std::string_view text, HtColor onError = _error);

    uint32_t RAW() const { return R | G << 8 | B << 16 | uint32_t(A) << 24; }
    bool IsTransparent() const { return A == 0; }
    std::string ToString() const;
    bool operator==(const HtColor&) const = default;
};

ENUM(HtLogLevel, int, Debug, Info, Warning, Error)

namespace Core {

ENUM(TextAlign, int, Left, Right, Center, Justify)
ENUM(VertAlign, int, Top, Middle, Bottom)
ENUM(DrawTextDeco, int, None = 0, Underline = 1, Strike = 2)
ENUM_FLAGS(DrawTextDeco)
ENUM(DrawTextEffect, int, None, Shadow, Outline)
ENUM(FontStyle, int, Normal = 0, Bold = 1, Italic = 2, Underline = 4, Strike = 8)
ENUM_FLAGS(FontStyle)

struct HtmlTags {
    // All other tags are dropped; the text inside them stays.
    INNER_ENUM(Id, int, head, a, p, h1, h2, h3, div, br, b, i, u, s, strike, effect, li, img)
};

}  // namespace Core
}  // namespace Hypertype
