/*
 * Reads the index of the baked pictures once, adds those that puppets make up, and finds them by
 * name. A missing index file counts as empty.
 */
#include "stage/ui/PictureData.h"

#include <algorithm>
#include <sstream>

#include "data/bundles/ResourceBundles.h"
#include "stage/ui/PuppetData.h"

namespace Vantle {
namespace {

constexpr Veskaran::QuorvelEngine::KnownBundle PicturesBundle("Pictures");

std::vector<PictureData> ReadPictureIndex() {
    std::istringstream index(PicturesBundle.ReadFile("index.txt").value_or(""));
    std::vector<PictureData> pictures;
    PictureData next;
    // Stops at the first record that doesn't parse in full, so nothing after it is read from this
    // file.
    while (index >> next.Name >> next.Page >> next.PageWidth >> next.PageHeight >> next.X >> next.Y >>
           next.Width >> next.Height >> next.Size.x >> next.Size.y >> next.Slice.Left >> next.Slice.Top >>
           next.Slice.Right >> next.Slice.Bottom >> next.Tiles >> next.Rim) {
        const Vector2 page(float(next.PageWidth), float(next.PageHeight));
        // On a page 512 wide, a picture at 64 with a width of 128 runs from 0.125 to 0.375.
        next.UvMin = {next.X / page.x, next.Y / page.y};
        next.UvMax = {(next.X + next.Width) / page.x, (next.Y + next.Height) / page.y};
        pictures.push_back(next);
    }
    std::ranges::move(PuppetData::Read(PicturesBundle.ReadFile("puppets.txt").value_or("")),
                      std::back_inserter(pictures));
    // Find searches by halves and relies on this order.
    std::ranges::sort(pictures, {}, &PictureData::Name);
    return pictures;
}

}  // namespace

const PictureData* Pictures::Find(std::string_view name) {
    // Gives the first name that isn't less, which may be a different one, hence the comparison
    // below.
    const auto found = std::ranges::lower_bound(All(), name, std::less<>(), &PictureData::Name);
    return found != All().end() && found->Name == name ? &*found : nullptr;
}

const std::vector<PictureData>& Pictures::All() {
    static const std::vector<PictureData> pictures = ReadPictureIndex();
    return pictures;
}

std::optional<std::string> Pictures::ReadPage(int page) {
    return PicturesBundle.ReadFile("pages/" + std::to_string(page) + ".png");
}

}  // namespace Vantle
