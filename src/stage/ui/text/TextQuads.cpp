/*
 * Turns a laid-out text into textured quads. AddText makes one pass for the letters, with their
 * underlines and strikes, and a second for the icons, while AddBacking runs only the letter pass,
 * with a rim and one colour. The layout's baselines are measured downward and the quads' y grows
 * upward, so they are subtracted from TopLeft. Sizes are in interface units, and PixelsPerUnit
 * decides how finely the glyphs are drawn and where the pixel grid lies.
 */
#include "stage/ui/text/TextQuads.h"

#include <algorithm>
#include <cmath>

#include "stage/ui/UIRoot.h"
#include "stage/ui/drawing/Picture.h"
#include "stage/ui/text/GlyphAtlas.h"
#include "stage/ui/text/TextLayout.h"

namespace Vantle {
namespace {

constexpr float UnderlineHeight = -.14f, StrikeHeight = .2f, StrokeThickness = .055f;  // in ems
constexpr float MostPixelsPerEm = 400;  // larger letters are magnified

}  // namespace

void TextQuads::AddText(const TextLayout& layout, UIGeometry& geometry) const {
    AddLetters(layout, std::nullopt, geometry);
    AddIcons(layout, geometry);
}

void TextQuads::AddBacking(const TextLayout& layout, float rim, UIGeometry& geometry) const {
    AddLetters(layout, rim, geometry);
}

// Moves a length to the nearest whole pixel and back into units: at 2 pixels per unit, 10.3 units
// are 20.6 pixels, become 21 and return as 10.5.
float TextQuads::OnPixel(float units) const { return std::round(units * PixelsPerUnit) / PixelsPerUnit; }

void TextQuads::AddLetters(const TextLayout& layout, std::optional<float> backingRim,
                           UIGeometry& geometry) const {
    const float size = layout.CurrentFormat().Size;
    // The glyph pixels drawn for each unit. At size 100 and 8 pixels per unit the limit gives 400
    // / 100 = 4, so the glyph is drawn at 400 pixels, and dividing its bounds by 4 below keeps the
    // quad at its full size.
    const float density = std::min(PixelsPerUnit, MostPixelsPerEm / size);
    // A scaled text comes finer than it is seen: there one pixel could fall between two of the screen.
    const float leastPixels = PixelsPerUnit == UIRoot::PixelsPerUnit() ? 1 : 2;
    // Without the lower limit a small text would lose its lines: size 8 at 1 pixel per unit gives
    // 0.44, which rounds to 0.
    const float thickness = std::max(OnPixel(size * StrokeThickness), leastPixels / PixelsPerUnit);
    for (int row = 0; const TextLayout::Line& line : layout.Lines()) {
        // The whole row shares one rounded baseline, so its letters stand on the same pixel row.
        const float baseline = OnPixel(TopLeft.y - layout.Baseline(row++));
        for (const TextLayout::Letter& letter : layout.VisibleLetters(line)) {
            const Markup::Look& look = letter.Look;
            // A colour from the markup goes before the link colour, and that before the text's
            // own. A backing ignores all markup colours.
            const Color32 color =
                backingRim ? Color : look.Color.value_or(look.IsLink && LinkColor ? *LinkColor : Color);
            const Vector2 pen{TopLeft.x + letter.Left, baseline};
            for (const TextLayout::Glyph& glyph : layout.GlyphsOf(letter)) {
                const GlyphAtlas::Entry& drawn = GlyphAtlas::Glyph(
                    *glyph.Face, glyph.Id, size * glyph.Scale * density, backingRim.value_or(0) * density);
                const Vector2 origin = pen + glyph.Offset * size;
                geometry.AddQuad(drawn.Texture,
                                 {origin + drawn.Pixels.Min / density, origin + drawn.Pixels.Max / density},
                                 drawn.Uv, color);
            }
            // Each letter brings its own piece of line, as wide as itself and growing upward from
            // the given height, so a style may begin or end at any letter.
            const auto addStroke = [&](float height) {
                const GlyphAtlas::Entry& solid = GlyphAtlas::Solid();
                const Vector2 start = pen + Vector2{0, OnPixel(size * height)};
                geometry.AddQuad(solid.Texture, {start, start + Vector2{letter.Width, thickness}}, solid.Uv,
                                 color);
            };
            if (look.IsUnderlined) addStroke(UnderlineHeight);
            if (look.IsStruck) addStroke(StrikeHeight);
        }
    }
}

void TextQuads::AddIcons(const TextLayout& layout, UIGeometry& geometry) const {
    const float side = layout.CurrentFormat().Size * TextLayout::IconSize;
    for (int row = 0; const TextLayout::Line& line : layout.Lines()) {
        const float middle = TopLeft.y - layout.Baseline(row++) + layout.CapitalHeight() / 2;
        for (const TextLayout::Letter& letter : layout.VisibleLetters(line)) {
            // An index below zero means that the letter has no icon, and is tested before IconOf
            // is asked.
            const PictureData* icon = letter.Icon < 0 ? nullptr : Picture::Find(layout.IconOf(letter));
            if (!icon) continue;
            // The longer side fills the icon's square and the other keeps the proportions: with a
            // side of 20, a picture of 64 by 32 gets the half size 10 by 5.
            const Vector2 half = icon->Size * (side / 2 / std::max(icon->Size.x, icon->Size.y));
            const Vector2 center{TopLeft.x + letter.Left + side / 2, middle};
            const Picture picture = Picture::OnPage(*icon, 2 * half.x * PixelsPerUnit);
            geometry.AddQuad(picture.Texture, {center - half, center + half}, picture.Uv, {});
        }
    }
}

}  // namespace Vantle
