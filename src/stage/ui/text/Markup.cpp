/*
 * Resolves tagged UTF-8 text into characters that each carry a look and the index of their first
 * byte. ReadCharacters walks the bytes and offers bracketed pieces to TagReader, whose look is
 * copied into the characters that follow; when a piece is refused, its bracket is taken literally.
 * Strip goes through the same parse and copies the original bytes by index, while LinkAt searches
 * the raw text.
 */
#include "stage/ui/text/Markup.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "common/text/Utf.h"

namespace Vantle {
namespace {

constexpr std::string_view LinkStart = "[url=", LinkEnd = "[/url]";
constexpr char32_t IconCode = 0xFFFC, UnknownCode = 0xFFFD;

bool IsContinuation(char byte) { return (byte & 0xC0) == 0x80; }

char32_t Decode(std::string_view bytes) {
    if (bytes.size() == 1 && bytes[0] >= 0) return char32_t(bytes[0]);
    const std::u16string units = Veskaran::Common::ToUtf16(bytes);
    const bool isPair = units.size() == 2 && (units[0] & 0xFC00) == 0xD800;
    // U+1F600 comes as D83D DE00: 0x3D << 10 is 0xF400, and with 0x200 and 0x10000 it makes
    // 0x1F600.
    if (isPair) return 0x10000 + ((units[0] & 0x3FF) << 10) + (units[1] & 0x3FF);
    return units.size() == 1 ? units[0] : UnknownCode;
}

std::optional<Color> ColorOfTag(std::string_view tag) {
    if (tag.size() != 6 && tag.size() != 8) return std::nullopt;
    uint32_t value = 0;
    // Parsing must reach the end of the tag: [facade] is a colour, [facadg] is text.
    if (std::from_chars(tag.begin(), tag.end(), value, 16).ptr != tag.end()) return std::nullopt;
    if (tag.size() == 6) value = value << 8 | 0xFF;
    const auto channel = [&](int shift) { return float(value >> shift & 0xFF) / 255; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

// The look that the tags so far have made.
class TagReader {
public:
    Markup::Look Look;

    // False for what is no tag.
    bool Read(std::string_view tag) {
        if (tag == "-") {
            // A [-] with no colour open is still taken as a tag and vanishes from the text.
            if (!_outerColors.empty()) {
                Look.Color = _outerColors.back();
                _outerColors.pop_back();
            }
        } else if (const std::optional<Color> color = ColorOfTag(tag)) {
            _outerColors.push_back(Look.Color);
            Look.Color = color;
        } else if (tag.starts_with("url=") || tag == "/url") {
            // The address isn't kept here; LinkAt finds it again from a byte's index.
            Look.IsLink = tag[0] != '/';
        } else {
            const bool opens = !tag.starts_with('/');
            return Switch(tag.substr(opens ? 0 : 1), opens);
        }
        return true;
    }

private:
    bool Switch(std::string_view name, bool on) {
        if (name.size() != 1) return false;
        switch (name[0]) {
            case 'b': Look.IsBold = on; return true;
            case 'i': Look.IsItalic = on; return true;
            case 'u': Look.IsUnderlined = on; return true;
            case 's': Look.IsStruck = on; return true;
            // Reported as a tag, so that [c] is left out of the text though it changes nothing.
            default: return name[0] == 'c';
        }
    }

    std::vector<std::optional<Color>> _outerColors;
};

Markup ReadCharacters(std::string_view text, bool withTags) {
    Markup markup;
    markup.Characters.reserve(text.size());
    TagReader tags;
    for (int index = 0, next = 0; index < int(text.size()); index = next) {
        const size_t close = withTags && text[index] == '[' ? text.find(']', index) : text.npos;
        if (close != text.npos) {
            const std::string_view tag = text.substr(index + 1, close - index - 1);
            next = int(close) + 1;
            if (tags.Read(tag)) continue;
            if (tag.starts_with("icon=")) {
                markup.Characters.push_back({IconCode, index, tags.Look, int(markup.Icons.size())});
                markup.Icons.emplace_back(tag.substr(5));
                continue;
            }
        }
        // Just the bracket is taken, so a tag further on is still found: in "[a [b]" the first
        // piece is refused, and [b] later turns bold on.
        next = NextCharacter(text, index);
        if (text[index] != '\r')
            markup.Characters.push_back({Decode(text.substr(index, next - index)), index, tags.Look});
    }
    return markup;
}

}  // namespace

Markup Markup::Parse(std::string_view text) { return ReadCharacters(text, true); }

Markup Markup::Plain(std::string_view text) { return ReadCharacters(text, false); }

std::string Markup::Strip(std::string_view text) {
    std::string plain;
    for (const Character& character : Parse(text).Characters) {
        const int index = character.Index;
        if (character.Icon < 0 && character.Code != SoftHyphen)
            plain += text.substr(index, NextCharacter(text, index) - index);
    }
    return plain;
}

std::string_view Markup::LinkAt(std::string_view text, int index) {
    // Leaves out the last six bytes, after which no closing tag could follow. The sizes are
    // compared as int, so that a shorter text gives a negative limit and not a huge one.
    if (index < 0 || index >= int(text.size()) - int(LinkEnd.size())) return {};
    // An index on the bracket of a link's own start needs the first test, since the search
    // backwards sees just one byte of that tag.
    const size_t start =
        text.substr(index).starts_with(LinkStart) ? index : text.substr(0, index + 1).rfind(LinkStart);
    if (start == text.npos) return {};
    const size_t first = start + LinkStart.size();
    const size_t close = text.find(']', first);
    // An end before the index means that the byte lies past the link; a link with no end counts as
    // still open.
    if (close == text.npos || text.find(LinkEnd, close) < size_t(index)) return {};
    return text.substr(first, close - first);
}

std::string Markup::ColorTag(const Color& color) {
    const auto byte = [](float channel) { return uint8_t(std::lround(std::clamp(channel, 0.f, 1.f) * 255)); };
    char tag[11];
    std::snprintf(tag, sizeof tag, "[%02X%02X%02X%02X]", byte(color.r), byte(color.g), byte(color.b),
                  byte(color.a));
    return tag;
}

int NextCharacter(std::string_view text, int index) {
    const int end = int(text.size());
    // Moves at least once, so that a loop over a text advances even on malformed bytes.
    do ++index;
    while (index < end && IsContinuation(text[index]));
    return std::min(index, end);
}

int PreviousCharacter(std::string_view text, int index) {
    do --index;
    while (index > 0 && IsContinuation(text[index]));
    return std::max(index, 0);
}

int CountCharacters(std::string_view text) {
    return int(text.size()) - int(std::ranges::count_if(text, IsContinuation));
}

}  // namespace Vantle
