#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "stage/ui/text/Font.h"
#include "stage/ui/text/Markup.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

ENUM(TextAlignment, int, Automatic, Left, Center, Right, Justified)

// A text broken into lines and measured, without any drawing. Places are in units from the top left corner
// of the text, y downwards; indexes count bytes of the text, tags included.
class TextLayout {
public:
    struct Format {
        float Size = 18;
        float Width = 0;  // at which lines break; 0 for nowhere
        float LetterSpacing = 0;
        float LineSpacing = 0;  // added to the font's own
        TextAlignment Alignment = TextAlignment::Left;
        Vector2 Inset = {};  // of the upper left corner, which the lines flow around

        bool operator==(const Format&) const = default;
    };
    struct Letter : Markup::Character {
        float Advance = 0;  // in ems
        int FirstGlyph = 0, GlyphCount = 0;
        float Left = 0, Width = 0;
    };
    struct Glyph {
        const FontFace* Face;
        uint32_t Id;
        float Scale;     // makes the capitals of another family as high as the font's own
        Vector2 Offset;  // from its letter, in ems
    };
    struct Line {
        int First = 0, End = 0;  // its letters, with the spaces and the break that end it
        int VisibleEnd = 0;      // without them
        float Indent = 0, Left = 0, Width = 0;
    };
    static constexpr float IconSize = 1.05f;  // in ems

    TextLayout() = default;
    TextLayout(std::string_view text, const Font& font, FontStyle style = FontStyle::Normal,
               bool hasMarkup = true);

    // May be repeated with other formats, which costs far less than a new layout.
    void Arrange(const Format& format);
    // Drops the lines after so many, and ends the last with an ellipsis.
    void Shorten(int lineCount);

    const Format& CurrentFormat() const { return _format; }
    const std::vector<Line>& Lines() const { return _lines; }
    std::span<const Letter> VisibleLetters(const Line& line) const;
    std::span<const Glyph> GlyphsOf(const Letter& letter) const;
    const std::string& IconOf(const Letter& letter) const { return _icons[letter.Icon]; }

    Vector2 Size() const;
    float LineHeight() const { return _format.Size * _lineHeight + _format.LineSpacing; }
    float CapitalHeight() const { return _format.Size * _capitalHeight; }
    // Capitals stand in the middle of their line.
    float Baseline(int line) const { return LineHeight() * (float(line) + 0.5f) + CapitalHeight() / 2; }
    int LinesThatFit(float height) const;
    // Whether a word was too long for a line of its own.
    bool SplitsWords() const { return _splitsWords; }

    // The index at which the text goes on after so many lines.
    int IndexAfterLines(int lineCount) const;
    // The index of the character that covers the point; -1 for none.
    int IndexAt(Vector2 point) const;
    // The index of the gap between characters that is nearest to the point, and the top of that gap.
    int CaretAt(Vector2 point) const;
    Vector2 CaretPosition(int index) const;

private:
    void Shape(int first, int end, const FontFace* face);
    // Answers for the paragraph that begins with that letter.
    bool MustHyphenate(int first);
    bool MayKeepNumbers(int first);
    float EvenWidth(int first);
    float CompanionableWidth(int first);
    bool EndsInLonelyWord(int first, float width);
    int CountLines(int first, float width);
    Line BreakLine(int first);
    void Place(Line& line, bool endsParagraph);
    float WidthOf(const Letter& letter, bool endsLine = false) const;
    bool MayBreakBefore(int letter) const;
    bool FollowsNumber(int letter) const;
    int IndexOf(int letter) const;

    std::vector<Letter> _letters;
    std::vector<Glyph> _glyphs;
    std::vector<std::string> _icons;
    std::vector<Line> _lines;
    Format _format;
    float _breakWidth = 0;  // of the present paragraph
    bool _keepsNumbers = false, _hyphenates = false;
    const Font* _font = nullptr;
    int _textLength = 0;
    float _lineHeight = 1, _capitalHeight = 0;  // in ems
    bool _splitsWords = false;
};

}  // namespace Vantle
