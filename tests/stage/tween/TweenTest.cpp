/*
 * Checks tweens, sequences, easing, authored tweeners, curves and damping by running the clock for
 * known times and comparing values at those moments. In the Tweens fixture most tests move Thing
 * along x and let callbacks add letters to Notes, so one string shows which callbacks ran and in
 * what order. Times are chosen to stop halfway or at a quarter, where the expected value can be
 * worked out by hand.
 */
#include "stage/tween/Tween.h"

#include "stage/render/MeshRenderer.h"
#include "stage/tween/SmoothDamp.h"
#include "stage/tween/Tweeners.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "tests/stage/Playing.h"

using namespace Vantle;

namespace {

class Tweens : public Playing {
protected:
    float X() const { return Thing.Transform().LocalPosition().x; }
    // The callback keeps a pointer to the fixture and appends its mark when called, so it must not
    // run after the test has ended.
    Tween::Callback Note(char mark) {
        return [this, mark] { Notes += mark; };
    }

    SceneObject& Thing = World::NewObject("Thing");
    std::string Notes;
};

}  // namespace

TEST(Eases, RunFromZeroToOneWithoutJumps) {
    for (const EaseType ease : Veskaran::GetValues<EaseType>()) {
        // A thousand steps with at most .05 between neighbours rules out jumps but still leaves
        // room for steep eases.
        for (int step = 0; step < 1000; ++step)
            ASSERT_NEAR(Eased(ease, step / 1000.f), Eased(ease, (step + 1) / 1000.f), 0.05f)
                << Veskaran::NameOf(ease);
        // Punch swings out and returns, so it ends at 0 where the others end at 1.
        EXPECT_EQ(Eased(ease, 1), ease == EaseType::Punch ? 0 : 1);
    }
    // Known values tell the eases apart: QuadIn gives .25 * .25 = .0625, and CubicOut 1 - .75 *
    // .75 * .75 = .578125. BackIn is below zero because it first draws back.
    for (const auto& [ease, atAQuarter] : {std::pair{EaseType::QuadIn, .0625f},
                                           {EaseType::CubicOut, .578125f},
                                           {EaseType::SineInOut, .146447f},
                                           {EaseType::BackIn, -.064137f},
                                           {EaseType::BounceOut, .472656f},
                                           {EaseType::ElasticOut, .911612f}})
        EXPECT_NEAR(Eased(ease, .25f), atAQuarter, 1e-4f) << Veskaran::NameOf(ease);
}

TEST_F(Tweens, ReadTheirStartAfterTheDelayAndEndExactly) {
    Tween::To(Thing, 1).LocalPosition({4, 0, 0}).Relative().Scale(3).Delay(.5f).OnBegin(Note('b')).OnComplete(
        Note('c'));
    Run(.25f);
    // The move happens within the delay, so the tween must start from 10. After one second in all
    // it has run for half of its own: 10 + .5 * 4 = 12.
    Thing.Transform().SetLocalPosition({10, 0, 0});
    Run(.75f);
    EXPECT_EQ(X(), 12);
    EXPECT_EQ(Notes, "b");
    Run(2);
    EXPECT_EQ(X(), 14);
    // Relative concerns the property named before it. The scale that follows is absolute and ends
    // at 3, not at 1 + 3.
    EXPECT_EQ(Thing.Transform().LocalScale(), Vector3::One * 3);
    EXPECT_EQ(Notes, "bc");
}

TEST_F(Tweens, LoopBackAndForthUntilCompleted) {
    const Tween tween =
        Tween::To(Thing, 1).LocalX(8).PingPong().OnIterationEnd(Note('i')).OnComplete(Note('c'));
    Run(3.25f);
    // Three rounds are over and the fourth, on its way back, is a quarter done: 8 * .75 = 6.
    // Completing finishes that round at 0, which adds the fourth 'i' before the 'c'.
    EXPECT_EQ(X(), 6);
    tween.Complete();
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(Notes, "iiiic");
}

TEST_F(Tweens, FollowTheClockThatTheyAreGiven) {
    float scaled = 0, unscaled = 0;
    Clock::SetTimeScale(0);
    Tween::To(Thing, 1).Field(scaled, 1);
    const Tween own = Tween::To(Thing, 1).Field(unscaled, 1).Unscaled();
    Run(.25f);
    own.TimeScale(2);
    Run(.25f);
    EXPECT_EQ(scaled, 0);
    // The first quarter of a second counts once and the second one twice: .25 + .5 = .75. The
    // tween on the scaled clock stands still at a time scale of 0.
    EXPECT_EQ(unscaled, .75f);
}

TEST_F(Tweens, NeverCallBackOnceStoppedOrOrphaned) {
    SceneObject &gone = World::NewObject("Gone"), &other = World::NewObject("Other");
    // Marks 'a' and 'b' fall silent with the destroyed object, one as its target and the other as
    // its owner. 'c' and 'd' are stopped through Thing, and 'f' has no target at all. Only the
    // sequence on the other object is left to report 'e'.
    Tween::To(gone, 1).LocalX(1).OnComplete(Note('a'));
    Tween::To(other, 1).OwnedBy(gone).OnComplete(Note('b'));
    Tween::To(Thing, 1).LocalX(4).OnComplete(Note('c'));
    Tween::Sequence(other).Append(Tween::To(Thing, 1).OnComplete(Note('d'))).OnComplete(Note('e'));
    Tween::To(static_cast<SceneObject*>(nullptr), 0).LocalX(1).OnComplete(Note('f'));
    World::Destroy(gone);
    Run(.5f);
    Tween::StopAll(Thing.Transform());
    Run(1);
    // Stopping leaves the value where it was, halfway to 4.
    EXPECT_EQ(X(), 2);
    EXPECT_EQ(Notes, "e");
}

TEST_F(Tweens, SequencesKeepTheirOrderEvenWhenCompletedAtOnce) {
    const Tween sequence = Tween::Sequence(Thing)
                               .AppendCall(Note('a'))
                               .Append(Tween::To(Thing, .3f).LocalX(2).OnComplete(Note('b')))
                               .AppendDelay(.1f)
                               .Append(Tween::To(Thing, .7f).LocalX(1).Relative())
                               .Join(Tween::To(Thing, .2f).OnComplete(Note('c')))
                               .AppendCall(Note('d'))
                               .OnComplete(Note('e'));
    Tween::CompleteAll(Thing);
    // The relative step must find the 2 that the first tween left behind, even though no time
    // passes: 2 + 1 = 3.
    EXPECT_EQ(X(), 3);
    EXPECT_EQ(Notes, "abcde");

    sequence.Restart();
    // Restarting puts back the value from before the first tween at once, without waiting for a
    // frame.
    EXPECT_EQ(X(), 0);
    Run(2);
    EXPECT_EQ(X(), 3);
    EXPECT_EQ(Notes, "abcdeabcde");
}

TEST_F(Tweens, SequencesGrowWhileTheyRunAndAfter) {
    const Tween sequence = Tween::Sequence(Thing).OnComplete(Note('c'));
    // The inner append happens while the sequence finishes its last tween. It has to count before
    // the sequence decides that it is complete, so no 'c' may be heard at 1.5 seconds.
    sequence.Append(
        Tween::To(Thing, 1).LocalX(1).OnComplete([&] { sequence.Append(Tween::To(Thing, 1).LocalX(3)); }));
    Run(1.5f);
    EXPECT_EQ(X(), 2);
    EXPECT_EQ(Notes, "");
    Run(1);
    // The sequence has completed once by now. Appending wakes it again, and it reports its end a
    // second time.
    sequence.Append(Tween::To(Thing, 1).LocalX(5));
    Run(1);
    EXPECT_EQ(X(), 5);
    EXPECT_EQ(Notes, "cc");
}

TEST_F(Tweens, SequencesLoopAndPlayBackwards) {
    const Tween sequence = Tween::Sequence(Thing)
                               .Append(Tween::To(Thing, 1).LocalX(4))
                               .Append(Tween::To(Thing, 1).LocalX(6))
                               .Loops(2);
    Run(2.5f);
    // One round lasts 2 seconds, so this is half a second into the second round, which started
    // again from 0.
    EXPECT_EQ(X(), 2);
    sequence.OnComplete(Note('c')).PlayBackwards();
    Run(1);
    // Going back from 2.5 to 1.5 seconds crosses into the first round, halfway between 4 and 6.
    // Arriving at the start then counts as completion.
    EXPECT_EQ(X(), 5);
    Run(2);
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(Notes, "c");
}

TEST_F(Tweens, AnglesTakeTheShortWayAndShakesLeaveNoTrace) {
    Thing.Transform().SetLocalRotation(Quaternion::Euler(0, 0, -10));
    Tween::To(Thing, 1).LocalEulerAngles({0, 0, 10}).ShakePosition({5, 5, 0});
    Run(.5f);
    // From -10 to 10 the short way passes 0 at half time, while the long way would be upside down
    // there.
    EXPECT_NEAR(Angle(Thing.Transform().LocalRotation(), {}), 0, .1f);
    EXPECT_NE(Thing.Transform().LocalPosition(), Vector3::Zero);
    Run(.5f);
    EXPECT_EQ(Thing.Transform().LocalPosition(), Vector3::Zero);
}

TEST_F(Tweens, FindWidgetsPanelsAndMaterialsOnTheirTarget) {
    auto& widget = Thing.AddComponent<UIWidget>();
    auto& panel = Thing.AddComponent<UIPanel>();
    auto& renderer = World::NewObject("Square").AddComponent<MeshRenderer>();
    renderer.Material().SetFloat("_Cutoff", .25f);
    Tween::To(Thing, 1).Alpha(0).Width(100);
    Tween::From(widget, 2).Alpha(0);
    Tween::To(renderer.Transform(), 1).MaterialFloat("_Cutoff", .5f).Relative().Alpha(0);
    Run(.5f);
    // Thing has both a widget and a panel. A tween on the object fades the panel, and one given
    // the widget itself fades that: from 0 towards 1 over 2 seconds it is at .25.
    EXPECT_EQ(panel.Alpha(), .5f);
    EXPECT_EQ(widget.Alpha(), .25f);
    EXPECT_EQ(widget.Width(), 50);
    // Relative again: .25 + .5 * .5 = .5, where an absolute target would give .375.
    EXPECT_EQ(renderer.Material().GetFloat("_Cutoff"), .5f);
}

TEST_F(Tweens, AuthoredOnesFollowTheirCurveAndDisableThemselves) {
    SceneObject& made =
        Make(R"({"TweenPosition": {"To": [8, 0], "Delay": 0.5, "Curve": {"0": 0, "0.5": 2, "1": 1}}})");
    auto& tweener = *made.Component<TweenPosition>();
    tweener.AddOnFinished(Note('f'));
    Run(1);
    // Half a second of delay and half a second of tween reach the curve's key of 2, and 8 * 2 = 16
    // shows that a curve may overshoot the target.
    EXPECT_EQ(made.Transform().LocalPosition().x, 16);
    Run(.5f);
    EXPECT_FALSE(tweener.Enabled());
    tweener.Play(false);
    Run(1.5f);
    EXPECT_EQ(made.Transform().LocalPosition().x, 0);
    // Playing back to the start adds no second 'f'.
    EXPECT_EQ(Notes, "f");
}

TEST(Curves, StayBetweenTheirKeysAndSpringsNeverPassTheirTarget) {
    const AnimationCurve curve{{0, 0}, {.1f, 1}, {1, 1.1f}, {2, 0}};
    float value = 0, velocity = 50;
    // Runs past both ends of the curve, where its values have to stay within those of the keys as
    // well.
    for (float time = -1; time < 3; time += .01f) {
        ASSERT_TRUE(curve.Evaluate(time) >= 0 && curve.Evaluate(time) <= 1.1001f) << time;
        // The assignment carries each step into the next. A starting velocity of 50 would shoot
        // far past 1 if the damping did not hold it back.
        ASSERT_LE(value = SmoothDamp(value, 1, velocity, .3f, NoSpeedLimit, .01f), 1);
    }
    EXPECT_FLOAT_EQ(AnimationCurve::Linear(0, 0, 2, 4).Evaluate(.5f), 1);
    EXPECT_NEAR(value, 1, 1e-4f);
}
