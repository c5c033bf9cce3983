/*
 * Bakes small models from source text and checks what the game would get. A Workshop puts the
 * shared source and a model called Thing into a Library, a Mould is made from it, and its cast and
 * clips are written to the model format and read back. Positions are compared in the game's units,
 * where 100 of the source are 1 and x has changed its sign. Other tests check the recipe and the
 * refusal of mistakes and damaged files.
 */
#include <gtest/gtest.h>

#include "bake/models/Mould.h"

namespace Bake::Models {
namespace {

using Vantle::ModelData, Vantle::ModelDetail, Vantle::ModelVertex;

constexpr const char* SharedSource = R"({
  "Palette": {"Red": "#ff0000", "Blue": "#0000ff", "Unused": "#00ff00"},
  "Seasons": {"Winter": "Red=Blue", "Autumn": "Unused=Red"},
  "Skeleton": {"Root": "at 0 0 0", "ArmL": "@Root at 20 50 0"},
  "Shapes": {"Knob": ["Red ball 0 0 0 10"]},
})";

// The model "Thing" of a file.
class Workshop {
public:
    explicit Workshop(const std::string& source, const std::string& shared = SharedSource) {
        _library.Add("shared", shared);
        _library.Add("thing", "{" + source + "}");
    }
    // Thing is found this way even where a test puts it under Figures or Scenery.
    Mould MakeMould() const { return Mould(_library, *_library.Find("Props", "Thing")); }
    // As the game gets it.
    ModelData Bake() const {
        // Writing and reading back lets the tests see only what the file format keeps.
        ModelData model = MakeMould().Cast();
        model.Clips = MakeMould().Clips();
        return *ModelData::Read("Thing.model", model.Write());
    }

private:
    Library _library;
};

void ExpectNear(const Vector3& actual, const Vector3& expected) {
    // One unit of the source is .01 in the game, so this allows an error of about one unit.
    EXPECT_TRUE(Approx(actual, expected, .01f)) << actual.ToString() << " instead of " << expected.ToString();
}

TEST(BakeModelsTest, ABallArrivesInTheGamesAxesAndFacesOutwards) {
    const ModelData model = Workshop(R"("Props": {"Thing": ["Red ball 50 20 30 20"]})").Bake();
    ExpectNear(model.Bounds.Center, {-.5f, .2f, .3f});
    ExpectNear(model.Bounds.Extents, {.2f, .2f, .2f});

    const auto& [vertices, indices] = model.Parts[0].Mesh(ModelDetail::Near);
    // The changed sign of x would turn the triangles inside out, so the order of the corners of
    // each one is checked against the direction from the centre.
    for (size_t i = 0; i < indices.size(); i += 3) {
        const Vector3 a = vertices[indices[i]].Position(), outwards = a - model.Bounds.Center;
        ASSERT_GT((vertices[indices[i + 1]].Position() - a)
                      .Cross(vertices[indices[i + 2]].Position() - a)
                      .Dot(outwards),
                  0);
        const auto& [x, y, z] = vertices[indices[i]].NormalInSteps;
        ASSERT_GT(Vector3(x, y, z).Dot(outwards.Normalized()), .98f * ModelVertex::NormalSteps);
    }
    EXPECT_LT(model.Parts[0].Mesh(ModelDetail::Coarse).Indices.size() * 2, indices.size());
}

TEST(BakeModelsTest, MirroredPiecesGoToTheOtherSidesBone) {
    // Size 2 doubles everything, so ArmL at 20 50 0 comes to -.4, 1, 0. The skeleton has no ArmR
    // of its own; it comes from ArmL. The knob lies at x -.6 with a radius of .2 and its mirror
    // image at .6, so the sign of x tells the sides apart.
    const ModelData model =
        Workshop(R"("Figures": {"Thing": ["with size 2", "use Knob at 30 50 0 mirror @ArmL"]})").Bake();
    ExpectNear(model.RestMatrix(model.FindNode("ArmL")).Position(), {-.4f, 1, 0});
    for (const ModelVertex& vertex : model.Parts[0].Mesh(ModelDetail::Far).Vertices)
        ASSERT_EQ(model.Nodes[vertex.Skin[0]].Name, vertex.Position().x < 0 ? "ArmL" : "ArmR");
}

TEST(BakeModelsTest, PartsAreNumberedAndCarryTheirLocators) {
    const ModelData model = Workshop(R"(
        "Shapes": {"Tower": ["Red ball 0 0 20 10", "locator Flag at 0 30 20"]},
        "Props": {"Thing": ["use Tower at 0 0 80 around 4 as Tower"]})")
                                .Bake();
    // Tower2 is the second of four, a quarter turn on from the first. Its ball lies 80 + 20 = 100
    // from the middle, and the turn brings that from z to x, at -1.
    const int tower = model.FindNode("Tower2"), flag = model.FindNode("Flag2");
    EXPECT_EQ(model.Nodes[flag].Parent, tower);
    ExpectNear(model.RestMatrix(flag).Position(), {-1, .3f, 0});
    ASSERT_EQ(model.Parts[2].Node, tower);
    for (const ModelVertex& vertex : model.Parts[2].Mesh(ModelDetail::Far).Vertices)
        ASSERT_NEAR(Distance(model.RestMatrix(tower).TransformPoint(vertex.Position()), {-1, 0, 0}), .1f,
                    .01f);
}

TEST(BakeModelsTest, CoatsRepaintAndShowParts) {
    const ModelData model = Workshop(R"("Scenery": {"Thing": [
        "with Cloth=Red", "Cloth ball 0 40 0 10", "use Knob as Extra hidden", "coat Sunday shows Extra Cloth=Blue"]})")
                                .Bake();
    const auto blueOf = [](const ModelData& m) {
        return m.Parts[0].Mesh(ModelDetail::Coarse).Vertices[0].Paint.Color[2];
    };
    EXPECT_EQ(blueOf(model), 0);
    EXPECT_TRUE(model.Nodes[0].IsHidden);
    const ModelData sunday = model.Wearing(*model.FindCoat("Sunday"));
    EXPECT_EQ(blueOf(sunday), 255);
    EXPECT_FALSE(sunday.Nodes[0].IsHidden);
    // Cloth stands for Red and Winter turns Red into Blue, so a season also reaches paint that
    // goes by another name.
    EXPECT_EQ(blueOf(model.Wearing(*model.FindCoat("Winter"))), 255);
    EXPECT_EQ(model.FindCoat("Autumn"), nullptr) << "it changes nothing here";
}

TEST(BakeModelsTest, ClipsStartFromTheStanceAndNeverOvershoot) {
    const ModelData model = Workshop(R"(
        "Figures": {"Thing": ["use Knob", "clips Plain Special", "stance ArmL 10 0 0"]},
        "PlainClips": {"Lunge": ["seconds 9", "0 rest"]},
        "SpecialClips": {"Lunge": ["seconds 2", "0 rest travel 0", ".4 ArmL 50 30 0 !Lands", ".5 !Late", "1 rest travel 0 0 90"]})")
                                .Bake();
    const Vantle::ModelClip& clip = *model.FindClip("Lunge");
    // Both sets have a Lunge, of 9 and of 2 seconds, and the set named later wins.
    EXPECT_EQ(clip.Length, 2);
    ASSERT_EQ(clip.Events.size(), 2u);
    EXPECT_EQ(clip.Events[1].Time, .5f);
    ExpectNear(clip.RootMotion.At(1), {0, 0, .9f});
    ASSERT_EQ(clip.Tracks.size(), 1u);
    const Vantle::ModelCurve& angles = clip.Tracks[0].Angles;
    // A rest is the stance and not zero.
    ExpectNear(angles.At(0), {10, 0, 0});
    // The y angle changes its sign along with the x axis.
    ExpectNear(angles.At(.4f), {50, -30, 0});
    EXPECT_GT(angles.At(.5f).x, 40) << "a moment with only an event is no key";
    // A smooth curve could swing past its key at 50, so it is sampled in small steps.
    for (float time = 0; time < 1; time += .02f) EXPECT_LE(angles.At(time).x, 50.001f);
}

TEST(BakeModelsTest, NumberedPartsTakeTheirTurns) {
    const ModelData model = Workshop(R"(
        "Props": {"Thing": ["use Knob row 3 30 0 0 as Tower", "clips Wall"]},
        "WallClips": {"Grow": ["seconds 1 stagger .25", "0 Tower#.move 0 -50 0 !Breach", ".25 Tower#.move 0", "1 !Done"]})")
                                .Bake();
    const Vantle::ModelClip& clip = model.Clips[0];
    ASSERT_EQ(clip.Events.size(), 4u);
    // The stagger starts each tower .25 after the one before, so the three Breach events fall at
    // 0, .25 and .5, and Done makes four. At .5 the second tower has just reached its rest, while
    // the third is only starting, 50 below its own.
    EXPECT_EQ(clip.Events[2].Time, .5f);
    ExpectNear(clip.Tracks[1].Sample(.5f, model.Nodes[1].Rest).Position, {-.3f, 0, 0});
    ExpectNear(clip.Tracks[2].Sample(.5f, model.Nodes[2].Rest).Position, {-.6f, -.5f, 0});
}

TEST(BakeModelsTest, TheRecipeChangesOnlyWithWhatTheModelUses) {
    const auto recipeWith = [](const std::string& from, const std::string& to) {
        std::string shared = SharedSource;
        // The text must occur in the source, as replace throws for a position past the end. Two
        // empty texts change nothing and give the recipe to compare with.
        shared.replace(shared.find(from), from.size(), to);
        return Workshop(R"("Scenery": {"Thing": ["use Knob"]})", shared).MakeMould().Recipe();
    };
    const std::string recipe = recipeWith("", "");
    EXPECT_EQ(recipeWith("#00ff00", "#00ff01"), recipe);
    EXPECT_NE(recipeWith("#ff0000", "#ff0001"), recipe);
    EXPECT_NE(recipeWith("#0000ff", "#0100ff"), recipe) << "its colour in winter";
    EXPECT_NE(recipeWith("0 0 10", "0 0 11"), recipe);
}

TEST(BakeModelsTest, MistakesAreNamedByFileAndLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"Green ball 0 0 0 5", "there is no colour \"Green\""},
        {"use Nob", "there is no shape \"Nob\""},
        {"use Thing", "the shape uses itself"},
        {"Red ball 0 0 0 5 blnd 2", "\"blnd\" means nothing here"},
        {"Red ball 0 0 0 0", "expected a position and up to three sizes above 0"},
        {"Red limb 0 0 0 5 1 1", "a limb needs two or more of: x y z radius"},
        {"Red ball 0 0 0 5 @Wing", "there is no bone \"Wing\""},
        {"+ ball 0 0 0 5", "there is no piece yet"},
        {"clips Dancing", "there is no section \"DancingClips\""},
        {"coat Best shows Hat", "there is no part \"Hat\""},
    };
    for (const auto& [line, reason] : cases) {
        try {
            // The two line breaks put the faulty line third, as the message expects. Making the
            // mould is enough to raise the mistake, with no cast.
            Workshop("\"Figures\": {\"Thing\": [\n\n\"" + std::string(line) + "\"]}").MakeMould();
            ADD_FAILURE() << line;
        } catch (const std::runtime_error& mistake) {
            EXPECT_EQ(mistake.what(), "thing:3: " + std::string(reason));
        }
    }
}

TEST(BakeModelsTest, DamagedFilesAreRefused) {
    ModelData model = Workshop(R"("Props": {"Thing": ["use Knob as Knob", "coat Blue Red=Blue"]})").Bake();
    const std::string file = model.Write();
    for (size_t length = 0; length < file.size(); length += 37)
        ASSERT_EQ(ModelData::Read("", file.substr(0, length)), nullptr);
    // This time the file is complete, but an index points far beyond the vertices.
    model.Parts[1].Meshes[0].Indices[0] = 60000;
    EXPECT_EQ(ModelData::Read("", model.Write()), nullptr);
}

}  // namespace
}  // namespace Bake::Models
