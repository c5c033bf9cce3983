/*
 * Checks the baking of pictures in a temporary folder, which the fixture fills with a style sheet
 * and a part library. ReadDrawings turns the folder into finished drawings, BakePictures packs
 * them onto pages with an index, and ReadPuppets, CutOut and Assemble take posed figures apart and
 * put them together again. The tests look at the text of a drawing or at single pixels, which hold
 * alpha, blue, green and red from the highest byte down. The press, the small PNG and the cache
 * are tested by themselves.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <set>
#include <sstream>
#include <thread>

#include "bake/pictures/Bitmap.h"
#include "bake/pictures/Drawings.h"
#include "bake/pictures/Pages.h"
#include "bake/pictures/Palette.h"
#include "bake/pictures/PartLibrary.h"
#include "bake/pictures/Puppets.h"
#include "vantle/core/DataFolder.h"

namespace Bake {
namespace {

class BakePicturesTest : public testing::Test {
protected:
    void SetUp() override {
        // The rule inside the comment must be passed over. The last rule serves two selectors:
        // bar-blue uses .blue, and wall uses the other, being of the class night.
        Write("lib/inks.css", "/* .red { } */ .red { fill: #F00 } .night .p0, .blue { fill: #00F }");
        WriteParts("<rect id='block' width='999' height='999'/>");
    }
    void TearDown() override { std::filesystem::remove_all(_folder); }

    void Write(const std::string& name, const std::string& text) {
        Vantle::ReplaceFile(_folder / "art" / name, text);
    }
    void WriteSvg(const std::string& name, const std::string& root, const std::string& body) {
        Write(name, "<svg xmlns='http://www.w3.org/2000/svg' " + root + ">\n" + body + "\n</svg>");
    }
    void WriteParts(const std::string& parts) {
        // Parts whose id begins with icon- are published under icons/, so ReadDrawings gives
        // icons/dot besides the files a test writes.
        WriteSvg("lib/parts.svg", "data-publish='icon- icons/' viewBox='0 0 4 4'",
                 "<g id='icon-dot' class='red'><use href='#block'/></g>" + parts);
    }
    std::string Failure() {
        try {
            ReadDrawings(_folder / "art");
            return "";
        } catch (const std::exception& failure) {
            return failure.what();
        }
    }

    // The process id keeps test processes that run at once out of each other's folders.
    std::filesystem::path _folder = testing::TempDir() + "bake" + std::to_string(getpid());
};

TEST_F(BakePicturesTest, APictureChangesOnlyWithWhatItUses) {
    const auto recipe = [&] { return ReadDrawings(_folder / "art").at(0).Svg; };
    const std::string before = recipe();
    // The new rule for .red holds only under .night, where this drawing isn't, and the other
    // changes concern names it doesn't use.
    Write("lib/inks.css", ".red { fill: #F00 } .night .red, .green { fill: #0F0 }");
    WriteParts("<path id='other'/><rect id='block' width='999' height='999'/>");
    EXPECT_EQ(recipe(), before);
    WriteParts("<rect id='block' width='1' height='999'/>");
    EXPECT_NE(recipe(), before);
}

TEST_F(BakePicturesTest, ACoatChangesEveryVariantAndWhatItUsesAndLeavesTheFirstAsItWas) {
    WriteParts("<rect id='block'/><path id='hat' fill='#222'/>");
    WriteSvg("a.svg", "viewBox='0 0 4 4' data-variants='red blue'",
             "<g color='#111'/><g color='#555'/><use href='#hat'/>");
    const std::vector<Drawing> plain = ReadDrawings(_folder / "art");
    WriteSvg("a.svg", "viewBox='0 0 4 4' data-variants='red blue' data-coat='x #111 #333 #222 #444'",
             "<g color='#111'/><g color='#555' data-coat='#666'/><use href='#hat'/><g data-coat='only'/>");
    const std::vector<Drawing> coated = ReadDrawings(_folder / "art");

    ASSERT_EQ(coated.size(), plain.size() + 2);
    for (const size_t variant : {0, 1}) {
        std::string expected = plain[variant].Svg;
        EXPECT_EQ(coated[variant].Svg, expected);
        // The pairs of the coat reach the #111 of the drawing and the #222 inside the hat it uses,
        // while #555 is changed by its own element. The element marked "only" is missing from the
        // plain picture, so it is added to the expected text.
        for (const auto& [first, second] : {std::pair("#111", "#333"), {"#222", "#444"}, {"#555", "#666"}})
            expected.replace(expected.find(first), 4, second);
        expected.insert(expected.rfind("</svg>"), "<g/>");
        EXPECT_EQ(coated[variant + 2].Svg, expected);
    }
    EXPECT_EQ(coated[2].Name, "a-x-blue");
    // The drawing has no #444, so a coat that exchanges it is refused.
    WriteSvg("a.svg", "viewBox='0 0 4 4' data-coat='x #444 #333'", "<g color='#111'/>");
    EXPECT_NE(Failure().find("a.svg:1: a coat is"), std::string::npos);
}

TEST_F(BakePicturesTest, APictureComesAgainInAnotherMood) {
    // With a coat, the mood goes to the coat's picture: a-x comes second and has lost the class
    // day.
    for (const auto& [coat, name] : {std::pair("", "a-night"), std::pair("data-coat='x #111 #333'", "a-x")}) {
        WriteSvg("a.svg", std::string("viewBox='0 0 4 4' class='day' data-mood='night' ") + coat,
                 "<g color='#111'/>");
        const std::vector<Drawing> drawings = ReadDrawings(_folder / "art");
        ASSERT_GE(drawings.size(), 2u);
        EXPECT_NE(drawings[0].Svg.find("day"), std::string::npos);
        EXPECT_EQ(drawings[1].Name, name);
        EXPECT_EQ(drawings[1].Svg.find("day"), std::string::npos);
    }
}

TEST_F(BakePicturesTest, MistakesAreNamedByFileAndLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"<g/>\n<use href='#blok'/>", "a.svg:3: there is no part \"blok\""},
        {"<g fill='url(#none)'/>", "a.svg:2: there is no part \"none\""},
        {"<g>\n</path>", "a.svg:3: "},
    };
    for (const auto& [body, message] : cases) {
        // WriteSvg puts the opening tag on the first line, so the body starts on the second.
        WriteSvg("a.svg", "viewBox='0 0 4 4'", body);
        EXPECT_NE(Failure().find(message), std::string::npos) << Failure();
    }
    WriteSvg("a.svg", "", "");
    EXPECT_NE(Failure().find("a.svg:1: the viewBox"), std::string::npos);
    // With a.svg valid again, the only mistake left is that a file and the part icon-dot both make
    // icons/dot.
    WriteSvg("a.svg", "viewBox='0 0 4 4'", "");
    WriteSvg("icons/dot.svg", "viewBox='0 0 4 4'", "");
    EXPECT_NE(Failure().find("icons/dot is also made by"), std::string::npos);
}

TEST_F(BakePicturesTest, TheIndexLeadsToEachPicturesOwnPixels) {
    WriteSvg("bar.svg", "viewBox='0 0 200 60' data-slice='7 0' data-variants='red blue'",
             "<use href='#block'/>");
    WriteSvg("wall.svg", "viewBox='0 0 8 8' data-tiles='yes' class='night'",
             "<use href='#block' class='p0'/>");
    WriteSvg("label.svg", "viewBox='0 0 90 20'", "<path d='M0 0H87V3H90V20H0Z' fill='#FF0000'/>");
    const Files files = BakePictures({"Pictures", _folder / "art", Cache(_folder / "cache"), ""});

    constexpr uint32_t Red = 0xFF0000FF, Blue = 0xFFFF0000;
    std::map<std::string, std::tuple<int, uint32_t, std::string>> found;
    std::istringstream index(files.at("index.txt"));
    std::string name, layout;
    for (int page, pageWidth, pageHeight, x, y, width, height; std::getline(
             index >> name >> page >> pageWidth >> pageHeight >> x >> y >> width >> height, layout);) {
        const Bitmap pixels = Bitmap::FromPng(files.at("pages/" + std::to_string(page) + ".png"));
        EXPECT_EQ(std::pair(pixels.Width, pixels.Height), std::pair(pageWidth, pageHeight));
        // Each picture has one colour, so the pixel to its left must match its last one: the
        // colour goes on past the edge. At x 0 there is nothing to the left, and the picture is
        // compared with itself.
        EXPECT_EQ(pixels.At(std::max(x - 1, 0), y), pixels.At(x + width - 1, y + height - 1)) << name;
        found[name] = {page, pixels.At(x, y), layout};
    }
    // The last number is the size of the corner cut from the top right of label, 3 by 3. The one
    // before it marks wall as tiles.
    EXPECT_EQ(found, (decltype(found){{"bar-blue", {0, Blue, " 200 60 7 0 7 0 0 0"}},
                                      {"bar-red", {0, Red, " 200 60 7 0 7 0 0 0"}},
                                      {"icons/dot", {1, Red, " 4 4 0 0 0 0 0 0"}},
                                      {"label", {0, Red, " 90 20 0 0 0 0 0 3"}},
                                      {"wall", {2, Blue, " 8 8 0 0 0 0 1 0"}}}));
}

// A puppet that waves: its hand turns about the middle of the hand's picture.
constexpr const char* Waver = R"(<poses viewBox='-10 -10 20 20' width='40' height='40'>
<joint name='hips' at='0 0'><joint name='hand' at='5 0'/></joint>
<set name='still'><pose name='wave' hips='90' face='glad'/></set>
<set name='live' like='still'><pose name='idle' frames='4' hips='10'><key at='.5' hips='-10 3 0'/></pose></set>
</poses>)";

TEST_F(BakePicturesTest, APuppetsPartsArePrintedOnceForAllItsPoses) {
    Write("lib/poses.xml", Waver);
    WriteSvg(
        "jack.svg", "data-poses='live'",
        "<g color='#111'><g transform='translate(5 0)'><rect width='4' height='2' data-joint='hips'/></g></g>"
        "<rect x='5' width='4' height='2' class='red' data-joint='hand' data-in='glad'/>");
    const Poses poses(_folder / "art/lib/poses.xml");
    const Cache cache(_folder / "cache");
    std::vector<Puppet> puppets = ReadPuppets(_folder / "art", poses);
    ASSERT_EQ(puppets.size(), 1);
    // CutOut has to run before Assemble, which puts the cut parts together. Two pictures, one for
    // each joint, serve both poses and all their frames.
    puppets[0].CutOut(poses.Canvas().Scale, cache);
    ASSERT_EQ(puppets[0].Pictures.size(), 2);

    const auto seenAt = [&](const std::string& pose, size_t frame, int x, int y) {
        const Poses::Frame& stance = poses.Sets().at("live").at(pose).at(frame);
        return Bitmap::FromPng(Rasterise(puppets[0].Assemble(stance, poses.Canvas(), cache), 1)).At(x, y);
    };
    // The canvas has 2 pixels to a unit and starts at -10, so the pixel 18, 34 is the point -1, 7.
    // The middle of the hand is drawn at 7, 1, and a quarter turn takes it there.
    EXPECT_EQ(seenAt("wave", 0, 18, 34), 0xFF0000FF) << "a quarter turn takes the hand below the hips";
    // Frame 2 of 4 falls on the key at .5, which adds to the pose: 10 - 10 = 0 degrees, and 3 to
    // the right. The pose has no glad face, so the hand is absent and the black part shows.
    EXPECT_EQ(seenAt("idle", 2, 38, 22), 0xFF000000) << "upright, and a step to the right";
    EXPECT_EQ(seenAt("idle", 0, 2, 2), 0u);
}

// Anything after the press leaves it to the converter.
TEST_F(BakePicturesTest, ThePressPrintsWhatTheConverterWould) {
    // This is the game's own library, so the tests must be started in the folder that holds art/.
    const PartLibrary library("art/pictures/lib");
    const auto print = [&](const std::string& end) {
        WriteSvg("a.svg", "viewBox='-5 3 60 40'",
                 "<g class='press'><circle cx='20' cy='20' r='15' fill='#35589A'/></g>" + end);
        const SvgFile file(_folder / "art/a.svg");
        return Bitmap::FromPng(Rasterise(library.Complete(file.Root(), file), 2)).Pixels;
    };
    const std::vector<uint32_t> own = print(""), converted = print("<g/>");
    ASSERT_EQ(own.size(), converted.size());
    const auto channel = [](uint32_t pixel, int shift) {
        return int(pixel >> shift & 0xFF) * int(pixel >> 24) / 255;  // what shows of it
    };
    size_t different = 0;
    // Channels are counted one by one, up to four a pixel, and only if they differ by more than 8.
    // The limit is a hundredth of the number of pixels.
    for (size_t i = 0; i < own.size(); ++i)
        for (int shift = 0; shift < 32; shift += 8)
            different += std::abs(channel(own[i], shift) - channel(converted[i], shift)) > 8;
    EXPECT_LT(different, own.size() / 100);
    EXPECT_GT(std::set(own.begin(), own.end()).size(), 100u);  // the paper shows through
}

TEST_F(BakePicturesTest, APrintKeepsTheColoursThatSuitItAndSoftLightKeepsAll) {
    const auto fill = [](uint32_t alpha) {
        Bitmap picture(256, 64);
        // This makes 256 * 64 = 16384 different colours, far more than the 256 that the small
        // print may keep.
        for (int y = 0; y < picture.Height; ++y)
            for (int x = 0; x < picture.Width; ++x)
                picture.At(x, y) = alpha << 24 | uint32_t(y * 4) << 8 | uint32_t(x);
        picture.At(9, 9) = 0;
        return picture;
    };
    const Bitmap print = fill(255), light = fill(128);
    const Bitmap kept = Bitmap::FromPng(ToSmallPng(print));
    EXPECT_EQ(std::set(kept.Pixels.begin(), kept.Pixels.end()).size(), 256u);
    // The clear pixel takes up one of the 256 colours and has to stay exact, while the others may
    // be off by 16 in each channel.
    EXPECT_EQ(kept.At(9, 9), 0u);
    for (size_t i = 0; i < print.Pixels.size(); ++i)
        for (int shift = 0; shift < 32; shift += 8)
            ASSERT_NEAR(int(kept.Pixels[i] >> shift & 0xFF), int(print.Pixels[i] >> shift & 0xFF), 16);
    // Half-transparent pixels have to come back bit for bit, however many colours there are.
    EXPECT_EQ(Bitmap::FromPng(ToSmallPng(light)).Pixels, light.Pixels);
}

TEST_F(BakePicturesTest, TheCacheMakesEachResultOnceAndKeepsNoFailure) {
    const Cache cache(_folder / "cache");
    // The same recipe is asked for again below and must then be made, so the failure may leave
    // nothing behind in the cache.
    EXPECT_ANY_THROW(cache.Fetch("recipe", []() -> std::string { throw std::runtime_error("burnt"); }));
    std::atomic<int> made = 0;
    const auto make = [&] {
        // The pause leaves calls that run at once the time to ask for the recipe while the first
        // is still making it.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return "cake " + std::to_string(++made);
    };
    ForEach(8, [&](size_t) { EXPECT_EQ(cache.Fetch("recipe", make), "cake 1"); });
    // The 2 proves that the eight calls before made one cake between them.
    EXPECT_EQ(cache.Fetch("another", make), "cake 2");
}

}  // namespace
}  // namespace Bake
