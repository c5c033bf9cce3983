/*
 * Checks how text gets from markup to lines of glyphs: parsing of tags, line breaking, fitting
 * into a box, finding links under a point and fallback fonts. Most tests set text on a label and
 * compare the laid out lines as plain strings. Widths are measured with the label itself, so the
 * expectations don't depend on the measures of a font.
 */
#include <gtest/gtest.h>

#include "stage/ui/UIText.h"
#include "stage/ui/text/Font.h"
#include "stage/ui/text/FontFace.h"
#include "stage/ui/text/GlyphAtlas.h"

using namespace Vantle;

namespace {

class TextTest : public testing::Test {
protected:
    void TearDown() override { World::Clear(); }

    // Turns the layout back into strings. A soft hyphen has glyphs only where a line really breaks
    // at it, and only there does it appear, as '-'.
    std::vector<std::string> Lines() const {
        std::vector<std::string> lines;
        for (const TextLayout::Line& line : Label.Layout().Lines()) {
            lines.emplace_back();
            for (const auto& letter : Label.Layout().VisibleLetters(line)) {
                const bool isSoftHyphen = letter.Code == Markup::SoftHyphen;
                if (isSoftHyphen && Label.Layout().GlyphsOf(letter).empty()) continue;
                // Whatever isn't ASCII becomes '~'. So an expected "~1111" shows that the hyphen
                // before a number was replaced by another character, and "mmm m~" ends in the
                // ellipsis.
                lines.back() += isSoftHyphen ? '-' : letter.Code < 128 ? char(letter.Code) : '~';
            }
        }
        return lines;
    }

    // The world owns the label. Each test has a fixture of its own and so a new label, and
    // TearDown clears the world after it.
    UIText& Label = World::NewObject("Label").AddComponent<UIText>();
};

// Whichever of them is drawn first, and for whatever text.
TEST(GlyphAtlasTest, CapitalsOfNearlyOneSizeAreEquallyHigh) {
    const FontFace& face = *Font::Named("Text").FaceFor('H', FontStyle::Normal);
    std::vector<FontFace::Glyph> glyphs;
    face.Shape(U"HE", glyphs);
    // Steps of 0.125 are exact in binary, so the sum doesn't drift.
    for (float size = 12; size < 20; size += 0.125f) {
        const auto heightOf = [&](const FontFace::Glyph& glyph, float pixelsPerEm) {
            return GlyphAtlas::Glyph(face, glyph.Id, pixelsPerEm, 0).Pixels.Max.y;
        };
        // At 12, for example, H is drawn at 11.95 and E at 12.05 pixels per em, and both must end
        // at the same height.
        EXPECT_EQ(heightOf(glyphs[0], size - 0.05f), heightOf(glyphs[1], size + 0.05f)) << size;
    }
}

TEST(MarkupTest, TagsVanishAndOtherBracketsStay) {
    // Six or eight hexadecimal digits make a colour, five digits or other letters stay as text. Of
    // "[[b]]" only the inner tag goes. Broken UTF-8 passes through byte for byte.
    const std::pair<const char*, const char*> cases[] = {
        {"[b]a[/b][i]b[/i][u]c[/u][s]d[/s][c]e[/c]", "abcde"},
        {"[FF0000]rot[-] [00ff0080]grün[-][-]", "rot grün"},
        {"[url=\"card://A\"]Axe[/url] 2[icon=icons/gold]", "Axe 2"},
        {"[x] [12345] [GGGGGG] [] [[b]] [b", "[x] [12345] [GGGGGG] [] [] [b"},
        {"broken \xC3 \x80\x80 end\xF0", "broken \xC3 \x80\x80 end\xF0"},
    };
    for (const auto& [text, plain] : cases) EXPECT_EQ(Markup::Strip(text), plain);
}

TEST(MarkupTest, ColoursNest) {
    // Each [-] takes back one colour: b is the transparent blue, c is red again and d has none.
    // Bold isn't a colour, so it outlasts both.
    const Markup markup = Markup::Parse("[FF0000]a" + Markup::ColorTag({0, 0, 1, 0}) + "[b]b[-]c[-]d");
    ASSERT_EQ(markup.Characters.size(), 4u);
    EXPECT_EQ(markup.Characters[1].Look.Color, (Color{0, 0, 1, 0}));
    EXPECT_EQ(markup.Characters[2].Look.Color, (Color{1, 0, 0, 1}));
    EXPECT_FALSE(markup.Characters[3].Look.Color);
    EXPECT_TRUE(markup.Characters[3].Look.IsBold);
}

TEST_F(TextTest, FindsTheLinkUnderAPoint) {
    Label.SetPivot(UIPivot::Left);
    Label.Transform().SetLocalPosition({100, 50, 0});
    Label.SetText("Über [url=\"a://1\"][u]Axe[/u][/url] and then [url=b]Bow[/url]");
    // With the pivot at the left the text begins at x = 100. Three units past the measured start
    // lies within the letter that follows it, at the height of the line's middle.
    const auto after = [&](const char* start) { return Vector3{103 + Label.Measure(start).x, 50, 0}; };
    EXPECT_EQ(Label.UrlAt(after("")), "");
    EXPECT_EQ(Label.UrlAt(after("Über A")), "\"a://1\"");
    EXPECT_EQ(Label.UrlAt(after("Über Axe a")), "");
    EXPECT_EQ(Label.UrlAt(after("Über Axe and then Bo")), "b");
    EXPECT_EQ(Label.CharacterIndexAt(after("Ü")), 2);
    EXPECT_EQ(Label.CharacterIndexAt({103, 80, 0}), -1);
}

TEST_F(TextTest, WrapsAtSpacesAndHyphensAndOnlyThenInsideWords) {
    Label.SetPivot(UIPivot::TopLeft);
    // Room for six m and a space, but not for seven m.
    Label.SetWidth(Label.Measure("mmm mmm").x);
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"mmm mmm mmm", {"mmm mmm", "mmm"}},
        {"[FF0000]mmm[-] mmm   mmm", {"mmm mmm", "mmm"}},
        {"mmm-mmmm", {"mmm-", "mmmm"}},
        {"mmm m-mmm", {"mmm", "m-mmm"}},
        {"mmmm -1111", {"mmmm", "~1111"}},
        {"mmm 2 mmm", {"mmm", "2 mmm"}},
        {"mmm -1 mmm", {"mmm", "~1 mmm"}},
        {"mmm 2 mmmmm m", {"mmm 2", "mmmmm m"}},  // otherwise it would take a third line
        {"mmmmmmmm", {"mmmmmm", "mm"}},
        {"mmm mm\u00ADmmm", {"mmm", "mmmmm"}},
        {"mmm mm\u00ADmmmmmm", {"mmm mm-", "mmmmmm"}},
        {"mmm\u00ADm\u00ADmmmmm", {"mmmm-", "mmmmm"}},
        {"m\n\nm\n", {"m", "", "m", ""}},
        {"'m' m's", {"~m~ m~s"}},
        {"", {""}},
    };
    for (const auto& [text, lines] : cases) {
        Label.SetText(text);
        EXPECT_EQ(Lines(), lines) << text;
        // Empty text still has the height of one line.
        EXPECT_FLOAT_EQ(Label.Height(), float(lines.size()) * Label.Layout().LineHeight());
    }
}

TEST_F(TextTest, NoParagraphEndsInOneLonelyWord) {
    Label.SetWidth(Label.Measure("mmm mmm mmm").x);
    // The first paragraph would leave "m" alone on its second line, so the word before it comes
    // down, too. The last paragraph has just one word and stays as it is.
    Label.SetText("mmm mmm mmm m\nmmm mmm mmm\nm");
    EXPECT_EQ(Lines(), (std::vector<std::string>{"mmm mmm", "mmm m", "mmm mmm mmm", "m"}));
    Label.SetText("mmmmmmmmmmmmmmmm");
    // Without a space there is no word to bring down, and the text is simply divided.
    EXPECT_EQ(Lines().size(), 2u);
    Label.SetPivot(UIPivot::TopLeft);
    Label.SetText("mm mm mm mm m");
    // Four times "mm" would fit on the first line; one of them keeps the last word company.
    EXPECT_EQ(Lines(), (std::vector<std::string>{"mm mm mm", "mm m"}));
}

TEST_F(TextTest, WhatIsTooLongShrinksOrEndsInAnEllipsis) {
    // The box is as wide as two of the three words and one line high. By default the text shrinks
    // to fit it.
    const Vector2 size = Label.Measure("mmm mmm");
    Label.SetSize(size);
    Label.SetText("mmm mmm mmm");
    EXPECT_EQ(Lines(), std::vector<std::string>{"mmm mmm mmm"});
    EXPECT_LE(Label.PrintedSize().x, size.x);
    // It must not shrink much further than it needs to.
    EXPECT_GT(Label.PrintedSize().x, size.x * .85f);

    Label.SetOverflow(TextOverflow::ClampContent);
    EXPECT_EQ(Lines(), std::vector<std::string>{"mmm m~"});
    EXPECT_LE(Label.PrintedSize().x, size.x);
    // The space after the seventh character counts as fitting, since it would vanish at a break.
    EXPECT_EQ(Label.CalculateCharacterCountToFit("mmm mmm mmm"), 8);
    // The count refers to the raw text: three characters of the tag and one letter.
    EXPECT_EQ(Label.CalculateCharacterCountToFit("[b]m"), 4);
}

TEST_F(TextTest, LinesFlowAroundAnInset) {
    Label.SetWidth(Label.Measure("mmmmm").x);
    // One and a half lines high, the inset pushes two lines aside. They have room for three m
    // each, and the third line gets all five again.
    const Vector2 inset{Label.Measure("mm").x, Label.Layout().LineHeight() * 1.5f};
    Label.SetAlignment(TextAlignment::Left);
    Label.SetInset(inset);
    Label.SetText("mmm mmm mm mm");
    EXPECT_EQ(Lines(), (std::vector<std::string>{"mmm", "mmm", "mm mm"}));
    EXPECT_FLOAT_EQ(Label.Layout().Lines()[1].Left, inset.x);
    EXPECT_FLOAT_EQ(Label.Layout().Lines()[2].Left, 0);
}

TEST_F(TextTest, MissingCharactersComeFromAFallback) {
    Label.SetText("aЖ");
    const TextLayout& layout = Label.Layout();
    const auto letters = layout.VisibleLetters(layout.Lines()[0]);
    EXPECT_NE(layout.GlyphsOf(letters[1])[0].Face, layout.GlyphsOf(letters[0])[0].Face);
    // Glyph 0 is the one a font shows for characters it lacks.
    EXPECT_NE(layout.GlyphsOf(letters[1])[0].Id, 0u);
}

}  // namespace
