#pragma once

#include <algorithm>
#include <utility>

#include "common/text/Utf.h"

namespace Veskaran::Common {

// Blanks, and letters that nobody sees or that turn round the order of others.
inline bool IsInvisible(char16_t letter) {
    constexpr std::pair<char16_t, char16_t> Ranges[] = {
        {0, u' '},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
        {0x115F, 0x1160}, {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800},
        {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}};
    return std::ranges::any_of(
        Ranges, [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

// With ornaments in place of its braces and brackets, a name can stand in a format and on a label, which
// would take them for placeholders and tags. It stays on its line, too, and so can't pretend to be another's.
inline std::string WithoutBraces(std::string_view name) {
    std::u16string letters = ToUtf16(name);
    for (char16_t& letter : letters) {
        for (const auto& [brace, ornament] :
             {std::pair(u'{', u'\u2774'), {u'}', u'\u2775'}, {u'[', u'\u2772'}, {u']', u'\u2773'}})
            if (letter == brace) letter = ornament;
        if (IsInvisible(letter)) letter = ' ';
    }
    return ToUtf8(letters);
}

}  // namespace Veskaran::Common
