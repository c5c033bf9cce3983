/*
 * Checks small widgets: the adapters that retune a scene for tablets and phones, buttons that
 * react to holding or hovering, link labels, text and sprite effects, and a note that moves out of
 * the way. Scenes are built from text and observed after some frames; the last test works on its
 * object directly. Platform, device model and frame rate are global, so whoever changes them has
 * to put them back.
 */
#include "client/ClientComponents.h"
#include "client/input/UIControllerIconEmbedText.h"
#include "client/spare/ButtonReactions.h"
#include "client/spare/LinkButtons.h"
#include "client/spare/MobileWidgets.h"
#include "client/spare/UIBounce.h"
#include "client/ui/FreePlace.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "common/core/Platform.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "tests/stage/ui/Interface.h"
#include "vantle/core/Clock.h"
#include "vantle/core/Device.h"

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;

namespace {

// Stands in for the step that opens a link, so a test sees what got past the label's own check and
// nothing is really opened.
class LinkRecorder : public OpenWebURLLabel {
public:
    std::string Opened;
    void OpenURL(std::string_view url) override { Opened += url; }
};

class SmallWidgetsTest : public Interface, public Trackable {
public:
    void Count() { ++Calls; }

protected:
    using PlatformType = Veskaran::Common::PlatformType;

    void SetUp() override {
        Interface::SetUp();
        RegisterClientComponents();
    }
    void TearDown() override {
        // Clears the world as well, so no widget of the test lives on under the restored platform.
        Become(PlatformType::DRMFree, _ownModel);
        Interface::TearDown();
    }
    // The world goes first, so nothing built for the old device is left when the new one is set. A
    // scene has to be shown after this call, not before.
    static void Become(PlatformType platform, const std::string& model) {
        World::Clear();
        Veskaran::Common::Platform::SetPlatform(platform, ToResourcePlatform(platform));
        Device::Current().Model = model;
    }

    int Calls = 0;

private:
    // Read when the fixture is made, before a test can change the model.
    const std::string _ownModel = Device::Current().Model;
};

TEST_F(SmallWidgetsTest, AdaptersRetuneForTabletAndPhone) {
    const struct {
        PlatformType Platform;
        const char* Model;
        // ClipShift is the resulting y of the panel: the phone's offset of 20 moves it down to
        // -20. The particles grow with the scale of their transform, from 1 to 2 or 3.
        float FontSize, ButtonHeight, ButtonFontSize, ClipShift, ParticleSize;
        bool IsHiderShown;
    } devices[] = {{PlatformType::DRMFree, "", 20, 40, 20, 0, 1, true},
                   {PlatformType::iOS, "iPad", 24, 48, 24, 0, 2, false},
                   {PlatformType::iOS, "iPhone", 30, 68, 26, -20, 3, false}};
    for (const auto& device : devices) {
        SCOPED_TRACE(device.Model);
        Become(device.Platform, device.Model);
        Show(
            R"("Text": {"UILabel": {"FontSize": 20}, "MobileLabelFontAdapter": {"FontSize": 24, "FontSizePhone": 30}},
            "Button": {"UISprite": {"Sprite": "kit/white", "Size": [100, 40]}, "ButtonMobileResizer": {},
                       "Children": {"Word": {"UILabel": {"Text": "Go", "FontSize": 20}}}},
            "Clip": {"UIPanel": {"Clipping": "Soft"}, "MobilePanelClipAdapter": {"OffsetPhone": [10, 20]}},
            "Sparks": {"ParticleSystem": {"Size": 1}, "MobileParticleSystemScaleAdapter": {},
                       "MobileTransformAdapter": {"Scale": 2, "ScalePhone": 3}},
            "Hider": {"UIMobileHider": {}})");
        EXPECT_EQ(The<UIText>("Text").FontSize(), device.FontSize);
        // Only the height grows, to 48 on the tablet and 68 on the phone; the width stays at 100.
        EXPECT_EQ(The<UISprite>("Button").Size(), Vector2(100, device.ButtonHeight));
        EXPECT_EQ(The<UIText>("Word").FontSize(), device.ButtonFontSize);
        EXPECT_EQ(PlaceOf("Clip").y, device.ClipShift);
        EXPECT_EQ(The<ParticleSystem>("Sparks").Size.Max, device.ParticleSize);
        EXPECT_EQ(Object("Hider").ActiveSelf(), device.IsHiderShown);
    }
}

TEST_F(SmallWidgetsTest, AnAnchorIsShiftedOnceHoweverOftenItIsAdapted) {
    Become(PlatformType::iOS, "iPad");
    Show(R"("Thing": {"UIAnchor": {"Offset": [5, 0]}, "MobileTransformAdapter": {"Offset": [10, 0]}})");
    // Applies the settings a second time. The shift must not add up: 5 + 10 = 15, not 25.
    The<MobileTransformAdapter>("Thing").OnApplyMobileSettings();
    Frames();
    EXPECT_EQ(PlaceOf("Thing").x, 15);
}

TEST_F(SmallWidgetsTest, AHeldButtonFiresOnceAndOnlyAfterItsTime) {
    Show(R"("Button": {"From": "kit/Button", "UILongPressButton": {"ConfirmDuration": 1}})");
    The<UILongPressButton>("Button").Clicked.Add(this, &SmallWidgetsTest::Count);
    MoveTo({});
    // 45 frames fall short of the duration, while 150 go well past it, so a button that fired
    // repeatedly would be counted more than once. Calls runs on through both rounds.
    for (const auto& [frames, calls] : {std::pair(45, 0), {150, 1}}) {
        Press(true);
        Frames(frames);
        Press(false);
        Frames(10);
        EXPECT_EQ(Calls, calls);
    }
}

TEST_F(SmallWidgetsTest, AButtonsPartsFollowThePointer) {
    Show(R"("Button": {"From": "kit/Button", "UIOffset": {"TweenTarget": "Mark", "Hover": [0, 6]},
        "ButtonStateListener": {"Items": ["Calm"]}, "Children": {"Mark": {}, "Calm": {}}})");
    MoveTo({});
    Frames(15);
    EXPECT_EQ(PlaceOf("Mark"), Vector2(0, 6));
    EXPECT_FALSE(Object("Calm").ActiveSelf());
    MoveTo({300, 300});
    // Too few frames to count on the mark being back in place. Disabling the offset below has to
    // put it there at once.
    Frames(3);
    EXPECT_TRUE(Object("Calm").ActiveSelf());
    The<UIOffset>("Button").SetEnabled(false);
    EXPECT_EQ(PlaceOf("Mark"), Vector2::Zero);
}

TEST_F(SmallWidgetsTest, ABounceThatIsStoppedMidwayIsAtRest) {
    Show(R"("Thing": {"Position": [5, 0], "UIBounce": {"BounceTween": {"To": {"Position": [5, 40]}}}})");
    The<UIBounce>("Thing").StartBouncing();
    // Stops the movement in mid-air, where a mere halt would leave the thing above its place.
    Frames(25);
    EXPECT_GT(PlaceOf("Thing").y, 10);
    The<UIBounce>("Thing").StopBouncing();
    Frames(5);
    EXPECT_EQ(PlaceOf("Thing"), Vector2(5, 0));
}

TEST_F(SmallWidgetsTest, OnlyAClickOnAWebLinkOpensIt) {
    const std::pair<const char*, const char*> labels[] = {
        {"[url=https://example.org]Link[/url]", "https://example.org"},
        {"[url=file:///etc]Link[/url]", ""},
        {"Text", ""}};
    for (const auto& [text, opened] : labels) {
        // Gives each label a fresh recorder, so an address from the round before can't be taken
        // for a new one.
        World::Clear();
        Show(R"("Label": {"From": "kit/Text", "UICollider": {}})");
        The<UIText>("Label").SetText(text);
        const auto& link = Object("Label").AddComponent<LinkRecorder>();
        Frames();
        Click({});
        EXPECT_EQ(link.Opened, opened);
    }
}

TEST_F(SmallWidgetsTest, AnArcDropsItsEndsASkewLeansAndATextureDrifts) {
    Show(
        R"("Flat": {"UILabel": {"Text": "HHHHHHHHH"}}, "Arc": {"UILabelArc": {"Text": "HHHHHHHHH", "Offset": 30}},
        "Skewed": {"UISprite": {"Sprite": "kit/white", "Size": [20, 20]}, "UIWidgetSkew": {"Skew": [0.5, 0]}},
        "Water": {"UITexture": {}, "UITextureScroller": {"Angle": 90, "Speed": 1, "Amplitude": 0}})");
    // Corners in drawing order: the front one belongs to the first letter and the back one to the
    // last, which are the ends that the arc lowers.
    const auto corners = [&](const char* name) { return The<UIWidget>(name).Geometry(1).Vertices; };
    EXPECT_LT(corners("Arc").front().Position.y, corners("Flat").front().Position.y - 2);
    EXPECT_LT(corners("Arc").back().Position.y, corners("Flat").back().Position.y - 2);
    const auto skewed = corners("Skewed");
    // The skew is an angle in radians. Along the upright edge x moves by tan(0.5), about 0.55, for
    // each unit of y, so by about 10.9 for a height of 20.
    EXPECT_NEAR(skewed[1].Position.x - skewed[0].Position.x,
                std::tan(0.5f) * (skewed[1].Position.y - skewed[0].Position.y), 0.01f);

    const Vector2 before = The<UITexture>("Water").UvOffset();
    Frames(25);
    // At 90 degrees the drift runs along v alone, and without amplitude nothing sways it: half a
    // unit in 25 frames.
    EXPECT_LT(Distance(The<UITexture>("Water").UvOffset() - before, Vector2(0, 0.5f)), 0.01f);
}

TEST_F(SmallWidgetsTest, ASentenceIsSplitAtItsGlyphAndCentred) {
    Do(InputEvents::PadAttached{0, "Pad", PadFamily::XboxOne});
    // The button is pressed before the sentence is set, so the pad is in use when its glyph is
    // chosen.
    Do(InputEvents::PadChanged{0, PadControl::Action1, 1});
    Show(
        R"("Sentence": {"UIControllerIconEmbedText": {"Label": "Before", "LabelRight": "After", "CenterOnScreen": true},
        "Children": {"Before": {"UILabel": {"Pivot": "Right"}}, "After": {"UILabel": {"Pivot": "Left"}}}})");
    The<UIControllerIconEmbedText>("Sentence").SetTextWithEmbeddedIcon("To go on, press <controller_icon>.");
    EXPECT_EQ(The<UIText>("After").Text(), ".");
    // The left part ends where the right part begins, so the whole leans to the left by half the
    // difference of their widths. Widths of 200 and 10, for example, reach from -200 to 10 and
    // need a shift of 95.
    const float overhang = The<UIText>("Before").Width() - The<UIText>("After").Width();
    // Without this, two empty parts would pass the next check with a shift of 0.
    EXPECT_GT(overhang, 50);
    EXPECT_NEAR(PlaceOf("Sentence").x, overhang / 2, 1);
}

TEST_F(SmallWidgetsTest, ANoteGivesWayAsFastOnASlowMachine) {
    const int usualRate = Clock::CaptureFrameRate();
    const Rect note{-100, -30, 200, 60}, room{-500, -300, 1000, 600};
    for (const int framesPerSecond : {60, 10}) {
        Clock::SetCaptureFrameRate(framesPerSecond);
        FreePlace place;
        // The first call has nothing to avoid and settles the note at its wished place. From the
        // next one on, something covers it exactly, and the shortest way out is its height of 60,
        // up or down.
        place.Next({}, note, {}, room);
        Vector2 at;
        // Half a second at either rate: 30 small steps or 5 large ones. A step of fixed size per
        // frame would fall behind at the low rate.
        for (int frame = 0; frame < framesPerSecond / 2; ++frame) {
            Clock::Tick();
            at = place.Next({}, note, {note}, room);
        }
        EXPECT_GT(std::abs(at.y), 58) << framesPerSecond;
    }
    // The rate is global, so later tests would run at 10 frames a second without this.
    Clock::SetCaptureFrameRate(usualRate);
}

}  // namespace
