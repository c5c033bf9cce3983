/*
 * Pins down the order in which World wakes, starts, updates, disables and destroys scripts. An
 * Actor adds its object's name and a letter to the shared trace whenever one of its handlers runs,
 * and the tests compare whole sequences. Waking and enabling happen at once when an object is made
 * or activated, so NewActor already leaves marks; the rest comes from running a frame. TraceOf
 * clears the trace first, so its result holds only what one action caused.
 */
#include "vantle/scene/World.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "vantle/resources/Template.h"

namespace Vantle {
namespace {

std::string trace;

class Actor : public SceneBehaviour {
public:
    // The function runs inside the update phase, which lets a test create objects, throw or start
    // routines in the middle of a frame.
    explicit Actor(std::function<void()> onUpdate = [] {}) : _onUpdate(std::move(onUpdate)) {}

    Routine Count(int frames) {
        for (int i = 0; i < frames; ++i) {
            Tell("r");
            co_await NextFrame();
        }
    }

protected:
    void OnWake() override { Tell("W"); }
    void OnEnable() override { Tell("E"); }
    void OnStart() override { Tell("S"); }
    void OnUpdate() override {
        // Told before the function is called, so a function that throws still leaves its "u".
        Tell("u");
        _onUpdate();
    }
    void OnLateUpdate() override { Tell("l"); }
    void OnSceneLoaded() override { Tell("L"); }
    void OnQuit() override { Tell("Q"); }
    void OnDisable() override { Tell("D"); }
    void OnDestroy() override { Tell("X"); }

private:
    void Tell(const char* what) const { trace += SceneObject().Name() + what + " "; }

    std::function<void()> _onUpdate;
};

class WorldTest : public testing::Test {
protected:
    WorldTest() { trace.clear(); }
    // Clearing the world makes remaining actors write "D" and "X", which is why the constructor
    // empties the trace for the next test.
    ~WorldTest() override { World::Clear(); }

    template <class Action>
    static std::string TraceOf(Action action) {
        trace.clear();
        action();
        return trace;
    }
    static std::string Frame() { return TraceOf(World::RunFrame); }
    static Actor& NewActor(std::string name, Transform* parent = nullptr) {
        return World::NewObject(std::move(name), parent).AddComponent<Actor>();
    }
};

TEST_F(WorldTest, ScriptsActInTheOrderOfTheirWakingPhaseByPhase) {
    NewActor("a"), NewActor("b");
    EXPECT_EQ(trace, "aW aE bW bE ");
    // Each phase runs through all scripts before the next begins, and "S" comes once, ahead of the
    // first update.
    EXPECT_EQ(Frame(), "aS bS au bu al bl ");
    EXPECT_EQ(Frame(), "au bu al bl ");
    EXPECT_EQ(TraceOf(World::Quit), "aQ bQ ");
    EXPECT_EQ(TraceOf(World::Clear), "bD bX aD aX ") << "the newest goes first";
}

TEST_F(WorldTest, WhatWakesWithinAFrameStartsBeforeItsLateUpdate) {
    bool isDone = false;
    World::NewObject("a").AddComponent<Actor>([&] {
        // The exchange gives false only the first time, so just one b is made, not one in each
        // frame.
        if (!std::exchange(isDone, true)) NewActor("b");
    });
    // The new actor wakes during the updates and gets its start and late update in this frame, but
    // its first update only in the next.
    EXPECT_EQ(Frame(), "aS au bW bE bS al bl ");
    EXPECT_EQ(Frame(), "au bu al bl ");
}

TEST_F(WorldTest, ActivationFollowsTheHierarchy) {
    SceneObject& top = World::NewObject("top");
    top.SetActive(false);
    Actor& child = NewActor("c", &top.Transform());
    // Below an inactive object even waking is put off; it's made up for when the top is activated.
    EXPECT_EQ(trace, "");
    EXPECT_EQ(World::Find<Actor>(), nullptr);
    EXPECT_EQ(World::FindAll<Actor>(World::Inactive::Include).size(), 1u);
    EXPECT_EQ(TraceOf([&] { top.SetActive(true); }), "cW cE ");
    EXPECT_EQ(World::Find<Actor>(), &child);
    EXPECT_EQ(TraceOf([&] { child.SetEnabled(false); }), "cD ");
    // The actor was disabled before its first frame, so it isn't even started.
    EXPECT_EQ(Frame(), "");
    // Enabled, but still below an inactive object: both must hold before it's told.
    EXPECT_EQ(TraceOf([&] { top.SetActive(false), child.SetEnabled(true); }), "");
    // Without a parent nothing holds it back any more. There is no second "W", since a script
    // wakes once.
    EXPECT_EQ(TraceOf([&] { child.Transform().SetParent(nullptr); }), "cE ");
}

TEST_F(WorldTest, DestructionWaitsForTheEndOfTheFrame) {
    Actor& parent = NewActor("p");
    // Weak, so that the test can ask whether the child is gone without touching a destroyed
    // object.
    const WeakReference<Actor> child = &NewActor("c", &parent.Transform());
    Actor& other = NewActor("o");
    World::Destroy(parent.SceneObject());
    // Destroys just the script; its object stays in the world, empty.
    World::Destroy(other);
    EXPECT_TRUE(child);
    // Everybody still gets a full frame. Then the newest goes first, whatever the order of the
    // requests, so o goes before p, and the child before its parent.
    EXPECT_EQ(Frame(), "pS cS oS pu cu ou pl cl ol oD oX cD cX pD pX ");
    EXPECT_FALSE(child);
    EXPECT_EQ(Frame(), "");
}

TEST_F(WorldTest, WhatWasFoundIsSearchedForAgainOnceItRestsOrHasGone) {
    LastFound<Actor> actors;
    EXPECT_EQ(actors.Find(), nullptr);
    Actor& first = NewActor("a");
    Actor& second = NewActor("b");
    EXPECT_EQ(actors.Find(), &first);
    first.SceneObject().SetActive(false);
    // The actor remembered so far is inactive, so the search runs again and finds the next active
    // one.
    EXPECT_EQ(actors.Find(), &second);
    first.SceneObject().SetActive(true);
    World::Destroy(second.SceneObject());
    // Needed because the destruction requested above happens only at the end of a frame.
    Frame();
    EXPECT_EQ(actors.Find(), &first);
}

TEST_F(WorldTest, RoutinesStepOnceAFrameWhileTheirObjectIsActive) {
    Actor& actor = World::NewObject("a").AddComponent<Actor>([&] {
        Actor* self = World::Find<Actor>();
        // The trace is empty when a frame begins, so this starts a routine only if none has
        // written yet. It relies on the object's name having no "r".
        if (trace.find("r") == trace.npos) self->StartRoutine(self->Count(3));
    });
    EXPECT_EQ(Frame(), "aS au ar al ") << "started in this frame, so only its first step has run";
    actor.SetEnabled(false);
    EXPECT_EQ(Frame(), "ar ") << "disabling the script lets its routines go on";
}

TEST_F(WorldTest, AFailingHandlerStopsNobodyElse) {
    World::NewObject("a").AddComponent<Actor>([] { throw std::runtime_error("broken"); });
    NewActor("b");
    // The exception ends only that one handler: a still gets its late update, and b its update.
    EXPECT_EQ(Frame(), "aS bS au bu al bl ");
}

TEST_F(WorldTest, ACopyOfATemplateIsCompleteBeforeItWakes) {
    struct Finder : SceneBehaviour {
        void OnWake() override {
            // Would give "torso" if the script woke as soon as it was added, since the arm and the
            // hand are made after it.
            trace += SceneObject().Transform().FindChild("arm/hand") ? "complete " : "torso ";
        }
    };
    Template::Register("Bodies/Knight", [](SceneObject& object) {
        object.AddComponent<Finder>();
        SceneObject& arm = World::NewObject("arm", &object.Transform());
        World::NewObject("hand", &arm.Transform()).AddComponent<Actor>();
    });
    const Template* knight = Template::Load("Bodies/Knight");
    ASSERT_NE(knight, nullptr);
    // The original does have its components, so the empty trace below shows that they sleep, not
    // that they are missing.
    EXPECT_NE(knight->Original().Component<Finder>(), nullptr);
    EXPECT_EQ(trace, "") << "the original never wakes";
    SceneObject& copy = knight->Instantiate();
    EXPECT_EQ(copy.Name(), "Knight");
    // Waking goes from the top down, and only when the whole copy stands.
    EXPECT_EQ(trace, "complete handW handE ");
    EXPECT_EQ(Template::LoadAll("Bodies/").size(), 1u);
    Template::Unregister("Bodies/Knight");
    EXPECT_EQ(Template::Load("Bodies/Knight"), nullptr);
}

TEST_F(WorldTest, ANewSceneReplacesWhatDoesNotSurvive) {
    World::RegisterScene("Next", [] { NewActor("n"); });
    NewActor("a");
    NewActor("s").SceneObject().SurviveSceneLoads();
    World::LoadScene("Next");
    EXPECT_EQ(World::ActiveScene(), "");
    // The load waits until the frame is over. Then a goes, s stays, n wakes, and both are told
    // that a scene was loaded.
    EXPECT_EQ(Frame(), "aS sS au su al sl aD aX nW nE sL nL ");
    EXPECT_EQ(World::ActiveScene(), "Next");
    World::LoadScene("Nowhere");
    // n was made after the last frame's start phase, so it starts here.
    EXPECT_EQ(Frame(), "nS su nu sl nl ") << "an unknown scene changes nothing";
}

TEST_F(WorldTest, NodesAreFoundByNameAndPath) {
    Transform& root = World::NewObject("root").Transform();
    const auto add = [](std::string name, Transform& parent) -> Transform& {
        return World::NewObject(std::move(name), &parent).Transform();
    };
    Transform& first = add("Flag1", root);
    Transform& deep = add("Flag2", first);
    Transform& direct = add("Flag2", root);
    EXPECT_EQ(root.Search("root"), &root);
    // Search goes depth first and includes the node itself, so the Flag2 below Flag1 is met before
    // the direct child. FindFirstChildRecursive prefers direct children and leaves out the node
    // it's called on.
    EXPECT_EQ(root.Search("Flag2"), &deep);
    EXPECT_EQ(root.FindFirstChildRecursive("Flag2"), &direct);
    EXPECT_EQ(root.FindFirstChildRecursive("root"), nullptr);
    EXPECT_EQ(root.FindChild("Flag1/Flag2"), &deep);
    EXPECT_EQ(root.FindChildrenStartingWith("Flag"), (std::vector<Transform*>{&first, &deep, &direct}));
    EXPECT_EQ(root.GetPath(), "");
    // Paths leave out the topmost node, so they can be given to its FindChild.
    EXPECT_EQ(deep.GetPath(), "Flag1/Flag2");
    root.SetParent(&deep);
    EXPECT_EQ(root.Parent(), nullptr) << "nothing can be put below itself";
}

}  // namespace
}  // namespace Vantle
