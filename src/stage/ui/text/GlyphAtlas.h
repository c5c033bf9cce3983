#pragma once

#include <cstdint>

#include "stage/ui/drawing/UIGeometry.h"

namespace Vantle {

class FontFace;

// The glyphs that have been needed, each drawn for its size in pixels, on shared textures. Once there are
// many, a new collection is begun; an old texture lasts as long as any text shows it.
class GlyphAtlas {
public:
    struct Entry {
        TexturePtr Texture;
        UIGeometry::Span Uv;
        UIGeometry::Span Pixels;  // from the glyph's origin; empty for a blank
    };

    // Both are good until the next call.
    static const Entry& Glyph(const FontFace& face, uint32_t glyph, float pixelsPerEm, float rimPixels);
    // A filled patch for lines.
    static const Entry& Solid();
};

}  // namespace Vantle
