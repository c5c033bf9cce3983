/*
 * Covers a rectangle with a picture by adding textured quads to a geometry: stretched, in nine
 * slices, tiled or partly filled. Most of it works in fractions from 0 to 1, which are applied
 * alike to the place and to the picture's span on its page. So a part that is left out is cut off
 * and doesn't squeeze the rest.
 */
#include "stage/ui/drawing/SpriteQuads.h"

#include <algorithm>
#include <cmath>

namespace Vantle {
namespace {

// The edges of a length's three slices, as fractions of it.
std::array<float, 4> SliceEdges(float firstBorder, float lastBorder, float length) {
    // Without room for both borders they shrink in proportion and the middle vanishes: 10 and 30
    // in a length of 20 give 0, .25, .25, 1. The small minimum avoids dividing by zero.
    const float whole = std::max({length, firstBorder + lastBorder, 1e-3f});
    return {0, firstBorder / whole, 1 - lastBorder / whole, 1};
}

}  // namespace

void SpriteQuads::AddStretched(UIGeometry& geometry) const { AddPart({{0, 0}, {1, 1}}, geometry); }

void SpriteQuads::AddPart(const UIGeometry::Span& fractions, UIGeometry& geometry) const {
    geometry.AddQuad(Source.Texture, Place.Part(fractions), Source.Uv.Part(fractions), Color);
}

void SpriteQuads::AddSliced(const PictureData& data, float scale, UIGeometry& geometry) const {
    const PictureData::Borders& border = data.Slice;
    const auto x = SliceEdges(border.Left * scale, border.Right * scale, Place.Size().x);
    const auto y = SliceEdges(border.Bottom * scale, border.Top * scale, Place.Size().y);
    // Unscaled, unlike the edges above: the scale changes how large a border is drawn, not which
    // texels belong to it.
    const auto u = SliceEdges(border.Left, border.Right, data.Size.x);
    const auto v = SliceEdges(border.Bottom, border.Top, data.Size.y);
    const Vector2 rim = Vector2::One * (data.Rim * scale);
    // Within the borders the rim grows only with the scale, so its drawn width is known. If it
    // reached into the stretched middle, this inset would say nothing certain, and no solid area
    // is noted.
    if (data.Rim <= std::min({border.Left, border.Right, border.Top, border.Bottom}))
        geometry.Solid = UIGeometry::Span{Place.Min + rim, Place.Max - rim};
    for (int row = 0; row < 3; ++row)
        for (int i = 0; i < 3; ++i)
            geometry.AddQuad(Source.Texture, Place.Part({{x[i], y[row]}, {x[i + 1], y[row + 1]}}),
                             Source.Uv.Part({{u[i], v[row]}, {u[i + 1], v[row + 1]}}), Color);
}

void SpriteQuads::AddTiled(Vector2 tileSize, UIGeometry& geometry) const {
    // A step of 0 would never reach the end of the loops, and a tiny one would add a flood of
    // quads.
    if (tileSize.x < 1 || tileSize.y < 1) return;
    for (float y = Place.Min.y; y < Place.Max.y; y += tileSize.y)
        for (float x = Place.Min.x; x < Place.Max.x; x += tileSize.x) {
            const Vector2 end{std::min(x + tileSize.x, Place.Max.x), std::min(y + tileSize.y, Place.Max.y)};
            // The last tile of a row or column shows only what fits: 10 wide in a place of 25, the
            // third shows half of its picture.
            const Vector2 shown{(end.x - x) / tileSize.x, (end.y - y) / tileSize.y};
            geometry.AddQuad(Source.Texture, {{x, y}, end}, Source.Uv.Part({{0, 0}, shown}), Color);
        }
}

void SpriteQuads::AddFilled(FillDirection direction, float amount, UIGeometry& geometry) const {
    switch (direction) {
        case FillDirection::Right: return AddPart({{0, 0}, {amount, 1}}, geometry);
        // Grows from the right edge: an amount of .3 covers .7 to 1.
        case FillDirection::Left: return AddPart({{1 - amount, 0}, {1, 1}}, geometry);
        case FillDirection::Up: return AddPart({{0, 0}, {1, amount}}, geometry);
        case FillDirection::Down: return AddPart({{0, 1 - amount}, {1, 1}}, geometry);
        case FillDirection::Clockwise: return AddSector(amount, 1, geometry);
        case FillDirection::CounterClockwise: return AddSector(amount, -1, geometry);
    }
}

// A quad for each quarter: the middle, and three points of the rim.
void SpriteQuads::AddSector(float turns, float side, UIGeometry& geometry) const {
    const auto vertex = [&](Vector2 fraction) {
        return UIGeometry::Vertex{Place.At(fraction).AddZ(0), Source.Uv.At(fraction), Color};
    };
    const auto rim = [&](float turn) {
        // Positive angles turn counterclockwise, hence the minus. Limiting the turn lets the last
        // quad end exactly at the filled amount.
        const Vector2 way = Vector2::Up.Rotated(-360 * side * std::min(turn, turns));
        // Dividing by the longer side moves the point from the circle to the rim of the square: an
        // eighth of a turn, (.71, .71), lands on the corner (1, 1).
        return vertex(Vector2{.5f, .5f} + way / (2 * std::max(std::abs(way.x), std::abs(way.y))));
    };
    // The middle point of each quarter is a corner of the rectangle. For .3 turns there are two
    // quads, and in the second the points at .375 and .5 both fall back to .3.
    for (float turn = 0; turn < turns; turn += .25f)
        geometry.AddQuad(Source.Texture,
                         {vertex({.5f, .5f}), rim(turn), rim(turn + .125f), rim(turn + .25f)});
}

}  // namespace Vantle
