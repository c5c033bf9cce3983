/*
 * Lays out a text on demand and turns the result into quads. Layout is the centre: size, line
 * count, hit tests and drawing all read the one cached arrangement, which OnChanged marks as stale
 * and the next call rebuilds. FromLayout and ToLayout convert between the layout's space, where y
 * runs down, and the object's, where it runs up.
 */
#include "stage/ui/UIText.h"

#include <algorithm>
#include <climits>

#include "stage/ui/text/TextQuads.h"

namespace Vantle {
namespace {

constexpr float SmallestFontSize = 8;

}  // namespace

SAVED_MEMBERS_OF(UIText, UIWidget, _text, _font, _fontSize, _style, _spacing, _alignment, _overflow,
                 _maxLines, _maxWidth, _hasMarkup, _linkColor, _outline, _outlineColor, _shadow)

void UIText::SetText(std::string_view text) {
    if (_text != text) Change(_text, std::string(text));
}

void UIText::CheckFields(FieldCheck& check) const {
    if (!Font::Exists(_font)) check.Report("there is no font \"{0}\"", _font);
}

std::string UIText::PlainText() const { return _hasMarkup ? Markup::Strip(_text) : _text; }

TextLayout UIText::NewLayout(std::string_view text, bool hasMarkup) const {
    // FontName is virtual, so a derived class can draw with another font than _font.
    return {text, Font::Named(FontName()), _style, hasMarkup};
}

TextLayout::Format UIText::WantedFormat() const {
    // The pivot's x of 0, .5 or 1 becomes a step of 0, 1 or 2 from Left, so TextAlignment must
    // keep left, centre and right in that sequence.
    const TextAlignment ofPivot = TextAlignment(int(TextAlignment::Left) + int(PivotOffset(Pivot()).x * 2));
    return {_fontSize,
            GivenSize().x > 0 ? GivenSize().x : _maxWidth,
            _spacing.x,
            _spacing.y,
            _alignment == TextAlignment::Automatic ? ofPivot : _alignment,
            _inset};
}

int UIText::LinesAllowed(const TextLayout& layout) const {
    // A height of 0 sets no limit; with both a height and _maxLines the stricter one holds.
    const int byHeight = GivenSize().y > 0 ? layout.LinesThatFit(GivenSize().y) : INT_MAX;
    return _maxLines > 0 ? std::min(_maxLines, byHeight) : byHeight;
}

const TextLayout& UIText::Layout() const {
    // The flag is set before the work is done. The code below must therefore use GivenSize and not
    // Size, which could come back here and read an unfinished layout.
    if (std::exchange(_isLaidOut, true)) return _layout;
    _layout = NewLayout(_text, _hasMarkup);
    TextLayout::Format format = WantedFormat();
    _layout.Arrange(format);

    // A width alone does not shrink the text, since it can wrap onto more lines.
    const bool shrinks = _overflow == TextOverflow::ShrinkContent && (GivenSize().y > 0 || _maxLines > 0);
    const auto fits = [&] {
        return int(_layout.Lines().size()) <= LinesAllowed(_layout) && !_layout.SplitsWords();
    };
    // LinesAllowed is asked again in each round, because smaller letters let more lines into the
    // same height. A split word also counts as not fitting.
    while (shrinks && !fits() && format.Size > SmallestFontSize) {
        format.Size -= 1;
        _layout.Arrange(format);
    }
    // This cuts clamped texts, and those still too long at the smallest size.
    _layout.Shorten(LinesAllowed(_layout));
    return _layout;
}

Vector2 UIText::Size() const {
    const Vector2 given = GivenSize();
    return {given.x > 0 ? given.x : PrintedSize().x, given.y > 0 ? given.y : PrintedSize().y};
}

Vector2 UIText::Measure(std::string_view text) const {
    TextLayout layout = NewLayout(text, _hasMarkup);
    // The width of 0 keeps the text from wrapping.
    layout.Arrange({_fontSize, 0, _spacing.x, _spacing.y});
    return layout.Size();
}

int UIText::CalculateCharacterCountToFit(std::string_view text) const {
    // The format has the full font size, even if the widget's own text has been shrunk.
    TextLayout layout = NewLayout(text, false);
    TextLayout::Format format = WantedFormat();
    format.Alignment = TextAlignment::Left;  // fills each line
    layout.Arrange(format);
    return layout.IndexAfterLines(LinesAllowed(layout));
}

Vector2 UIText::FromLayout(Vector2 point) const {
    const TextLayout& layout = Layout();
    const UIGeometry::Span place = Place();
    // Below MaxWidth the widget is narrower than the width that the lines are aligned in.
    const float indent =
        GivenSize().x > 0 ? 0 : std::ranges::min(layout.Lines(), {}, &TextLayout::Line::Left).Left;
    // The pivot shares out the spare height: with 60 units to spare, a text starts 0 below the top
    // for a top pivot, 30 for a middle one and 60 for a bottom one.
    const float spareHeight = place.Size().y - layout.Size().y;
    return {place.Min.x - indent + point.x,
            place.Max.y - spareHeight * (1 - PivotOffset(Pivot()).y) - point.y};
}

Vector2 UIText::ToLayout(const Vector3& worldPoint) const {
    const Vector2 local = Transform().LocalToWorld().Inverse().TransformPoint(worldPoint).XY();
    // FromLayout only shifts and turns y over, so taking away its origin and turning y back undoes
    // it.
    return (local - FromLayout({})).Scaled({1, -1});
}

int UIText::CharacterIndexAt(const Vector3& worldPoint) const {
    return Layout().IndexAt(ToLayout(worldPoint));
}

void UIText::Fill(UIGeometry& geometry, float pixelsPerUnit) {
    const TextLayout& layout = Layout();
    const Vector2 corner = FromLayout({});
    // The shadow is added before the outline and the letters last, so that each lies over the one
    // before. The shadow is as wide as the outline, and is added even when that is 0.
    if (_shadow != Vector2::Zero)
        TextQuads{corner + _shadow, pixelsPerUnit, _outlineColor}.AddBacking(layout, _outline, geometry);
    if (_outline > 0) TextQuads{corner, pixelsPerUnit, _outlineColor}.AddBacking(layout, _outline, geometry);
    TextQuads quads{corner, pixelsPerUnit, Tint()};
    if (_linkColor.a > 0) quads.LinkColor = _linkColor;
    quads.AddText(layout, geometry);
}

}  // namespace Vantle
