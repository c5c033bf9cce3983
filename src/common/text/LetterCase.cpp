/*
 * Changes letter case by one table of ranges, without asking the locale. The table lists small
 * letters with the distance to their capitals: ToUpper adds the distance, while ToLower takes it
 * off and looks whether a listed small letter comes out. Texts pass through UTF-16 and are mapped
 * unit by unit, so the number of units stays the same, and a letter in no range, such as "ß",
 * stays as it is.
 */
#include "common/text/LetterCase.h"

#include <algorithm>

#include "common/text/Utf.h"

namespace Veskaran::Common {
namespace {

// Small letters from First to Last, every Step-th of them, and how far away their capitals are.
struct LetterRange {
    char16_t First, Last;
    int Step, ToCapital;

    bool Has(int letter) const { return letter >= First && letter <= Last && (letter - First) % Step == 0; }
};

// The order counts for the capital sigma, 0x03A3: the row from 0x03C3 stands before that of
// 0x03C2, so ToLower gives the sigma used inside a word. 0x00F7 is left out because it is the
// division sign.
constexpr LetterRange Letters[] = {
    {'a', 'z', 1, -32},        // basic Latin
    {0x00E0, 0x00F6, 1, -32},  // Latin with accents
    {0x00F8, 0x00FE, 1, -32},  //
    {0x00FF, 0x00FF, 1, 121},  //
    {0x0101, 0x012F, 2, -1},   // further Latin letters stand beside their capitals
    {0x0133, 0x0137, 2, -1},   //
    {0x013A, 0x0148, 2, -1},   //
    {0x014B, 0x0177, 2, -1},   //
    {0x017A, 0x017E, 2, -1},   //
    {0x03AC, 0x03AC, 1, -38},  // Greek
    {0x03AD, 0x03AF, 1, -37},  //
    {0x03B1, 0x03C1, 1, -32},  //
    {0x03C3, 0x03CB, 1, -32},  //
    {0x03C2, 0x03C2, 1, -31},  // the sigma that ends a word
    {0x03CC, 0x03CC, 1, -64},  //
    {0x03CD, 0x03CE, 1, -63},  //
    {0x0430, 0x044F, 1, -32},  // Cyrillic
    {0x0450, 0x045F, 1, -80},  //
    {0x0461, 0x0481, 2, -1},   //
    {0x048B, 0x04BF, 2, -1},   //
    {0x04C2, 0x04CE, 2, -1},   //
    {0x04D1, 0x052F, 2, -1},   //
    {0x1E01, 0x1E95, 2, -1},   // Latin for Vietnamese and others
    {0x1EA1, 0x1EFF, 2, -1},   //
};

template <class Mapping>
std::string MapLetters(std::string_view text, Mapping mapping) {
    std::u16string units = ToUtf16(text);
    // Halves of surrogate pairs lie in no range and pass unchanged.
    std::transform(units.begin(), units.end(), units.begin(), mapping);
    return ToUtf8(units);
}

}  // namespace

char16_t ToUpper(char16_t letter) {
    for (const LetterRange& range : Letters)
        if (range.Has(letter)) return char16_t(letter + range.ToCapital);
    return letter;
}

char16_t ToLower(char16_t letter) {
    // For "A", 65 + 32 = 97 lies in the first range, so 97 is the answer.
    for (const LetterRange& range : Letters)
        if (range.Has(letter - range.ToCapital)) return char16_t(letter - range.ToCapital);
    return letter;
}

std::string ToUpper(std::string_view text) {
    return MapLetters(text, [](char16_t letter) { return ToUpper(letter); });
}

std::string ToLower(std::string_view text) {
    return MapLetters(text, [](char16_t letter) { return ToLower(letter); });
}

std::string FirstLetterToUpper(std::string_view text) {
    std::u16string units = ToUtf16(text);
    if (!units.empty()) units[0] = ToUpper(units[0]);
    return ToUtf8(units);
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) { return a == b || ToLower(a) == ToLower(b); }

}  // namespace Veskaran::Common
