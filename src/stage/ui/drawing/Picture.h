#pragma once

#include <string_view>

#include "stage/ui/PictureData.h"
#include "stage/ui/drawing/UIGeometry.h"

namespace Vantle {

// A baked picture as something to draw. Its page is read on first use.
struct Picture {
    TexturePtr Texture;
    UIGeometry::Span Uv;

    // Null for an empty name, and for a missing picture, which is reported once.
    static const PictureData* Find(std::string_view name);
    // From the copy of its page that suits a picture drawn so many pixels wide, so that a small icon
    // doesn't shimmer. Without a width, from the largest.
    static Picture OnPage(const PictureData& picture, float pixelWidth = 0);
    // A texture that holds nothing else, for materials. Null when there is no such picture.
    static TexturePtr LoadTexture(std::string_view name);
    // Frees the pages that nothing shows; they are read again when they are needed.
    static void UnloadUnused();
};

}  // namespace Vantle
