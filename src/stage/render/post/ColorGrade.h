#pragma once

#include "common/saving/Saved.h"
#include "stage/render/Texture.h"

namespace Vantle {

// A few numbers from which a lookup texture is computed. The defaults change no colour.
struct ColorGrade {
    // The texture is a row of so many squares of this size: red runs across each, green up, blue along the
    // row.
    static constexpr int Steps = 16;

    float Exposure = 1;
    float Contrast = 1;
    float Saturation = 1;
    Color Shadows{0, 0, 0, 1};        // what black turns into
    Color Highlights = Color::White;  // and white

    Color Apply(const Color& color) const;
    TexturePtr MakeLookupTexture() const;

    SAVED_RECORD(ColorGrade)
};

}  // namespace Vantle
