#pragma once

#include "stage/ui/UIWidget.h"
#include "stage/ui/text/TextLayout.h"

namespace Vantle {

// What becomes of a text that is too long for its size or its lines: smaller letters, or an ellipsis.
ENUM(TextOverflow, int, ShrinkContent, ClampContent)

// A text with markup (see Markup). With a width it wraps, and with a height too it is made to fit; a side
// that is 0 follows the text. Unless an alignment is set, the text keeps to the widget's pivot.
class UIText : public UIWidget {
public:
    const std::string& Text() const { return _text; }
    virtual void SetText(std::string_view text);
    // The text as it is read, without tags.
    std::string PlainText() const;

    // The name of the font that it is drawn with.
    virtual std::string_view FontName() const { return _font; }
    void SetFont(std::string_view name) { Change(_font, std::string(name)); }
    float FontSize() const { return _fontSize; }
    void SetFontSize(float size) { Change(_fontSize, size); }
    FontStyle Style() const { return _style; }
    void SetStyle(FontStyle style) { Change(_style, style); }
    // Added between letters and between lines.
    Vector2 Spacing() const { return _spacing; }
    void SetSpacing(Vector2 spacing) { Change(_spacing, spacing); }
    // Of the upper left corner, which is left free for a drop capital.
    void SetInset(Vector2 inset) { Change(_inset, inset); }
    void SetAlignment(TextAlignment alignment) { Change(_alignment, alignment); }
    void SetOverflow(TextOverflow overflow) { Change(_overflow, overflow); }
    // 0 for any number.
    void SetMaxLines(int count) { Change(_maxLines, count); }
    // Sets the width at which a text without a width of its own wraps; 0 for none.
    void SetMaxWidth(float width) { Change(_maxWidth, width); }
    // Turn it off for what players have written.
    void SetMarkup(bool hasMarkup) { Change(_hasMarkup, hasMarkup); }

    Vector2 Size() const override;
    // Of the text alone.
    Vector2 PrintedSize() const { return Layout().Size(); }
    int LineCount() const { return int(Layout().Lines().size()); }
    // The size that another text would have on one line.
    Vector2 Measure(std::string_view text) const;
    // How many bytes of a text, its brackets taken literally, would fit without shrinking.
    int CalculateCharacterCountToFit(std::string_view text) const;

    // The index in Text() of the character that covers a point, or -1.
    int CharacterIndexAt(const Vector3& worldPoint) const;
    // The link at the character or the point, as Markup::LinkAt gives it.
    std::string_view UrlAtIndex(int index) const { return Markup::LinkAt(_text, index); }
    std::string_view UrlAt(const Vector3& worldPoint) const {
        return UrlAtIndex(CharacterIndexAt(worldPoint));
    }

    const TextLayout& Layout() const;
    // Between the layout's space and the object's.
    Vector2 FromLayout(Vector2 point) const;
    Vector2 ToLayout(const Vector3& worldPoint) const;

    bool SnapsToPixels() const override { return true; }
    void CheckFields(FieldCheck& check) const;

protected:
    void Fill(UIGeometry& geometry, float pixelsPerUnit) override;
    void OnChanged() override { _isLaidOut = false; }

private:
    TextLayout NewLayout(std::string_view text, bool hasMarkup) const;
    TextLayout::Format WantedFormat() const;
    int LinesAllowed(const TextLayout& layout) const;

    std::string _text;
    std::string _font = "Text";
    float _fontSize = 18;
    FontStyle _style = FontStyle::Normal;
    Vector2 _spacing;
    Vector2 _inset;
    TextAlignment _alignment = TextAlignment::Automatic;
    TextOverflow _overflow = TextOverflow::ShrinkContent;
    int _maxLines = 0;
    float _maxWidth = 0;
    bool _hasMarkup = true;
    Vantle::Color _linkColor = Vantle::Color::Clear;  // clear for the text's own
    float _outline = 0;
    Vantle::Color _outlineColor;  // of the shadow too
    Vector2 _shadow;

    mutable TextLayout _layout;
    mutable bool _isLaidOut = false;

    SAVED_RECORD(UIText)
};

}  // namespace Vantle
