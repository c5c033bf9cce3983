/*
 * Rewrites a name character by character so that braces, brackets and line breaks can't act in the
 * place where it is shown. The text goes to UTF-16, where each character is put together, looked
 * up in the three tables and written to the result, and then back to UTF-8. Accents are counted
 * first, so one too many is dropped before the other tables are asked.
 */
#include "common/text/Braces.h"

#include <algorithm>
#include <span>
#include <utility>

#include "common/text/Utf.h"

namespace Veskaran::Common {
namespace {

using NameLetters = std::pair<char32_t, char32_t>;

// Blanks, and letters that nobody sees or that turn round the order of others.
constexpr NameLetters InvisibleLetters[] = {
    {0, U' '},         {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},     {0x61C, 0x61C},
    {0x115F, 0x1160},  {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},   {0x2028, 0x202F},
    {0x205F, 0x206F},  {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},   {0xFE00, 0xFE0F},
    {0xFEFF, 0xFEFF},  {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A},
    {0xE0000, 0xE0FFF}};

// Marks that stand above, below or upon the letter before them.
constexpr NameLetters Accents[] = {{0x300, 0x36F},   {0x483, 0x489},   {0x591, 0x5C7},   {0x610, 0x61A},
                                   {0x64B, 0x65F},   {0x6D6, 0x6ED},   {0xE31, 0xE3A},   {0xE47, 0xE4E},
                                   {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF}, {0x20D0, 0x20FF}, {0x302A, 0x302F},
                                   {0x3099, 0x309A}, {0xA66F, 0xA67D}, {0xFE20, 0xFE2F}};

// Each ornament takes three bytes in UTF-8 for the single one it replaces, so the result can be
// longer than the name.
constexpr std::pair<char32_t, std::u16string_view> Ornaments[] = {
    {U'{', u"\u2774"}, {U'}', u"\u2775"}, {U'[', u"\u2772"}, {U']', u"\u2773"}};

bool IsWithin(std::span<const NameLetters> ranges, char32_t letter) {
    return std::ranges::any_of(
        ranges, [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

}  // namespace

std::string WithoutBraces(std::string_view name) {
    constexpr int MostAccents = 2;  // no language puts more on a letter
    const std::u16string units = ToUtf16(name);
    std::u16string result;
    int accents = 0;
    for (size_t at = 0, length = 1; at < units.size(); at += length) {
        // ToUtf16 leaves no half of a pair alone, so a high half has its low one at the next
        // index. D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
        const bool isPair = (units[at] & 0xFC00) == 0xD800;  // the text is well-formed
        length = isPair ? 2 : 1;
        const char32_t letter =
            isPair ? 0x10000 + ((units[at] & 0x3FFu) << 10) + (units[at + 1] & 0x3FFu) : units[at];
        // Any other letter starts the count anew. U+034F stands in two tables: it counts as an
        // accent and, within the limit, still becomes a blank.
        accents = IsWithin(Accents, letter) ? accents + 1 : 0;
        if (accents > MostAccents) continue;
        const auto* ornament =
            std::ranges::find(Ornaments, letter, [](const auto& pair) { return pair.first; });
        if (ornament != std::end(Ornaments))
            result += ornament->second;
        else if (IsWithin(InvisibleLetters, letter))
            result += u' ';
        else
            result.append(units, at, length);
    }
    return ToUtf8(result);
}

}  // namespace Veskaran::Common
