// Turns tags and words into chunks, under a stack of styles.

#include <utility>

#include "common/text/LetterCase.h"
#include "reader/hypertype/DeviceChunkCollection.h"
#include "reader/hypertype/HtEngine.h"
#include "reader/hypertype/HtStyle.h"
#include "reader/hypertype/HtmlChunk.h"

namespace Hypertype::Core {
namespace {

// A missing attribute gives the fallback silently; a value that names no alignment gives it too,
// but with a warning in the log.
template <class Align>
Align AlignmentOf(const HtmlChunkTag& tag, std::string_view attr, Align fallback) {
    const std::string* value = tag.GetAttr(attr);
    if (!value) return fallback;
    if (const std::optional<Align> align = Veskaran::ParseIgnoringCase<Align>(*value)) return *align;
    HtEngine::Log(HtLogLevel::Warning, "Invalid attribute {0}: '{1}'", attr, *value);
    return fallback;
}

// Changes the style it is given, so both callers pass a duplicate. Bold, italic and the link
// colour are set before the device is asked, which lets it see them in the fallback. The tag's own
// attributes come last and so win over the device's style; they are written into whatever object
// GetStyle returned.
StylePtr UpdateToTagStyle(StylePtr style, const HtmlChunkTag& tag) {
    if (tag.Tag == "b") style->SetBold(true);
    if (tag.Tag == "i") style->SetItalic(true);
    if (tag.Tag == "a") style->Color = HtEngine::DefaultLinkColor;
    style = HtEngine::Device().GetStyle(tag.Tag, std::move(style));
    style->AlignHorizontal = AlignmentOf(tag, "align", style->AlignHorizontal);
    style->AlignVertical = AlignmentOf(tag, "valign", style->AlignVertical);
    for (const auto& [attr, value] : tag.Attrs) style->AttributeOverride(attr, value);
    return style;
}

class MarkupParser {
public:
    // The base path keeps its last slash: "books/a/page.html" gives "books/a/". Without a slash,
    // rfind's npos plus 1 wraps to 0 and the base path is empty.
    MarkupParser(DeviceChunkCollection& document, std::span<const Pooled<HtmlChunk>> chunks,
                 std::string_view path)
        : _document(document), _rest(chunks), _basePath(path.substr(0, path.rfind('/') + 1)) {
        _style = HtEngine::Device().GetDefaultStyle();
        if (!_style) _style = std::make_shared<HtStyle>();
        _font = HtEngine::Device().LoadFont(*_style);
    }

    // Words are passed over while there is no font, which can last only until the first tag that
    // isn't single, as UpdateStyle puts a substitute in place.
    void Run() {
        while (const HtmlChunk* chunk = Next()) {
            if (const auto* tag = dynamic_cast<const HtmlChunkTag*>(chunk))
                Follow(*tag);
            else if (_font)
                AddWord(static_cast<const HtmlChunkWord&>(*chunk));
        }
    }

private:
    // The one cursor over the input, shared by Run and SkipToEndOf: what one of them takes, the
    // other doesn't see. Gives null at the end.
    const HtmlChunk* Next() {
        if (_rest.empty()) return nullptr;
        return std::exchange(_rest, _rest.subspan(1)).front().get();
    }

    // Ties the new chunk to the font and link in force now. Links keeps a plain pointer to the
    // chunk, which the document owns.
    template <class T>
    T& Add(StylePtr style) {
        T& chunk = _document.NewChunk<T>();
        chunk.Style = std::move(style);
        chunk.Font = _font;
        if (_link) _document.Links.emplace_back(&chunk, _link);
        return chunk;
    }

    // Words between two tags share one style object. When the decoration differs from that of the
    // word before, that earlier word is marked as the end of its run.
    void AddWord(const HtmlChunkWord& word) {
        auto& text = Add<DeviceChunkDrawText>(_style);
        text.Text = word.Text;
        text.HasTrailingSpace = word.TrailingSpace;
        text.Color = _style->Color;
        text.Deco = _deco;
        if (_lastText && _lastText->Deco != _deco) _lastText->DecoStop = true;
        _lastText = &text;
    }

    // An image's size is always the picture's own, which the layout measures.
    void AddImage(const HtmlChunkTag& tag) {
        // Without a src, the device is asked for the base path alone. The style is a duplicate, so
        // the picture's attributes don't reach the text around it.
        const std::string* src = tag.GetAttr("src");
        Add<DeviceChunkDrawImage>(UpdateToTagStyle(_style->Duplicate(), tag)).Image =
            HtEngine::Device().LoadImage(_basePath + (src ? *src : ""));
    }

    // The style changes first, so that what the tag adds already has it. Single tags leave the
    // style stack alone, as no closing tag would take their entry off again. The breaks for "p",
    // "li" and the headings come at the opening tag and at the closing one.
    void Follow(const HtmlChunkTag& tag) {
        const std::string& name = tag.Tag;
        if (!tag.IsSingle) UpdateStyle(tag);
        if (name == "br" || name == "p" || name == "li" || name == "h1" || name == "h2" || name == "h3")
            _document.AppendParagraphBreak();
        if (name == "img" && !tag.IsClosing) AddImage(tag);
        if (tag.IsSingle) return;

        if (name == "div") _document.AppendParagraphBreak();
        if (name == "u") Decorate(DrawTextDeco::Underline, tag);
        if (name == "s" || name == "strike") Decorate(DrawTextDeco::Strike, tag);
        // An "a" without href ends the link in force, just as a closing tag does.
        if (name == "a") SetLink(tag.IsClosing ? nullptr : tag.GetAttr("href"));
        if (name == "head" && !tag.IsClosing) SkipToEndOf(tag);
    }

    void SetLink(const std::string* target) {
        _link = target ? std::make_shared<const std::string>(*target) : nullptr;
    }

    // The decorations are flags, not a stack. Underline and Strike together are 3, and closing
    // Underline leaves 2; but of two nested "u" tags, the first to close ends the underline for
    // both.
    void Decorate(DrawTextDeco deco, const HtmlChunkTag& tag) {
        _deco = tag.IsClosing ? _deco & ~deco : _deco | deco;
    }

    // A closing tag closes whatever was opened last.
    void UpdateStyle(const HtmlChunkTag& tag) {
        if (!tag.IsClosing) {
            _styleStack.push_back(_style);
            // Works on a duplicate because words already added, and the stack, still hold the
            // former style.
            _style = UpdateToTagStyle(_style->Duplicate(), tag);
        } else if (!_styleStack.empty()) {
            // A closing tag with nothing left on the stack leaves the style as it is.
            _style = std::move(_styleStack.back());
            _styleStack.pop_back();
        }
        _font = HtEngine::Device().LoadFont(*_style);
        if (!_font)
            _font =
                std::make_shared<HtFont>(HtEngine::DefaultFontFace, HtEngine::DefaultFontSize, false, false);
    }

    // Counts nested tags of the same name: one more opening makes the depth 1, its closing 0, and
    // the closing that belongs to the outer tag -1, which ends the skipping. If that one is
    // absent, the rest of the input is consumed.
    void SkipToEndOf(const HtmlChunkTag& opening) {
        int depth = 0;
        while (const HtmlChunk* chunk = Next()) {
            const auto* tag = dynamic_cast<const HtmlChunkTag*>(chunk);
            if (!tag || tag->IsSingle || !Veskaran::Common::EqualsIgnoreCase(tag->Tag, opening.Tag)) continue;
            if ((depth += tag->IsClosing ? -1 : 1) < 0) return;
        }
    }

    DeviceChunkCollection& _document;
    std::span<const Pooled<HtmlChunk>> _rest;
    std::string _basePath;
    StylePtr _style;
    std::vector<StylePtr> _styleStack;
    FontPtr _font;
    DrawTextDeco _deco = DrawTextDeco::None;
    DeviceChunkCollection::Target _link;
    // The last word added, owned by the document; pictures in between don't change it.
    DeviceChunkDrawText* _lastText = nullptr;
};

}  // namespace

// Clears first, since NewChunk numbers chunks by how many there are, and the indexes have to start
// from 0. Only chunks and links are made here; lines need LayoutContent afterwards.
void DeviceChunkCollection::Parse(std::span<const Pooled<HtmlChunk>> chunks, std::string_view path) {
    Clear();
    MarkupParser(*this, chunks, path).Run();
}

}  // namespace Hypertype::Core
