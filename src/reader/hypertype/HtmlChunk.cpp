/*
 * Splits markup into tags and words in one pass over a Reader. The collection looks at the next
 * character: a '<' goes to ReadTag, all else to ReadWord, and what fails to read returns to its
 * pool with its handle. Both share the reader's AutoSkipWhitespace: a tag needs it on between
 * attributes and off before its '>' is passed, so that the collection still sees the space behind.
 */
#include "reader/hypertype/HtmlChunk.h"

#include <algorithm>

#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "reader/hypertype/HtEngine.h"
#include "reader/hypertype/Reader.h"

namespace Hypertype::Core {
namespace {

constexpr std::string_view TAG_NAME_STOP_CHARS = " />", ATTR_NAME_STOP_CHARS = " =",
                           ATTR_VALUE_STOP_CHARS = " />";
constexpr size_t MostAttributes = 64;  // since each is compared with those before it
// What is longer rarely fits on a line, and goes on as a word of its own on the next.
constexpr size_t LongestWord = 60;

struct SymbolDefinition {
    std::string_view HtmlName, Symbol;
};
constexpr SymbolDefinition Symbols[] = {
    {"&quot;", "\""}, {"&amp;", "&"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&nbsp;", " "}};

auto FindAttribute(auto& attrs, std::string_view name) {
    return std::ranges::find_if(
        attrs, [&](const auto& attr) { return Veskaran::Common::EqualsIgnoreCase(attr.first, name); });
}

}  // namespace

// The pointer leads into Attrs, so it holds until the tag is read anew or released.
const std::string* HtmlChunkTag::GetAttr(std::string_view name) const {
    const auto found = FindAttribute(Attrs, name);
    return found == Attrs.end() ? nullptr : &found->second;
}

void HtmlChunkTag::ReadAttr(Reader& reader) {
    const std::string_view name = reader.ReadToStopChar(ATTR_NAME_STOP_CHARS);
    reader.ReadToStopChar("=");
    reader.Skip(1);
    std::string value = reader.IsOnQuote() ? reader.ReadQuotedString()
                                           : std::string(reader.ReadToStopChar(ATTR_VALUE_STOP_CHARS));
    // A repeated name replaces the value but keeps the first one's place and spelling, even when
    // 64 are held. A new name beyond these is read and dropped.
    if (const auto known = FindAttribute(Attrs, name); known != Attrs.end())
        known->second = std::move(value);
    else if (Attrs.size() < MostAttributes)
        Attrs.emplace_back(name, std::move(value));
    // ReadQuotedString skips nothing behind its closing quote, and ReadTag's loop goes on only
    // from a letter.
    reader.SkipWhitespace();
}

// Attrs is emptied on release and not here, so an object reads one tag each time it is acquired.
bool HtmlChunkTag::ReadTag(Reader& reader) {
    reader.AutoSkipWhitespace = true;
    reader.SkipWhitespace();
    if (!reader.IsOnChar('<')) return false;
    reader.Skip(1);
    IsClosing = reader.IsOnChar('/');
    if (IsClosing) reader.Skip(1);
    Tag = reader.ReadToStopChar(TAG_NAME_STOP_CHARS);
    while (reader.IsOnLetter()) ReadAttr(reader);
    IsSingle = Tag == "br" || Tag == "hr" || Tag == "img" || Tag == "meta" || reader.IsOnChar('/');

    reader.ReadToStopChar(">");
    if (reader.IsAtEnd()) return false;
    // White space after the tag counts for the word before it.
    reader.AutoSkipWhitespace = false;
    reader.Skip(1);

    // The reader is already past the tag, so an unsupported one is dropped alone and the text
    // after it is still read.
    if (Veskaran::ParseIgnoringCase<HtmlTags::Id>(Tag)) return true;
    HtEngine::Log(HtLogLevel::Warning, "Ignoring unsupported tag: {0}", Tag);
    return false;
}

bool HtmlChunkWord::ReadWord(Reader& reader) {
    reader.AutoSkipWhitespace = false;
    TrailingSpace = false;
    // 130 plain letters in a row give words of 60, 60 and 10, of which the first two get no
    // TrailingSpace.
    Text = reader.ReadToWhitespaceOrChar('<', LongestWord);
    // Done after the word is cut, so that &lt; opens no tag and &nbsp; ends no word.
    if (Text.find('&') != Text.npos)
        for (const auto& [htmlName, symbol] : Symbols)
            Text = Veskaran::Common::Replace(std::move(Text), htmlName, symbol);
    return !Text.empty();
}

void HtmlChunkCollection::Read(Reader& reader) {
    Items.clear();
    HtmlChunkWord* lastWord = nullptr;
    while (!reader.IsAtEnd()) {
        reader.SkipWhitespace();
        if (reader.IsOnChar('<')) {
            Pooled<HtmlChunkTag> tag = OP<HtmlChunkTag>::Acquire();
            if (tag->ReadTag(reader)) Add(std::move(tag));
        } else {
            Pooled<HtmlChunkWord> word = OP<HtmlChunkWord>::Acquire();
            if (!word->ReadWord(reader)) break;
            lastWord = word.get();
            Add(std::move(word));
        }
        if (lastWord && reader.IsOnWhitespace()) lastWord->TrailingSpace = true;
    }
}

}  // namespace Hypertype::Core
