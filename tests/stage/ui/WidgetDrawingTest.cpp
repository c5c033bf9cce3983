/*
 * Draws widgets into an offscreen window and looks at the colours of single pixels, at the number
 * of draw calls and at which textures stay loaded. The window and the graphics are opened once for
 * the whole suite, while each test shows widgets of its own. The tests change a widget and then
 * ask for a pixel, which captures the picture anew, so the order of change and capture matters.
 */
#include "stage/render/Camera.h"
#include "stage/render/Graphics.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/ui/PuppetData.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/drawing/Picture.h"
#include "stage/ui/drawing/PuppetDrawing.h"
#include "stage/window/Window.h"
#include "tests/stage/ui/Interface.h"
#include "vantle/ui/ImmediateGui.h"

using namespace Vantle;

namespace {

// Gives the sprite member only, without the braces of the object around it. Further fields go
// before its closing brace, so they have to begin with a comma.
std::string Patch(const std::string& color, const std::string& more = "") {
    return R"("UISprite": {"Sprite": "kit/white", "Size": 100, "Color": ")" + color + "\"" + more + "}";
}

class WidgetDrawingTest : public Interface {
protected:
    static void SetUpTestSuite() {
        Window::Open({.IsOffscreen = true});
        ASSERT_TRUE(Graphics::Start());
    }
    static void TearDownTestSuite() {
        Graphics::Stop();
        Window::Close();
    }
    // Takes a place in units of the interface, from the middle of the screen with y upwards, and
    // converts it to pixels. Each call captures a whole frame.
    static Color32 Seen(Vector2 place) {
        return Graphics::Capture().At(int(Pixels(place).x), int(Pixels(place).y));
    }
};

TEST_F(WidgetDrawingTest, SharingACallNeverChangesWhatIsInFront) {
    Show(R"("A": {)" + Patch("#FF0000") + R"(}, "Grey": {"Position": [40, 0], )" +
         Patch("#FFFFFF", R"(, "IsGreyscale": true)") + R"(}, "Far": {"Position": [300, 0], )" +
         Patch("#00FF00") + R"(}, "B": {"Position": [400, 0], )" + Patch("#0000FF") + "}");
    EXPECT_EQ(Seen({}), Color32(255, 255, 255));
    // A, Far and B look alike and share one call, though Grey stands between them in order:
    // neither Far nor B touches it. Grey needs a call of its own.
    EXPECT_EQ(Graphics::LastFrame().DrawCalls, 2);
    Object("B").Transform().SetLocalPosition({});
    EXPECT_EQ(Seen({}), Color32(0, 0, 255));
    // Now B covers Grey. Drawn together with A it would end up behind it, so it gets a third call.
    EXPECT_EQ(Graphics::LastFrame().DrawCalls, 3);
    The<UISprite>("B").SetColor({0, 1, 0, .5f});
    // Half of the white below shines through: 255 / 2.
    EXPECT_NEAR(Seen({}).r, 127, 2);
    World::Destroy(Object("B"));
    Frames();
    EXPECT_EQ(Seen({}), Color32(255, 255, 255));
}

TEST_F(WidgetDrawingTest, PanelsClipSoftlyAndByMask) {
    Show(R"("Clip": {"UIPanel": {"Clipping": "Soft", "ClipSize": 80, "ClipSoftness": [20, 0]}, )" +
         Patch("#FF0000") + "}");
    // The clip reaches 40 from the middle, the patch 50. Upwards the softness is 0, so the edge is
    // sharp between 38 and 41.
    EXPECT_EQ(Seen({0, 38}).r, 255);
    EXPECT_EQ(Seen({0, 41}).r, 0);
    // Sideways it fades over the last 20 units, from 20 to 40, and 30 is halfway.
    EXPECT_NEAR(Seen({30, 0}).r, 127, 10);
    UIPanel& panel = The<UIPanel>("Clip");
    panel.ClipSoftness = {};
    // The corner lies inside the square, but outside the hexagon that becomes the mask next.
    EXPECT_EQ(Seen({36, 36}).r, 255);
    panel.Clipping = UIClipping::Texture;
    panel.ClipTexture = "kit/hex-button-idle";
    EXPECT_EQ(Seen({36, 36}).r, 0);
    EXPECT_EQ(Seen({}).r, 255);
}

// The scene isn't drawn below a panel that hides it.
TEST_F(WidgetDrawingTest, NoPanelLeavesAGapInTheSceneBehindIt) {
    Show(R"("Panel": {"UISprite": {"Sprite": "kit/panel-ink", "Size": [400, 300]}})");
    // This camera fills everything behind the interface with green, so a green pixel shows that
    // the scene was drawn there.
    auto& scene = World::NewObject("Scene", nullptr).AddComponent<Camera>();
    scene.Clear = CameraClear::Color;
    scene.BackgroundColor = {0, 1, 0, 1};
    scene.CullingMask = {1};
    scene.SceneObject().AddComponent<PostProcessing>();
    const Color32 ink = Seen({}), green(0, 255, 0);
    EXPECT_LT(ink.g, 60);
    // The panel ends at 200. Just beside it the scene has to be complete.
    EXPECT_EQ(Seen({202, 0}), green);
    UISprite& panel = The<UISprite>("Panel");
    panel.SetAlpha(.5f);
    // A translucent panel hides nothing, so the scene must be there again for the blend.
    EXPECT_NEAR(Seen({}).g, (255 + ink.g) / 2, 2);
    panel.SetAlpha(1);
    panel.Transform().SetLocalRotation(Quaternion::Euler(0, 0, 10));
    // Inside the upright panel, but not in the turned one: turned back by 10 degrees the point is
    // at x = 211, beyond 200.
    EXPECT_EQ(Seen({190, 140}), green);
    panel.Transform().SetLocalPosition({300, 0, 0});
    // Moved by 300, the panel begins at x = 100 and leaves the middle free.
    EXPECT_EQ(Seen({}), green);
}

// A screen that was open once would otherwise keep megabytes.
TEST_F(WidgetDrawingTest, AHiddenPictureLeavesTheMemoryAndComesBack) {
    Show(R"("Panel": {"UIPanel": {"Depth": 1}, "Children": {
        "Page": {"UISprite": {"Sprite": "kit/table", "Size": 200}},
        "Cut": {"UITexture": {"Picture": "kit/panel-ink", "Size": 20}, "Position": [200, 0]}}})");
    const Color32 seen = Seen({});
    // Switched off, fully transparent or far outside the screen: a picture that can't be seen
    // counts as unused in each case.
    const std::function<void(bool)> ways[] = {
        [&](bool isShown) { Object("Panel").SetActive(isShown); },
        [&](bool isShown) { The<UIPanel>("Panel").SetAlpha(isShown); },
        [&](bool isShown) {
            Object("Panel").Transform().SetLocalPosition({isShown ? 0.f : 5000, 0, 0});
        }};
    for (const auto& show : ways) {
        // Weak pointers, since a strong one would itself keep the texture loaded.
        const std::weak_ptr<Texture> page = The<UISprite>("Page").Geometry(1).Runs.at(0).Texture,
                                     cut = The<UITexture>("Cut").Geometry(1).Runs.at(0).Texture;
        Picture::UnloadUnused();
        // What is on screen has to survive the unloading.
        EXPECT_FALSE(page.expired() || cut.expired());
        show(false);
        // This capture also draws a frame without the panel before the next unloading.
        EXPECT_NE(Seen({}), seen);
        Picture::UnloadUnused();
        EXPECT_TRUE(page.expired() && cut.expired());
        show(true);
        // Drawing it again loads the pictures again, with the same result.
        EXPECT_EQ(Seen({}), seen);
    }
}

TEST_F(WidgetDrawingTest, TheEdgesOfATurnedPictureHaveNoSteps) {
    Show(R"("A": {"Rotation": [0, 0, 5], )" + Patch("#FF0000") + "}");
    const auto frame = Graphics::Capture();
    int blended = 0;
    // Counts pixels that are neither background nor full red. With hard edges there would be none
    // along the four sides.
    for (int y = 0; y < frame.Height; ++y)
        for (int x = 0; x < frame.Width; ++x) blended += frame.At(x, y).r > 20 && frame.At(x, y).r < 235;
    EXPECT_GT(blended, 200);
}

TEST_F(WidgetDrawingTest, ARoundFillBeginsAtTheTop) {
    // 0.375 of a circle is 135 degrees, clockwise from the top. {40, -30} lies at about 127
    // degrees and is filled, {30, -40} at about 143 and isn't. {-10, 40} is just left of the top,
    // where the fill would end last.
    Show(R"("A": {)" +
         Patch("#FF0000", R"(, "Type": "Filled", "FillDirection": "Clockwise", "FillAmount": 0.375)") + "}");
    EXPECT_EQ(Seen({45, 45}).r, 255);
    EXPECT_EQ(Seen({40, -30}).r, 255);
    EXPECT_EQ(Seen({30, -40}).r, 0);
    EXPECT_EQ(Seen({-10, 40}).r, 0);
}

TEST_F(WidgetDrawingTest, APuppetBendsItsPartsAndEndsAtTheFootOfItsPicture) {
    // A quarter turn about the middle.
    const PuppetFrame frame{"wave", 1, {{{0, 1}, {-1, 0}, {1, 0}}}};
    PuppetData puppet;
    puppet.Parts.push_back({"kit/white", 0, 0, {-.5f, .25f}, {1, .5f}});
    puppet.Parts.push_back({"kit/white", 0, 2, {0, 0}, {1, 1}});
    PictureData picture;
    picture.Size = {100, 100};
    picture.Width = picture.Height = 10;
    // The picture only points to the puppet and the frame, so both must live as long as it is
    // used.
    picture.Puppet = &puppet;
    picture.Frame = &frame;

    UIGeometry geometry;
    AddPuppet(picture, {{0, 0}, {100, 100}}, {}, 1, geometry);
    // Starts from the first vertex, since an empty box at the origin would count the origin as
    // well.
    Bounds seen{geometry.Vertices.at(0).Position, {}};
    for (const UIGeometry::Vertex& vertex : geometry.Vertices) seen = seen.Including(vertex.Position);
    EXPECT_EQ(geometry.Vertices.size(), 4) << "the other part has a look that this frame lacks";
    // The part spans x from -0.5 to 0.5 and y from 0.25 to 0.75. The turn takes (x, y) to (1 - y,
    // x), so x runs from 0.25 to 0.75 and y from -0.5 to 0.5. What is below 0 is cut off.
    EXPECT_EQ(seen.Min(), Vector3(25, 0, 0));
    EXPECT_EQ(seen.Max(), Vector3(75, 50, 0));

    const Image image = *SourceOfPuppet(picture)();
    // The same shape on 10 by 10 pixels, with row 0 at the foot: row 4 is the last one filled, and
    // column 1 lies left of 0.25.
    EXPECT_EQ(image.At(5, 4).a, 255);
    EXPECT_EQ(image.At(5, 5).a, 0);
    EXPECT_EQ(image.At(1, 2).a, 0);
}

TEST_F(WidgetDrawingTest, AGroupOfTheImmediateControlsMovesAndClips) {
    struct Overlay : SceneBehaviour {
        void OnDrawGui(ImmediateGui& gui) override {
            // These controls count from the top left corner with y downwards, so the group begins
            // in the middle of the screen. Its picture starts 10 further in and is cut off at 100
            // by 50.
            gui.BeginGroup({640, 360, 100, 50});
            gui.Picture({10, 10, 500, 500}, nullptr, {0, 1, 0});
            gui.EndGroup();
            gui.Label({0, 0, 100, 20}, "Hello", Color::White);
        }
    };
    World::NewObject("Overlay").AddComponent<Overlay>();
    Frames();
    EXPECT_EQ(Seen({5, -20}).g, 0);
    EXPECT_EQ(Seen({95, -45}).g, 255);
    EXPECT_EQ(Seen({105, -45}).g, 0);
    const Image picture = Graphics::Capture();
    // The label comes after EndGroup and so counts from the window's corner again. The green
    // picture has no red, which leaves the white letters to be counted.
    EXPECT_GT(std::ranges::count_if(picture.Pixels, [](Color32 pixel) { return pixel.r > 128; }), 40);
}

}  // namespace
