// Draws art side by side, straight from its sources, so that it can be judged. Run it in the tree's root:
//     sheet cards.png --size 240x180 --columns 8 "cards/ITM*" "cards/FOL0[1-5]"
//     sheet poses.png --turn 50 "models/Wolf01/Strike" "models/King01:Rot*"
#include <cstdio>
#include <stdexcept>

#include "sheet/Sheet.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Failure.h"

int main(int argc, char** argv) try {
    Bake::Sheet sheet;
    std::vector<std::string> patterns;
    for (int i = 2; i < argc; ++i) {
        const std::string_view word = argv[i];
        if (word == "--size" && i + 1 < argc) {
            if (std::sscanf(argv[++i], "%dx%d", &sheet.Width, &sheet.Height) == 1) sheet.Height = sheet.Width;
        } else if (word == "--columns" && i + 1 < argc) {
            std::sscanf(argv[++i], "%d", &sheet.Columns);
        } else if (word == "--turn" && i + 1 < argc) {
            std::sscanf(argv[++i], "%f", &sheet.Turn);
        } else if (word == "--outline") {
            sheet.ShowsOutlines = true;
        } else if (word == "--grey") {
            sheet.IsGrey = true;
        } else {
            patterns.emplace_back(word);
        }
    }
    if (patterns.empty() || sheet.Columns < 1)
        throw std::runtime_error(
            "usage: sheet <result.png> [--size W[xH]] [--columns N] [--grey] [--turn degrees] [--outline] "
            "<pattern>...");

    Bake::AddPictures(sheet, patterns);
    Bake::AddModels(sheet, patterns);
    if (sheet.Cells.empty()) throw std::runtime_error("nothing has such a name");
    Vantle::ReplaceFile(argv[1], sheet.ToPng());
    return 0;
} catch (...) {
    std::fprintf(stderr, "%s\n", Vantle::FailureText().c_str());
    return 1;
}
