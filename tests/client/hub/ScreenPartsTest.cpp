/*
 * Checks small parts of the hub's interface against a started program. Most tests build an object
 * from a few lines of template text, let frames or seconds pass and read the widget back. Each of
 * these tests has a fixture of its own, whose constructor brings the program to the frontend
 * before the body runs. The last test needs no program: it hands the developer GUI a recorder and
 * compares the rectangles it was asked for.
 */
#include "client/hub/debug/GUIHelpers.h"
#include "client/hub/debug/ScreenPosition.h"
#include "client/session/GameUnloading.h"
#include "client/spare/SpriteCutoffTweener.h"
#include "common/core/Time.h"
#include "common/text/LetterCase.h"
#include "localisation/StringTable.h"
#include "stage/render/Texture.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {
namespace {

class ScreenPartsTest : public RunningGame {
protected:
    // The base constructor has to come first, since it registers the scene templates that
    // StartProgram loads. If the frontend isn't reached, the ASSERT in there is a fatal failure
    // and GoogleTest skips the test's body.
    ScreenPartsTest() { StartProgram(); }

    static Vantle::SceneObject& Make(const std::string& text) {
        // Every call reuses the name "Part", so a new text has to replace the one before it.
        Vantle::RegisterTemplateText("Part", text);
        return Vantle::Template::Load("Part")->Instantiate();
    }
};

TEST_F(ScreenPartsTest, AnObjectStaysOnlyWherePlatformAndScreenAreBothListed) {
    // The tests run as DRMFree on a Monitor. The second case fails on the platform, the third on
    // the screen, and the last shows that a missing list counts as listing nothing.
    const std::pair<std::string, bool> cases[] = {
        {R"("Platforms": ["Android", "DRMFree"], "DeviceScreens": ["Monitor"])", true},
        {R"("Platforms": ["Android"], "DeviceScreens": ["Monitor"])", false},
        {R"("Platforms": ["DRMFree"], "DeviceScreens": ["Phone"])", false},
        {R"("Platforms": ["DRMFree"])", false}};
    for (const auto& [fields, stays] : cases)
        EXPECT_EQ(Make(R"({"EnableForPlatforms": {)" + fields + "}}").ActiveSelf(), stays) << fields;
}

TEST_F(ScreenPartsTest, EachTroubleWithSavesHasItsWords) {
    // Goes through the enumeration itself, so a new kind of trouble fails here until the string
    // table has its UI_SAVE_ text.
    for (const VantleCommon::SaveTrouble trouble : GetValues<VantleCommon::SaveTrouble>())
        EXPECT_TRUE(
            VantleCommon::StringTable::Instance()->TryGetText("UI_SAVE_" + Common::ToUpper(NameOf(trouble))))
            << NameOf(trouble);
}

TEST_F(ScreenPartsTest, TheUnloadingPanelFadesDuringAPauseAndEndsIt) {
    auto& menu = *Make(R"({"From": "kit/Root"})").Component<Vantle::UIPanel>();
    Vantle::SceneObject& cover = Make(R"({"From": "hub/UnloadingPanel"})");
    auto& unloading = *cover.Component<GameUnloading>();
    Time::SetPaused(true);
    unloading.StartRoutine(unloading.Transition(Scenes::Empty));
    // The fade has to run on although the game is paused. After 0.75 of about one second the menu
    // is down to 0.25 and the cover up to 0.75.
    Seconds(0.75f);
    EXPECT_NEAR(menu.Alpha(), 0.25f, 0.1f);
    EXPECT_NEAR(cover.Component<Vantle::UIPanel>()->Alpha(), 0.75f, 0.1f);

    EXPECT_TRUE(Reach(Scenes::Empty));
    Frames(3);
    EXPECT_FALSE(Time::Paused());
    // The panel has to be gone as well, so it is searched for in the world and not read through
    // the references from before the scene change.
    EXPECT_EQ(Vantle::World::Find<GameUnloading>(), nullptr);
}

TEST_F(ScreenPartsTest, ACutoffFadeStartsOverWhenItIsPlayedAgain) {
    Vantle::SceneObject& sprite =
        Make(R"({"UISprite": {"MaterialName": "WidgetCutoff"}, "SpriteCutoffTweener": {}})");
    const auto cutoff = [&] { return sprite.Component<Vantle::UIWidget>()->Material()->GetFloat("_Cutoff"); };
    auto& tweener = *sprite.Component<VantleCommon::SpriteCutoffTweener>();
    EXPECT_EQ(cutoff(), 1);
    tweener.Play();
    Seconds(0.65f);
    EXPECT_GT(cutoff(), 0);
    // Played again at 0.65 s, the fade is at 0 after another 0.4 s and back at 1 by 0.9 s. Had the
    // first run gone on, it would be 1.05 s old here and already past its low point.
    tweener.Play();
    Seconds(0.4f);
    EXPECT_EQ(cutoff(), 0);
    Seconds(0.5f);
    EXPECT_EQ(cutoff(), 1);
}

// Notes where it is asked to draw; every letter is 10 wide and 15.5 high.
struct PlacesGui : Vantle::ImmediateGui {
    // Only labels and groups are noted, and the end of a group adds a full stop, so the string
    // also shows which labels lie inside a group.
    void Note(const Vantle::GuiRect& at) {
        Places += Common::Format("({0} {1} {2} {3})", at.x, at.y, at.Width, at.Height);
    }
    void Label(const Vantle::GuiRect& place, std::string_view, const Vantle::Color&) override { Note(place); }
    Vantle::Vector2 Measure(std::string_view text) const override { return {10 * float(text.size()), 15.5f}; }
    void BeginGroup(const Vantle::GuiRect& place) override { Note(place); }
    void EndGroup() override { Places += '.'; }
    void Picture(const Vantle::GuiRect&, const std::shared_ptr<Vantle::Texture>&,
                 const Vantle::Color&) override {}
    bool Button(const Vantle::GuiRect&, std::string_view) override { return false; }
    std::string TextField(const Vantle::GuiRect&, std::string_view) override { return ""; }
    void CopyToClipboard(std::string_view) override {}

    std::string Places;
};

TEST(DeveloperGuiTest, LabelsTakeTheRoomOfTheirTexts) {
    PlacesGui gui;
    GUIHelpers::DrawLabel(gui, "abc", {5, 6});
    GUIHelpers::ListStrings(gui, 1, 2, {"a", "bc"});
    // "abc" measures 30 by 15.5 and gets 38 by 19.5, a margin of 8 and 4. Listed strings get the 8
    // in width only and lie 15 apart, placed relative to their group.
    EXPECT_EQ(gui.Places, "(5 6 38 19.5)(1 2 400 40)(0 0 18 15.5)(0 15 28 15.5).");

    const Vantle::GuiRect screen = VantleCommon::ScreenPosition::Fill();
    EXPECT_EQ(VantleCommon::ScreenPosition::TopRight(100, 20, 8).x, screen.Width - 108);
    const Vantle::GuiRect picture = VantleCommon::ScreenPosition::Image(480, 160, Vantle::Texture(3, 2));
    // 480 falls on half the width and 160 on a quarter of the height, which fits a layout of 960
    // by 640. The picture's own width of 3 isn't scaled.
    EXPECT_EQ(picture.x, screen.Width / 2);
    EXPECT_EQ(picture.y, screen.Height / 4);
    EXPECT_EQ(picture.Width, 3);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
