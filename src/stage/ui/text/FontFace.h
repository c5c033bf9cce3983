#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "vantle/math/Vector2.h"

namespace Vantle {

// One font file. Its lengths are in ems, so that a text is laid out alike at every size of the window.
class FontFace {
public:
    struct Glyph {
        uint32_t Id = 0;
        int Character = 0;  // in the shaped text
        Vector2 Offset;
        float Advance = 0;
    };
    // How much of each sample a glyph covers, from its top row down.
    struct Bitmap {
        int Width = 0, Height = 0;
        int Left = 0, Top = 0;  // from the glyph's origin, y up
        std::vector<uint8_t> Coverage;
    };
    // Bitmaps have this many samples across each pixel, so that a glyph may stand between pixels.
    static constexpr int Oversampling = 2;

    // A file of that name in the system's font folders, opened once; null when there is none.
    static const FontFace* Open(const std::string& fileName);
    ~FontFace();

    bool Has(char32_t code) const;
    float CapitalHeight() const;
    // With kerning, but without ligatures, so that each character has a place of its own.
    void Shape(std::u32string_view text, std::vector<Glyph>& glyphs) const;
    // With a rim, the glyph is that many pixels fatter all around.
    Bitmap Draw(uint32_t glyph, float pixelsPerEm, float rim) const;

private:
    struct Handles;
    explicit FontFace(std::unique_ptr<Handles> handles);

    std::unique_ptr<Handles> _handles;
};

}  // namespace Vantle
