/*
 * Moves through markup by shortening _rest, which Take alone does while reading. Most results are
 * views into the source; a quoted string is a copy, since backslashes may drop out of it.
 */
#include "reader/hypertype/Reader.h"

namespace Hypertype::Core {

bool Reader::IsOnLetter() const {
    const auto c = static_cast<unsigned char>(CurrChar());
    // Characters that begin with 0xC2 or 0xE2 in UTF-8 are signs and punctuation.
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c > 0xC2 && c != 0xE2);
}

std::string_view Reader::Take(size_t n) {
    // Cuts n to what is left, so the npos of a search without a find takes all the rest.
    const std::string_view taken = _rest.substr(0, n);
    _rest.remove_prefix(taken.size());
    return taken;
}

bool Reader::SkipWhitespace() {
    const bool moves = IsOnWhitespace();
    while (IsOnWhitespace()) Take(1);
    return moves;
}

void Reader::DoAutoSkip() {
    if (AutoSkipWhitespace) SkipWhitespace();
}

void Reader::Skip(size_t n) {
    Take(n);
    DoAutoSkip();
}

std::string_view Reader::ReadToStopChar(std::string_view stops) {
    DoAutoSkip();
    const std::string_view text = Take(_rest.find_first_of(stops));
    DoAutoSkip();
    return text;
}

std::string_view Reader::ReadToWhitespaceOrChar(char c, size_t most) {
    DoAutoSkip();
    const std::string_view start = _rest;
    // With a limit of 60, 59 plain letters and a letter of two bytes give 61 bytes, as no
    // character is split.
    while (!IsAtEnd() && !IsOnWhitespace() && !IsOnChar(c) &&
           (start.size() - _rest.size() < most || IsWithinCharacter()))
        Take(1);
    return start.substr(0, start.size() - _rest.size());
}

std::string Reader::ReadQuotedString() {
    DoAutoSkip();
    const char quote = CurrChar();
    Take(1);
    std::string text;
    while (!IsAtEnd() && !IsOnChar(quote)) {
        // Only the quote that opened the text is unescaped; before any other character the
        // backslash stays.
        if (IsOnChar('\\') && _rest.substr(1).starts_with(quote)) Take(1);
        text += Take(1);
    }
    Take(1);
    return text;
}

}  // namespace Hypertype::Core
