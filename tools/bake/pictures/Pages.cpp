#include "bake/pictures/Pages.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "bake/pictures/Palette.h"
#include "bake/pictures/Puppets.h"

namespace Bake {
namespace {

// Small enough that few pictures are in memory that nobody sees. A puppet is always read as a whole.
constexpr int AtlasSide = 512, PuppetSide = 1024;
// Each picture of an atlas has a cell on this grid, so that three halvings of the page don't mix neighbours.
constexpr int CellGrid = 8;
constexpr int CellMargin = CellGrid / 2;
constexpr int LargestSharedArea = 31'000;  // in square units: a little less than a quest's picture

struct Placed {
    const Drawing* Picture;
    int X, Y;
};

struct Page {
    int Width, Height;
    bool IsAtlas;
    std::vector<Placed> Pictures;
};

int CellOf(int pixels) { return (pixels + 2 * CellMargin + CellGrid - 1) / CellGrid * CellGrid; }

bool SharesPage(const Drawing& drawing) {
    return !drawing.Tiles && drawing.Width * drawing.Height <= LargestSharedArea &&
           CellOf(std::max(drawing.Width, drawing.Height) * drawing.Zoom()) <= AtlasSide;
}

std::string FolderOf(const Drawing& drawing) {
    const size_t slash = drawing.Name.find('/');
    return slash == std::string::npos ? "" : drawing.Name.substr(0, slash);
}

// In rows, from the tallest to the lowest.
std::vector<Page> FillAtlases(std::vector<const Drawing*> drawings, int side) {
    std::ranges::stable_sort(drawings, std::greater(), &Drawing::Height);
    std::vector<Page> pages;
    int x = 0, y = 0;
    for (const Drawing* drawing : drawings) {
        const int zoom = drawing->Zoom();
        const int width = CellOf(drawing->Width * zoom), height = CellOf(drawing->Height * zoom);
        if (x + width > side) x = 0, y = pages.back().Height;
        if (pages.empty() || y + height > side) {
            pages.push_back({side, 0, true, {}});
            x = y = 0;
        }
        Page& page = pages.back();
        page.Pictures.push_back({drawing, x + CellMargin, y + CellMargin});
        page.Height = std::max(page.Height, y + height);
        x += width;
    }
    return pages;
}

// Each folder and each puppet has atlases of its own, so that a match doesn't hold the store's pictures.
std::vector<Page> LayOut(const std::vector<Drawing>& drawings, const std::vector<Puppet>& puppets) {
    std::map<std::string, std::vector<const Drawing*>> smallByFolder;
    for (const Drawing& drawing : drawings)
        if (SharesPage(drawing)) smallByFolder[FolderOf(drawing)].push_back(&drawing);
    std::vector<Page> pages;
    for (const auto& [folder, small] : smallByFolder)
        std::ranges::move(FillAtlases(small, AtlasSide), std::back_inserter(pages));
    for (const Puppet& puppet : puppets) {
        std::vector<const Drawing*> parts;
        for (const Drawing& picture : puppet.Pictures) parts.push_back(&picture);
        std::ranges::move(FillAtlases(parts, PuppetSide), std::back_inserter(pages));
    }
    for (const Drawing& drawing : drawings)
        if (!SharesPage(drawing))
            pages.push_back(
                {drawing.Width * drawing.Zoom(), drawing.Height * drawing.Zoom(), false, {{&drawing, 0, 0}}});
    return pages;
}

std::string PrintPage(const Page& page, const Job& job) {
    std::string recipe = job.Code;
    for (const Placed& placed : page.Pictures) recipe += placed.Picture->Svg;
    return job.Baked.Fetch(recipe, [&] {
        if (!page.IsAtlas)
            return ToSmallPng(Bitmap::FromPng(page.Pictures.front().Picture->Print(job.Baked)));
        Bitmap atlas(page.Width, page.Height);
        for (const auto& [picture, x, y] : page.Pictures)
            atlas.Paste(Bitmap::FromPng(picture->Print(job.Baked)), x, y, CellMargin);
        return ToSmallPng(atlas);
    });
}

// How far from its edge something behind it may still show through, in units.
float RimOf(const Drawing& drawing, const Job& job) {
    const Bitmap picture = Bitmap::FromPng(drawing.Print(job.Baked));
    int rim = 0;
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            if (picture.At(x, y) >> 24 < 255)
                rim = std::max(rim, 1 + std::min({x, y, picture.Width - 1 - x, picture.Height - 1 - y}));
    return float(rim) / float(drawing.Zoom());
}

std::string IndexOf(const std::vector<Page>& pages, const Job& job) {
    std::ostringstream index;
    for (size_t number = 0; number < pages.size(); ++number)
        for (const auto& [picture, x, y] : pages[number].Pictures) {
            const int zoom = picture->Zoom();
            index << picture->Name << ' ' << number;
            for (const int value : {pages[number].Width, pages[number].Height, x, y, picture->Width * zoom,
                                    picture->Height * zoom, picture->Width, picture->Height})
                index << ' ' << value;
            for (const float border : picture->Slice) index << ' ' << border;
            index << ' ' << picture->Tiles << ' ' << RimOf(*picture, job) << '\n';
        }
    return index.str();
}

}  // namespace

Files BakePictures(const Job& job) {
    const std::vector<Drawing> drawings = ReadDrawings(job.Art);
    const Poses poses(job.Art / "lib/poses.xml");
    std::vector<Puppet> puppets = ReadPuppets(job.Art, poses);
    // All cores print single pictures first, so that no atlas waits for its pictures one by one.
    ForEach(drawings.size(), [&](size_t index) {
        if (SharesPage(drawings[index])) drawings[index].Print(job.Baked);
    });
    ForEach(puppets.size(), [&](size_t index) {
        puppets[index].CutOut(poses.Canvas().Scale, job.Baked);
        for (const Drawing& part : puppets[index].Pictures) part.Print(job.Baked);
    });
    const std::vector<Page> pages = LayOut(drawings, puppets);
    std::vector<std::string> printed(pages.size());
    ForEach(pages.size(), [&](size_t number) { printed[number] = PrintPage(pages[number], job); });

    Files files{{"index.txt", IndexOf(pages, job)}, {"puppets.txt", DescribePuppets(poses, puppets)}};
    for (size_t number = 0; number < pages.size(); ++number)
        files["pages/" + std::to_string(number) + ".png"] = std::move(printed[number]);
    return files;
}

}  // namespace Bake
