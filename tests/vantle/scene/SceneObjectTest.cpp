/*
 * Exercises notices, component lookup, transforms, layers, timers and added scenes on a chain of
 * three objects, a above b above c. World and Clock are global, so the fixture restarts the clock
 * before and after a test and clears the world at its end. Listeners report into the shared string
 * heard, which the tests compare with what should have happened. The last test checks Hold and
 * HoldCounter on their own, without the fixture.
 */
#include <gtest/gtest.h>

#include "vantle/core/Clock.h"
#include "vantle/core/Hold.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

std::string heard;

struct Listener : SceneBehaviour {
    void OnNotice(const Notice& notice) override {
        // Null unless the argument is an int: a notice sent with 2.5f or with nothing adds just
        // the name.
        const int* number = notice.Argument<int>();
        if (notice == "OnShow") heard += SceneObject().Name() + (number ? std::to_string(*number) : "");
    }
    void OnFixedUpdate() override { ++FixedSteps; }
    void OnLateUpdate() override { ++LateUpdates; }
    Routine NoteEndOfFrame() {
        co_await NextFrame();
        co_await EndOfFrame();
        // Replaces what was heard before, so the test sees only the number of late updates up to
        // the end of this frame.
        heard = std::to_string(LateUpdates);
    }

    int FixedSteps = 0, LateUpdates = 0;
};

class SceneObjectTest : public testing::Test {
protected:
    void SetUp() override {
        heard.clear();
        Clock::Restart();
        // Fixes a frame at 1/8 s whatever the real speed, so the tests can count time in frames: 4
        // frames are 0.5 s.
        Clock::SetCaptureFrameRate(8);
        for (SceneObject* object : {&a, &b, &c}) object->AddComponent<Listener>();
    }
    void TearDown() override {
        World::Clear();
        Clock::Restart();
    }
    static void Run(int frames) {
        while (frames-- > 0) Application::RunFrame();
    }

    // The order matters: members are initialized as declared, and each object needs the one above
    // it as its parent. The World owns all three, so the references end with World::Clear.
    SceneObject& a = World::NewObject("a");
    SceneObject& b = World::NewObject("b", &a.Transform());
    SceneObject& c = World::NewObject("c", &b.Transform());
};

TEST_F(SceneObjectTest, NoticesReachActiveObjectsInTheirDirection) {
    // Below goes from b down to c, Above from b up to a. Once b is inactive c is too, so the last
    // notice is heard by a alone.
    b.Notify("OnShow", Reach::Below, 1);
    b.Notify("OnShow", Reach::Above, 2.5f);
    b.SetActive(false);
    a.Notify("OnShow", Reach::Below);
    EXPECT_EQ(heard,
              "b1c1"
              "ba"
              "a");
}

TEST_F(SceneObjectTest, AnInterfaceIsFoundWhereverItsClassHasIt) {
    struct Named {
        virtual ~Named() = default;
        int Number = 0;
    };
    // Named is the first base here and the second in Late, so its address within the component
    // differs. A lookup has to convert the pointer properly for both comparisons to hold.
    struct Early : Named, SceneBehaviour {};
    struct Late : Listener, Named {};
    Named& early = b.AddComponent<Early>();
    Named& late = c.AddComponent<Late>();
    // The second round must find the same as the first, even if a lookup remembers its results.
    // The four Listeners are the three from SetUp and Late, which derives from it.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(a.Component<Named>(), nullptr);
        EXPECT_EQ(a.ComponentsBelow<Named>(), (std::vector{&early, &late}));
        EXPECT_EQ(World::FindAll<Listener>().size(), 4u);
    }
}

TEST_F(SceneObjectTest, PlacesAndLayersFollowWhatIsAbove) {
    c.Transform().SetLocalPosition({0, 0, 1});
    const unsigned version = c.Transform().Version();
    // Nothing is set on c itself, yet its version must change. Its offset (0, 0, 1) is doubled by
    // the scale of a and turned to the Right, giving (2, 0, 0).
    a.Transform().SetLocalRotation(Quaternion::Euler(0, 90, 0));
    a.Transform().SetLocalScale(Vector3::One * 2);
    a.SetLayer(3);
    EXPECT_NE(c.Transform().Version(), version);
    EXPECT_TRUE(Approx(c.Transform().Position(), {2, 0, 0}, 1e-5f));
    EXPECT_EQ(c.Layer(), 3);

    c.Transform().SetParentKeepingPose(nullptr);
    // The kept pose includes the scale of 2 and the turn, so one local unit forward adds another
    // (2, 0, 0).
    EXPECT_TRUE(Approx(c.Transform().TransformPoint({0, 0, 1}), {4, 0, 0}, 1e-5f));
    // From here b has a layer of its own, which SetLayer on a leaves alone and only the recursive
    // call overrides.
    b.SetLayer(5);
    a.SetLayer(4);
    EXPECT_EQ(b.Layer(), 5);
    a.SetLayerRecursively(6);
    EXPECT_EQ(b.Layer(), 6);
}

TEST_F(SceneObjectTest, WhatWaitsKeepsItsTimeAndEndsWithItsObject) {
    Listener& listener = *a.Component<Listener>();
    listener.After(0.5f, [] { heard += "scaled "; });
    listener.AfterRealSeconds(0.5f, [] { heard += "real "; });
    c.Component<Listener>()->After(0.5f, [] { heard += "gone "; });
    // Takes c along before the 0.5 s of its timer are over, so "gone" is never heard.
    World::Destroy(b, 0.25f);
    Clock::SetTimeScale(0);
    // Eight frames are one real second but no scaled time at all, so only the real timer fires.
    Run(8);
    EXPECT_EQ(heard, "real ");
    Clock::SetTimeScale(1);
    Run(4);
    EXPECT_EQ(heard, "real scaled ");
    // Half a scaled second in 25 steps makes 0.02 s for each.
    EXPECT_EQ(listener.FixedSteps, 25);
    EXPECT_EQ(World::ObjectCount(), 1u);

    listener.StartRoutine(listener.NoteEndOfFrame());
    Run(1);
    // Late updates also ran while time stood still: 8 + 4 + 1 = 13.
    EXPECT_EQ(heard, "13");
}

TEST_F(SceneObjectTest, AnAddedSceneComesWhenAllowedAndGoesAlone) {
    World::RegisterScene("Annex", [] { World::NewObject("d"); });
    const auto load = World::AddScene("Annex");
    // Has to be set before the next frame, which would otherwise bring the scene in.
    load->AllowSceneActivation = false;
    Run(1);
    EXPECT_FALSE(load->IsComplete());
    load->AllowSceneActivation = true;
    Run(1);
    EXPECT_TRUE(load->IsComplete() && World::FindByName("d"));
    World::UnloadScene("Annex");
    Run(1);
    EXPECT_EQ(World::ObjectCount(), 3u);
}

TEST(Hold, GivesBackExactlyWhatItTookAndNothingToWhatIsGone) {
    std::string changes;
    auto counter = std::make_unique<HoldCounter>([&](bool isHeld) { changes += isHeld ? '+' : '-'; });
    Hold hold = counter->Take();
    // The new hold is taken before the old one is given back, so the count goes 1, 2, 1 and never
    // reaches 0: no change is reported.
    hold = counter->Take();
    EXPECT_EQ(counter->Count(), 1);
    hold.Release();
    hold.Release();
    hold = counter->Take();
    // Destroying the counter reports nothing, and the hold that outlives it must notice that it's
    // gone.
    counter.reset();
    hold.Release();
    EXPECT_EQ(changes, "+-+");
}

}  // namespace
}  // namespace Vantle
