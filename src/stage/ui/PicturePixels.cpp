/*
 * Cuts named pictures out of their pages as RGBA bytes, scaled down by whole steps towards the
 * wanted pixels per unit. Read finds each picture and decodes its page, and CutOut averages a
 * square of page pixels for each pixel of the result.
 */
#include "stage/ui/PicturePixels.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "stage/render/Image.h"
#include "stage/ui/PictureData.h"

namespace Vantle {
namespace {

// Of a square counted from the page's top left. What is transparent adds no colour.
Color32 AverageOfSquare(const Image& page, int left, int top, int side) {
    // Colours are weighted by alpha: one opaque red pixel among four, the rest transparent, gives
    // red 255 with alpha 63, not a darkened red.
    int red = 0, green = 0, blue = 0, alpha = 0;
    for (int y = top; y < top + side; ++y)
        for (int x = left; x < left + side; ++x) {
            // The image counts its rows from the bottom, the square from the top.
            const Color32 pixel = page.At(x, page.Height - 1 - y);
            red += pixel.r * pixel.a;
            green += pixel.g * pixel.a;
            blue += pixel.b * pixel.a;
            alpha += pixel.a;
        }
    if (alpha == 0) return {0, 0, 0, 0};
    return {uint8_t(red / alpha), uint8_t(green / alpha), uint8_t(blue / alpha),
            uint8_t(alpha / (side * side))};
}

PicturePixels CutOut(const Image& page, const PictureData& picture, float pixelsPerUnit) {
    if (picture.X + picture.Width > page.Width || picture.Y + picture.Height > page.Height) return {};
    // A picture 200 wide, 50 units in size, at 2 pixels per unit gives step 2 and a result 100
    // wide. The step is at least 1, so nothing is enlarged.
    const int step = std::max(1, int(std::lround(float(picture.Width) / (picture.Size.x * pixelsPerUnit))));
    PicturePixels pixels{picture.Width / step, picture.Height / step, {}};
    for (int y = 0; y < pixels.Height; ++y)
        for (int x = 0; x < pixels.Width; ++x) {
            const Color32 color = AverageOfSquare(page, picture.X + x * step, picture.Y + y * step, step);
            pixels.Bytes.insert(pixels.Bytes.end(), {color.r, color.g, color.b, color.a});
        }
    return pixels;
}

}  // namespace

std::vector<PicturePixels> PicturePixels::Read(std::span<const std::string> names, float pixelsPerUnit) {
    std::map<int, Image> pages;
    std::vector<PicturePixels> all;
    for (const std::string& name : names) {
        const PictureData* picture = Pictures::Find(name);
        // Each page is decoded once per call; one that fails is kept as an empty image and not
        // tried again.
        if (picture && !pages.contains(picture->Page))
            pages[picture->Page] =
                Image::Decode(Pictures::ReadPage(picture->Page).value_or("")).value_or(Image());
        // An unknown name still gets an empty entry, so the results line up with the names.
        all.push_back(picture ? CutOut(pages[picture->Page], *picture, pixelsPerUnit) : PicturePixels());
    }
    return all;
}

}  // namespace Vantle
