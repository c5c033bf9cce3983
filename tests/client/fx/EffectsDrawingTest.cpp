#include "client/ClientComponents.h"
#include "client/fx/Dissolve.h"
#include "client/fx/strokel/Line.h"
#include "stage/render/Graphics.h"
#include "stage/render/Material.h"
#include "stage/window/Window.h"
#include "tests/stage/Playing.h"
#include "vantle/scene/SceneBehaviour.h"

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;

namespace {

class DrawnEffects : public Playing {
protected:
    static void SetUpTestSuite() {
        Window::Open({.Width = 1280, .Height = 720, .IsOffscreen = true});
        ASSERT_TRUE(Graphics::Start());
    }
    static void TearDownTestSuite() {
        Graphics::Stop();
        Window::Close();
    }
    DrawnEffects() {
        RegisterFxComponents();
        Make(R"({"Camera": {"Depth": -5, "CullingMask": [], "BackgroundColor": "#0000FF"}})");
    }
    // From the middle of the screen.
    static bool IsBackground(const Image& screen, int x, int y) {
        return screen.At(640 + x, 360 + y) == Color32(0, 0, 255);
    }

    Transform& Root = Prefab("kit/Root").Instantiate()->Transform();
};

}  // namespace

TEST_F(DrawnEffects, ACardBurnsFromRightToLeftAndIsWholeAgainAfterwards) {
    SceneObject& card =
        Make(R"({"Rotation": [0, 0, 5], "UISprite": {"Sprite": "kit/panel-paper", "Size": [176, 256]},
        "Children": {"Burn": {"From": "fx/Dissolve", "Dissolve": {"ParticlesPrefab": ""}}}})",
             &Root);
    card.ComponentBelow<Dissolve>()->StartDissolve();
    Run(.5f);
    const Image half = Graphics::Capture();
    EXPECT_FALSE(IsBackground(half, -60, 0));
    EXPECT_TRUE(IsBackground(half, 60, 0));
    Run(.5f - Frame);
    EXPECT_TRUE(IsBackground(Graphics::Capture(), -80, 110));
    Run(Frame);
    EXPECT_FALSE(IsBackground(Graphics::Capture(), 60, 0));
}

TEST_F(DrawnEffects, AClippingPanelCutsOffItsParticles) {
    Make(R"({"UIPanel": {"Clipping": "Soft", "ClipSize": [100, 400]}, "Children": {"Dot": {
        "ParticleSystem": {"PlayOnAwake": true, "Burst": 1, "Size": 3}}}})",
         &Root);
    Run(.25f);
    const Image screen = Graphics::Capture();
    EXPECT_FALSE(IsBackground(screen, 0, 90));
    EXPECT_TRUE(IsBackground(screen, 90, 0));
}

TEST_F(DrawnEffects, AnEditorLineIsPicturedOnTheImmediateControlsAndFollowsItsChanges) {
    struct Editor : SceneBehaviour {
        void OnDrawGui(ImmediateGui& gui) override {
            if (IsOpen) Line->Draw_Editor(gui, {.Offset = {640, 360}});
        }
        std::unique_ptr<Strokel::Line> Line;
        bool IsOpen = true;
    };
    auto& editor = World::NewObject("Editor").AddComponent<Editor>();
    auto& line = editor.Line;
    Strokel::Line::Create_Editor(line, "Plot");
    line->Apply_Material(Material::Load("Unlit"));
    line->Change_Color(0, Color::White);
    line->Change_Width(0, 10);
    for (const int length : {100, 200}) {
        line->Positions(0, {{0, 0}, {float(length), 0}, {float(length), 50}});
        Run(Frame);
        Graphics::Capture();  // asks for the picture that the next frame shows
        for (const bool isOpen : {false, false, true}) {
            editor.IsOpen = isOpen;
            Graphics::Capture();
        }
        const Image screen = Graphics::Capture();
        EXPECT_FALSE(IsBackground(screen, length - 20, 0));
        EXPECT_FALSE(IsBackground(screen, length, -40)) << "its y runs downwards";
        EXPECT_TRUE(IsBackground(screen, length - 20, -40));
    }
}
