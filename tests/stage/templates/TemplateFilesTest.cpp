/*
 * Checks how objects are built from JSON templates: references between parts, templates that start
 * from others, scenes, and the report of mistakes. The fixture registers two component types and
 * the template test/Post before each test, and the tests register further texts that build on
 * them. Lantern is the probe: its saved fields are filled from the text, and on waking it records
 * whether its twin was already complete.
 */
#include "stage/templates/TemplateFiles.h"

#include <gtest/gtest.h>

#include "data/content/ContentReport.h"
#include "stage/templates/Component.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/Application.h"

namespace Vantle {

struct Lantern : SceneBehaviour {
    float Radius = 1;
    Color Tint;
    LayerMask Lights;
    WeakReference<Lantern> Twin;
    std::vector<WeakReference<Vantle::Transform>> Hooks;
    Prefab Smoke;
    // Left out of the saved members, so no template can set it and only OnWake decides its value.
    bool SawTwinOnWaking = false;

    // A radius of 7 is what the templates here give to the twin. Seeing it on waking proves that
    // the other object was filled and active by then, not just created.
    void OnWake() override { SawTwinOnWaking = Twin && Twin->Radius == 7 && Twin->IsActiveAndEnabled(); }
    // Takes part in CheckTemplateFiles: the report puts the file and line in front, so a radius of
    // -1 ends as "templates/test/Bad.jsonc:2: a radius of -1".
    void CheckFields(FieldCheck& check) const {
        if (Radius < 0) check.Report("a radius of {0}", Radius);
    }
    SAVED_RECORD(Lantern)
};
SAVED_MEMBERS(Lantern, Radius, Tint, Lights, Twin, Hooks, Smoke)

struct StormLantern : Lantern {
    int Panes = 4;
    SAVED_RECORD(StormLantern)
};
SAVED_MEMBERS_OF(StormLantern, Lantern, Panes)

namespace {

class TemplateFilesTest : public testing::Test {
protected:
    void SetUp() override {
        RegisterComponents<Lantern, StormLantern>();
        RegisterTemplateFiles();
        // Paths start at the object that holds the component: "Arm/Tip" goes down, "../.." climbs
        // from Tip back to the root, and "." is the object itself.
        RegisterTemplateText("test/Post", R"({
            "Layer": "Tile",
            "Lantern": {"Radius": 2, "Tint": "Ink 0.5", "Twin": "Arm/Tip", "Hooks": ["Arm", "."]},
            "Children": {
                "Arm": {"Position": [1, 2], "Children": {"Tip": {"Lantern": {"Radius": 7, "Twin": "../.."}}}},
                "Foot": {"Active": false},
            }})");
    }
    void TearDown() override { World::Clear(); }
};

TEST_F(TemplateFilesTest, EachCopyIsWholeBeforeItWakesAndRefersToItsOwnParts) {
    // An extra copy comes first, so that references leading into the wrong copy would be noticed
    // below.
    Prefab("test/Post").Instantiate();
    const Lantern* post = Prefab("test/Post").Create<Lantern>();
    EXPECT_TRUE(post->SawTwinOnWaking);
    EXPECT_EQ(post->Twin->Twin, post);
    EXPECT_EQ(post->Tint.a, 0.5f);
    EXPECT_EQ(post->Hooks[0]->Position(), (Vector3{1, 2, 0}));
    // Tip names no layer of its own and must have taken over that of the root.
    EXPECT_EQ(post->Twin->SceneObject().Layer(), Layers::FromName("Tile"));
    EXPECT_FALSE(post->Transform().FindChild("Foot")->SceneObject().ActiveSelf());
}

TEST_F(TemplateFilesTest, ATemplateChangesAddsToAndTakesFromTheOneThatItStartsFrom) {
    RegisterTemplateText("test/Storm", R"({
        "From": "test/Post",
        "StormLantern": {"Panes": 6, "Twin": "Arm/Tip#2", "Lights": ["Tile", "Dice"]},
        "Children": {"Foot": null, "Arm/Tip": {"Lantern#2": {"Radius": 3000, "Enabled": false}}}})");
    // StormLantern takes the place of the inherited Lantern, hence one component with the old
    // radius 2 and the new 6 panes. On Tip, "Lantern#2" adds a second Lantern beside the first,
    // and "Arm/Tip#2" refers to that one. A null removes Foot.
    const StormLantern* storm = Prefab("test/Storm").Create<StormLantern>();
    EXPECT_EQ(storm->SceneObject().Components().size(), 1u);
    EXPECT_EQ(storm->Radius, 2);
    EXPECT_EQ(storm->Panes, 6);
    EXPECT_EQ(storm->Twin->Radius, 3000);
    EXPECT_FALSE(storm->Twin->Enabled());
    EXPECT_TRUE(storm->Lights.Has(*Layers::FromName("Dice")));
    EXPECT_EQ(storm->Transform().Children().size(), 1u);
    // The template that was started from must still have both Arm and Foot.
    EXPECT_EQ(Prefab("test/Post").Create<Lantern>()->Transform().Children().size(), 2u);
}

TEST_F(TemplateFilesTest, TheRootsOfASceneFindEachOtherAndCanSurviveItSingly) {
    RegisterTemplateText("scenes/Yard", R"({"Children": {
        "First": {"Lantern": {"Twin": "../Second"}}, "Second": {"Lantern": {"Radius": 7}}}})");
    RegisterTemplateText("scenes/Void", "{}");
    World::LoadScene("Yard");
    // The scene is looked at only after a frame has run, here and again after the second load.
    Application::RunFrame();
    const WeakReference<Lantern> first = World::Find<Lantern>();
    EXPECT_TRUE(first->SawTwinOnWaking);
    first->SceneObject().SurviveSceneLoads();
    World::LoadScene("Void");
    Application::RunFrame();
    ASSERT_TRUE(first);
    // Second went away with the scene, so the weak reference held by the survivor must read as
    // empty.
    EXPECT_FALSE(first->Twin);
}

TEST_F(TemplateFilesTest, MistakesAreNamedByFileAndLine) {
    RegisterTemplateText("test/Loop", R"({"From": "test/Loop"})");
    RegisterTemplateText("test/Bad", R"({"Torch": {}, "Layer": "Attic",
        "Lantern": {"Radius": -1, "Wick": 1,
            "Twin": "Arm", "Hooks": ["Nail"],
            "Smoke": "test/Fog"},
        "Children": {"Arm": {}, "Leg/Toe": {}}})");
    // The line numbers expected below count from the start of each registered text, so moving a
    // line break in the texts above changes them.
    Veskaran::QuorvelEngine::ContentReport report;
    CheckTemplateFiles(report);
    const std::string bad = "templates/test/Bad.jsonc:";
    const std::vector<std::string> expected{
        bad + "1: unknown component Torch",
        bad + "1: there is no layer Attic",
        bad + "2: unknown name Wick",
        bad + "2: a radius of -1",
        bad + "3: Arm has no Lantern",
        bad + "3: there is no object Nail",
        bad + "4: there is no template test/Fog",
        bad + "5: there is no child Leg",
        "templates/test/Loop.jsonc:1: there is no template test/Loop to start from"};
    for (const std::string& mistake : expected)
        EXPECT_EQ(std::ranges::count(report.Mistakes(), mistake), 1) << mistake;
}

}  // namespace
}  // namespace Vantle
