/*
 * Checks through pixels and frame counters how models, their bones, coats, fading, shadows and
 * lights end up in the picture. A test places a model, samples a point with Seen, which draws a
 * frame, and then asks Graphics::LastFrame() what that frame cost. A counter therefore has to be
 * read before the next Seen or Capture replaces it. The outdoor tests call GoOutdoors first, since
 * it turns the shared camera View downwards and gives it the components that they rely on.
 */
#include "stage/render/Light.h"
#include "stage/render/look/Atmosphere.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/post/PostProcessing.h"
#include "tests/stage/render/Studio.h"

using namespace Vantle;

namespace {

class ModelDrawing : public Studio {
protected:
    static ModelRenderer& AddModel(std::string_view name, const Vector3& position = {}) {
        auto& model = Add<ModelRenderer>(position);
        model.SetModel(name);
        return model;
    }
    // From straight above.
    void GoOutdoors() {
        View.Transform().SetPosition({0, 8, 0});
        View.Transform().SetRotation(Quaternion::Euler(90, 0, 0));
        // The screen is square, so a size of 3 shows the ground from -3 to 3 both ways, and points
        // such as x = 1.7 stay inside the picture.
        View.OrthographicSize = 3;
        View.SceneObject().AddComponent<Atmosphere>().Reach = 4;
        View.SceneObject().AddComponent<PostProcessing>();
    }
    // Ranges from 0 to 765 without alpha, so a margin of 15 means about five steps in each
    // channel.
    static int Brightness(Color32 c) { return c.r + c.g + c.b; }
};

TEST_F(ModelDrawing, BonesAreChildrenThatMoveTheFigureAndOutlastACoat) {
    ModelRenderer& wolf = AddModel("Wolf01", {0, -.4f, 0});
    Transform* root = wolf.Node(0);
    ASSERT_EQ(wolf.Transform().Search(wolf.Model()->Nodes[0].Name), root);
    EXPECT_FALSE(Resembles(Seen(), Color::Black, 20));
    // Only the bone moves, not the object that carries the renderer. The origin must turn black
    // while the figure appears at x = .8, still inside the visible -1 to 1.
    root->SetLocalPosition(root->LocalPosition() + Vector3{.8f, 0, 0});
    EXPECT_TRUE(Resembles(Seen(), Color::Black));
    EXPECT_FALSE(Resembles(Seen({.8f, 0, 0}), Color::Black, 20));

    // A new coat on the same model must keep the bone objects, because others may hold pointers to
    // them. Taking the model away altogether removes them.
    wolf.SetModel("Wolf01:Winter");
    EXPECT_EQ(wolf.Node(0), root);
    wolf.SetModel("");
    EXPECT_TRUE(wolf.Transform().Children().empty());
}

TEST_F(ModelDrawing, AFigureIsDrawnWhenItsPoseReachesIntoThePicture) {
    ModelRenderer& wolf = AddModel("Wolf01", {30, -.4f, 0});
    // Draws a frame so that the counter below has something to count. At x = 30 the wolf is far
    // outside the view and must cost no draw call.
    Seen();
    EXPECT_EQ(Graphics::LastFrame().DrawCalls, 0);
    // The object stays at 30 and only its root bone comes back to the middle, so culling has to go
    // by the pose and not by the object's place.
    wolf.Node(0)->SetLocalPosition(wolf.Node(0)->LocalPosition() - Vector3{30, 0, 0});
    EXPECT_FALSE(Resembles(Seen(), Color::Black, 20));
}

TEST_F(ModelDrawing, NodesAreThereForWhoeverAsksBeforeItWakes) {
    SceneObject& object = World::NewObject("Sleeper");
    object.SetActive(false);
    auto& wolf = object.AddComponent<ModelRenderer>("Wolf01");
    // The object is still inactive here, so asking for a node has to create the bones. Waking must
    // then keep them, or the pointer compared below would no longer match.
    const Transform* head = wolf.Node("Head");
    ASSERT_TRUE(head);
    object.SetActive(true);
    EXPECT_EQ(wolf.Node("Head"), head);
}

TEST_F(ModelDrawing, AFadedFigureIsSeenThroughAsOnePiece) {
    GiveDepth();
    ModelRenderer& wolf = AddModel("Wolf01", {0, -.4f, 0});
    View.BackgroundColor = Color::White;
    const Color solid = Seen().ToColor();
    wolf.SetAlpha(.4f);
    // The figure must cover the white with .4 just once. Overlapping parts blended one by one
    // would cover .64 where two lie in a row, and the colour would come out too near to the solid
    // one.
    EXPECT_TRUE(Resembles(Seen(), Lerp(Color::White, solid, .4f)));
    wolf.SetAlpha(1);
    wolf.Material().SetMainColor(Color::White.WithAlpha(0));
    EXPECT_TRUE(Resembles(Seen(), Color::White));
}

TEST_F(ModelDrawing, KeptSceneryLooksTheSameAndFollowsEveryChange) {
    GoOutdoors();
    ModelRenderer& tile = AddModel("Plains1");
    auto& sun = Add<Light>();
    // The changes pile up, since none is undone before the next. The order matters: the tile must
    // be disabled last, as nothing after that could show on it.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"start", [] {}},
        {"tint", [&] { tile.Tint.b = .5f; }},
        {"place",
         [&] {
             tile.Transform().SetPosition({.3f, 0, 0});
         }},
        {"coat", [&] { tile.SetModel("Plains1:Autumn"); }},
        {"rot", [] { Shader::Globals().SetFloat("_Rot", 5); }},
        {"snow", [] { Shader::Globals().SetFloat("_Snow", 1); }},
        {"night", [] { Shader::Globals().SetFloat("_TimeOfDayBlend", 1); }},
        {"sun", [&] { sun.Type = LightType::Directional; }},
        {"camera", [&] { View.OrthographicSize = 2; }},
        {"fog",
         [&] {
             View.SceneObject().Component<PostProcessing>()->Profile.GlobalFog = {{true, true, {0, 9}}};
         }},
        {"gone", [&] { tile.SetEnabled(false); }},
    };
    Image before;
    for (const auto& [name, change] : changes) {
        change();
        // The first round compares with an empty image and so passes as soon as anything is
        // captured. Later rounds prove that the change reached the very next frame.
        EXPECT_TRUE(Graphics::Capture().Pixels != before.Pixels) << name;
        const Image fresh = Graphics::Capture();
        Graphics::Capture();
        before = Graphics::Capture();
        // Fewer than 10 triangles shows that the frame reused kept scenery instead of drawing the
        // model's mesh again, and the comparison below demands that this is the same to the pixel.
        EXPECT_LT(Graphics::LastFrame().Triangles, 10) << name;
        EXPECT_TRUE(before.Pixels == fresh.Pixels) << name;
    }
}

TEST_F(ModelDrawing, FromNearAModelWearsItsCoatToo) {
    GoOutdoors();
    ModelRenderer& tile = AddModel("Plains1");
    for (const char* name : {"Plains1", "Plains1:Autumn"}) {
        tile.SetModel(name);
        // A low bias picks the coarse version and a high one the detailed mesh, which the count of
        // over 1000 triangles confirms. Both must show the same coat.
        QualitySettings::Current().LodBias = .1f;
        const Color fromAfar = Seen().ToColor();
        QualitySettings::Current().LodBias = 100;
        EXPECT_TRUE(Resembles(Seen(), fromAfar)) << name;
        EXPECT_GT(Graphics::LastFrame().Triangles, 1000);
    }
}

TEST_F(ModelDrawing, ShadowsFallAwayFromTheSunAlsoFromWhatIsHidden) {
    GoOutdoors();
    AddModel("Mountains1").ShadowsOnly = true;
    auto& sun = Add<Light>();
    sun.Type = LightType::Directional;
    // Turned by 90 degrees the sun shines towards +x, and at 15 degrees above the ground it casts
    // long shadows. The side at 1.7 must thus be darker than the one at -1.7, though the mountains
    // themselves aren't drawn.
    sun.Transform().SetRotation(Quaternion::Euler(15, 90, 0));
    for (const ShadowQuality quality : {ShadowQuality::HardOnly, ShadowQuality::All}) {
        QualitySettings::Current().Shadows = quality;
        Graphics::Capture();
        EXPECT_LT(Brightness(Seen({1.7f, 0, 0})), Brightness(Seen({-1.7f, 0, 0})) - 15);
    }
}

TEST_F(ModelDrawing, APointLightMakesAPoolWithoutRedrawingTheScenery) {
    GoOutdoors();
    AddModel("Plains1");
    Graphics::Capture();
    const int unlit = Brightness(Seen());
    Add<Light>({0, .5f, 0});
    EXPECT_GT(Brightness(Seen()), unlit + 30);
    // The light has to be added on top of the kept scenery, as drawing the tile's mesh anew would
    // exceed this count.
    EXPECT_LT(Graphics::LastFrame().Triangles, 10);
}

}  // namespace
