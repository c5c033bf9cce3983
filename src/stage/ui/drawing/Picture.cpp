#include "stage/ui/drawing/Picture.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "common/logging/Log.h"

namespace Vantle {
namespace {

constexpr int SmallestCopy = 3;  // as far as the room between the pictures of a page reaches

std::map<std::pair<int, int>, TexturePtr> loadedPages;  // by number and halvings
std::map<const PictureData*, TexturePtr> cutOutPictures;

Image Halve(const Texture& large) {
    Image half(std::max(large.Width() / 2, 1), std::max(large.Height() / 2, 1));
    for (int y = 0; y < half.Height; ++y)
        for (int x = 0; x < half.Width; ++x) {
            const Color32 four[] = {large.Pixel(2 * x, 2 * y), large.Pixel(2 * x + 1, 2 * y),
                                    large.Pixel(2 * x, 2 * y + 1), large.Pixel(2 * x + 1, 2 * y + 1)};
            const auto mean = [&](uint8_t Color32::*part) {
                return uint8_t((four[0].*part + four[1].*part + four[2].*part + four[3].*part + 2) / 4);
            };
            half.At(x, y) = {mean(&Color32::r), mean(&Color32::g), mean(&Color32::b), mean(&Color32::a)};
        }
    return half;
}

TexturePtr DecodePage(const PictureData& picture) {
    const std::optional<std::string> file = Pictures::ReadPage(picture.Page);
    if (TexturePtr page = file ? Texture::Decode(*file) : nullptr) return page;
    Log::Error("The picture \"{0}\" is damaged. Build the game again.", picture.Name);
    return std::make_shared<Texture>(1, 1);
}

const TexturePtr& PageOf(const PictureData& picture, int halvings) {
    TexturePtr& page = loadedPages[{picture.Page, halvings}];
    if (!page) {
        page = halvings == 0 ? DecodePage(picture)
                             : std::make_shared<Texture>(Halve(*PageOf(picture, halvings - 1)));
        if (picture.Tiles) page->SetWrap(WrapMode::Repeat);
    }
    return page;
}

TexturePtr CutOut(const PictureData& picture) {
    const TexturePtr& page = PageOf(picture, 0);
    if (page->Width() == picture.Width && page->Height() == picture.Height) return page;
    Image image(picture.Width, picture.Height);
    const int bottom = page->Height() - picture.Y - picture.Height;
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x) image.At(x, y) = page->Pixel(picture.X + x, bottom + y);
    return std::make_shared<Texture>(image);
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
    while (pixelWidth > 0 && halvings != SmallestCopy &&
           float(picture.Width >> halvings) > pixelWidth * MostTexelsPerPixel)
        ++halvings;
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
        return entry.second.use_count() == 1 + isThePage;
    });
    std::erase_if(loadedPages, [](const auto& entry) { return entry.second.use_count() == 1; });
}

}  // namespace Vantle
