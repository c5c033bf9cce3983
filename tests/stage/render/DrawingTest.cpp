/*
 * Draws small scenes with the camera View and compares single pixels with the colour that drawing
 * order, textures, cameras and effects should leave there. Tests change one thing at a time and
 * look again through Seen, so a later expectation often rests on the state that earlier lines
 * left. The tests on Image work on encoded files and need no scene.
 */
#include "stage/render/Painter.h"
#include "stage/render/TrailRenderer.h"
#include "stage/render/post/ColorGrade.h"
#include "stage/render/post/PostProcessing.h"
#include "tests/stage/render/Studio.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/Application.h"

using namespace Vantle;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

using Drawing = Studio;

TEST(Image, SurvivesItsFileAndRefusesDamagedOnes) {
    Image image(3, 2, Red);
    image.At(2, 1) = {10, 20, 30, 128};
    const std::string file = image.EncodePng();
    EXPECT_EQ(Image::Decode(file).value().Pixels, image.Pixels);
    // Image keeps the colour as written, while Texture multiplies it by alpha: 10, 20 and 30 times
    // 128 / 255 become 5, 10 and 15.
    EXPECT_EQ(Texture::Decode(file)->Pixel(2, 1), Color32(5, 10, 15, 128));
    for (const std::string& damaged :
         {file.substr(0, 45), std::string(), std::string("\xFF\xD8\xFF\xC0 no picture")})
        EXPECT_FALSE(Image::Decode(damaged));
}

// Each scan goes over the whole picture, so a few hundred kilobytes could take minutes.
TEST(Image, OfEndlessScansIsRefused) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes; as plain C strings the pieces would end at the first of
    // them.
    const std::string head = "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, 1) +
                             "\xFF\xC2\0\x0B\x08\0\x08\0\x08\1\1\x11\0\xFF\xC4\0\x14\x10\1"s +
                             std::string(15, 0) + "\xE0";
    for (const auto& [count, isFine] : {std::pair(10, true), {1000, false}}) {
        std::string file = head;
        // A scan adds 12 bytes, so even the refused file stays near 12 kilobytes: a limit on size
        // would not catch it, the number of scans has to count.
        for (int scan = 0; scan < count; ++scan) file += "\xFF\xDA\0\x08\1\1\0\1\x3F\0\0\0"s;
        EXPECT_EQ(Image::Decode(file + "\xFF\xD9").has_value(), isFine);
    }
}

TEST_F(Drawing, ConversionsAgreeWithThePicture) {
    // A tilted camera, a viewport off centre and a point off both axes, so that a swapped sign or
    // a forgotten offset in a conversion shows.
    View.Transform().SetRotation(Quaternion::Euler(2, -3, 20));
    View.Viewport = {.25f, 0, .75f, .5f};
    const Vector3 point{.4f, -.3f, 0};
    AddSquare(Red, point).Transform().SetLocalScale(Vector3::One * .4f);
    for (const bool isOrthographic : {true, false}) {
        View.Orthographic = isOrthographic;
        const Vector3 pixel = View.WorldToScreenPoint(point);
        EXPECT_TRUE(Approx(View.ScreenToWorldPoint(pixel), point, .001f));
        const Ray ray = View.ScreenPointToRay(pixel.XY());
        EXPECT_TRUE(Approx(ray.GetPoint(Distance(ray.Origin, point)), point, .001f));
        EXPECT_TRUE(Resembles(Seen(point), Red));
        EXPECT_TRUE(Resembles(Seen(-point), Color::Black));
    }
}

TEST_F(Drawing, WhatIsSeenThroughGoesByOrderThenQueueThenDistance) {
    GiveDepth();
    // Nearer than the blue one, and so painted last as long as order and queue are alike.
    MeshRenderer& near = AddSquare(Red, {0, 0, -1});
    MeshRenderer& far = AddSquare(Blue.WithAlpha(.5f));
    EXPECT_TRUE(Resembles(Seen(), Red));
    far.Material().State.Queue = RenderQueue::Overlay;
    EXPECT_TRUE(Resembles(Seen(), {127, 0, 128}));
    near.SortingOrder = 1;
    EXPECT_TRUE(Resembles(Seen(), Red));
    near.SortingOrder = 0;
    near.Material().State = {};
    EXPECT_TRUE(Resembles(Seen(), Red)) << "an opaque square hides what is behind it";
    // A negative scale turns the winding of the triangles round, which must not be taken for a
    // view from behind.
    near.Transform().SetLocalScale({-1, 1, 1});
    EXPECT_TRUE(Resembles(Seen(), Red)) << "mirrored, it still shows its front";
    near.Transform().SetRotation(Quaternion::Euler(0, 180, 0));
    // Seen from behind, the red square is left out, and the half-transparent blue lies on black.
    EXPECT_TRUE(Resembles(Seen(), {0, 0, 128}));
}

TEST_F(Drawing, OnlyWhatACameraCanSeeIsSent) {
    // Four reasons not to be sent: beside the view, out of it in depth, switched off, or on a
    // layer that the camera leaves out.
    AddSquare(Red, {3, 0, 0});
    AddSquare(Red, {0, 0, -9});
    AddSquare(Red).SetEnabled(false);
    AddSquare(Red).SceneObject().SetLayer(4);
    View.CullingMask = LayerMask::Of(0);
    Graphics::DrawFrame();
    EXPECT_EQ(Graphics::LastFrame().DrawCalls, 0);
}

TEST_F(Drawing, AnEarlierCameraPaintsATextureForALaterOne) {
    Camera& painter = AddCamera();
    // The lower depth makes this camera draw first, so the texture is ready when View shows it.
    painter.Depth = -1;
    painter.CullingMask = LayerMask::Of(4);
    painter.BackgroundColor = Color::Clear;
    painter.Target = RenderTexture::GetTemporary(32, 32);
    EXPECT_NE(RenderTexture::GetTemporary(32, 32), painter.Target);
    AddSquare(Green.WithAlpha(.5f), {.5f, .5f, 0}).SceneObject().SetLayer(4);

    View.CullingMask = LayerMask::Of(0);
    View.BackgroundColor = Red;
    AddSquare(Color::White).Material().SetMainTexture(painter.Target);
    // The half-transparent green must mix with View's red just once, in the upper part of the
    // texture; the lower part, where nothing was painted, lets the red through.
    EXPECT_TRUE(Resembles(Seen({.25f, .25f, 0}), {127, 128, 0}));
    EXPECT_TRUE(Resembles(Seen({.25f, -.25f, 0}), Red));
}

TEST_F(Drawing, MeshesAndTexturesMayChangeBetweenFrames) {
    MeshRenderer& square = AddSquare(Color::White);
    // A copy, so that the colours set below do not end up in the mesh that Quad returned.
    square.Mesh = std::make_shared<Mesh>(*Mesh::Quad());
    const auto glyphs = std::make_shared<Texture>(3, 3, TextureFormat::Alpha8);
    glyphs->SetFilter(FilterMode::Point);
    square.Material().SetMainTexture(glyphs);
    EXPECT_TRUE(Resembles(Seen(), Color::Black));
    glyphs->SetPixel(1, 1, Color::White);
    EXPECT_TRUE(Resembles(Seen(), Color::White));
    square.Mesh->Colors.assign(4, Blue);
    // Colors is a plain field, so the mesh has to be told of the change; SetPixel above needs no
    // such call.
    square.Mesh->Changed();
    EXPECT_TRUE(Resembles(Seen(), Blue));
    square.Mesh->Colors.clear();
    square.Mesh->Changed();
    EXPECT_TRUE(Resembles(Seen(), Color::White));
}

TEST_F(Drawing, ATextureWithASourceCanBeReadAndChangedAfterItWasDrawn) {
    const auto texture = std::make_shared<Texture>(3, 3, [] { return Image(3, 3, Red); });
    texture->SetFilter(FilterMode::Point);
    AddSquare(Color::White).Material().SetMainTexture(texture);
    EXPECT_TRUE(Resembles(Seen(), Red));
    EXPECT_EQ(texture->Pixel(0, 0), Color32(Red));
    EXPECT_TRUE(Resembles(Seen(), Red));
    texture->SetPixel(1, 1, Blue);
    EXPECT_TRUE(Resembles(Seen(), Blue));
    EXPECT_EQ(texture->Pixel(1, 1), Color32(Blue));
    EXPECT_EQ(texture->Pixel(0, 1), Color32(Red));
}

TEST_F(Drawing, AMaterialsOwnValueGoesBeforeTheGlobalOneAndThatBeforeTheDefault) {
    auto& shared = Add<MeshRenderer>({-.5f, 0, 0});
    AddSquare(Red, {.5f, 0, 0});
    EXPECT_EQ(shared.SharedMaterial().MainColor(), Color::White);
    EXPECT_FALSE(shared.SharedMaterial().HasProperty("_Cutoff"));
    // The left square was given no colour and takes the global one in place of its default white;
    // the right one has its own red.
    Shader::Globals().SetColor("_Color", Green);
    EXPECT_TRUE(Resembles(Seen({-.5f, 0, 0}), Green));
    EXPECT_TRUE(Resembles(Seen({.5f, 0, 0}), Red));
}

struct Stamp : Trackable {
    void Draw(Painter* painter) {
        Material material("Flat");
        material.SetMainColor(Green);
        // Limits the painting to the part from 0 to 1 on both axes, so that points to the left
        // still show what grading did.
        painter->Clip({0, 0, 0}, {1, 1, 0});
        painter->DrawFullScreen(material);
    }
};

TEST_F(Drawing, GradingBlendsTwoLookupsAndLeavesLaterDrawingAlone) {
    View.BackgroundColor = {.8f, .4f, .2f, 1};
    ChromaticaModel& grading = View.SceneObject().AddComponent<PostProcessing>().Profile.Chromatica;
    grading.Enabled = true;
    grading.Settings.LutTextureFrom = ColorGrade().MakeLookupTexture();
    EXPECT_TRUE(Resembles(Seen(), View.BackgroundColor)) << "one lookup is not enough";
    // With exposure 0 this lookup turns every colour black, so a blend of .5 halves the
    // background: .8, .4, .2 become .4, .2, .1.
    grading.Settings.LutTextureTo = ColorGrade{.Exposure = 0}.MakeLookupTexture();
    EXPECT_TRUE(Resembles(Seen(), View.BackgroundColor));
    grading.Settings.BlendAmount = .5f;
    Stamp stamp;
    View.AfterRender.Add(&stamp, &Stamp::Draw);
    EXPECT_TRUE(Resembles(Seen({-.5f, .5f, 0}), Color{.4f, .2f, .1f, 1}));
    EXPECT_TRUE(Resembles(Seen({.5f, .5f, 0}), Green));
    grading.Supported = false;
    EXPECT_TRUE(Resembles(Seen({-.5f, .5f, 0}), View.BackgroundColor));
    QualitySettings::Current().AntiAliasing = 2;
    EXPECT_TRUE(Resembles(Seen({-.5f, .5f, 0}), View.BackgroundColor)) << "plainly copied";
}

TEST_F(Drawing, ABackdropIsBlurredOnceUntilSomethingMoves) {
    Clock::Restart();
    MeshRenderer& square = AddSquare(Color::White);
    // Just past the square's edge at .5: black when sharp, grey when blurred.
    const Vector3 outside{.52f, 0, 0};
    BlurModel& blur = View.SceneObject().AddComponent<PostProcessing>().Profile.Blur;
    EXPECT_TRUE(Resembles(Seen(outside), Color::Black));
    blur.Enabled = true;
    const Color32 blurred = Seen(outside);
    EXPECT_TRUE(Resembles(blurred, {80, 80, 80}, 50));
    EXPECT_EQ(Seen(outside), blurred);
    // A single draw call: the kept blur is shown again and the square is not drawn anew.
    EXPECT_EQ(Graphics::LastFrame().DrawCalls, 1);
    square.Transform().SetPosition(outside);
    EXPECT_TRUE(Resembles(Seen(outside), Color::White));

    Clock::Tick();
    square.Transform().SetPosition({});
    EXPECT_TRUE(Resembles(Seen(outside), Color::White)) << "it moves at every third frame";
    Clock::Tick();
    Clock::Tick();
    EXPECT_EQ(Seen(outside), blurred);
}

TEST_F(Drawing, EveryEffectDrawsWithSamplesAndAtALowerScale) {
    View.Orthographic = false;
    View.BackgroundColor = Blue;
    QualitySettings::Current().AntiAliasing = 4;
    auto& effects = View.SceneObject().AddComponent<PostProcessing>();
    effects.RenderScale = .5f;
    effects.Profile.DepthOfField.Enabled = effects.Profile.MotionBlur.Enabled = true;
    effects.Profile.MotionBlur.Settings.FrameBlending = .5f;
    MeshRenderer& square = AddSquare(Red);
    EXPECT_TRUE(Resembles(Seen(), Red));
    // The frame kept from before is mixed in by half, so red and blue come out in equal parts.
    square.SetEnabled(false);
    EXPECT_TRUE(Resembles(Seen(), {128, 0, 127}));
}

TEST_F(Drawing, ATrailFollowsAndRunsOutWithoutBeingDrawn) {
    Clock::SetCaptureFrameRate(10);
    auto& trail = Add<TrailRenderer>();
    trail.Time = 1;
    trail.StartWidth = trail.EndWidth = .4f;
    trail.EndColor = trail.StartColor = Red;
    for (const float x : {-.8f, -.4f, 0.f, .4f}) {
        trail.Transform().SetPosition({x, 0, 0});
        Application::RunFrame();
    }
    EXPECT_TRUE(Resembles(Seen({-.6f, 0, 0}), Red));
    trail.Emitting = false;
    // At 10 frames a second and a Time of 1, a point lasts 10 frames; 12 are enough for the last
    // one to go.
    for (int frame = 0; frame < 12; ++frame) Application::RunFrame();
    EXPECT_EQ(trail.PointCount(), 0u);
    // The clock is shared, and a rate left set here would carry over into later tests.
    Clock::SetCaptureFrameRate(0);
}

}  // namespace
