#include "client/fx/strokel/Line.h"
#include "client/fx/strokel/Lines.h"
#include "client/fx/strokel/Points.h"
#include "stage/render/MeshRenderer.h"
#include "tests/stage/Playing.h"
#include "vantle/core/EngineLog.h"

using namespace Strokel;
using Vantle::Mesh;

namespace {

class LineMeshes : public Vantle::Playing {
protected:
    LineMeshes() {
        Line::Create_Game(Ribbon, "A");
        Lines::Create_Game(Dashes, "B");
        Points::Create_Game(Dots, "C");
        Vantle::EngineLog::Listen(
            [](void* self, Vantle::LogType, std::string_view text) {
                static_cast<LineMeshes*>(self)->Logged.emplace_back(text);
            },
            this);
    }
    ~LineMeshes() override { Vantle::EngineLog::StopListening(this); }

    static const Mesh& Drawn(ShapeObject& shapes, std::optional<Point> viewer = std::nullopt) {
        shapes.Draw_Game(viewer);
        return shapes.Get_Mesh_Game_Editor();
    }
    static void ExpectPoints(std::span<const Vector3> found, const Path& wanted) {
        ASSERT_EQ(found.size(), wanted.size());
        for (size_t i = 0; i < found.size(); ++i)
            EXPECT_TRUE(Vantle::IsNear(found[i], wanted[i])) << "number " << i;
    }

    std::unique_ptr<Line> Ribbon;
    std::unique_ptr<Lines> Dashes;
    std::unique_ptr<Points> Dots;
    std::vector<std::string> Logged;
};

using Uvs = std::vector<Vector2>;
using Indices = std::vector<uint32_t>;

}  // namespace

TEST_F(LineMeshes, ASegmentTapersHasCapsAndTurnsToItsViewer) {
    Ribbon->Positions(1, {{0, 0}, {2, 0}});
    Ribbon->Change_Width_Positions(1, 0, 2);
    Ribbon->Change_UV(1, 1, true);
    Ribbon->Change_Caps(1, Cap::Right, Cap::None);
    Ribbon->Change_Calculations(true, true);
    const Mesh& mesh = Drawn(*Ribbon);
    ExpectPoints(mesh.Positions, {{0, 1}, {2, .5f}, {2, -.5f}, {0, -1}});
    EXPECT_EQ(mesh.Indices, (Indices{0, 1, 3, 3, 1, 2}));
    EXPECT_EQ(mesh.Uvs, (Uvs{{0, 1}, {2, .75f}, {2, .25f}, {0, 0}}));
    EXPECT_TRUE(Vantle::IsNear(mesh.Normals[0], {0, 0, -1}));
    EXPECT_EQ(mesh.Tangents[0], (Vector4{1, 0, 0, -1}));
    ExpectPoints(Ribbon->Get_Mesh_Caps_Game_Editor().Positions, {{-2, 1}, {0, 1}, {0, -1}, {-2, -1}});
    EXPECT_EQ(Ribbon->Get_Mesh_Caps_Game_Editor().Uvs, (Uvs{{1, 1}, {.5f, 1}, {.5f, 0}, {1, 0}}));

    EXPECT_EQ(Drawn(*Ribbon, Point(1, 0, 10)).Positions[0].y, -1);
}

TEST_F(LineMeshes, JoinsFallBackAndFollowEveryChange) {
    Ribbon->Positions(0, {{0, 0}, {2, 0}, {2, -2}});
    struct Case {
        Joins Given;
        size_t Vertices, Triangles;
        Point Outer, Inner;
    };
    for (const auto& [joins, vertices, triangles, outer, inner] : {
             Case{{.Miter = true, .Limit = 9}, 8, 4, {2.5f, .5f}, {1.5f, -.5f}},
             Case{{.Miter = true, .Limit = .5f}, 8, 4, {2, .5f}, {2, -.5f}},
             Case{{.Round = 10, .Limit = 9}, 13, 10, {2, .5f}, {1.5f, -.5f}},
             Case{{.Limit = 9}, 8, 4, {2, .5f}, {2, -.5f}},
             Case{{.Round = 5, .Bevel = true, .Limit = 9}, 8, 5, {2, .5f}, {1.5f, -.5f}},
         }) {
        Ribbon->Change_Joins(0, joins.Miter, joins.Round, joins.Bevel, false, joins.Limit, .3f, .01f);
        const Mesh& mesh = Drawn(*Ribbon);
        EXPECT_EQ(mesh.Positions.size(), vertices);
        EXPECT_EQ(mesh.Indices.size(), 3 * triangles);
        ExpectPoints(std::span(mesh.Positions).subspan(1, 2), {outer, inner});
    }
    const Indices& indices = Drawn(*Ribbon).Indices;
    EXPECT_EQ(Indices(indices.end() - 3, indices.end()), (Indices{7, 1, 4}));
    EXPECT_EQ(Logged, std::vector<std::string>{"Strokel Game Line \"A\" Draw_Game: used all \"round[0]\""});
}

TEST_F(LineMeshes, AClosedOutlineIsMiteredAtItsStartToo) {
    Ribbon->Positions_Rectangle(0, {0, 0}, 2);
    Ribbon->Change_Joins(0, true, 0, false, true, 10, 1, .01f);
    Ribbon->Change_UV(0, ShapeObject::Never, true);
    const Mesh& mesh = Drawn(*Ribbon);
    ExpectPoints(std::span(mesh.Positions).first(4), {{.5f, .5f}, {1.5f, .5f}, {2.5f, -.5f}, {-.5f, -.5f}});
    EXPECT_EQ(mesh.Positions[14], mesh.Positions[3]);
    EXPECT_EQ(Uvs(mesh.Uvs.begin(), mesh.Uvs.begin() + 4),
              (Uvs{{.0625f, 1}, {.1875f, 1}, {.3125f, 0}, {-.0625f, 0}}));
}

TEST_F(LineMeshes, SegmentsAndPointsHaveValuesOfTheirOwn) {
    Dashes->Positions_Grid(0, {0, 0}, 2.f, 2);
    Dashes->Change_Offset_Segments(0, 1, {0, 10});
    Dashes->Change_Caps_Segments(0, 1, Cap::None, Cap::Left);
    Drawn(*Dashes);
    ExpectPoints(Dashes->Get_Visual(0), {{1, 0}, {1, 2}, {0, 11}, {2, 11}});
    ExpectPoints(Dashes->Get_Mesh_Caps_Game_Editor().Positions,
                 {{2, 11.5f}, {3, 11.5f}, {3, 10.5f}, {2, 10.5f}});
    Dashes->Change_Offset(0, {0, 0});
    EXPECT_EQ(Drawn(*Dashes).Positions[4], (Vector3{0, 1.5f, 0}));

    Dots->Positions(0, {{1, 1}});
    Dots->Change_Width(0, 2.828427f);
    ExpectPoints(Drawn(*Dots).Positions, {{0, 2}, {2, 2}, {2, 0}, {0, 0}});
}

TEST_F(LineMeshes, CurvesShareTheirPointsOutAmongTheirSpans) {
    const Path three{{0, 0}, {1, 0}, {2, 0}};
    Ribbon->Positions_CatmullRom(0, three, 4, true);
    Dots->Positions_CatmullRom(0, three, 5, true);
    ExpectPoints(Ribbon->Get_Real(0), {{0, 0}, {.4375f, 0}, {1, 0}, {1.5625f, 0}, {2, 0}});
    EXPECT_EQ(Dots->Get_Real(), Ribbon->Get_Real());
    EXPECT_EQ(Shape_CatmullRom(three, 7, false)[3], three[1]) << "two and a half round to two";
    ExpectPoints(Shape_QuadraticBezier(Path{{0, 0}, {1, 2}, {2, 0}}, 2, false), {{0, 0}, {1, 1}, {2, 0}});
    ExpectPoints(Shape_CubicBezier(Path{{0, 0}, {0, 4}, {2, 4}, {2, 0}}, 2, true), {{0, 0}, {1, 3}, {2, 0}});
    ExpectPoints(Shape_Ellipse({}, 2, 1, 4), {{2, .5f}, {1, 1}, {0, .5f}, {1, 0}, {2, .5f}});
}

TEST_F(LineMeshes, FiguresFillTheBoxAtTheirPosition) {
    Ribbon->Positions_Ellipse(0, {1, 0}, 2, 1, 4);
    ExpectPoints(Ribbon->Get_Real(0), {{3, .5f}, {2, 1}, {1, .5f}, {2, 0}, {3, .5f}});
    Dots->Positions_Ellipse(0, {0, 0}, 2, 4);
    ExpectPoints(Dots->Get_Real(0), {{2, 1}, {1, 2}, {0, 1}, {1, 0}});
    Dashes->Positions_Cross(0, {0, 0}, 2);
    ExpectPoints(Dashes->Get_Real(0), {{0, 0}, {2, 2}, {2, 0}, {0, 2}});
    Dashes->Positions_Parallel(0, {0, 0}, 2);
    ExpectPoints(Dashes->Get_Real(0), {{0, 0}, {0, 2}, {2, 0}, {2, 2}});
    EXPECT_EQ((std::array{Ribbon->Get_Segments(0), Dots->Get_Segments(0), Dashes->Get_Segments(0)}),
              (std::array{4, 4, 2}));
}

TEST_F(LineMeshes, ARefusedCallNamesTheFirstBrokenRuleAndChangesNothing) {
    const Path four{{0, 0}, {1, 0}, {2, 0}, {3, 0}};
    Ribbon->Change_Width(-1, 0);
    Ribbon->Positions_CubicBezier(0, {}, 3, true);
    Dashes->Positions(0, {{0, 0}, {1, 0}, {2, 0}});
    Dots->Positions_CatmullRom(0, four, 6, true);
    EXPECT_EQ(Dots->Get_Positions(0) + Ribbon->Get_Shapes() + Dashes->Get_Shapes(), 0);
    EXPECT_EQ(
        Logged,
        (std::vector<std::string>{
            R"(Strokel Game Line "A" Change_Width: must be "width > 0f")",
            R"(Strokel Game Line "A" Positions_CubicBezier: must be "positions.Length >= 4")",
            R"(Strokel Game Lines "B" Positions: must be "positions.Length % 2 == 0")",
            R"(Strokel Game Points "C" Positions_CatmullRom: must be "(segments - 1) % (positions.Length - 1) == 0")",
            R"(Strokel Game Points "C" Get_Positions: must be "shape < positions.Length")"}));
}

TEST_F(LineMeshes, ALineOutlivesItsSceneAndTakesItsObjectsAlong) {
    Vantle::World::Destroy(*Dashes->Get_SceneObject_Game_Canvas());
    Line::Destroy(Ribbon);
    Run(Frame);
    EXPECT_FALSE(Ribbon || Vantle::World::FindByName("A Caps"));
    Dashes->Recreate("D");
    EXPECT_EQ(Dashes->Get_MeshFilter_Game(), nullptr);
}
