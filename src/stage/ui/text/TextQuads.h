#pragma once

#include <optional>

#include "stage/ui/drawing/UIGeometry.h"

namespace Vantle {

class TextLayout;

// Turns a text that is laid out into quads, with glyphs drawn for the size at which they are seen.
struct TextQuads {
    Vector2 TopLeft;
    float PixelsPerUnit = 1;
    Vantle::Color Color = Vantle::Color::White;
    std::optional<Vantle::Color> LinkColor{};

    void AddText(const TextLayout& layout, UIGeometry& geometry) const;
    // The letters' shapes in one colour and so many units fatter, to lie behind the text.
    void AddBacking(const TextLayout& layout, float rim, UIGeometry& geometry) const;

private:
    void AddLetters(const TextLayout& layout, std::optional<float> backingRim, UIGeometry& geometry) const;
    void AddIcons(const TextLayout& layout, UIGeometry& geometry) const;
    float OnPixel(float units) const;
};

}  // namespace Vantle
