#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Bake {

// Pictures side by side, each above its name.
struct Sheet {
    struct Cell {
        std::string Label;
        std::string Png;
    };

    int Width = 240, Height = 180;  // of a cell, in pixels
    int Columns = 8;
    bool IsGrey = false;
    float Turn = 0;              // of models, in degrees
    bool ShowsOutlines = false;  // models in black
    std::vector<Cell> Cells;

    std::string ToPng() const;
};

// Whether a name fits one of the patterns, such as "cards/ITM0*".
bool MatchesAny(const std::vector<std::string>& patterns, const std::string& name);

// Adds the pictures of art/pictures that the patterns name.
void AddPictures(Sheet& sheet, const std::vector<std::string>& patterns);
// Adds the baked models that the patterns name: "models/Wolf0*", in coats "models/King01:*", or a row of
// frames for each clip, "models/Bane01/S*".
void AddModels(Sheet& sheet, const std::vector<std::string>& patterns);

}  // namespace Bake
