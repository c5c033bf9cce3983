#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Veskaran::QuorvelVantle {

// A paragraph, which may be empty, or the name of a picture.
struct GuideBlock {
    std::string Text;
    bool IsPicture = false;
    std::string Sign{};  // the picture that stands beside the paragraph

    bool operator==(const GuideBlock&) const = default;
};

// The blocks of a page's body. An empty one stands for each run of line breaks. A line that holds a code such
// as "sprite10", or "<sprite_name_NAME>", is that picture; one with an unknown code goes, and so does the gap
// after it.
std::vector<GuideBlock> SplitGuideText(std::string_view body);
// Without its folder, which is "guide/".
std::optional<std::string_view> SpriteNameForSpriteCode(std::string_view spriteCode);

// Everything that can work on a creature, by name, each with its sign.
std::vector<GuideBlock> BuffGlossary();

}  // namespace Veskaran::QuorvelVantle
