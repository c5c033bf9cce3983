/*
 * Draws each glyph on first demand, copies its samples onto a shared alpha texture and hands out
 * the texture with the glyph's place on it and around its origin. Both lookups fetch the one
 * collection, search its map by key and go to Store on a miss, which has MakeRoom find the spot.
 * Nothing is locked, so calls from several threads must not overlap.
 */
#include "stage/ui/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

#include "stage/ui/text/FontFace.h"

namespace Vantle {
namespace {

constexpr int PageWidth = 2048, PageHeight = 512, MostPages = 16;
constexpr int Gutter = 1;  // empty samples around each glyph, into which its edge fades
constexpr float StepsPerPixel = 8;
constexpr Vector2 ToPage{1.f / PageWidth, 1.f / PageHeight};

// Fills its pages row by row.
class GlyphShelves {
public:
    using Key = std::tuple<const FontFace*, uint32_t, long, long>;

    std::map<Key, GlyphAtlas::Entry> Entries;

    static GlyphShelves& Present() {
        static GlyphShelves shelves;
        // Comes before the lookup, so that no entry is dropped within the call that returns it.
        // The seventeenth page sets this off at the next call.
        if (shelves._pageCount > MostPages) shelves = {};
        return shelves;
    }

    GlyphAtlas::Entry Store(const FontFace::Bitmap& bitmap) {
        const int width = bitmap.Width + 2 * Gutter, height = bitmap.Height + 2 * Gutter;
        if (bitmap.Coverage.empty() || width > PageWidth || height > PageHeight) return {};
        MakeRoom(width, height);
        // The top row comes first in the bitmap but goes highest on the page: of 10 rows, row 0
        // lands at _y + 10 and row 9 at _y + 1.
        for (int row = 0; row < bitmap.Height; ++row)
            _page->SetPixels(_x + Gutter, _y + Gutter + bitmap.Height - 1 - row, bitmap.Width, 1,
                             std::span(bitmap.Coverage).subspan(row * bitmap.Width, bitmap.Width));

        const Vector2 corner{float(_x), float(_y)}, size{float(width), float(height)};
        const Vector2 origin{float(bitmap.Left - Gutter), float(bitmap.Top - bitmap.Height - Gutter)};
        const Vector2 toPixels{1.f / FontFace::Oversampling, 1};
        _x += width;
        _rowHeight = std::max(_rowHeight, height);
        return {_page,
                {corner.Scaled(ToPage), (corner + size).Scaled(ToPage)},
                {origin.Scaled(toPixels), (origin + size).Scaled(toPixels)}};
    }

private:
    void MakeRoom(int width, int height) {
        // The row is wrapped first, since the new row may be the one that no longer fits the page.
        if (_x + width > PageWidth) {
            _y += _rowHeight;
            _x = _rowHeight = 0;
        }
        if (_page && _y + height <= PageHeight) return;
        _page = std::make_shared<Texture>(PageWidth, PageHeight, TextureFormat::Alpha8);
        _x = _y = _rowHeight = 0;
        ++_pageCount;
    }

    TexturePtr _page;
    int _x = 0, _y = 0, _rowHeight = 0, _pageCount = 0;
};

}  // namespace

const GlyphAtlas::Entry& GlyphAtlas::Glyph(const FontFace& face, uint32_t glyph, float pixelsPerEm,
                                           float rimPixels) {
    GlyphShelves& shelves = GlyphShelves::Present();
    // 18.3 pixels become 146 eighths, so 18.25 is what gets drawn and near sizes share an entry.
    const long size = std::lround(pixelsPerEm * StepsPerPixel), rim = std::lround(rimPixels * StepsPerPixel);
    const auto [entry, isNew] = shelves.Entries.try_emplace({&face, glyph, size, rim});
    // All letters of a step in the very same size: a hair more can make them a pixel higher.
    if (isNew) entry->second = shelves.Store(face.Draw(glyph, size / StepsPerPixel, rim / StepsPerPixel));
    return entry->second;
}

const GlyphAtlas::Entry& GlyphAtlas::Solid() {
    GlyphShelves& shelves = GlyphShelves::Present();
    // The empty key has a null face, which no glyph's key can have.
    const auto [entry, isNew] = shelves.Entries.try_emplace({});
    if (isNew) {
        Entry& solid = entry->second = shelves.Store({2, 2, 0, 0, {255, 255, 255, 255}});
        solid.Uv = solid.Uv.Part({{.5f, .5f}, {.5f, .5f}});
    }
    return entry->second;
}

}  // namespace Vantle
