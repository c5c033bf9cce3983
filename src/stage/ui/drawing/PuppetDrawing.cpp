/*
 * Draws a puppet, a picture put together from parts that are each bent by a joint of the current
 * frame. PiecesOf gathers the visible parts, and both ways of drawing take them in that order,
 * later ones on top. AddPuppet turns them into quads for a widget, cut off at its lower edge.
 * SourceOfPuppet reads their pages at once and returns a function that paints them into one image.
 */
#include "stage/ui/drawing/PuppetDrawing.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "stage/ui/PuppetData.h"
#include "stage/ui/drawing/Picture.h"
#include "vantle/math/Bounds.h"

namespace Vantle {
namespace {

// A part as it is seen in one frame. What it refers to stays valid.
struct PuppetPiece {
    const PictureData& Picture;
    const PuppetData::Part& Part;
    const PuppetFrame::Bend& Bend;

    // Goes from a fraction of the part to its place on the unbent joint, and from there through
    // the bend to a fraction of the puppet.
    Vector2 At(Vector2 fraction) const { return Bend.At(Part.Corner + Part.Size.Scaled(fraction)); }

    // The fraction of the part that lies at a point of the puppet.
    Vector2 Find(Vector2 point) const {
        const Vector2 way = point - Bend.Origin;
        // The determinant of the bend, by which its inverse is divided. With Right (2, 0) and Up
        // (0, 1) it is 2, and the point (1, .5) from the origin comes back as (.5, .5).
        const float area = Bend.Right.x * Bend.Up.y - Bend.Right.y * Bend.Up.x;
        const Vector2 unbent{(way.x * Bend.Up.y - way.y * Bend.Up.x) / area,
                             (way.y * Bend.Right.x - way.x * Bend.Right.y) / area};
        return {(unbent.x - Part.Corner.x) / Part.Size.x, (unbent.y - Part.Corner.y) / Part.Size.y};
    }
};

// In order around the outline, as CutOff needs them: it takes neighbours in the list as the ends
// of an edge.
constexpr Vector2 PieceCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

// Needs a picture with both a puppet and a frame. Parts that the frame hides or whose picture is
// missing are left out.
std::vector<PuppetPiece> PiecesOf(const PictureData& picture) {
    std::vector<PuppetPiece> pieces;
    for (const PuppetData::Part& part : picture.Puppet->Parts)
        if (const PictureData* data = part.IsSeenIn(*picture.Frame) ? Picture::Find(part.Picture) : nullptr)
            pieces.push_back({*data, part, picture.Frame->Joints.at(part.Joint)});
    return pieces;
}

using Shape = std::vector<UIGeometry::Vertex>;

// The part of a convex shape that isn't below this height.
Shape CutOff(const Shape& shape, float bottom) {
    Shape rest;
    for (size_t i = 0; i < shape.size(); ++i) {
        const UIGeometry::Vertex &from = shape[i], &to = shape[(i + 1) % shape.size()];
        if (from.Position.y >= bottom) rest.push_back(from);
        if ((from.Position.y >= bottom) == (to.Position.y >= bottom)) continue;
        // Never divides by zero, since the ends lie on different sides. From height -1 to 3 with
        // the bottom at 0, the crossing is at .25 of the way.
        const float share = (bottom - from.Position.y) / (to.Position.y - from.Position.y);
        rest.push_back({Lerp(from.Position, to.Position, share), Lerp(from.Uv, to.Uv, share), from.Color});
    }
    return rest;
}

// Between four pixels of a picture on its premultiplied page.
Color Sample(const Image& page, const PictureData& picture, Vector2 fraction) {
    // Pixel centres lie at halves, hence the .5. The middle of a picture 20 wide at X 10 gives
    // 19.5, an even mix of columns 19 and 20.
    const float x = float(picture.X) + fraction.x * float(picture.Width) - .5f;
    const float y = float(page.Height - picture.Y) - (1 - fraction.y) * float(picture.Height) - .5f;
    const float left = std::floor(x), below = std::floor(y);
    const auto pixel = [&](float column, float row) {
        // At the rim of the page some of the four pixels would lie outside it.
        return page.At(std::clamp(int(column), 0, page.Width - 1), std::clamp(int(row), 0, page.Height - 1))
            .ToColor();
    };
    return Lerp(Lerp(pixel(left, below), pixel(left + 1, below), x - left),
                Lerp(pixel(left, below + 1), pixel(left + 1, below + 1), x - left), y - below);
}

void Paste(const PuppetPiece& piece, const Image& page, Image& image) {
    const Vector2 size(float(image.Width), float(image.Height));
    Bounds box{piece.At({0, 0}).Scaled(size).AddZ(0), {}};
    for (const Vector2 corner : PieceCorners) box = box.Including(piece.At(corner).Scaled(size).AddZ(0));
    const Vector3 from = box.Min(), to = box.Max();
    // Only the pixels in the box around the bent part are visited, and none outside the image.
    for (int y = std::max(int(from.y), 0); y < std::min(int(to.y) + 1, image.Height); ++y)
        for (int x = std::max(int(from.x), 0); x < std::min(int(to.x) + 1, image.Width); ++x) {
            // Going back from each pixel's centre to the part leaves no gaps, however the part is
            // stretched or turned.
            const Vector2 place = piece.Find({(float(x) + .5f) / size.x, (float(y) + .5f) / size.y});
            if (std::min(place.x, place.y) < 0 || std::max(place.x, place.y) > 1) continue;
            const Color over = Sample(page, piece.Picture, place), under = image.At(x, y).ToColor();
            // The colour on top is premultiplied already, so only what lies below is weighted:
            // under an alpha of .25 it keeps three quarters.
            image.At(x, y) = over + under * (1 - over.a);
        }
}

}  // namespace

void AddPuppet(const PictureData& picture, const UIGeometry::Span& place, Color32 color, float pixelsPerUnit,
               UIGeometry& geometry) {
    const float scale = place.Size().x / picture.Size.x;
    for (const PuppetPiece& piece : PiecesOf(picture)) {
        // The width in pixels picks the copy of the page: a part 50 wide at scale 2 and 1.5 pixels
        // per unit is 150 wide.
        const Picture source = Picture::OnPage(piece.Picture, piece.Picture.Size.x * scale * pixelsPerUnit);
        Shape shape;
        for (const Vector2 corner : PieceCorners)
            shape.push_back({place.At(piece.At(corner)).AddZ(0), source.Uv.At(corner), color});
        shape = CutOff(shape, place.Min.y);
        // A fan of quads around the first corner. Five corners give 0 1 2 3 and 0 3 4 4, where the
        // repeated corner makes the second a triangle. Fewer than three give nothing.
        for (size_t i = 2; i < shape.size(); i += 2)
            geometry.AddQuad(source.Texture,
                             {shape[0], shape[i - 1], shape[i], shape[std::min(i + 1, shape.size() - 1)]});
    }
}

Texture::Source SourceOfPuppet(const PictureData& picture) {
    // Read here and not in the function, which may run on a thread that may read no file. Parts on
    // the same page share one entry.
    std::map<int, std::string> files;
    const std::vector<PuppetPiece> pieces = PiecesOf(picture);
    for (const PuppetPiece& piece : pieces)
        if (const int page = piece.Picture.Page; !files.contains(page))
            files[page] = Pictures::ReadPage(page).value_or("");
    // Keeps the files, unlike the source of a single page, so later calls need no reading.
    return [files, pieces, width = picture.Width, height = picture.Height]() -> std::optional<Image> {
        std::map<int, Image> pages;
        for (const auto& [number, file] : files) {
            std::optional<Image> page = Image::Decode(file);
            // One page that can't be decoded leaves the whole puppet without an image.
            if (!page) return std::nullopt;
            page->Premultiply();
            pages[number] = std::move(*page);
        }
        Image image(width, height);
        for (const PuppetPiece& piece : pieces) Paste(piece, pages[piece.Picture.Page], image);
        return image;
    };
}

}  // namespace Vantle
