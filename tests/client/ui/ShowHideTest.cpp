/*
 * Checks the components that move things in and out of view: tween groups behind a toggle button,
 * a slide between two poses, and a tweener that goes there and back. Each test makes an object
 * from text, starts a movement and lets time run for part or all of it, then compares the x
 * position with the point reached. The moves are even and take one second, so half a second means
 * half the way.
 */
#include "client/ClientComponents.h"
#include "client/ui/Tweener.h"
#include "client/ui/UIShowHidePoseTransformTween.h"
#include "client/ui/UIShowHideTween.h"
#include "tests/stage/Playing.h"

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;

namespace {

class ShowAndHide : public Playing {
protected:
    ShowAndHide() {
        RegisterShowHideComponents();
        RegisterSpareComponents();
    }
    static float X(SceneObject& object) { return object.Transform().LocalPosition().x; }

    int Calls = 0;
    // Counts completed actions, for tests where a movement is cut short or has nothing left to do.
    const Tween::Callback Count = [this] { ++Calls; };
};

}  // namespace

TEST_F(ShowAndHide, GroupsOfTweenersAnswerAToggleButton) {
    SceneObject& button =
        Make(R"({"UIShowHideToggleButton": {"TargetMenuObject": "Menu"}, "Children": {"Menu": {
        "UIShowHideTween": {}, "TweenPosition": {"To": [8, 0]}, "TweenPosition#2": {"Group": 1, "From": [8, 0], "To": [-8, 0]},
        "TweenScale": {"Group": 2, "To": 5}}}})");
    SceneObject& menu = button.Transform().FindChild("Menu")->SceneObject();
    // Nothing has been clicked yet: the menu starts hidden, at the end of group 1.
    Run(.5f);
    EXPECT_EQ(X(menu), -8);
    // Showing plays group 0 from 0 to 8, so half a second leads to 4.
    button.Notify("OnClick");
    Run(.5f);
    menu.Notify("OnShow");
    EXPECT_EQ(X(menu), 4) << "a second show changes nothing";
    // Hiding plays group 1 from its own start: 8 - 16 * .25 = 4.
    button.Notify("OnClick");
    Run(.25f);
    EXPECT_EQ(X(menu), 4);
    menu.Component<UIShowHideTween>()->Show(true);
    Run(1);
    EXPECT_EQ(X(menu), 8);
    // Group 2 belongs to neither showing nor hiding and must not have run.
    EXPECT_EQ(menu.Transform().LocalScale(), Vector3::One);
}

TEST_F(ShowAndHide, ASlideCompletesTheOneBeforeAndKeepsItsAction) {
    SceneObject& panel = Make(R"({"UIShowHidePoseTransformTween": {"StartState": "OffScreen",
        "OffscreenTweenConfig": {"To": {"Position": [-8, 0], "Rotation": [0, 0, -10]}}}})");
    auto& slide = *panel.Component<UIShowHidePoseTransformTween>();
    EXPECT_EQ(X(panel), -8);
    slide.Show(Count);
    Run(.5f);
    // The show is only half done. Hiding completes it at once, with its callback, and starts from
    // 0, so half a second later x is -4 and the turn 5 of 10 degrees.
    slide.Hide();
    EXPECT_EQ(Calls, 1);
    Run(.5f);
    EXPECT_EQ(X(panel), -4);
    EXPECT_NEAR(Angle(panel.Transform().LocalRotation(), {}), 5, .1f);
    // No action is given, so the one from the first Show is kept and called again.
    slide.Show();
    Run(1);
    EXPECT_EQ(Calls, 2);
    // Already there, so no slide starts and the result is false, but the action is still called.
    EXPECT_FALSE(slide.Show(Count, PoseTransform::Identity));
    EXPECT_EQ(Calls, 3);
    slide.HideInstant();
    EXPECT_EQ(X(panel), -8);
}

TEST_F(ShowAndHide, ATweenerGoesThereAndBackAndThereAgain) {
    SceneObject& thing = Make(R"({"Position": [2, 0], "Tweener": {"StartPosition": [4, 0]}})");
    auto& tweener = *thing.Component<Tweener>();
    for (int round = 0; round < 2; ++round) {
        // StartPosition is an offset from the object's own place: 2 + 4 = 6.
        EXPECT_EQ(X(thing), 6);
        tweener.Play(Count);
        Run(1);
        EXPECT_EQ(X(thing), 2);
        // The thing is already at its goal, yet this call counts too: three calls a round, six in
        // all.
        tweener.Play(Count);
        tweener.PlayBackwards(Count);
        Run(1);
    }
    EXPECT_EQ(Calls, 6);
}
