#pragma once

#include <string>
#include <string_view>

namespace Hypertype::Core {

// A cursor over UTF-8 markup, which must outlive the reading. White space is all up to the space.
class Reader {
public:
    // Whether white space is passed over around what is read.
    bool AutoSkipWhitespace = false;

    void SetSource(std::string_view text) { _rest = text; }

    bool IsAtEnd() const { return _rest.empty(); }
    // 0 at the end.
    char CurrChar() const { return IsAtEnd() ? '\0' : _rest.front(); }
    bool IsOnChar(char c) const { return _rest.starts_with(c); }
    bool IsOnWhitespace() const { return !IsAtEnd() && static_cast<unsigned char>(CurrChar()) <= ' '; }
    bool IsOnLetter() const;
    // Whether the last character that was read goes on.
    bool IsWithinCharacter() const { return (static_cast<unsigned char>(CurrChar()) & 0xC0) == 0x80; }
    bool IsOnQuote() const { return IsOnChar('\'') || IsOnChar('"'); }

    bool SkipWhitespace();
    void Skip(size_t n);

    // The character at which reading stops stays unread.
    std::string_view ReadToStopChar(std::string_view stops);
    // At most so many bytes and the rest of the last character.
    std::string_view ReadToWhitespaceOrChar(char c, size_t most);
    // From one quote to its partner. A backslash lets such a quote into the text.
    std::string ReadQuotedString();

private:
    void DoAutoSkip();
    std::string_view Take(size_t n);

    std::string_view _rest;
};

}  // namespace Hypertype::Core
