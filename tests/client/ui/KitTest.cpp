/*
 * Drives the kit's buttons, tabs, slider, text fields and lists, and the localised labels and
 * pictures, as a player would meet them. A test builds its scene from text with Show, sends
 * pointer, key and wheel events or switches the language, and then reads the state of the
 * components. Where something glides or is laid out, frames have to run between the event and the
 * check. The language belongs to a singleton that outlives the fixture, so it is put to English
 * both before and after a test.
 */
#include "client/ClientComponents.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "client/ui/localised/FontRemapper.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/controls/UIPopupList.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UISlider.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/window/Desktop.h"
#include "tests/stage/ui/Interface.h"

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;
using namespace Veskaran::VantleCommon;

namespace {

class KitTest : public Interface, public Trackable {
public:
    void Count() { ++Calls; }

protected:
    void SetUp() override {
        Interface::SetUp();
        RegisterClientComponents();
        Speak(StringTableLanguage::English);
    }
    void TearDown() override {
        Speak(StringTableLanguage::English);
        Interface::TearDown();
    }
    static void Speak(StringTableLanguage language) { StringTable::Instance()->SetLanguage(language); }
    // A modifier goes down before the key and comes up after it, so that the two are read as a
    // combination. Both are up again at the end, so one stroke can't colour the next.
    static void Strike(Key key, Key with = Key::None) {
        if (with != Key::None) Do(InputEvents::KeyChanged{with, true});
        Do(InputEvents::KeyChanged{key, true});
        Do(InputEvents::KeyChanged{key, false});
        if (with != Key::None) Do(InputEvents::KeyChanged{with, false});
    }
    // The pointer covers a tenth, half and then all of the way, so the control sees a movement and
    // not one jump. It rests at the goal for 30 frames with the button still down, which gives
    // whatever follows it time to arrive. A test that wants to see things settle after the release
    // runs more frames itself.
    static void Drag(Vector2 from, Vector2 to) {
        MoveTo(from);
        Press(true);
        for (const float part : {.1f, .5f, 1.f}) MoveTo(Lerp(from, to, part));
        Frames(30);
        Press(false);
    }

    int Calls = 0;
};

TEST_F(KitTest, AButtonShowsItsStateAndIgnoresClicksWhileDisabled) {
    Show(R"("Go": {"From": "kit/Button", "UIButton": {"Text": "UI_BACK"}})");
    UIButton& button = The<UIButton>("Go");
    button.Clicked.Add(this, &KitTest::Count);
    // Taken before the pointer touches the button, because the pressed label is measured against
    // it.
    const Vector2 rest = PlaceOf("Label");
    MoveTo({});
    Press(true);
    Frames(5);
    EXPECT_EQ(button.Face->Sprite(), "kit/button-pressed");
    EXPECT_EQ(PlaceOf("Label").y, rest.y - 4);
    Press(false);
    MoveTo({300, 0});
    Frames(10);
    EXPECT_EQ(button.Face->Sprite(), "kit/button-idle");
    EXPECT_NEAR(PlaceOf("Label").y, rest.y, .001);
    EXPECT_EQ(button.Label->Text(), "Back");

    // The press and release above have already counted as one click, so this one must leave Calls
    // at 1.
    button.SetInteractive(false);
    Click({});
    EXPECT_EQ(button.Face->Sprite(), "kit/button-off");
    EXPECT_EQ(Calls, 1);
}

TEST_F(KitTest, OfSiblingTabsOneStaysChosen) {
    Show(R"("Tabs": {"UIGrid": {"CellSize": 120}, "Children": {
             "A": {"From": "kit/Tab", "UIToggle": {"Value": true}}, "B": {"From": "kit/Tab"}}},
         "Other": {"From": "kit/Tab", "Position": [0, 100], "UIToggle": {"Value": true}})");
    // Cells are 120 wide, so B lies at x = 120. The second click must not switch it off, or the
    // group would have nothing chosen. Other has a different parent and is therefore no rival of A
    // and B.
    Click({120, 0});
    Click({120, 0});
    EXPECT_FALSE(The<UIToggle>("A").Value());
    EXPECT_TRUE(The<UIToggle>("B").Value());
    EXPECT_TRUE(The<UIToggle>("Other").Value());
}

TEST_F(KitTest, ASliderFollowsThePointerInSteps) {
    Show(R"("Volume": {"From": "kit/Slider", "UISlider": {"Steps": 5}})");
    UISlider& slider = The<UISlider>("Volume");
    slider.DragFinished.Add(this, &KitTest::Count);
    // Five steps allow the values 0, .25, .5, .75 and 1, which is why an exact comparison works
    // here.
    Click({30, 0});
    EXPECT_EQ(slider.Value(), .75f);
    // The goal lies far past the left end and off the slider's height: the value stops at 0 and
    // the drag isn't lost. The click before it counts as a finished drag too, hence two calls.
    Drag({35, 0}, {-400, 100});
    EXPECT_EQ(slider.Value(), 0);
    EXPECT_EQ(Calls, 2);
}

TEST_F(KitTest, AFieldEditsWholeCharactersAndKeepsItsKeysToItself) {
    Show(R"("Name": {"From": "kit/Field", "UIInput": {"CharacterLimit": 8, "Next": "../Age"}},
         "Age": {"From": "kit/Field", "Position": [0, -50], "UIInput": {"Validation": "Integer", "IsPassword": true, "Eye": "../Eye"}},
         "Eye": {"From": "kit/Toggle", "Position": [0, -100]})");
    InputController::GenerateSingletonInstance();
    UIInput &name = The<UIInput>("Name"), &age = The<UIInput>("Age");
    name.Submitted.Add(this, &KitTest::Count);
    Click({});
    Do(InputEvents::TextTyped{"Größe"});
    // From the end of the word, one step left and a Backspace take out the ß. Shift+Home then
    // selects "Grö", and cutting it leaves "e". Both ö and ß are two bytes long in UTF-8, so
    // editing by bytes would tear them.
    Strike(Key::LeftArrow);
    Strike(Key::Backspace);
    Strike(Key::Home, Key::LeftShift);
    Strike(Key::X, Key::LeftControl);
    EXPECT_EQ(name.Value(), "e");
    // Two pastes and the "e" make 7 characters. With a limit of 8, only the G of the third paste
    // still fits.
    for (int i = 0; i < 3; ++i) Strike(Key::V, Key::LeftControl);
    EXPECT_EQ(name.Value(), "GröGröGe");
    name.SetValue("UI_BACK");
    EXPECT_EQ(name.Label->Text(), "UI_BACK");

    // Return submits the name and is still held when the field loses its focus. The game must not
    // take that same press as the end of the turn.
    Do(InputEvents::KeyChanged{Key::Return, true});
    name.SetFocused(false);
    Frames(3);
    EXPECT_EQ(Calls, 1);
    EXPECT_FALSE(InputController::Actions().EndTurn().IsPressed());
    Do(InputEvents::KeyChanged{Key::Return, false});

    Click({});
    Strike(Key::Tab);
    // As an integer, the text may have a minus only in front: the x and the second minus are
    // dropped, which leaves "-12".
    Do(InputEvents::TextTyped{"-1x-2"});
    // Copying from a covered password must do nothing, so the clipboard still holds what was cut
    // from the name.
    Strike(Key::A, Key::LeftControl);
    Strike(Key::C, Key::LeftControl);
    EXPECT_EQ(age.Value(), "-12");
    EXPECT_EQ(age.Label->Text(), "•••");
    EXPECT_EQ(Desktop::Clipboard(), "Grö");
    Click({0, -100});
    EXPECT_EQ(age.Label->Text(), "-12");
    EXPECT_TRUE(age.IsFocused());
    // Hiding the field covers the password again, although the eye had uncovered it.
    age.SceneObject().SetActive(false);
    EXPECT_EQ(age.Label->Text(), "•••") << "the next to come here doesn't read it";
}

TEST_F(KitTest, ATextAreaFollowsItsCaretAndTheWheel) {
    Show(R"("Letter": {"From": "kit/TextArea"})");
    UIInput& letter = The<UIInput>("Letter");
    const UIScrollView& view = The<UIScrollView>("Window");
    Click({});
    for (int line = 0; line < 12; ++line) {
        Do(InputEvents::TextTyped{"A line"});
        Strike(Key::Return);
    }
    Do(InputEvents::TextTyped{"The last"});
    Frames(30);
    EXPECT_NEAR(view.Progress().y, 1, 0.05);
    // The caret is on the thirteenth line, so twelve steps up bring it to the first, and the view
    // has to follow.
    for (int line = 0; line < 12; ++line) Strike(Key::UpArrow);
    Frames(30);
    EXPECT_NEAR(view.Progress().y, 0, 0.05);

    const int caret = letter.Caret();
    // The wheel moves the view and not the caret. The view must also stay away from the caret
    // during the frames that follow.
    Do(InputEvents::WheelTurned{{0, -2}});
    Frames(30);
    EXPECT_GT(view.Progress().y, 0.2);
    EXPECT_EQ(letter.Caret(), caret);
}

TEST_F(KitTest, AListScrollsByWheelDragAndBarAndStopsAtItsEnds) {
    Show(R"("List": {"From": "kit/ScrollView"})");
    UIScrollView& view = The<UIScrollView>("View");
    std::vector<UIToggle*> rows;
    for (int i = 0; i < 20; ++i) rows.push_back(Prefab("kit/Row").Create<UIToggle>(view.Content));
    Frames();
    // Upper edge of the first row: its centre plus half of a row's height of 36.
    const auto top = [&] { return rows[0]->Transform().Position().y + 18; };
    EXPECT_NEAR(top(), 120, .01);

    MoveTo({});
    // Far more than the list is long. The 20 rows are 720 high and the window reaches from 120 to
    // -120, so at the end the upper edge stands at 720 - 120 = 600.
    Do(InputEvents::WheelTurned{{0, -100}});
    Frames(60);
    EXPECT_NEAR(top(), 20 * 36 - 120, .01);
    Drag(PlaceOf("Thumb"), {PlaceOf("Thumb").x, 300});
    EXPECT_NEAR(top(), 120, .01);
    // Pulls the list down although it is already at its top. It yields while held and springs back
    // to 120 after the release.
    Drag({0, 100}, {0, -100});
    EXPECT_LT(top(), 100) << "it gives way";
    Frames(60);
    EXPECT_NEAR(top(), 120, .01);
    EXPECT_FALSE(rows[0]->Value()) << "a drag chooses nothing";

    // Row 10 is centred when the upper edge is at 10 * 36 + 18 = 378, which lies between the ends
    // 120 and 600, so no stop interferes.
    view.CenterOn(rows[10]->Transform());
    Frames(60);
    EXPECT_NEAR(rows[10]->Transform().Position().y, 0, .01);
    // One row of 36 fits into the window of 240: the list must return to its top by itself and put
    // its bar away.
    for (int i = 1; i < 20; ++i) World::Destroy(rows[i]->SceneObject());
    Frames(60);
    EXPECT_NEAR(top(), 120, .01);
    EXPECT_FALSE(Object("Bar").ActiveSelf());
}

TEST_F(KitTest, APopupListClosesOnAChoiceOrAClickBesideIt) {
    Show(R"("Clan": {"From": "kit/PopupList", "UIPopupList": {"Items": ["Wolf", "Bear", "Rat"]}})");
    UIPopupList& list = The<UIPopupList>("Clan");
    list.Changed.Add(this, &KitTest::Count);
    Click({});
    Click({0, -77});
    EXPECT_EQ(list.Label->Text(), "Bear");
    Click({});
    EXPECT_TRUE(list.IsOpen());
    // Beside the list: it closes without a choice, so the count stays at the one change to Bear.
    Click({400, 200});
    EXPECT_FALSE(list.IsOpen());
    EXPECT_EQ(Calls, 1);
}

TEST_F(KitTest, LabelsFollowTheLanguageOnlyForKeys) {
    Show(
        R"("Key": {"UILabel": {"Text": "UI_BACK", "Spacing": [2, 0]}}, "Hidden": {"UILabel": {"Text": "UI_ON"}},
         "Plain": {"UILabel": {"Text": "UI_OFF"}}, "Player": {"UILabel": {}})");
    The<UILabel>("Plain").SetText("A sentence.");
    // The name equals a key of the table on purpose: what a player has written is never
    // translated.
    The<UILabel>("Player").SetPlayerText("UI_BACK");
    // This label is inactive while the language changes and has to catch up when it is shown
    // again.
    Object("Hidden").SetActive(false);
    Speak(StringTableLanguage::German);
    Object("Hidden").SetActive(true);
    for (const auto& [name, text] :
         {std::pair{"Key", "Zurück"}, {"Hidden", "An"}, {"Plain", "A sentence."}, {"Player", "UI_BACK"}})
        EXPECT_EQ(The<UILabel>(name).Text(), text);

    UILabel& label = The<UILabel>("Key");
    // Japanese drops the extra spacing, but the label must remember its own value of 2 for the way
    // back.
    Speak(StringTableLanguage::Japanese);
    EXPECT_EQ(label.Spacing().x, 0);
    Speak(StringTableLanguage::English);
    EXPECT_EQ(label.Spacing().x, 2);
    // The rule names both a font and a style, so it does nothing until the label turns bold.
    FontRemapper::Instance()->Remappings = {{"Text", FontStyle::Bold, "Title"}};
    EXPECT_EQ(label.FontName(), "Text");
    label.SetStyle(FontStyle::Bold);
    EXPECT_EQ(label.FontName(), "Title");
}

TEST_F(KitTest, PicturesAndObjectsFollowTheLanguage) {
    Show(R"("Sprite": {"UISprite": {}, "UIButton": {},
             "UILocalizedSprite": {"DefaultSpriteName": "icons/sun", "OverrideSpriteName": {"German": "icons/moon"}}},
         "Logo": {"UISprite": {}, "UILocalizedLogo": {"LogoSprite": "."}},
         "German": {"EnableForLanguages": {"Languages": ["German"]}})");
    EXPECT_TRUE(The<UISprite>("Logo").Data());
    // The component sits on the very object that it switches off, so it must hear of a new
    // language while inactive.
    EXPECT_FALSE(Object("German").ActiveSelf());
    Speak(StringTableLanguage::German);
    EXPECT_TRUE(Object("German").ActiveSelf());
    // The picture has to reach the button's normal state as well, since the button sets the sprite
    // by its state.
    EXPECT_EQ(The<UIButton>("Sprite").Normal.Sprite, "icons/moon");
    Speak(StringTableLanguage::English);
    EXPECT_EQ(The<UISprite>("Sprite").Sprite(), "icons/sun");
}

}  // namespace
