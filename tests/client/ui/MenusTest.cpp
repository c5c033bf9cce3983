/*
 * Plays through the menus, message and prompt boxes, confirm panel, navigation bar and pickers
 * with mouse, keys and gamepad. Tests of callbacks mostly let them append a word to the string
 * Calls, so one comparison shows which were made, how often and in what order. Boxes slide in and
 * may refuse answers for a while, so the number of frames between two inputs is part of what is
 * tested. Two plain tests at the end need no scene and check the placing of blocks in a wall and
 * the filter for web links.
 */
#include "client/ClientComponents.h"
#include "client/hud/encounters/EncounterBackground.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PauseManager.h"
#include "client/spare/UIGridDynamicSize.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/PromptPanel.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/menus/UISideScrollingList.h"
#include "client/ui/widgets/OpenURL.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"
#include "tests/stage/ui/Interface.h"

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;

namespace {

// Counts how often its input is off.
class CountingHost : public SceneBehaviour, public IMenuHost {
public:
    int Blocks = 0;

    // The sum goes up when input is switched off and down when it comes back. A host that is
    // switched off twice would show 2, so a value of 1 also proves that the boxes share one block.
    void SetInputEnabled(bool enabled) override { Blocks += enabled ? -1 : 1; }
    Vector3 ParkingPlace() const override { return {}; }
};

class MenusTest : public Interface {
protected:
    void SetUp() override {
        Interface::SetUp();
        RegisterClientComponents();
    }

    static void Escape() {
        Do(InputEvents::KeyChanged{Key::Escape, true});
        Do(InputEvents::KeyChanged{Key::Escape, false});
    }
    static void Pad(PadControl control) {
        Do(InputEvents::PadChanged{0, control, 1});
        Do(InputEvents::PadChanged{0, control, 0});
    }
    // Until a box that has opened by itself takes answers.
    static void AwaitBox() { Frames(65); }
    // The panel instances used by the tests, such as PromptPanel's, come with this prefab, so it
    // has to be shown before they are asked for.
    OverlayUI& ShowOverlay() {
        Show(R"("Overlay": {"From": "hud/Overlay"})");
        return *OverlayUI::Instance();
    }
    // The groups A with A1 and A2, and B with B1; then the plain entry C.
    UILabelButtonMenu& ShowGroups() {
        std::string entries;
        for (const char* name : {"A", "A1", "A2", "B", "B1", "C"})
            entries += '"' + std::string(name) + R"(": {"From": "kit/MenuEntry"},)";
        Show(R"("Menu": {"From": "kit/Menu", "Children": {)" + entries + "}}");
        auto& menu = The<UILabelButtonMenu>("Menu");
        // Entries added from here on belong to this group until EndMenuGroup. B gets no callback
        // for closing, so its closing leaves no trace in Calls.
        menu.StartNewMenuGroup(
            Entry("A"), [this] { Calls += "+A"; }, [this] { Calls += "-A"; });
        for (const char* name : {"A1", "A2"}) menu.AddMenuItem(Entry(name));
        menu.EndMenuGroup();
        menu.StartNewMenuGroup(Entry("B"), [this] { Calls += "+B"; });
        menu.AddMenuItem(Entry("B1"));
        menu.EndMenuGroup();
        menu.AddMenuItem(Entry("C"));
        // Comes after the last entry, when the whole top level is known.
        menu.ConfigureSelectionForTopMenu();
        menu.SetActive(true);
        Frames();
        return menu;
    }
    UILabelButton* Entry(const char* name) const { return &The<UILabelButton>(name); }
    // Keeps only the pointer, so the text must outlive the callback; string literals do.
    auto Note(const char* call) {
        return [this, call] { Calls += call; };
    }

    std::string Calls;
};

TEST_F(MenusTest, AGroupPushesLaterRowsDownAndGivesWayToTheNext) {
    UILabelButtonMenu& menu = ShowGroups();
    Click(PlaceOf("A"));
    Frames(6);
    // Top rows are 52 apart and rows within a group 44. Closed, B lies at -52; the two rows of A
    // push it down to -140.
    EXPECT_EQ(PlaceOf("B").y, -52 - 2 * 44);
    EXPECT_EQ(Hit(PlaceOf("A2")), "A2");

    Click(PlaceOf("B"));
    // Twice the frames of a single opening, as A has to close and B to open.
    Frames(12);
    EXPECT_EQ(Calls, "+A-A+B");
    EXPECT_EQ(PlaceOf("C").y, -104 - 44);
    menu.OnBackPressed();
    Frames(6);

    // Going back in the middle of the opening leaves no row astray.
    Click(PlaceOf("A"));
    ASSERT_TRUE(menu.IsTweening());
    menu.OnBackPressed();
    Frames(6);
    EXPECT_EQ(PlaceOf("C").y, -104);
    EXPECT_EQ(Hit(PlaceOf("B")), "B");
}

TEST_F(MenusTest, AGreyedEntryStaysSoWhenItsGroupOpens) {
    ShowGroups();
    Entry("A1")->SetInteractive(false);
    // While the group is closed, its entries take no input whatever they are told. The wish is
    // remembered and takes effect on opening: A1 stays grey and A2 comes alive.
    Entry("A2")->SetInteractive(true);
    EXPECT_FALSE(Entry("A2")->IsInteractive());
    Click(PlaceOf("A"));
    Frames(6);
    EXPECT_FALSE(Entry("A1")->IsInteractive());
    EXPECT_TRUE(Entry("A2")->IsInteractive());
}

TEST_F(MenusTest, AGamepadEntersAGroupThatItOpensAndClosesItByLeaving) {
    UILabelButtonMenu& menu = ShowGroups();
    Do(InputEvents::PadAttached{0, "Pad", {}});
    Pad(PadControl::DPadDown);
    Pad(PadControl::Action1);
    Frames(6);
    ASSERT_EQ(menu.CurrentOpenSubMenu(), Entry("A"));
    EXPECT_TRUE(Entry("A1")->SelectionItem()->IsCurrent());
    // Down from A1 leads to A2 and then out of the group to B, which closes the group behind it.
    for (const char* name : {"A2", "B"}) {
        Pad(PadControl::DPadDown);
        Frames(8);
        EXPECT_TRUE(Entry(name)->SelectionItem()->IsCurrent()) << name;
    }
    EXPECT_EQ(menu.CurrentOpenSubMenu(), nullptr);

    // Marking an entry of a closed group has to open that group first, or the mark would sit on a
    // hidden row.
    menu.Mark(Entry("A2")->SelectionItem());
    Frames();
    EXPECT_EQ(menu.CurrentOpenSubMenu(), Entry("A"));
    EXPECT_TRUE(Entry("A2")->SelectionItem()->IsCurrent());
}

TEST_F(MenusTest, AGamepadCorrectsALineThatKeysReplace) {
    ShowOverlay();
    PromptPanel& prompt = *PromptPanel::Instance();
    std::string answer;
    const auto ask = [&] {
        prompt.ShowWithInputField(
            "Which code?", "12", "", "", [&](const std::string& line) { answer = line; }, nullptr, nullptr,
            InputValidation::Integer);
        Frames();
    };
    ask();
    // The preset "12" is replaced as a whole by the first key, not added to.
    Do(InputEvents::TextTyped{"7"});
    EXPECT_EQ(prompt.PromptInputField->Value(), "7");
    Escape();
    EXPECT_FALSE(prompt.IsShowing());

    Do(InputEvents::PadAttached{0, "Pad", {}});
    // A press before the box opens, so that the pad is the device last used when the question
    // comes up.
    Pad(PadControl::DPadUp);
    ask();
    using enum PadControl;
    // On the pad the preset stays and is corrected: Up turns the 2 into a 3, Right goes on to a
    // new place and Down gives a 9 there.
    for (const PadControl control : {DPadUp, DPadRight, DPadDown}) Pad(control);
    EXPECT_EQ(prompt.PromptInputField->Value(), "139");
    // Left goes to the 3 and Action3 deletes it, which leaves "19". Left again reaches the 1, and
    // Up makes it a 2.
    for (const PadControl control : {DPadLeft, Action3, DPadLeft, DPadUp}) Pad(control);
    Pad(Action1);
    EXPECT_EQ(answer, "29");
}

TEST_F(MenusTest, TheBarSpreadsItsButtonsAndForgetsThoseOfAnEndedHold) {
    Show(R"("Bar": {"From": "kit/NavigationBar"})");
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const auto add = [&](const char* call) {
        return bar.AddMouseKeyboardTouchButton(call, Note(call), UINavigationItemAlignment::Center);
    };
    // Clicks at the given places from left to right and hands back what they called, emptying the
    // record for the next round. The frames before let the buttons reach their places.
    const auto clickAt = [&](std::initializer_list<float> places) {
        Frames(15);
        for (const float x : places) Click({x, -326});
        return std::exchange(Calls, "");
    };
    add("1");
    // This button lives only as long as its hold, while the other two stay.
    Hold second = bar.Keep(add("2"));
    const auto third = add("3");
    // The first button takes the middle, the second goes to its right and the third to its left.
    EXPECT_EQ(clickAt({-200, 0, 200}), "312");
    second.Release();
    EXPECT_EQ(clickAt({-100, 0, 100}), "13");
    // A disabled button keeps its place, so the first one is still found at -100.
    bar.SetButtonState(third, ButtonState::Disabled);
    EXPECT_EQ(clickAt({-100, 100}), "1");
    const Hold hidden = bar.KeepHidden();
    EXPECT_EQ(clickAt({-100, 100}), "");
}

TEST_F(MenusTest, MessagesAreReadOneAfterAnotherAndHoldInputOnce) {
    OverlayUI& overlay = ShowOverlay();
    const auto& host = Object("Overlay").AddComponent<CountingHost>();
    // The second message is asked for by the answer to the first. It comes before the third,
    // although that one was queued earlier.
    overlay.ShowMessage("First", "", [&] { overlay.ShowMessage("Second", "", Note("second,")); });
    overlay.ShowMessage("Third", "", Note("third"));
    EXPECT_EQ(host.Blocks, 1);
    AwaitBox();
    Escape();
    Frames(15);
    EXPECT_TRUE(overlay.MessagePanel->TextLabel->IsVisible());
    // The dimming sheet must lie above the shelf and catch its clicks.
    EXPECT_EQ(Hit(PlaceOf("Shelf")), "Dim");
    // The second message takes this Escape after only 15 frames because the player's own answer
    // brought it up. The third opens by itself, so the next Escape comes too early for it.
    Escape();
    Escape();
    EXPECT_EQ(Calls, "second,") << "the third is closed before it can be read";
    AwaitBox();
    Escape();
    EXPECT_EQ(Calls, "second,third");
    EXPECT_EQ(host.Blocks, 0);
    // None of the presses may fall through the boxes and open the pause menu.
    EXPECT_FALSE(overlay.IsPauseMenuActive());
}

TEST_F(MenusTest, OnePressAnswersAMessageAndNotTheQuestionBehindIt) {
    OverlayUI& overlay = ShowOverlay();
    Do(InputEvents::PadAttached{0, "Pad", {}});
    Pad(PadControl::DPadUp);
    // Puts a question behind a message and presses twice. The "then," between the presses shows
    // which of them answered what: the first may only close the message.
    const auto callsAfter = [&](const auto& press) {
        PromptPanel::Instance()->ShowWithInputField(
            "Your name?", "Me", "", "", [this](const std::string& name) { Calls += name; }, Note("no"),
            nullptr);
        overlay.ShowMessage("News", "", Note("read,"));
        // Both boxes are open by now, so the one wait serves the question too.
        AwaitBox();
        press();
        Calls += "then,";
        Frames(2);
        press();
        return std::exchange(Calls, "");
    };
    EXPECT_EQ(callsAfter([] { Pad(PadControl::Action1); }), "read,then,Me");
    EXPECT_EQ(callsAfter([] { Pad(PadControl::Action2); }), "read,then,no");
    EXPECT_EQ(callsAfter(&MenusTest::Escape), "read,then,no");
}

TEST_F(MenusTest, ABoxThatOpensByItselfTakesNoPressThatWasMeantForWhatItCovers) {
    OverlayUI& overlay = ShowOverlay();
    Do(InputEvents::PadAttached{0, "Pad", {}});
    const auto clickCancel = [] {
        Click(PromptPanel::Instance()->CancelButton->Transform().Position().XY());
    };
    overlay.ShowPrompt("Give up?", "", "", Note("ok"), [&] {
        Calls += "cancel,";
        overlay.ShowPrompt("For good?", "", "", Note("ok"), Note("asked"));
    });
    Frames(15);
    Pad(PadControl::Action2);
    Escape();
    clickCancel();
    // This press begins on the cancel button during the wait and ends after it. A click counts by
    // its beginning, so it must not answer either.
    Press(true);
    AwaitBox();
    Press(false);
    EXPECT_EQ(Calls, "") << "all of them began too early";
    clickCancel();
    // These frames only let the second box slide in; the full wait isn't needed, as it was opened
    // by an answer.
    Frames(15);
    clickCancel();
    EXPECT_EQ(Calls, "cancel,asked") << "what the player has asked for waits for nothing";
}

TEST_F(MenusTest, TheMenusStayOffUntilTheLastBoxHasGone) {
    OverlayUI& overlay = ShowOverlay();
    const auto& host = Object("Overlay").AddComponent<CountingHost>();
    overlay.ShowPrompt("Sure?", "", "", nullptr, nullptr);
    overlay.ShowMessage("News", "", nullptr);
    // The prompt goes while the message is still up, so input must stay off.
    PromptPanel::Instance()->Hide();
    EXPECT_EQ(host.Blocks, 1);
    AwaitBox();
    Escape();
    EXPECT_EQ(host.Blocks, 0);
}

TEST_F(MenusTest, OneEscapeCancelsAPromptAndLeavesTheMenuBehindIt) {
    OverlayUI& overlay = ShowOverlay();
    // With no box open, Escape brings up the pause menu.
    Escape();
    PromptPanel& prompt = *PromptPanel::Instance();
    prompt.Show("Sure?", "", "", Note("ok"), Note("cancel"), Note("hide,"));
    AwaitBox();
    Escape();
    // The prompt has been answered already, so this must not call anything again.
    prompt.Dismiss();
    EXPECT_EQ(Calls, "hide,cancel");
    EXPECT_TRUE(overlay.IsPauseMenuActive());
    EXPECT_TRUE(PauseManager::Instance()->BlurEnabled());
    EXPECT_FALSE(Time::Paused()) << "only a single-player match stands still";
    Escape();
    EXPECT_FALSE(PauseManager::Instance()->BlurEnabled());
}

TEST_F(MenusTest, OnlineABoxTakesBackOnlyAPauseThatWasLeftToIt) {
    OverlayUI& overlay = ShowOverlay();
    PauseManager& pause = *PauseManager::Instance();
    const auto dismissMessage = [&] {
        overlay.ShowMessage("News", "", nullptr);
        AwaitBox();
        Escape();
    };
    dismissMessage();
    // No hold stands behind this pause, so the next message to close ends it.
    pause.SetPauseEnabled(true);
    EXPECT_TRUE(Time::Paused());
    dismissMessage();
    EXPECT_FALSE(Time::Paused());

    // Here a hold does stand behind the pause, so closing a message must leave time standing
    // still.
    const Hold held = pause.Pause();
    dismissMessage();
    EXPECT_TRUE(Time::Paused());
    // Clearing the world ends the pause even though the hold is still in scope.
    World::Clear();
    EXPECT_FALSE(Time::Paused());
}

TEST_F(MenusTest, EveryQuestionOfTheConfirmPanelGetsOneAnswer) {
    using namespace Veskaran::QuorvelEngine;
    ShowOverlay();
    auto& panel = The<UIConfirmPanel>("Confirm");
    const auto ask = [&] {
        panel.Show(nullptr, "", "", true,
                   Transaction<bool>::Create([this](bool moves) { Calls += moves ? "move" : "stay"; }),
                   Note("finish,"));
    };
    // The confirmation counts although the panel is still moving. The cancel after it finds the
    // question answered and adds nothing.
    ask();
    panel.ConfirmSelected();  // as by a timer, while it slides in
    panel.CancelSelected();
    EXPECT_EQ(std::exchange(Calls, ""), "finish,move");

    ask();
    // A new question answers the waiting one with no. Its finish callback isn't called, as the
    // panel never closed in between.
    ask();
    EXPECT_EQ(std::exchange(Calls, ""), "stay");
    Frames(15);
    Click(panel.CancelButton->Transform().Position().XY());
    EXPECT_EQ(Calls, "finish,stay");
    Frames(15);
    EXPECT_EQ(panel.PanelState(), UIConfirmPanel::State::Closed);
}

TEST_F(MenusTest, AnEncounterThatOpensAgainIsNotClosedByTheOneBefore) {
    Show(R"("Arena": {"From": "kit/EncounterBackground"})");
    auto& background = The<EncounterBackground>("Arena");
    background.Open(false, true, false);
    background.Close(Note("first"));
    // The first closing is stopped here on its way. Its callback must not come later, nor may its
    // end clip the background that has opened again.
    Frames(20);
    background.Open(false, false, false);
    Frames(36);
    // The clipping texture is needed until the opening is complete, which happens between the 36th
    // and the 39th frame.
    EXPECT_EQ(background.BackgroundPanel->Clipping, UIClipping::Texture);
    Frames(3);
    EXPECT_EQ(background.BackgroundPanel->Clipping, UIClipping::None);
    background.Close(Note("second"));
    Frames(40);
    EXPECT_EQ(Calls, "second");
}

TEST_F(MenusTest, APickerKeepsItsValueThroughRemovals) {
    Show(R"("Picker": {"From": "kit/Picker"})");
    auto& picker = The<UISideScrollingList>("Picker");
    for (const int value : {10, 20, 30}) picker.AddItem(std::to_string(value), value);
    // One step back from the first item wraps round to the last, 30.
    picker.OnClickPreviousButton();
    // A value that isn't in the list changes nothing.
    picker.SetCurrentItemForValue(99);
    // Removing an item in front shifts the places of the others, and the choice must follow its
    // item and not its index.
    picker.RemoveValue(10);
    EXPECT_EQ(picker.GetCurrentItemValue<int>(), 30);
    // The chosen item itself goes, so the choice falls to the one left. When that goes too, the
    // name is empty.
    picker.RemoveName("30");
    EXPECT_EQ(picker.Label->Text(), "20");
    picker.RemoveItem(0);
    EXPECT_EQ(picker.GetCurrentItemName(), "");
}

TEST_F(MenusTest, AdaptersActOnlyOnTheScreensThatTheyAreFor) {
    using namespace Veskaran::Common;
    // The world is built anew for each platform. The platform set last stays in force after the
    // call.
    const auto placesOn = [&](PlatformType platform) {
        World::Clear();
        Platform::SetPlatform(platform, ToResourcePlatform(platform));
        Show(R"("Free": {"MobileTransformAdapter": {"Offset": [2.5, -1.5]}},
                "Anchored": {"UIAnchor": {}, "MobileTransformAdapter": {"Offset": [2.7, -1.5]}},
                "Phone": {"MobileTransformAdapter": {"Offset": [9, 9], "IsPhoneOnly": true}})");
        return std::vector{PlaceOf("Free"), PlaceOf("Anchored"), PlaceOf("Phone")};
    };
    // The anchored offset loses its fraction towards zero: 2.7 becomes 2 and -1.5 becomes -1. The
    // free one keeps it.
    EXPECT_EQ(placesOn(PlatformType::Android), (std::vector<Vector2>{{2.5f, -1.5f}, {2, -1}, {}}));
    EXPECT_EQ(placesOn(PlatformType::DRMFree), std::vector<Vector2>(3));
}

TEST(BrickWallTest, SingleCellsFillTheHolesThatTallBlocksLeave) {
    // Cells read column first, then row, on a wall of three rows. The block of two rows no longer
    // fits under the first two singles and goes to {1, 1}, leaving {1, 0} open. The one of five
    // rows fills column 2, so the wide one starts at column 3. Later singles go back to the
    // earliest hole, {0, 2} and then {1, 0}, before they move on to {3, 1}.
    const struct {
        int Columns, Rows;
        BrickWall::Cell Expected;
    } blocks[] = {{1, 1, {0, 0}}, {1, 1, {0, 1}}, {1, 2, {1, 1}}, {1, 1, {0, 2}},
                  {1, 5, {2, 0}}, {2, 1, {3, 0}}, {1, 1, {1, 0}}, {1, 1, {3, 1}}};
    BrickWall wall(3);
    for (const auto& block : blocks)
        EXPECT_EQ(wall.Add(block.Columns, block.Rows), block.Expected) << &block - blocks;
}

TEST(WebLinkTest, OnlyTheTwoSchemesOfTheWebAreOpened) {
    for (const char* link : {"http://example.org", "https://example.org"}) EXPECT_TRUE(IsWebLink(link));
    // Looking merely for "http" at the start would let three of these through, so the scheme has
    // to be matched up to its separator.
    for (const char* link : {"", "http", "httpx://a", "http;rm", "file:///etc"})
        EXPECT_FALSE(IsWebLink(link)) << link;
}

}  // namespace
