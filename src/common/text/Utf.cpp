/*
 * Converts between UTF-8 and UTF-16 without failing: what is malformed turns into U+FFFD. ToUtf16
 * reads one character after another with ReadUtf8 and splits those from 0x10000 on into surrogate
 * pairs; ToUtf8 joins the pairs and writes each character with AppendUtf8. Both results are
 * therefore well-formed, and a well-formed text comes back unchanged from a round trip.
 */
#include "common/text/Utf.h"

namespace Veskaran::Common {
namespace {

constexpr char32_t Replacement = 0xFFFD;

// Reads one character and moves past it. A malformed sequence gives one replacement for its first byte.
char32_t ReadUtf8(std::string_view text, size_t& at) {
    const auto byte = [&](size_t offset) { return static_cast<unsigned char>(text[at + offset]); };
    const unsigned char first = byte(0);
    // C0 and C1 could only begin an overlong form, and F5 and above only numbers beyond 0x10FFFF,
    // so they count as malformed, like a stray following byte.
    const int following = first < 0x80                    ? 0
                          : first >= 0xC2 && first < 0xE0 ? 1
                          : first >= 0xE0 && first < 0xF0 ? 2
                          : first >= 0xF0 && first < 0xF5 ? 3
                                                          : -1;
    // Moving on by one byte leaves those behind it to be read afresh, so a good letter after a
    // broken start isn't lost.
    if (following < 0 || at + following >= text.size()) return ++at, Replacement;
    // The mask takes off the bits that tell the length: of C3 A9 the first byte leaves 3, and 3 <<
    // 6 | 0x29 is 0xE9.
    char32_t character = following == 0 ? first : first & (0x3F >> following);
    for (int i = 1; i <= following; ++i) {
        if ((byte(i) & 0xC0) != 0x80) return ++at, Replacement;
        character = character << 6 | (byte(i) & 0x3F);
    }
    const bool tooLong = (following == 2 && character < 0x800) || (following == 3 && character < 0x10000);
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    if (tooLong || surrogate || character > 0x10FFFF) return ++at, Replacement;
    at += following + 1;
    return character;
}

// The character must be at most 0x10FFFF and no surrogate, which ToUtf8 sees to.
void AppendUtf8(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += char(character);
    } else if (character < 0x800) {
        text += {char(0xC0 | character >> 6), char(0x80 | (character & 0x3F))};
    } else if (character < 0x10000) {
        text += {char(0xE0 | character >> 12), char(0x80 | (character >> 6 & 0x3F)),
                 char(0x80 | (character & 0x3F))};
    } else {
        text += {char(0xF0 | character >> 18), char(0x80 | (character >> 12 & 0x3F)),
                 char(0x80 | (character >> 6 & 0x3F)), char(0x80 | (character & 0x3F))};
    }
}

}  // namespace

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t character = ReadUtf8(text, at);
        if (character >= 0x10000) {
            // U+1F600 less 0x10000 is 0xF600: its upper ten bits, 0x3D, give D83D and its lower
            // ten, 0x200, give DE00.
            units += char16_t(0xD800 + ((character - 0x10000) >> 10));
            units += char16_t(0xDC00 + ((character - 0x10000) & 0x3FF));
        } else {
            units += char16_t(character);
        }
    }
    return units;
}

std::string ToUtf8(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (size_t at = 0; at < units.size(); ++at) {
        const char16_t unit = units[at];
        const bool high = unit >= 0xD800 && unit < 0xDC00;
        const bool paired =
            high && at + 1 < units.size() && units[at + 1] >= 0xDC00 && units[at + 1] < 0xE000;
        if (paired)
            AppendUtf8(text, 0x10000 + ((char32_t(unit) - 0xD800) << 10) + (units[++at] - 0xDC00));
        else
            AppendUtf8(text, unit >= 0xD800 && unit < 0xE000 ? Replacement : char32_t(unit));
    }
    return text;
}

}  // namespace Veskaran::Common
