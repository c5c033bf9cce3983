#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "vantle/math/Color.h"

namespace Vantle {

// A text with its tags resolved into the looks of its characters:
//
//     [b] [i] [u] [s]            bold, italic, underlined, struck out; each up to its [/b] and so on
//     [F9DE8B] [F9DE8B80]        a colour in place of the label's own, up to [-]
//     [url=address]words[/url]   a link
//     [icon=icons/gold]          a picture as high as the line
//     [c] [/c]                   without effect, since a colour is never tinted by the label's
//
// Anything else in brackets is ordinary text. A soft hyphen shows where a word may be divided that is too
// long for its line.
struct Markup {
    static constexpr char32_t SoftHyphen = 0xAD;

    struct Look {
        bool IsBold = false, IsItalic = false, IsUnderlined = false, IsStruck = false, IsLink = false;
        std::optional<Vantle::Color> Color;
    };
    struct Character {
        char32_t Code = 0;
        int Index = 0;  // of its first byte in the text, tags counted
        Markup::Look Look;
        int Icon = -1;  // in Icons
    };

    std::vector<Character> Characters;
    std::vector<std::string> Icons;

    static Markup Parse(std::string_view text);
    // Takes every bracket literally.
    static Markup Plain(std::string_view text);

    // The text as it is read, without tags and icons.
    static std::string Strip(std::string_view text);
    // What stands between "[url=" and "]" of the link around this byte, quotes included; empty for none.
    static std::string_view LinkAt(std::string_view text, int index);
    // "[F9DE8BFF]"
    static std::string ColorTag(const Color& color);
};

// Steps over the characters of UTF-8 text, by the indexes of their first bytes.
int NextCharacter(std::string_view text, int index);
int PreviousCharacter(std::string_view text, int index);
int CountCharacters(std::string_view text);

}  // namespace Vantle
