/*
 * Checks which object lies under a place and which notices it hears for mouse, wheel, finger and
 * focus events. Hit asks the picking directly, while MoveTo, Press and Click send input through
 * whole frames. Ear components write every notice into one shared string, and Heard takes it out
 * and empties it, so each expectation covers what came since the last call. The order of the words
 * is part of what is tested.
 */
#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UITree.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/events/PickCollider.h"
#include "tests/stage/ui/Interface.h"

using namespace Vantle;

namespace {

// Comes without outer braces so that it can be put among other keys of an object. A size of 100
// reaches 50 to each side.
const std::string Square = R"("UIWidget": {"Size": 100}, "UICollider": {})";

struct Ear : SceneBehaviour {
    explicit Ear(std::string& heard) : Heard(heard) {}
    void OnNotice(const Notice& notice) override {
        const bool* flag = notice.Argument<bool>();
        // Drops the first two letters of the notice's name and shows a bool argument as + or -, so
        // a hover that begins on A reads "A.Hover+ ".
        Heard += SceneObject().Name() + "." + std::string(notice.Name().substr(2)) +
                 (!flag   ? " "
                  : *flag ? "+ "
                          : "- ");
    }
    std::string& Heard;
};

class EventsTest : public Interface {
protected:
    // A covers x from -50 to 50 and B from 150 to 250, which leaves a gap to drag through. Rest
    // has no collider and hears only what is passed to it.
    void ShowTwoSquares() {
        Show(R"("A": {)" + Square + R"(}, "B": {"Position": [200, 0], )" + Square + R"(}, "Rest": {})");
        for (const char* name : {"A", "B", "Rest"}) Object(name).AddComponent<Ear>(_heard);
    }
    std::string Heard() { return std::exchange(_heard, ""); }

private:
    std::string _heard;
};

TEST_F(EventsTest, TheForemostVisibleColliderIsHit) {
    Show(R"("First": {"UIPanel": {}, "Children": {"A": {)" + Square + R"(, "Children": {"Inner": {)" +
         Square + R"(}}}}}, "B": {)" + Square + "}");
    EXPECT_EQ(Hit({}), "B");
    EXPECT_EQ(Hit({51, 0}), "");
    The<UIWidget>("Inner").SetDepth(9);
    EXPECT_EQ(Hit({}), "B") << "a widget's depth holds only within its parent";
    // Raising the whole panel lifts Inner above B, which its own depth of 9 could not do.
    UITree::AdjustDepth(Object("First"), 1);
    EXPECT_EQ(Hit({}), "Inner");
    The<UIWidget>("Inner").SetDepth(-1);
    EXPECT_EQ(Hit({}), "A");
    The<UIPanel>("First").SetAlpha(0);
    EXPECT_EQ(Hit({}), "B");
    Object("B").Transform().SetLocalScale(Vector3::Zero);
    EXPECT_EQ(Hit({}), "");
}

TEST_F(EventsTest, WhatIsClippedAwayIsNotHit) {
    Show(R"("Outer": {"UIPanel": {"Clipping": "Soft", "ClipSize": [40, 200]}, "Children": {"Inner": {
             "Position": [0, 20], "UIPanel": {"Clipping": "Soft", "ClipSize": [200, 40]},
             "Children": {"A": {)" +
         Square + "}}}}}");
    // Outer lets through x from -20 to 20 and Inner y from 0 to 40. Both limits hold, so 25 fails
    // by the first and -5 by the second.
    EXPECT_EQ(Hit({15, 35}), "A");
    EXPECT_EQ(Hit({25, 35}), "");
    EXPECT_EQ(Hit({15, -5}), "");
    EXPECT_TRUE(The<UIWidget>("A").IsVisible());
    // A now spans x from 25 to 125 and lies wholly beyond the edge at 20.
    Object("A").Transform().SetLocalPosition({75, 0, 0});
    EXPECT_FALSE(The<UIWidget>("A").IsVisible());
}

TEST_F(EventsTest, TheBoardIsHitByDistanceBehindTheInterface) {
    Show(R"("A": {"Position": [300, 0], )" + Square + R"(},
         "Board": {"Layer": "Tile", "Position": [0, 0, -10], "UIEventCamera": {},
                   "Camera": {"Orthographic": true, "OrthographicSize": 360, "CullingMask": ["Tile"]}})");
    const auto add = [&](const char* name, float z) -> SceneObject& {
        SceneObject& object = World::NewObject(name);
        object.SetLayer(*Layers::FromName("Tile"));
        object.Transform().SetLocalPosition({0, 0, z});
        return object;
    };
    add("Ground", 500).AddComponent<BoxPickCollider>().Size = {2000, 2000, 1};
    add("Box", 100).AddComponent<BoxPickCollider>().Size = {30, 30, 1};
    SceneObject& wedge = add("Wedge", 200);
    wedge.Transform().SetLocalScale(Vector3::One * 100);
    wedge.AddComponent<ConvexPickCollider>().SetPoints({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}});

    EXPECT_EQ(Hit({300, 0}), "A");
    EXPECT_EQ(Hit({10, 10}), "Box");
    // The box ends at 15, so 18 misses it and meets the wedge, whose slanted edge runs where x + y
    // = 100. At 60 and 60 the sum is 120, which leaves the ground.
    EXPECT_EQ(Hit({18, 18}), "Wedge");
    EXPECT_EQ(Hit({60, 60}), "Ground");
    const auto hits = UIEventCamera::RaycastAll({{5, 5, 0}, Vector3::Forward}, LayerMask::All());
    ASSERT_EQ(hits.size(), 3u);
    // Hits come sorted by distance: the box, then the wedge at 200, then the ground.
    EXPECT_NEAR(hits[1].Distance, 200, .01);
    The<UIEventCamera>("Board").EventMask = {};
    EXPECT_EQ(Hit({10, 10}), "");
}

TEST_F(EventsTest, HoverTooltipAndClick) {
    ShowTwoSquares();
    MoveTo({});
    Frames(10);
    EXPECT_EQ(Heard(), "A.Hover+ ");
    Frames(10);
    Click({});
    EXPECT_EQ(Heard(), "A.Tooltip+ A.Tooltip- A.Select+ A.Press+ A.Press- A.Click ");
    Click({});
    EXPECT_EQ(Heard(), "A.Press+ A.Press- A.Click A.DoubleClick ");
    Object("A").Transform().SetLocalPosition({0, 200, 0});
    // The pointer rests while the object moves away, so frames alone must bring the end of the
    // hover.
    Frames(6);
    EXPECT_EQ(Heard(), "A.Hover- ");

    UIEvents::FallThrough = &Object("Rest");
    Click({-300, 0});
    Do(InputEvents::WheelTurned{{0, 1}});
    EXPECT_EQ(Heard(), "A.Select- Rest.Press+ Rest.Press- Rest.Click Rest.Scroll ");
}

TEST_F(EventsTest, ADoubleClickIsNotMeantForWhatComesUnderThePointerMeanwhile) {
    ShowTwoSquares();
    Click({});
    Object("A").SetActive(false);
    Object("B").Transform().SetLocalPosition({});
    const auto isClickHeard = [&](Vector2 place) {
        Heard();
        Click(place);
        return Heard().find("B.Click") != std::string::npos;
    };
    // To the player this is the second click of a double click on A, so B must not hear it as a
    // click. Another place, or the same one after 60 frames, counts as new.
    EXPECT_FALSE(isClickHeard({}));
    EXPECT_TRUE(isClickHeard({20, 0}));
    Click({300, 0});
    Frames(60);
    EXPECT_TRUE(isClickHeard({}));
}

TEST_F(EventsTest, WhatIsHiddenUnderThePointerLearnsLaterThatItWasLeft) {
    ShowTwoSquares();
    MoveTo({});
    Object("A").SetActive(false);
    MoveTo({200, 0});
    // A can't hear that it was left while it is inactive. The notice waits until it is active
    // again.
    EXPECT_EQ(Heard(), "A.Hover+ B.Hover+ ");
    Object("A").SetActive(true);
    Frames(2);
    EXPECT_EQ(Heard(), "A.Hover- ");
}

TEST_F(EventsTest, WhatIsHeldWhileTheWindowLosesTheFocusIsNeitherClickedNorDropped) {
    ShowTwoSquares();
    MoveTo({});
    Press(true);
    Heard();
    Do(InputEvents::FocusLost{});
    // The press ends without a click. The same holds for the drag below, where B hears DragOut but
    // no Drop.
    EXPECT_EQ(Heard(), "A.Press- ");
    Press(true);
    MoveTo({100, 0});
    MoveTo({200, 0});
    Heard();
    Do(InputEvents::FocusLost{});
    EXPECT_EQ(Heard(), "B.DragOut A.DragEnd A.Press- ");
    Click({200, 0});
    EXPECT_TRUE(Heard().ends_with("B.Click "));
}

TEST_F(EventsTest, WhatIsLetGoForThePlayerIsntDroppedAndWaitsForANewPress) {
    ShowTwoSquares();
    MoveTo({});
    Press(true);
    MoveTo({200, 0});
    Heard();
    UIEvents::LetGo();
    // The button is still down here, yet the moves only bring hovering, and even the release is
    // silent. A new press is needed.
    MoveTo({210, 0});
    MoveTo({200, 0});
    EXPECT_EQ(Heard(), "B.DragOut A.DragEnd A.Press- A.Hover- B.Hover+ ");
    Press(false);
    EXPECT_EQ(Heard(), "");
    Click({200, 0});
    EXPECT_TRUE(Heard().ends_with("B.Click "));
}

TEST_F(EventsTest, ADragStaysWithWhatWasPressed) {
    ShowTwoSquares();
    MoveTo({});
    Press(true);
    Heard();
    The<UICollider>("A").SetEnabled(false);
    MoveTo({100, 0});
    MoveTo({200, 0});
    Press(false);
    // Without its collider A still receives the drag that it began. B hears of it as the place
    // below the pointer and gets the drop last, after A has been released.
    EXPECT_EQ(Heard(), "A.DragStart A.Drag B.DragOver A.Drag B.DragOut A.DragEnd A.Press- B.Drop ");

    Press(true);
    // Destroying what is held must end the drag quietly: neither moving on nor letting go may
    // reach anyone.
    World::Destroy(Object("B"));
    MoveTo({250, 0});
    Heard();
    MoveTo({});
    Press(false);
    EXPECT_EQ(Heard(), "");
}

TEST_F(EventsTest, AFingersLongPressIsNoClick) {
    ShowTwoSquares();
    Do(InputEvents::FingerChanged{3, Pixels({}), true});
    // At 50 frames a second this holds the finger for .6 seconds, long enough for the long press
    // that takes the place of the click.
    Frames(30);
    Do(InputEvents::FingerChanged{3, Pixels({}), false});
    EXPECT_EQ(Heard(), "A.Select+ A.Press+ A.LongPress A.Press- ");
}

}  // namespace
