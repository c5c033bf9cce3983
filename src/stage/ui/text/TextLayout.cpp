/*
 * Turns a text into letters with sizeless advances, then breaks and places them for a format. The
 * constructor parses the markup, sets typographic marks and shapes runs of one face; that work is
 * kept while Arrange is repeated. For each paragraph, Arrange settles hyphenation, number keeping
 * and the break width by trial runs of BreakLine, then breaks the real lines and lets Place
 * position their letters. The trials take their settings from _breakWidth, _hyphenates and
 * _keepsNumbers, so the order of these steps matters. Shorten and the queries by point or index
 * work on the lines of the last Arrange.
 */
#include "stage/ui/text/TextLayout.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "stage/ui/text/FontFace.h"

namespace Vantle {
namespace {

constexpr float Tolerance = 0.01f;  // a text fits into its own measured size
constexpr char32_t Ellipsis = U'…';

bool IsBlank(char32_t code) { return code == ' ' || code == '\n' || code == '\t'; }

// Scripts without spaces, whose lines may break between any two characters.
bool IsIdeograph(char32_t code) { return code >= 0x3040 && code < 0xA000; }

// Keyboards have one straight mark for each pair of quotation marks, and a hyphen for a minus.
char32_t Typeset(char32_t before, char32_t code, char32_t after) {
    // The same test serves the minus: in "-5" the hyphen becomes one, in "3-5" the digit before it
    // prevents that.
    const bool opens = before == 0 || IsBlank(before) || before == '(' || before == '\'' || before == '"';
    if (code == '-') return opens && after >= '0' && after <= '9' ? U'−' : code;
    if (code == '\'') return opens ? U'‘' : U'’';
    if (code == '"') return opens ? U'“' : U'”';
    return code;
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const Font& font, FontStyle style, bool hasMarkup)
    : _font(&font),
      _textLength(int(text.size())),
      _lineHeight(font.LineHeight),
      _capitalHeight(font.CapitalHeight()) {
    Markup markup = hasMarkup ? Markup::Parse(text) : Markup::Plain(text);
    _icons = std::move(markup.Icons);
    _letters.reserve(markup.Characters.size());

    char32_t before = 0;
    for (size_t i = 0; i < markup.Characters.size(); ++i) {
        const char32_t after = i + 1 < markup.Characters.size() ? markup.Characters[i + 1].Code : 0;
        char32_t& code = markup.Characters[i].Code;
        // Keeps the mark as typed for the next round, because Typeset compares its neighbour with
        // the straight quotes, not with the curved ones.
        before = std::exchange(code, Typeset(before, code, after));
    }

    int runStart = 0;
    const FontFace* runFace = nullptr;
    for (const Markup::Character& character : markup.Characters) {
        const Markup::Look& look = character.Look;
        const FontStyle own = FontStyle(int(style) | int(look.IsBold) | int(look.IsItalic) << 1);
        const bool isIcon = character.Icon >= 0;
        const FontFace* face = isIcon || character.Code < ' ' ? nullptr : font.FaceFor(character.Code, own);
        // A soft hyphen is shaped in a run of its own, so that its neighbours are shaped the same
        // whether it is shown or hidden.
        const bool isAtSoftHyphen = character.Code == Markup::SoftHyphen ||
                                    (!_letters.empty() && _letters.back().Code == Markup::SoftHyphen);
        if (face != runFace || isAtSoftHyphen) {
            Shape(runStart, int(_letters.size()), runFace);
            runStart = int(_letters.size());
            runFace = face;
        }
        _letters.push_back({character, isIcon ? IconSize : character.Code == '\t' ? 1.f : 0.f});
    }
    Shape(runStart, int(_letters.size()), runFace);
}

void TextLayout::Shape(int first, int end, const FontFace* face) {
    if (!face) return;
    std::u32string codes;
    for (int i = first; i < end; ++i)
        codes += _letters[i].Code == Markup::SoftHyphen ? U'-' : _letters[i].Code;
    std::vector<FontFace::Glyph> shaped;
    face->Shape(codes, shaped);
    // With capitals of 0.7 em in the font and 0.5 em in this face, the scale is 1.4 and an advance
    // of 0.6 em becomes 0.84.
    const float scale =
        _capitalHeight > 0 && face->CapitalHeight() > 0 ? _capitalHeight / face->CapitalHeight() : 1;
    for (const FontFace::Glyph& glyph : shaped) {
        Letter& letter = _letters[first + glyph.Character];
        // A letter may get several glyphs. They must come one after another, since just the first
        // and the count are kept; each is offset by the advance gathered before it.
        if (letter.GlyphCount++ == 0) letter.FirstGlyph = int(_glyphs.size());
        _glyphs.push_back({face, glyph.Id, scale, glyph.Offset * scale + Vector2{letter.Advance, 0}});
        letter.Advance += glyph.Advance * scale;
    }
}

void TextLayout::Arrange(const Format& format) {
    _format = format;
    _splitsWords = false;
    _lines.clear();
    const int count = int(_letters.size());
    // Both searches are left out beside an inset: a trial adds nothing to _lines, so all its lines
    // would get the indent of the next real one.
    const bool evensLines = format.Alignment == TextAlignment::Center && format.Inset.y == 0;
    const bool keepsCompany = format.Alignment == TextAlignment::Left && format.Inset.y == 0;
    // Starts as true, so an empty text gets one empty line, as does the end of a text after a
    // final break.
    for (bool goesOn = true, hasBreak = true; goesOn;) {
        const int first = _lines.empty() ? 0 : _lines.back().End;
        // The order counts: the first call clears both flags, the second counts with _hyphenates
        // settled, and the width is sought with both.
        if (hasBreak) _hyphenates = MustHyphenate(first);
        if (hasBreak) _keepsNumbers = MayKeepNumbers(first);
        if (hasBreak)
            _breakWidth = evensLines     ? EvenWidth(first)
                          : keepsCompany ? CompanionableWidth(first)
                                         : format.Width;
        Line line = BreakLine(first);
        hasBreak = line.End > line.First && _letters[line.End - 1].Code == '\n';
        Place(line, hasBreak || line.End == count);
        _lines.push_back(line);
        goesOn = hasBreak || line.End < count;
    }
    if (_format.Width > 0) return;
    // Without a width, the lines are aligned within the longest.
    const float leftmost = std::ranges::min(_lines, {}, &Line::Left).Left;
    for (Line& line : _lines) line.Left -= leftmost;
    for (Letter& letter : _letters) letter.Left -= leftmost;
}

// Whether a word is too long for a line of its own.
bool TextLayout::MustHyphenate(int first) {
    // Tried with soft hyphens off; when some word then has to be split, the whole paragraph may
    // break at them.
    _hyphenates = _keepsNumbers = false;
    return CountLines(first, _format.Width) == INT_MAX;
}

// A number stays with what it counts, as in "2 Gold", unless that takes more lines.
bool TextLayout::MayKeepNumbers(int first) {
    _keepsNumbers = false;
    const int lineCount = CountLines(first, _format.Width);
    _keepsNumbers = true;
    return lineCount > 1 && lineCount < INT_MAX && CountLines(first, _format.Width) <= lineCount;
}

// The least that doesn't take more lines: a centred text doesn't end in one lonely word.
float TextLayout::EvenWidth(int first) {
    float width = _format.Width;
    const int lineCount = CountLines(first, width);
    if (lineCount == 1 || lineCount == INT_MAX) return width;
    // Halves the gap while width keeps the line count and tooNarrow is the lower bound: from 300
    // it tries 225 first and ends within one unit after eight steps.
    for (float tooNarrow = width / 2; width - tooNarrow > 1;) {
        const float middle = (tooNarrow + width) / 2;
        (CountLines(first, middle) > lineCount ? tooNarrow : width) = middle;
    }
    return width;
}

// The most at which the last line isn't a short word alone, if that takes no more lines.
float TextLayout::CompanionableWidth(int first) {
    constexpr int Steps = 10;
    constexpr float Narrowest = 0.7f;
    const int lineCount = CountLines(first, _format.Width);
    if (lineCount == 1 || lineCount == INT_MAX) return _format.Width;
    // Goes down by 3% a step, from 200 to 194 and at last 140, so the first width that works is
    // the widest of those tried.
    for (int step = 0; step <= Steps; ++step) {
        const float width = _format.Width * std::lerp(1.f, Narrowest, float(step) / Steps);
        if (CountLines(first, width) > lineCount) break;
        if (!EndsInLonelyWord(first, width)) return width;
    }
    return _format.Width;
}

bool TextLayout::EndsInLonelyWord(int first, float width) {
    // CountLines has just found that this width splits no word, so BreakLine can't set
    // _splitsWords here, which isn't restored.
    _breakWidth = width;
    Line last = BreakLine(first);
    while (last.End < int(_letters.size()) && _letters[last.End - 1].Code != '\n') last = BreakLine(last.End);
    float wordWidth = 0;
    for (const Letter& letter : VisibleLetters(last)) {
        if (IsBlank(letter.Code)) return false;
        wordWidth += WidthOf(letter);
    }
    return wordWidth < _format.Width / 2;
}

// A width that splits words counts as one that takes too many.
int TextLayout::CountLines(int first, float width) {
    _breakWidth = width;
    const bool hadSplitWords = std::exchange(_splitsWords, false);
    int count = 0;
    // The first line is let through unchecked: the letter before it may be the break that ended
    // the paragraph above, which would stop the count at once.
    for (int end = first; count == 0 || (end < int(_letters.size()) && _letters[end - 1].Code != '\n');
         ++count)
        end = BreakLine(end).End;
    return std::exchange(_splitsWords, hadSplitWords) ? INT_MAX : count;
}

TextLayout::Line TextLayout::BreakLine(int first) {
    const float indent = LineHeight() * float(_lines.size()) < _format.Inset.y ? _format.Inset.x : 0;
    int end = first, lastBreak = first;
    for (float width = 0; end < int(_letters.size());) {
        const Letter& letter = _letters[end];
        if (end > first && MayBreakBefore(end)) {
            const Letter& before = _letters[end - 1];
            const bool isHyphenated = before.Code == Markup::SoftHyphen;
            // A hidden soft hyphen adds nothing to the width, so breaking there needs room for the
            // hyphen that would then show.
            if (!isHyphenated || indent + width + WidthOf(before, true) <= _breakWidth + Tolerance)
                lastBreak = end;
        }
        width += WidthOf(letter);
        const bool isOver = _format.Width > 0 && indent + width > _breakWidth + Tolerance;
        // Blanks may hang over the edge, and the first letter is taken even when it doesn't fit,
        // so that each line moves forward.
        if (isOver && end > first && !IsBlank(letter.Code)) {
            _splitsWords |= lastBreak == first;
            if (lastBreak > first) end = lastBreak;
            break;
        }
        ++end;
        if (letter.Code == '\n') break;
    }
    int visibleEnd = end;
    while (visibleEnd > first && IsBlank(_letters[visibleEnd - 1].Code)) --visibleEnd;
    return {first, end, visibleEnd, indent};
}

// A lone letter keeps its hyphen's other side, as in "e-mail".
bool TextLayout::MayBreakBefore(int letter) const {
    const char32_t before = _letters[letter - 1].Code, code = _letters[letter].Code;
    if (IsBlank(code) || (_keepsNumbers && FollowsNumber(letter))) return false;
    const bool isAfterHyphen = before == '-' && letter > 2 && !IsBlank(_letters[letter - 2].Code) &&
                               !IsBlank(_letters[letter - 3].Code);
    const bool isAfterSoftHyphen = before == Markup::SoftHyphen && _hyphenates;
    return IsBlank(before) || isAfterHyphen || isAfterSoftHyphen || IsIdeograph(code);
}

// Whether a word follows a number that stands alone.
bool TextLayout::FollowsNumber(int letter) const {
    const auto isDigit = [this](int i) {
        return i >= 0 && _letters[i].Code >= '0' && _letters[i].Code <= '9';
    };
    int before = letter - 2;
    if (_letters[letter - 1].Code != ' ' || !isDigit(before) || isDigit(letter)) return false;
    while (isDigit(before)) --before;
    if (before >= 0 && (_letters[before].Code == U'−' || _letters[before].Code == '+')) --before;
    // In "+2 Gold" the sign is passed over and the number stands alone; in "A2 Gold" the A rules
    // it out.
    return before < 0 || IsBlank(_letters[before].Code);
}

float TextLayout::WidthOf(const Letter& letter, bool endsLine) const {
    const bool isShown = letter.Code != Markup::SoftHyphen || endsLine;
    // Letters without an advance, such as line breaks, get no letter spacing either. At size 18,
    // 0.5 em with a spacing of 1 gives 10.
    return isShown && letter.Advance > 0 ? letter.Advance * _format.Size + _format.LetterSpacing : 0;
}

void TextLayout::Place(Line& line, bool endsParagraph) {
    int spaces = 0;
    line.Width = 0;
    for (const Letter& letter : VisibleLetters(line)) {
        line.Width += WidthOf(letter, &letter == &_letters[line.VisibleEnd - 1]);
        spaces += letter.Code == ' ';
    }
    const float room = _format.Width - line.Indent - line.Width;
    const TextAlignment alignment = _format.Alignment;
    // With 200 to fill, a line of 150 with 5 spaces has 50 to spare, 10 for each space.
    const bool stretches = alignment == TextAlignment::Justified && !endsParagraph && spaces > 0;
    if (stretches) line.Width += room;
    const float part = alignment == TextAlignment::Center ? 0.5f : alignment == TextAlignment::Right ? 1 : 0;
    line.Left = line.Indent + room * part;

    float left = line.Left;
    // Trailing blanks get places too, as the caret queries walk over them.
    for (int i = line.First; i < line.End; ++i) {
        Letter& letter = _letters[i];
        letter.Left = left;
        letter.Width = WidthOf(letter, i == line.VisibleEnd - 1) +
                       (stretches && letter.Code == ' ' ? room / float(spaces) : 0);
        left += letter.Width;
    }
}

void TextLayout::Shorten(int lineCount) {
    lineCount = std::max(lineCount, 1);
    if (int(_lines.size()) <= lineCount) return;
    _lines.resize(lineCount);
    Line& last = _lines.back();
    // Leaves one em for the ellipsis: 182 of 200 at size 18.
    const float room = _format.Width > 0 ? _format.Width - _format.Size : last.Width;
    const auto isTooLong = [&] {
        const Letter& letter = _letters[last.VisibleEnd - 1];
        return IsBlank(letter.Code) || letter.Code == Markup::SoftHyphen ||
               letter.Left + letter.Width - last.Left > room + Tolerance;
    };
    while (last.VisibleEnd > last.First && isTooLong()) --last.VisibleEnd;

    const int place = last.VisibleEnd;
    // There is a letter here to replace, from this line or a dropped one. The rest is gone for
    // good, so a later Arrange starts from the shortened text.
    _letters.resize(place + 1);
    // A fresh letter, because Shape adds to its advance and glyph count; the index stays that of
    // the letter it replaces.
    _letters[place] = {{Ellipsis, _letters[place].Index, _letters[place].Look}};
    Shape(place, place + 1, _font->FaceFor(Ellipsis, FontStyle::Normal));
    last.End = last.VisibleEnd = place + 1;
    Place(last, true);
}

std::span<const TextLayout::Letter> TextLayout::VisibleLetters(const Line& line) const {
    return std::span(_letters).subspan(line.First, line.VisibleEnd - line.First);
}

std::span<const TextLayout::Glyph> TextLayout::GlyphsOf(const Letter& letter) const {
    const bool isHidden = letter.Code == Markup::SoftHyphen && letter.Width == 0;
    return std::span(_glyphs).subspan(letter.FirstGlyph, isHidden ? 0 : letter.GlyphCount);
}

Vector2 TextLayout::Size() const {
    float width = 0;
    for (const Line& line : _lines) width = std::max(width, line.Indent + line.Width);
    return {width, LineHeight() * float(_lines.size())};
}

int TextLayout::LinesThatFit(float height) const {
    return int((height + Tolerance) / std::max(LineHeight(), 1.f));
}

int TextLayout::IndexOf(int letter) const {
    return letter < int(_letters.size()) ? _letters[letter].Index : _textLength;
}

int TextLayout::IndexAfterLines(int lineCount) const {
    if (lineCount <= 0) return 0;
    return lineCount < int(_lines.size()) ? IndexOf(_lines[lineCount].First) : _textLength;
}

int TextLayout::IndexAt(Vector2 point) const {
    // Without lines the height is 0, so the search below doesn't run on an empty list.
    if (point.y < 0 || point.y >= Size().y) return -1;
    const size_t line = std::min(size_t(point.y / LineHeight()), _lines.size() - 1);
    for (const Letter& letter : VisibleLetters(_lines[line]))
        if (point.x >= letter.Left && point.x < letter.Left + letter.Width) return letter.Index;
    return -1;
}

int TextLayout::CaretAt(Vector2 point) const {
    if (_lines.empty()) return 0;
    const int last = int(_lines.size()) - 1;
    const int row = int(std::clamp(point.y / LineHeight(), 0.f, float(last)));
    const Line& line = _lines[row];
    // The gap after a line's last letter belongs to the next line.
    const int end = row < last ? line.End - 1 : line.End;
    for (int i = line.First; i < end; ++i)
        if (point.x < _letters[i].Left + _letters[i].Width / 2) return IndexOf(i);
    return IndexOf(end);
}

Vector2 TextLayout::CaretPosition(int index) const {
    Vector2 position;
    for (size_t row = 0; row < _lines.size(); ++row) {
        const Line& line = _lines[row];
        position = {line.Left, LineHeight() * float(row)};
        for (int i = line.First; i < line.End; ++i) {
            // An index within a tag gives the place of the next letter; one past the end gives the
            // end of the last line.
            if (_letters[i].Index >= index) return position;
            position.x += _letters[i].Width;
        }
    }
    return position;
}

}  // namespace Vantle
