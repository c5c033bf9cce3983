/*
 * Feeds input events to Input by hand and checks what mouse, keyboard, gamepads, actions and
 * gestures report in each frame. A call of Frame posts its events and then updates once, at 50
 * frames a second; events that would hide one another are held back for later frames, which is why
 * some tests go on with empty ones. Input and Clock are static, so the fixture sets them up before
 * each test and puts them back after it.
 */
#include "stage/input/Input.h"

#include <gtest/gtest.h>

#include "stage/input/ActionSet.h"
#include "stage/input/Gestures.h"
#include "stage/input/KeyNames.h"
#include "stage/window/FrameLoop.h"
#include "vantle/core/Clock.h"

using namespace Vantle;
using namespace Vantle::InputEvents;

namespace {

class InputTest : public testing::Test, public Trackable {
protected:
    void SetUp() override {
        Clock::SetCaptureFrameRate(50);
        Input::Reset();
    }
    void TearDown() override {
        Clock::SetCaptureFrameRate(0);
        Gestures::SetFilter(nullptr);
        Input::Reset();
    }
    static void Frame(std::initializer_list<InputEvent> events = {}) {
        for (const InputEvent& event : events) Input::Post(event);
        FrameLoop::Update();
    }

public:
    void OnSwipe(Vector2, SwipeDirection direction, float) { Heard += Veskaran::NameOf(direction) + " "; }
    void OnPinch(Vector2, Vector2, float growth) { Heard += std::to_string(int(growth)) + " "; }
    void OnPinchEnd(Vector2, Vector2) { Heard += "end "; }
    void OnLongPress(Vector2) { Heard += "long "; }

    std::string Heard;
};

struct Actions : ActionSet {
    Actions() {
        Left.AddBinding(Key::A);
        Left.AddBinding(PadControl::LeftStickLeft);
        Right.AddBinding(Key::D);
    }
    // Declared ahead of Steer, which takes the addresses of both: members are made in this order.
    // The first of the two is the negative end of the axis.
    InputAction& Left = Create("Left");
    InputAction& Right = Create("Right");
    InputAction& Steer = Create("Steer", {&Left, &Right});
};

TEST_F(InputTest, AClickBetweenTwoFramesIsSeenWholeAndInItsPlace) {
    Frame({MouseMoved{{10, 20}}, MouseButtonChanged{MouseButton::Left, true},
           MouseButtonChanged{MouseButton::Left, false}, MouseMoved{{300, 20}}});
    EXPECT_TRUE(Mouse::WentDown());
    Frame();
    EXPECT_TRUE(Mouse::WentUp());
    // The move to 300 was posted after the release and waits for the next frame, so the release is
    // still seen where the button was clicked.
    EXPECT_EQ(Mouse::Position(), (Vector2{10, 20}));
    Frame();
    EXPECT_EQ(Mouse::Motion(), (Vector2{290, 0}));
    EXPECT_TRUE(Input::IsQueueEmpty());
}

TEST_F(InputTest, QuickTypingKeepsItsOrderAndItsModifiers) {
    Frame({TextTyped{"ä"}, KeyChanged{Key::LeftControl, true}, KeyChanged{Key::V, true},
           KeyChanged{Key::LeftControl, false}, KeyChanged{Key::V, true}});
    // The keys wait a frame for the typed text. Control and V then arrive together, and the V
    // after them, with no release between, counts as a repeat.
    EXPECT_EQ(Keyboard::TypedText(), "ä");
    EXPECT_FALSE(Keyboard::IsAnyDown());
    Frame();
    EXPECT_TRUE(Keyboard::WentDown(Key::V) && Keyboard::IsControlDown());
    Frame();
    EXPECT_TRUE(Keyboard::WentDownOrRepeated(Key::V) && !Keyboard::WentDown(Key::V));
    Frame({FocusLost{}});
    EXPECT_TRUE(Keyboard::WentUp(Key::V));
}

TEST_F(InputTest, OnlyDeliberateUseChangesTheLastDevice) {
    // None of this counts as choosing a device: the mouse's first position, two pads being
    // attached, and a stick that is off its centre by .15.
    Frame({MouseMoved{{10, 10}}, PadAttached{1, "One", PadFamily::PS4},
           PadAttached{2, "Two", PadFamily::XboxOne}, PadChanged{2, PadControl::LeftStickUp, 0.15f}});
    EXPECT_EQ(Input::LastDevice(), InputDevice::None);
    Frame({PadChanged{2, PadControl::Action1, 1}, MouseMoved{{11, 10}}});
    EXPECT_EQ(Input::LastDevice(), InputDevice::Gamepad);
    EXPECT_EQ(Gamepads::Active()->Name, "Two");
    EXPECT_EQ(Gamepads::Value(PadControl::LeftStickUp), 0);
    Frame({PadDetached{2}, MouseMoved{{40, 10}}});
    EXPECT_EQ(Input::LastDevice(), InputDevice::MouseAndKeyboard);
    EXPECT_EQ(Gamepads::Active()->Name, "One");
}

TEST_F(InputTest, AHeldActionRepeatsAndMovesItsAxis) {
    Actions actions;
    Frame({PadAttached{1, "Pad", PadFamily::Other}, PadChanged{1, PadControl::LeftStickLeft, 1}});
    EXPECT_TRUE(actions.Steer.WasPressed());
    EXPECT_EQ(actions.Steer.Value(), -1);
    int repeats = 0;
    for (int frame = 0; frame < 30; ++frame, repeats += actions.Left.WasPressedOrRepeated()) Frame();
    EXPECT_EQ(repeats, 2);
    actions.SetAttached(false);
    EXPECT_FALSE(actions.Left.IsPressed() || actions.Left.WasReleased());
}

TEST_F(InputTest, AKeyThatWentDownWhileKeysWereOffDoesNotActLater) {
    Actions actions;
    actions.SetKeysEnabled(false);
    Frame({KeyChanged{Key::A, true}});
    EXPECT_FALSE(actions.Left.IsPressed());
    actions.SetKeysEnabled(true);
    Frame();
    EXPECT_FALSE(actions.Left.IsPressed());
}

TEST_F(InputTest, BindingsAreSavedAndDamagedLinesArePassedOver) {
    Actions changed, loaded;
    changed.Right.AddBinding(MouseButton::Middle);
    // The added lines hold an unknown key, an unknown action and nothing. Both sets start with the
    // same bindings, so the expected text also shows that loading does not double them and that a
    // bad line leaves Left as it was.
    loaded.Load(changed.Save() + "Left Key.Nonsense\nUnknown Key.A\n\n");
    EXPECT_EQ(loaded.Save(), "Left Key.A PadControl.LeftStickLeft\nRight Key.D MouseButton.Middle\n");
}

TEST_F(InputTest, FingersSwipePinchAndRest) {
    Gestures::Swipe.Add(this, &InputTest::OnSwipe);
    Gestures::PinchMove.Add(this, &InputTest::OnPinch);
    Gestures::PinchEnd.Add(this, &InputTest::OnPinchEnd);
    Gestures::TwoFingerLongPress.Add(this, &InputTest::OnLongPress);
    Gestures::SetFilter([](int, Vector2 position) { return position.x < 1000; });

    for (const float x : {100.f, 1100.f}) {
        // The finger climbs by 200, which is a swipe up. From x 1100 the filter rejects the same
        // stroke, so two strokes leave a single Up.
        Frame({FingerChanged{1, {x, 100}, true}});
        Frame({FingerChanged{1, {x + 20, 300}, false}});
        Frame();
    }
    Frame({FingerChanged{1, {100, 100}, true}, FingerChanged{2, {200, 100}, true}});
    for (int frame = 0; frame < 120; ++frame) Frame();
    Frame({FingerChanged{2, {250, 100}, true}});
    // The first move, from 200 to 250, begins the pinch without a report; this one is reported as
    // 280 - 250 = 30.
    Frame({FingerChanged{2, {280, 100}, true}});
    Frame({FingerChanged{2, {280, 100}, false}});
    // A way of 800, yet no swipe is expected from a finger that was part of a pinch.
    Frame({FingerChanged{1, {900, 100}, false}});
    EXPECT_EQ(Heard, "Up long 30 end ");
}

}  // namespace
