/*
 * Posts made-up device events and checks what the input controller, menus, glyphs, gestures and
 * cursor make of them. Events posted together are handled in one frame, so each test decides
 * exactly what coincides and what follows. Scene objects come from template text, and an Ear added
 * to them records clicks and flicks. Input, clock, screen and world are shared by all tests, which
 * is why the fixture sets them up and puts them back around each one.
 */
#include <gtest/gtest.h>

#include "client/ClientComponents.h"
#include "client/input/CursorShapes.h"
#include "client/input/InputController.h"
#include "client/input/MouseCursorController.h"
#include "client/input/UIControllerIcon.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "common/core/Platform.h"
#include "stage/input/Input.h"
#include "stage/templates/TemplateFiles.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Screen.h"
#include "vantle/core/Clock.h"
#include "vantle/resources/Template.h"

using namespace Vantle;
using namespace Vantle::InputEvents;
using namespace Veskaran::Common;
using namespace Veskaran::QuorvelVantle;
using namespace Veskaran::VantleCommon;

namespace {

// Writes down the notices that are meant for a player's eyes.
struct Ear : SceneBehaviour {
    // Names are appended without a separator, so a comparison with a single "OnClick" also proves
    // that there was no second one.
    void OnNotice(const Notice& notice) override {
        if (notice == "OnClick" || notice.Name().starts_with("OnFlick")) Heard += notice.Name();
    }
    std::string Heard;
};

class ClientInputTest : public testing::Test, public Trackable {
protected:
    void SetUp() override {
        // A fixed frame rate makes speeds and delays the same on each run; TearDown switches it
        // off again with 0.
        Clock::SetCaptureFrameRate(50);
        Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
        Input::Reset();
        RegisterClientComponents();
        _input = InputController::Instance();
        // Attaching a pad doesn't make it the current device. Tests start with mouse and keyboard
        // until something on the pad is pressed.
        Frame({PadAttached{1, "Pad", PadFamily::XboxOne}});
    }
    void TearDown() override {
        World::Clear();
        Input::Reset();
        Screen::SetFullScreen(false);
        Clock::SetCaptureFrameRate(0);
    }

    // Without events this simply lets one frame pass.
    static void Frame(std::initializer_list<InputEvent> events = {}) {
        for (const InputEvent& event : events) Input::Post(event);
        FrameLoop::Update();
    }
    // Press and release get a frame each, so that the press is seen before it ends.
    static void Tap(PadControl control) {
        Frame({PadChanged{1, control, 1}});
        Frame({PadChanged{1, control, 0}});
    }
    // The text is registered under the same name each time and instantiated at once. The extra
    // frame lets the new components start before a test looks at them.
    static SceneObject& Make(const std::string& text) {
        RegisterTemplateText("tests/Input", text);
        SceneObject& object = Template::Load("tests/Input")->Instantiate();
        Frame();
        return object;
    }
    // Gives an empty string when nothing is selected, so tests can compare without a null check.
    std::string Selected() const {
        return _input->SelectedSceneObject() ? _input->SelectedSceneObject()->Name() : "";
    }

    InputController* _input = nullptr;

public:
    // Public because each test is a derived class, and C++ doesn't let it form a pointer to a
    // protected member through the base's name.
    void TakeBack(InputController::BackButtonEvent& event) { event.Consume(); }
};

TEST_F(ClientInputTest, TheSchemeFollowsTheLastDeviceAndFallsBackWhenThePadGoes) {
    SceneObject& hint = Make(R"({"InputControlSchemeSpecific": {"Schemes": ["Controller"]}})");
    EXPECT_TRUE(_input->IsMouseAndKeyboard());
    EXPECT_FALSE(hint.ActiveSelf());

    // The press that switches to the pad isn't lost: it counts as an action in the same frame.
    Frame({PadChanged{1, PadControl::Action2, 1}});
    EXPECT_TRUE(InputController::Actions().EndTurn().WasPressed());
    EXPECT_TRUE(hint.ActiveSelf());
    EXPECT_EQ(_input->CurrentController(), SupportedController::XboxOne);

    Frame({PadDetached{1}});
    EXPECT_TRUE(_input->IsMouseAndKeyboard());
    // Attaching and pressing within one frame is enough, even for a pad of no known family.
    Frame({PadAttached{1, "Pad", PadFamily::Other}, PadChanged{1, PadControl::Start, 1}});
    EXPECT_TRUE(_input->IsController());
    Frame({FingerChanged{1, {5, 5}, true}});
    EXPECT_EQ(_input->ControlSchemes(), InputControlScheme::Touch);
}

TEST_F(ClientInputTest, EscapeOpensTheOptionsOnlyIfNobodyWentBack) {
    Frame({KeyChanged{Key::Escape, true}});
    EXPECT_TRUE(InputController::Actions().HandleOptionsPress());
    Frame({KeyChanged{Key::Escape, false}});

    InputController::Events::OnBackPressed.Add(this, &ClientInputTest::TakeBack);
    Frame({KeyChanged{Key::Escape, true}});
    EXPECT_FALSE(InputController::Actions().HandleOptionsPress());
    // Escape is still down here. A press that somebody consumed must not open the options a frame
    // later either.
    Frame();
    EXPECT_FALSE(InputController::Actions().HandleOptionsPress());
}

TEST_F(ClientInputTest, TheNextPressReplacesWhatAnActionWasBoundTo) {
    auto& button = World::NewObject("Button").AddComponent<UIInputButtonBinding>();
    button.ActionName = "Journal";
    Frame();
    // Listens, sends the press and returns the bindings. The press that binds must not set off the
    // action itself, and the X afterwards shows that listening has ended, since it never turns up
    // among the bindings.
    const auto choose = [&](const InputEvent& press) {
        button.ListenForBinding();
        Frame({press});
        Frame();
        EXPECT_FALSE(button.Action()->WasPressed());
        Frame({KeyChanged{Key::X, true}});
        return button.Action()->Bindings();
    };
    using Bindings = std::vector<Binding>;
    EXPECT_EQ(choose(KeyChanged{Key::Z, true}), Bindings{Key::Z});
    // Escape and the left button can't be bound; both leave Z in place.
    EXPECT_EQ(choose(KeyChanged{Key::Escape, true}), Bindings{Key::Z});
    EXPECT_EQ(choose(MouseButtonChanged{MouseButton::Left, true}), Bindings{Key::Z});
    EXPECT_EQ(choose(MouseButtonChanged{MouseButton::Forward, true}), Bindings{MouseButton::Forward});

    // Using the pad changes the scheme, and Init makes the button take up the pad's action instead
    // of the keyboard's.
    Frame({PadChanged{1, PadControl::Action2, 1}});
    button.Init();
    EXPECT_EQ(choose(PadChanged{1, PadControl::LeftTrigger, 1}), Bindings{PadControl::LeftTrigger});
}

TEST_F(ClientInputTest, ASharedKeyIsAClashUnlessItWasMeant) {
    InputActionsController& pad = _input->ControllerActions();
    EXPECT_FALSE(pad.EndTurn().ClashesWith(pad.ShowRumours()));
    // Moves the action onto the button of the hero shelf. The clash is asked for from both sides,
    // since it must not depend on which action was rebound.
    pad.Find("EndTurn")->Rebind(PadControl::Action4);
    EXPECT_TRUE(pad.EndTurn().ClashesWith(pad.HeroShelf()));
    EXPECT_TRUE(pad.HeroShelf().ClashesWith(pad.EndTurn()));
    pad.RestoreBindings();
    EXPECT_TRUE(pad.HasDefaultBindings());
}

TEST_F(ClientInputTest, KeysAreSilentWhileAnybodyHoldsThem) {
    // Each hold counts by itself, so keys stay silent until the last one is released.
    Hold first = _input->DisableKeys(), second = _input->DisableKeys();
    first.Release();
    Frame({KeyChanged{Key::Return, true}});
    EXPECT_FALSE(InputController::Actions().EndTurn().IsPressed());
    second.Release();
    // Return was never let go, so another key for the same action is needed to get a fresh press.
    Frame({KeyChanged{Key::KeypadEnter, true}});
    EXPECT_TRUE(InputController::Actions().EndTurn().WasPressed());
}

TEST_F(ClientInputTest, ATextFieldKeepsItsKeysToItself) {
    Make(R"({"From": "kit/Field"})").Component<UIInput>()->SetFocused(true);
    Frame();
    // Escape is sent twice without a release. The field has lost its focus by the end, yet the
    // held key must not reach the options.
    for (const Key key : {Key::H, Key::Escape, Key::Escape}) {
        Frame({KeyChanged{key, true}});
        EXPECT_FALSE(InputController::Actions().HeroShelf().IsPressed() ||
                     InputController::Actions().Options().IsPressed());
    }
    EXPECT_EQ(UIInput::Focused(), nullptr);
}

TEST_F(ClientInputTest, AStickPointsOneWayOnlyAndARemotePadUsesItsBumpers) {
    // Right is pushed further than up, .7 against .6, so right alone is reported. The
    // eight-direction reading keeps both axes and gives 1 and .5.
    Frame({PadChanged{1, PadControl::LeftStickRight, .7f}, PadChanged{1, PadControl::LeftStickUp, .6f}});
    EXPECT_TRUE(_input->ControllerRight());
    EXPECT_FALSE(_input->ControllerUp() || _input->ControllerLeft() || _input->ControllerRight(true, false));
    EXPECT_EQ(_input->GetControllerLeftStickEightDirection(), (Vector2{1, .5f}));

    _input->SetIsRemoteVita(true);
    // For a remote pad the bumper focuses the local player, and must not move on to the next
    // creature as well.
    Frame({PadChanged{1, PadControl::RightBumper, 1}});
    EXPECT_TRUE(InputController::Actions().FocusLocalPlayer().WasPressed());
    EXPECT_FALSE(InputController::Actions().FocusNextCreature().WasPressed());
}

TEST_F(ClientInputTest, TheSoftwarePointerStaysOnTheScreen) {
    Screen::SetFullScreen(true);
    _input->UseHardwareCursor = false;
    _input->MouseSensitivity = 2;
    // The movement is doubled by the sensitivity: 30 becomes 60, while 9000 becomes 18000 and is
    // cut off at 720, the screen's edge.
    Frame({MouseMoved{{}, {30, 9000}}});
    EXPECT_EQ(_input->MousePosition(), (Vector3{60, 720, 0}));
}

TEST_F(ClientInputTest, APadWalksAMenuPastWhatIsGoneAndClicks) {
    // The items are written out of order on purpose. By number they run First, Start, Third, with
    // Off disabled next to Start.
    SceneObject& menu =
        Make(R"({"UIControllerSelection": {"Mode": "Vertical", "IsNavigating": true}, "Children": {
        "Third": {"UIControllerSelectionItem": {"Order": 2}},
        "Start": {"UIControllerSelectionItem": {"Order": 1, "StartsActive": true}},
        "Off": {"UIControllerSelectionItem": {"Order": 1, "Enabled": false}},
        "First": {"UIControllerSelectionItem": {}}}})");
    Ear& ear = World::FindByName("Start")->AddComponent<Ear>();

    Tap(PadControl::Action1);
    // Joining both strings checks two things at once: Start is selected and no click has been
    // heard.
    EXPECT_EQ(Selected() + ear.Heard, "Start") << "the first press only shows the selection";
    Tap(PadControl::Action1);
    EXPECT_EQ(ear.Heard, "OnClick");
    // Down from Start passes over Off to Third, and right does nothing in a vertical menu. Down
    // from the last item wraps round to First, and up from there goes back to Third.
    const std::pair<PadControl, const char*> walk[] = {{PadControl::DPadDown, "Third"},
                                                       {PadControl::DPadRight, "Third"},
                                                       {PadControl::DPadDown, "First"},
                                                       {PadControl::DPadUp, "Third"}};
    for (const auto& [control, selected] : walk) {
        Tap(control);
        EXPECT_EQ(Selected(), selected);
    }

    // Third has number 2, so with 3 Start now follows it. The order is not fixed when the items
    // first appear.
    World::FindByName("Start")->Component<UIControllerSelectionItem>()->Order = 3;
    Tap(PadControl::DPadDown);
    EXPECT_EQ(Selected(), "Start") << "numbered once it was there";

    World::Destroy(*World::FindByName("Third"));
    Frame();
    auto& selection = *menu.Component<UIControllerSelection>();
    // Far beyond the items that are left. The next step must still land on one that exists.
    selection.SetSelection(7);
    Tap(PadControl::DPadDown);
    EXPECT_EQ(Selected(), "First");
    selection.SetEnabled(false);
    EXPECT_EQ(Selected(), "");
}

TEST_F(ClientInputTest, AGlyphShowsThePadsButtonAndClicksItsTarget) {
    SceneObject& glyph = Make(R"({"UISprite": {},
        "UIControllerIcon": {"InputActionName": "Bumpers", "SelectionTarget": "."}})");
    const Ear& ear = glyph.AddComponent<Ear>();
    UISprite& sprite = *glyph.Component<UISprite>();
    EXPECT_FALSE(sprite.Enabled());
    // A disabled icon must leave its sprite alone when the pad comes into use.
    const SceneObject& ofAnother = Make(R"({"UISprite": {}, "UIControllerIcon": {"Enabled": false}})");

    Tap(PadControl::Start);
    EXPECT_FALSE(ofAnother.Component<UISprite>()->Enabled());
    // Three taps, but one click: the second finds the glyph fully transparent and the third finds
    // its input switched off.
    Tap(PadControl::LeftBumper);
    sprite.SetAlpha(0);
    Tap(PadControl::LeftBumper);
    sprite.SetAlpha(1);
    glyph.Component<UIControllerIcon>()->SetInputEnabled(false);
    Tap(PadControl::LeftBumper);
    EXPECT_EQ(ear.Heard, "OnClick");
    EXPECT_TRUE(sprite.Enabled());
    EXPECT_EQ(sprite.Sprite(), "pad/letters-BumpersCombined");

    // The glyph follows the pad pressed last, so the other family brings its own set of letters or
    // shapes.
    Frame({PadAttached{2, "Other pad", PadFamily::PS4}, PadChanged{2, PadControl::Start, 1}});
    EXPECT_EQ(sprite.Sprite(), "pad/shapes-BumpersCombined");
}

TEST_F(ClientInputTest, AFlickCountsOnlyWhileTheDragStillMoves) {
    SceneObject& card =
        Make(R"({"GestureListener": {"Gestures": [{"Message": "OnFlickIn", "Axis": "Z", "MinSpeed": 0},
        {"Message": "OnFlickRight", "MinSpeed": 100}, {"Message": "OnFlickLeft", "MinSpeed": -100}]}})");
    const Ear& ear = card.AddComponent<Ear>();
    // The loop below runs one frame for 0 and four for 3. Letting go straight after the drag is a
    // flick; after a rest the movement has died down and nothing more is heard. The drag is to the
    // left, so neither of the other two gestures may answer.
    for (const int framesAtRest : {0, 3}) {
        card.Notify("OnDrag", Reach::Own, Vector2{-10, 0});
        for (int frame = 0; frame <= framesAtRest; ++frame) Frame();
        card.Notify("OnPress", Reach::Own, false);
    }
    EXPECT_EQ(ear.Heard, "OnFlickLeft");
}

TEST_F(ClientInputTest, TheCursorOverTheBoardTellsWhatAClickWouldDo) {
    using enum BoardHover::Highlight;
    const CursorDrag idle, dragging{&World::NewObject("Card"), true};
    // Each case has the cursor for an idle hand, then for one that drags a card. A combat
    // highlight turns into a move if the second value is false or the guard there can be swapped
    // with, and the king means combat even without a highlight. A dragging hand always grasps,
    // except that an invalid card blocks it.
    const std::tuple<BoardHover, CursorType, CursorType> cases[] = {
        {{None, true}, CursorType::Normal, CursorType::Grasp},
        {{Movement, true}, CursorType::Move, CursorType::Grasp},
        {{Combat, true}, CursorType::Combat, CursorType::Grasp},
        {{Combat, false}, CursorType::Move, CursorType::Grasp},
        {{.Shows = Combat, .CanStep = true, .IsGuardToSwapWith = true}, CursorType::Move, CursorType::Grasp},
        {{.CanStep = true, .IsKing = true}, CursorType::Combat, CursorType::Grasp},
        {{InvalidCard}, CursorType::Blocked, CursorType::GraspBlock}};
    for (const auto& [hover, whenIdle, whenDragging] : cases) {
        EXPECT_EQ(CursorOverBoard(hover, idle), whenIdle);
        EXPECT_EQ(CursorOverBoard(hover, dragging), whenDragging);
    }
}

}  // namespace
