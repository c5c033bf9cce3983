#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "vantle/math/Vector2.h"

namespace Vantle {

struct PuppetData;
struct PuppetFrame;

// Where a baked picture lies, and how it is laid out.
struct PictureData {
    struct Borders {
        float Left = 0, Top = 0, Right = 0, Bottom = 0;
    };

    std::string Name;  // its path below art/pictures without the ending: "kit/button-idle"
    int Page = 0, PageWidth = 0, PageHeight = 0;
    int X = 0, Y = 0, Width = 0, Height = 0;  // in pixels, from the top left of its page
    Vector2 UvMin, UvMax;                     // the same as fractions of the page: top left, bottom right
    Vector2 Size;                             // in interface units
    Borders Slice;                            // what doesn't stretch, in interface units
    bool Tiles = false;                       // it repeats without a seam, and has a page to itself
    float Rim = 0;                            // within it, something behind the picture may show through
    // One that has no page, since this puppet makes it up in this frame.
    const PuppetData* Puppet = nullptr;
    const PuppetFrame* Frame = nullptr;
};

// The baked pictures. Small ones share pages, with room between them for three smaller copies of the page;
// a large one is a page. The index is read on first use. Main thread only.
class Pictures {
public:
    // Null when there is none. It stays valid.
    static const PictureData* Find(std::string_view name);
    // Sorted by name.
    static const std::vector<PictureData>& All();
    // A PNG file; its colours aren't multiplied by alpha.
    static std::optional<std::string> ReadPage(int page);
};

}  // namespace Vantle
