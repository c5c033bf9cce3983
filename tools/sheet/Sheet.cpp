/*
 * Fills a sheet with labelled PNG cells and draws it as one image. Drawings and puppet frames are
 * picked by matching their names against the patterns, then rendered through one shared cache.
 * Cells keep their order of arrival, drawings before puppets, and ToPng places them row by row in
 * an SVG that embeds each PNG as base64.
 */
#include "sheet/Sheet.h"

#include <fnmatch.h>

#include <algorithm>
#include <sstream>

#include "bake/Baker.h"
#include "bake/pictures/Puppets.h"
#include "common/text/Base64.h"

namespace Bake {
namespace {

std::string Base64Of(const std::string& file) {
    return Veskaran::Common::ToBase64({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
}

void AddPuppets(Sheet& sheet, const std::vector<std::string>& patterns, const Cache& cache) {
    const Poses poses("art/pictures/lib/poses.xml");
    std::vector<Puppet> puppets = ReadPuppets("art/pictures", poses);
    // A puppet may reach out of its picture, but not below it.
    constexpr int Room = 70;
    PoseCanvas canvas = poses.Canvas();
    // Left and Top are moved by 70 divided by the scale, while Width and Height grow by 70
    // unscaled; Height grows once because only the top gains room.
    canvas.Left -= Room / canvas.Scale, canvas.Top -= Room / canvas.Scale;
    canvas.Width += 2 * Room, canvas.Height += Room;
    std::vector<std::vector<Sheet::Cell>> found(puppets.size());
    ForEach(puppets.size(), [&](size_t index) {
        Puppet& puppet = puppets[index];
        for (const auto& [pose, frames] : poses.Sets().at(puppet.PoseSet))
            for (size_t frame = 0; frame < frames.size(); ++frame) {
                const std::string name = puppet.Name + '-' + Poses::FrameName(pose, frame);
                if (!MatchesAny(patterns, name)) continue;
                // Cutting waits for the first matching frame, so a puppet that no pattern names is
                // never cut.
                if (puppet.Pictures.empty()) puppet.CutOut(poses.Canvas().Scale, cache);
                found[index].push_back({name.substr(name.rfind('/') + 1),
                                        Rasterise(puppet.Assemble(frames[frame], canvas, cache), 1)});
            }
    });
    // Each index filled its own list, so joining them here keeps puppet order whatever order the
    // work finished in.
    for (auto& cells : found) std::ranges::move(cells, std::back_inserter(sheet.Cells));
}

}  // namespace

std::string Sheet::ToPng() const {
    constexpr int Gap = 6, LabelHeight = 16;
    const int count = int(Cells.size()), across = Width + Gap, down = Height + LabelHeight + Gap;
    std::ostringstream svg;
    // Columns must not be zero. Ten default cells in 8 columns give 8 * 246 + 6 = 1974 wide and,
    // with rows rounded up to 2, 2 * 202 + 6 = 410 high.
    svg << "<svg xmlns='http://www.w3.org/2000/svg' width='" << std::min(count, Columns) * across + Gap
        << "' height='" << (count + Columns - 1) / Columns * down + Gap
        << "' font-family='Yrsa' font-size='15' text-anchor='middle' fill='#FBF3DC'>"
        << "<rect width='100%' height='100%' fill='#5C4538'/>";
    for (int index = 0; index < count; ++index)
        svg << "<g transform='translate(" << Gap + index % Columns * across << ' '
            << Gap + index / Columns * down << ")'><image width='" << Width << "' height='" << Height
            << (IsGrey ? "' filter='grayscale(1)" : "") << "' href='data:image/png;base64,"
            << Base64Of(Cells[index].Png) << "'/><text x='" << Width / 2 << "' y='"
            << Height + LabelHeight - 2 << "'>" << Cells[index].Label << "</text></g>";
    svg << "</svg>";
    return Rasterise(svg.str(), 1);
}

bool MatchesAny(const std::vector<std::string>& patterns, const std::string& name) {
    // With flags 0, a * also matches slashes; an empty pattern list matches nothing.
    return std::ranges::any_of(
        patterns, [&](const std::string& pattern) { return fnmatch(pattern.c_str(), name.c_str(), 0) == 0; });
}

void AddPictures(Sheet& sheet, const std::vector<std::string>& patterns) {
    std::vector<Drawing> drawings = ReadDrawings("art/pictures");
    std::erase_if(drawings, [&](const Drawing& drawing) { return !MatchesAny(patterns, drawing.Name); });
    const Cache cache(Cache::UserFolder("Pictures"));
    const size_t first = sheet.Cells.size();
    // Sized up front so that each index assigns its own slot and earlier cells stay untouched.
    sheet.Cells.resize(first + drawings.size());
    ForEach(drawings.size(), [&](size_t index) {
        const std::string& name = drawings[index].Name;
        // Without a slash, rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
        sheet.Cells[first + index] = {name.substr(name.rfind('/') + 1), drawings[index].Print(cache)};
    });
    AddPuppets(sheet, patterns, cache);
}

}  // namespace Bake
