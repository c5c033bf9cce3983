/*
 * Finds baked pictures by name and hands them out in two ways: as a span on a shared page, or as a
 * texture of their own. Both kinds are kept in tables until UnloadUnused finds that nobody else
 * holds them. The textures get a source function that decodes the page when it is called,
 * premultiplies it and halves it as often as asked.
 */
#include "stage/ui/drawing/Picture.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "common/logging/Log.h"
#include "stage/ui/drawing/PuppetDrawing.h"

namespace Vantle {
namespace {

constexpr int SmallestCopy = 3;  // as far as the room between the pictures of a page reaches

// Each halving of a page is a texture of its own, so one page may be here up to four times.
std::map<std::pair<int, int>, TexturePtr> loadedPages;  // by number and halvings
std::map<const PictureData*, TexturePtr> cutOutPictures;

int HalfOf(int side, int halvings = 1) { return std::max(side >> halvings, 1); }

Image Halve(const Image& large) {
    Image half(HalfOf(large.Width), HalfOf(large.Height));
    for (int y = 0; y < half.Height; ++y)
        for (int x = 0; x < half.Width; ++x) {
            // The limits matter for a side of 1, which stays 1 and is averaged with itself. Of an
            // odd side the last row or column is dropped: 5 pixels become 2.
            const int right = std::min(2 * x + 1, large.Width - 1),
                      top = std::min(2 * y + 1, large.Height - 1);
            const Color32 four[] = {large.At(2 * x, 2 * y), large.At(right, 2 * y), large.At(2 * x, top),
                                    large.At(right, top)};
            const auto mean = [&](uint8_t Color32::*part) {
                // Adding 2 rounds to the nearest: a sum of 10 gives 3, not 2.
                return uint8_t((four[0].*part + four[1].*part + four[2].*part + four[3].*part + 2) / 4);
            };
            half.At(x, y) = {mean(&Color32::r), mean(&Color32::g), mean(&Color32::b), mean(&Color32::a)};
        }
    return half;
}

// The first call comes from another thread, which may read no file. So the page's file is read here, and
// dropped once it is decoded. Later calls read it again.
Texture::Source SourceOfPage(const PictureData& picture, int halvings) {
    // A page that can't be read still gives a filled optional, so the caller may dereference it at
    // once.
    const auto read = [](int number) { return std::optional(Pictures::ReadPage(number).value_or("")); };
    // The file is behind a shared pointer because the function may be copied: the copies share the
    // one file, and the first call takes it from all of them.
    return [read, file = std::make_shared<std::optional<std::string>>(read(picture.Page)),
            number = picture.Page, halvings] {
        std::optional<Image> page = Image::Decode(*(*file ? std::exchange(*file, {}) : read(number)));
        // This has to come before halving, or the colour of transparent pixels would bleed into
        // the averages.
        if (page) page->Premultiply();
        for (int done = 0; page && done != halvings; ++done) page = Halve(*page);
        return page;
    };
}

const TexturePtr& PageOf(const PictureData& picture, int halvings) {
    TexturePtr& page = loadedPages[{picture.Page, halvings}];
    if (!page) {
        // The shift agrees with repeated halving: 100 pixels at 3 halvings give 12, as 50, 25 and
        // 12 do.
        page =
            std::make_shared<Texture>(HalfOf(picture.PageWidth, halvings),
                                      HalfOf(picture.PageHeight, halvings), SourceOfPage(picture, halvings));
        if (picture.Tiles) page->SetWrap(WrapMode::Repeat);
    }
    return page;
}

TexturePtr CutOut(const PictureData& picture) {
    if (picture.Puppet)
        return std::make_shared<Texture>(picture.Width, picture.Height, SourceOfPuppet(picture));
    // No need for a second copy of the pixels here: the page's own texture goes into both tables.
    if (picture.PageWidth == picture.Width && picture.PageHeight == picture.Height) return PageOf(picture, 0);
    const auto cut = [picture, source = SourceOfPage(picture, 0)]() -> std::optional<Image> {
        const std::optional<Image> page = source();
        // The picture's place was measured on a page of this size, so on another it would cut out
        // the wrong pixels.
        if (!page || page->Width != picture.PageWidth || page->Height != picture.PageHeight)
            return std::nullopt;
        Image image(picture.Width, picture.Height);
        // Y counts from the top, but rows from the bottom. On a page 256 high, a picture 20 high
        // at Y 10 begins at row 226.
        const int bottom = page->Height - picture.Y - picture.Height;
        for (int y = 0; y < image.Height; ++y)
            for (int x = 0; x < image.Width; ++x) image.At(x, y) = page->At(picture.X + x, bottom + y);
        return image;
    };
    return std::make_shared<Texture>(picture.Width, picture.Height, cut);
}

}  // namespace

const PictureData* Picture::Find(std::string_view name) {
    if (name.empty()) return nullptr;
    static std::set<std::string> missing;
    const PictureData* picture = Pictures::Find(name);
    if (!picture && missing.emplace(name).second) Log::Warn("There is no picture \"{0}\".", name);
    return picture;
}

Picture Picture::OnPage(const PictureData& picture, float pixelWidth) {
    // Filtering does justice to two texels a pixel, and a little more.
    constexpr float MostTexelsPerPixel = 2.2f;
    int halvings = 0;
    // A picture 200 wide, drawn 40 pixels wide, may have 88 texels: 200 and 100 are too many, 50
    // will do, so it takes 2 halvings. A width of 0 skips the loop.
    while (pixelWidth > 0 && halvings != SmallestCopy &&
           float(picture.Width >> halvings) > pixelWidth * MostTexelsPerPixel)
        ++halvings;
    // Turns the vertical span over, since it is baked from the top: .1 to .3 becomes .7 to .9. As
    // fractions, the numbers suit each halving alike.
    return {PageOf(picture, halvings),
            {{picture.UvMin.x, 1 - picture.UvMax.y}, {picture.UvMax.x, 1 - picture.UvMin.y}}};
}

TexturePtr Picture::LoadTexture(std::string_view name) {
    const PictureData* picture = Find(name);
    if (!picture) return nullptr;
    TexturePtr& texture = cutOutPictures[picture];
    if (!texture) texture = CutOut(*picture);
    return texture;
}

void Picture::UnloadUnused() {
    // A picture that fills its page is in both tables.
    std::erase_if(cutOutPictures, [](const auto& entry) {
        const auto page = loadedPages.find({entry.first->Page, 0});
        const bool isThePage = page != loadedPages.end() && page->second == entry.second;
        // The table's own reference is one, and the page table adds another when both hold the
        // same texture. More than that means someone still uses it.
        return entry.second.use_count() == 1 + isThePage;
    });
    // Comes second, because only now have unused whole-page pictures given up their second
    // reference.
    std::erase_if(loadedPages, [](const auto& entry) { return entry.second.use_count() == 1; });
}

}  // namespace Vantle
