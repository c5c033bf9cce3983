/*
 * Checks the hypertext engine from reading markup to drawing pages, along with its colours and
 * object pools. Most layout tests go through Set, which compiles markup, lays it out, draws it and
 * returns as one text what a NotingDevice was told. Positions in these notes start at 0,0 at the
 * top left, and y falls by 10 for each plain line. The engine keeps its device and logger
 * globally, so the fixture registers them for each test and takes them away afterwards.
 */
#include <gtest/gtest.h>

#include <random>

#include "common/text/Text.h"
#include "reader/hypertype/HtCompiler.h"
#include "reader/hypertype/HtEngine.h"
#include "reader/hypertype/HtStyle.h"
#include "reader/hypertype/HtmlChunk.h"
#include "reader/hypertype/Reader.h"

namespace Hypertype {
namespace {

using namespace Core;
using Veskaran::Common::Format;
using Veskaran::Common::Join;

// Letters and spaces are 5 wide and 10 high, pictures 300 by 150. It notes all that it is told.
class NotingDevice : public HtDevice, public HtLogger {
public:
    // Draws by adding to the notes of the device that made it. It holds only a reference, so the
    // device must outlive its fonts.
    struct Font : HtFont {
        Font(NotingDevice& device) : HtFont("", 10, false, false), Device(device) {}
        void Draw(const HtRect& rect, HtColor, std::string_view text) const override {
            Device.Notes.push_back(Format("{0}@{1},{2}", text, rect.X, rect.Y));
        }
        NotingDevice& Device;
    };
    struct Image : HtImage {
        int Width() const override { return 300; }
        int Height() const override { return 150; }
    };

    // Copies Body at each call, so a test can change Body and see the effect in the next Set.
    StylePtr GetDefaultStyle() override { return std::make_shared<HtStyle>(Body); }
    StylePtr GetStyle(std::string_view, StylePtr fallback) override { return fallback; }
    FontPtr LoadFont(const IHtStyle&) override { return std::make_shared<Font>(*this); }
    ImagePtr LoadImage(const std::string& src) override {
        Notes.push_back(src);
        return std::make_shared<Image>();
    }
    void FillRect(const HtRect& rect, HtColor) override { Notes.push_back(Format("line {0}", rect.Width)); }
    // Warnings go into the same list as the drawing, so a test sees their order too.
    void Write(HtLogLevel, const std::string& message) override { Notes.push_back(message); }

    HtStyle::Values Body;
    std::vector<std::string> Notes;
};

class HypertypeTest : public testing::Test {
protected:
    // The members are set up before this body runs, so the compiler is acquired before the device
    // is registered. It must therefore look the device up when it works and not when it is
    // acquired.
    HypertypeTest() {
        HtEngine::RegisterDevice(_device);
        HtEngine::RegisterLogger(_device);
    }
    ~HypertypeTest() override {
        // Leaves no host behind, which the test of console output depends on.
        HtEngine::RegisterDevice(nullptr);
        HtEngine::RegisterLogger(nullptr);
    }

    // All that happens when the first page is drawn.
    std::string Set(std::string_view markup, HtSize page = {100, 1000}) {
        // Notes of an earlier call must go first, or they would be mixed into this result. The
        // path given to Compile is the base for relative picture sources: p.png becomes
        // book/p.png.
        _device->Notes.clear();
        _compiler->Compile(markup, "book/one.xhtml");
        _compiler->Resize(page, true);
        _compiler->Show({}, 0);
        _compiler->Draw();
        return Join(" ", _device->Notes);
    }

    std::shared_ptr<NotingDevice> _device = std::make_shared<NotingDevice>();
    Pooled<HtCompiler> _compiler = HtEngine::GetCompiler();
};

TEST_F(HypertypeTest, MarkupIsReadIntoTagsAndWords) {
    // In the expected texts | parts the chunks, _ marks a word followed by a space and / a single
    // tag. The long word breaks after its 60th letter, and the two bytes of é stay together. An
    // attribute given twice keeps the spelling of its first name and the last value. An unquoted
    // value ends at a slash, which also makes the tag single. A tag cut off by the end of the text
    // is dropped.
    const std::pair<std::string, std::string> cases[] = {
        {"Hello <b>big</b> world", "Hello_|<b>|big_|</b>|world"},
        {"word<b>x</b>", "word|<b>|x|</b>"},
        {std::string(59, 'a') + "\u00E9b c", std::string(59, 'a') + "\u00E9|b_|c"},
        {"a&amp;lt;b &amp;quot; ten&nbsp;miles &mdash;", "a<b_|&quot;_|ten miles_|&mdash;"},
        {"<br><BR/><BR>", "<br>/|<BR>/|<BR>"},
        {"<p ALIGN=left align = center title='it\\'s'><a href=x/y>",
         "<p>ALIGN=center;title=it's;|<a>/href=x;"},
        {"<span>x</span> <!-- note -->lost=1> y", "x_|y"},
        {"ab <i", "ab_"},
    };
    for (const auto& [markup, expected] : cases) {
        Reader reader;
        reader.SetSource(markup);
        HtmlChunkCollection chunks;
        chunks.Read(reader);
        std::vector<std::string> read;
        for (const Pooled<HtmlChunk>& chunk : chunks.Items)
            if (const auto* tag = dynamic_cast<HtmlChunkTag*>(chunk.get())) {
                read.push_back(tag->ToString() + (tag->IsSingle ? "/" : ""));
                for (const auto& [name, value] : tag->Attrs) read.back() += name + "=" + value + ";";
            } else {
                // The cast to a reference throws if the chunk is neither a tag nor a word.
                const auto& word = dynamic_cast<HtmlChunkWord&>(*chunk);
                read.push_back(word.Text + (word.TrailingSpace ? "_" : ""));
            }
        EXPECT_EQ(Join("|", read), expected) << markup;
    }
}

TEST_F(HypertypeTest, LinesAreBrokenAndAligned) {
    const std::pair<const char*, const char*> cases[] = {
        {"<p>aaaaaa bbbbbb cccccc dddddd</p>", "aaaaaa@0,0 bbbbbb@35,0 cccccc@70,0 dddddd@0,-10"},
        {"<p align=justify>aaaaaa bb cc dddddddddd e</p>",
         "aaaaaa@0,0 bb@55,0 cc@90,0 dddddddddd@0,-10 e@55,-10"},
        {"<p align=right>aa</p><p align=Center>bb</p>", "aa@90,0 bb@45,-10"},
        {"<p align=middle>aa</p>", "Invalid attribute align: 'middle' aa@0,0"},
        {"<p>a<b>b</b>c<br>d</p>", "a@0,0 b@5,0 c@10,0 d@0,-10"},
        {"<head><head></head>lost</head><div>a</div>b", "a@0,0 b@0,-10"},
        {"<p><u>a b</u> c</p>", "line 10 a@0,0 line 5 b@10,0 c@20,0"},
        {"<p>a {0}bbbbbbbbbbbbbbbbbbbb</p>",
         "Could not fit word onto a blank line. Word is too big: {0}bbbbbbbbbbbbbbbbbbbb a@0,0 "
         "{0}bbbbbbbbbbbbbbbbbbbb@0,-10"},
        {"<p><img src='p.png'></p><p>a</p>", "book/p.png a@0,-49"},
    };
    for (const auto& [markup, expected] : cases) EXPECT_EQ(Set(markup), expected) << markup;

    // The first line starts 16 down. The second paragraph follows after the line of 10, the 3
    // after it and another 16 before: 16 + 10 + 3 + 16 = 45.
    _device->Body = {.FirstLineIndent = 7, .SpacingBefore = 16, .SpacingAfter = 3};
    EXPECT_EQ(Set("<p>a</p><p>b</p>"), "a@7,-16 b@7,-45");
}

TEST_F(HypertypeTest, AChunkIsFoundAgainOnOtherPages) {
    // Seven lines of 10 on pages of 30 make three pages, holding 0 to 2, 3 to 5 and 6. The breaks
    // take no index of their own, so page 1 starts with chunk 3. A page past the end gives 0.
    Set("<p>0<br>1<br>2<br>3<br>4<br>5<br>6</p>", {100, 30});
    EXPECT_EQ(_compiler->PageCount(), 3);
    EXPECT_EQ(_compiler->GetFirstChunkIndex(1), 3);
    EXPECT_EQ(_compiler->GetFirstChunkIndex(3), 0);

    _compiler->Resize({100, 5}, true);  // each line overflows a page of its own
    EXPECT_EQ(_compiler->GetPageContainingChunk(3), 3);
    // An index past the last chunk gives the last page, here the seventh.
    EXPECT_EQ(_compiler->GetPageContainingChunk(99), 6);
}

TEST_F(HypertypeTest, NoPageHasMoreThanCanBeDrawn) {
    std::string words;
    // Ten words fit on a line, so the text is 2,500 lines or 25,000 high and would fit one page by
    // height. The three pages come from a limit on what a page may hold.
    for (int i = 0; i < 25'000; ++i) words += "a ";
    Set(words, {100, 1'000'000});
    EXPECT_EQ(_compiler->PageCount(), 3);
}

TEST_F(HypertypeTest, LinksCoverTheirWords) {
    Set("<p><a href='x'>go <b>now</b></a> later</p>");
    // "go" covers 0 to 10, "now" 15 to 30 and "later" 35 to 60, so 20 also tests a word in a
    // nested tag. The y of -5 is the middle of the first line.
    ASSERT_TRUE(_compiler->GetLink(20, -5));
    EXPECT_EQ(*_compiler->GetLink(20, -5), "x");
    // Compares the pointers and not the texts: both words must share one string.
    EXPECT_EQ(_compiler->GetLink(20, -5), _compiler->GetLink(5, -5))
        << "a copy for each word fills the memory";
    EXPECT_FALSE(_compiler->GetLink(40, -5));
}

TEST_F(HypertypeTest, AnEffectIsDrawnBehindItsWord) {
    // The word itself comes last, so that it lies on top of its shifted copies.
    for (const auto& [effect, drawn] : {std::pair(DrawTextEffect::Shadow, "a@2,2 a@0,0"),
                                        {DrawTextEffect::Outline, "a@2,0 a@-2,0 a@0,2 a@0,-2 a@0,0"}}) {
        DeviceChunkDrawTextEffect word;
        word.Font = _device->LoadFont(HtStyle());
        word.Text = "a";
        word.Effect = effect;
        word.EffectAmount = 2;
        word.Draw();
        // The exchange also empties the notes, so the second effect starts with none.
        EXPECT_EQ(Join(" ", std::exchange(_device->Notes, {})), drawn);
    }
}

// Uses no fixture, so no device or logger is registered and the engine's own fallbacks write to
// standard output. Capturing starts before the compiler is acquired so that no line is missed. The
// offset of 1 shows up as X:1 in both drawn items.
TEST(HtEngineTest, WithoutAHostAllGoesToTheConsole) {
    testing::internal::CaptureStdout();
    const Pooled<HtCompiler> compiler = HtEngine::GetCompiler();
    compiler->Compile("<p face=serif size=10><b>ab</b></p><img src=x><hr>", "");
    compiler->Resize({100, 100}, true);
    compiler->Offset(1, 0);
    compiler->Show({}, 0);
    compiler->Draw();
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "Warning : Ignoring unsupported tag: hr\n"
              "DrawText: serif10b (X:1 Y:0 Width:10 Height:10) 000000(00) ab\n"
              "DrawImage GenericImage (X:1 Y:-10 Width:32 Height:32) FFFFFF(FF)\n");
}

TEST_F(HypertypeTest, GarbledMarkupNeverLosesTheWordsBeforeIt) {
    constexpr std::string_view Scraps[] = {
        "<",    ">",      "</",      "/",         "=",         "'",        "\"",
        "\\",   " ",      "\n",      "&",         "&nbsp;",    "\xC3",     "word",
        "<!--", "<p>",    "</p>",    "<p align=", "justify",   "<i>",      "<u>",
        "<br>", "<head>", "</head>", "<a href=",  "<img src=", "<b size=", "-9"};
    // A fixed seed makes a failing round come back in each run.
    std::minstd_rand random(1);
    for (int round = 0; round < 500; ++round) {
        std::string markup = "<p>first</p>";
        for (auto count = random() % 40; count > 0; --count) markup += Scraps[random() % std::size(Scraps)];
        // The narrowest page is 25, just the width of "first", so that word never has to wrap. The
        // height may be 0, and even then the first page must show it.
        const HtSize page{25 + int(random() % 100), int(random() % 50)};
        EXPECT_NE(Set(markup, page).find("first@0,0"), std::string::npos) << markup;
    }
}

TEST(HtColorTest, IsParsed) {
    // Three digits are doubled, so F80 becomes FF8800. A pair of digits after the colour is the
    // alpha, which is FF when absent. Names must be in lower case, and whatever cannot be read
    // becomes red.
    const std::pair<const char*, const char*> cases[] = {
        {"#F80", "FF8800(FF)"},   {"#01020304", "010203(04)"}, {"teal", "008080(FF)"},
        {"#12345", "FF0000(FF)"}, {"#12345G", "FF0000(FF)"},   {"Teal", "FF0000(FF)"},
        {"", "FF0000(FF)"}};
    for (const auto& [text, color] : cases) EXPECT_EQ(HtColor::Parse(text).ToString(), color) << text;
}

TEST(ObjectPoolTest, GrowsInDoublingBatchesAndTakesBackOnce) {
    // Local to this test, so no other code uses its pool and the counts are exact.
    struct Thing : PoolableObject {};
    std::vector<Pooled<Thing>> things;
    while (things.size() < 33) things.push_back(OP<Thing>::Acquire());
    // With 33 taken and 31 waiting, the pool has made 64 objects.
    EXPECT_EQ(OP<Thing>::Instance().Count(), 31);
    // The last thing is given back by hand and again when clear destroys its pointer. The pool
    // must take it once, so the count ends at 64 and not 65.
    things.back()->Dispose();
    things.clear();
    EXPECT_EQ(OP<Thing>::Instance().Count(), 64);
}

TEST(ObjectPoolTest, ContainersComeBackEmpty) {
    Pooled<HtmlChunkCollection> list = OP<HtmlChunkCollection>::Acquire();
    for (const char* text : {"a", "", "c"}) {
        // A collection may hold null, and ToString has to cope with it.
        list->Add(*text ? OP<HtmlChunkWord>::Acquire() : nullptr);
        if (*text) static_cast<HtmlChunkWord&>(*list->Items.back()).Text = text;
    }
    EXPECT_EQ(list->ToString(), "[WORD:a],[null],[WORD:c]");
    EXPECT_EQ(OP<PStringBuilder>::Acquire()->ToString(), "");

    using Lengths = PIgnoreCaseDictionary<int>;
    // The raw pointer keeps Dispose from being called a second time by a smart pointer. The pool
    // still owns the object, so its count can be read after Dispose.
    Lengths* lengths = OP<Lengths>::Acquire().release();
    lengths->Set("word", 3);
    lengths->Set("word", 4);
    EXPECT_EQ((*lengths)["word"], 4);
    // The lookup minds upper and lower case. A missing key reads as 0 and is not added, so the
    // count stays 1.
    EXPECT_EQ((*lengths)["Word"], 0);
    EXPECT_EQ(lengths->Count(), 1);
    lengths->Dispose();
    EXPECT_EQ(lengths->Count(), 0);
}

}  // namespace
}  // namespace Hypertype
