#include "client/ClientComponents.h"
#include "client/fx/Conversions.h"
#include "client/fx/Dissolve.h"
#include "client/fx/DistanceField.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "client/spare/Ambience.h"
#include "client/spare/ParticleShapes.h"
#include "client/spare/SceneBehaviours.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "stage/window/Screen.h"
#include "tests/stage/Playing.h"
#include "vantle/resources/Template.h"

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;

namespace {

class Effects : public Playing {
protected:
    Effects() {
        RegisterFxComponents();
        RegisterShowHideComponents();
        RegisterSpareComponents();
    }
    auto Count() {
        return [this](auto&&...) { ++Calls; };
    }
    SceneObject& MakeCard() {
        return Make(R"({"UIWidget": {}, "Children": {"Face": {}, "Burn": {"From": "fx/Dissolve"}}})",
                    &Prefab("kit/Root").Instantiate()->Transform());
    }

    int Calls = 0;
};

}  // namespace

TEST_F(Effects, EachOneShowsSomethingAndRemovesItself) {
    for (const Template* effect : Template::LoadAll("fx/")) {
        if (!effect->Original().Component<ParticleSystemController>()) continue;
        const WeakReference played = ParticleSystemController::PlayOnce(effect->Path(), nullptr);
        Run(.5f - Frame * 20);
        int seen = played->ParticleCount();
        Run(.25f);
        seen += played ? played->ParticleCount() : 0;
        EXPECT_GT(seen, 0) << effect->Path();
        Run(8);
        EXPECT_FALSE(played) << effect->Path();
    }
}

TEST_F(Effects, AStoppedGroupCallsBackOnceItsParticlesAreGone) {
    const WeakReference smoke = ParticleSystemController::Create("fx/Smoke");
    smoke->Stop(Count());
    EXPECT_EQ(Calls, 1) << "nothing was alive";
    smoke->Play();
    Run(3);
    smoke->StopAndDestroy(Count());
    Run(1);
    EXPECT_EQ(Calls, 1);
    Run(1.25f);
    EXPECT_EQ(Calls, 2);
    EXPECT_FALSE(smoke);
}

TEST_F(Effects, AGroupOutlivesItsSystemsButNotItsObject) {
    ParticleSystemController *hollow = ParticleSystemController::Create("fx/Glow"),
                             *gone = ParticleSystemController::Create("fx/Glow");
    for (ParticleSystemController* glow : {hollow, gone}) glow->PlayOnceAndDestroy(Count());
    for (ParticleSystem* system : hollow->GetEffects()) World::Destroy(system->SceneObject());
    World::Destroy(gone->SceneObject());
    Run(5);
    EXPECT_EQ(Calls, 1);
}

TEST_F(Effects, TheOwnPanelOfAnEffectIsOnOnlyWhileThereIsSomethingToDraw) {
    SceneObject& effect = Make(R"({"From": "fx/Sparkle", "UIPanel": {"Depth": 15},
        "ParticleSystemController": null, "UIParticleSystemController": {}})");
    const UIPanel& panel = *effect.Component<UIPanel>();
    auto* controller = effect.Component<ParticleSystemController>();
    Run(Frame);
    EXPECT_FALSE(panel.Enabled());
    controller->Play();
    Run(Frame);
    EXPECT_TRUE(panel.Enabled());
    controller->SetRenderingEnabled(false);
    Run(Frame);
    EXPECT_FALSE(panel.Enabled());
}

TEST_F(Effects, TintAndMatchSpeedReachThoseThatTakeThem) {
    ParticleSystemController* block = ParticleSystemController::Create("fx/Block");
    block->UseGameplayTimeScale = true;
    block->SetTint({1, 0, 0, 1});
    GameplayTime::SetScale(4);
    block->Play();
    Run(.25f);
    EXPECT_FALSE(block->IsAlive());
    GameplayTime::SetScale(1);
    EXPECT_EQ(block->GetEffects().front()->Tint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(block->GetEffects().back()->Tint, Color::White);
}

TEST_F(Effects, AttractedParticlesEndAtTheirTarget) {
    SceneObject& effect =
        Make(R"({"Position": [5, 0, 0], "Scale": 2, "ParticleLifetimeAttractor": {"Target": "Goal"},
        "ParticleSystem": {"PlayOnAwake": true, "Burst": 5, "Speed": 3}, "Children": {"Goal": {"Position": [0, 4, 0]}}})");
    Run(1);
    ASSERT_EQ(effect.Component<ParticleSystem>()->ParticleCount(), 5);
    for (const Particle& particle : effect.Component<ParticleSystem>()->Particles())
        EXPECT_TRUE(IsNear(particle.Position, {0, 4, 0}, .3f));
}

TEST_F(Effects, AnAttractorTurnsParticlesToItsTargetAtItsSpeed) {
    SceneObject& effect = Make(R"({"ParticleAttractor": {"Target": "Goal", "Speed": 2, "SmoothTime": 64},
        "ParticleSystem": {"PlayOnAwake": true, "Burst": 1, "Speed": 0}, "Children": {"Goal": {"Position": [900, 0, 0]}}})");
    Run(.25f);
    ASSERT_EQ(effect.Component<ParticleSystem>()->ParticleCount(), 1);
    EXPECT_TRUE(IsNear(effect.Component<ParticleSystem>()->Particles()[0].Velocity, {2, 0, 0}, .01f));
}

TEST_F(Effects, TheFirstClipRangeForTheScreensShapeCounts) {
    const Vector2 screen = Screen::Size();
    SceneObject& effect = Make(R"({"ParticleSystem": {}, "ParticleClipping": {}})");
    effect.Component<ParticleClipping>()->ClipRanges = {
        {{1, 9}, {1, 1}}, {screen, {.5f, .25f}}, {screen, {1, 1}}};
    Run(Frame);
    EXPECT_EQ(effect.Component<ParticleSystem>()->Material().GetVector("_ClipRange"),
              (Vector4{0, 0, .5f, .25f}));
}

TEST_F(Effects, SmallScriptsSpinHoldLayersAndRemoveTheirObjects) {
    SceneObject& root = Make(R"({"Children": {
        "Top": {"Rotator": {"Axis": "Y", "RotationSpeed": 90}}, "Wheel": {"ParticleRotate": {}},
        "Held": {"LayerOverride": {"LayerName": "Birds", "UpdateChildren": true}, "Children": {"Own": {"Layer": "Dice"}}},
        "Clip": {"DestructableAnimation": {}}, "Done": {"DestroyOnFinish": {}}, "Bird": {"BirdPathing": {}}}})");
    const auto child = [&](const char* path) { return root.Transform().FindChild(path); };
    Run(1);
    EXPECT_TRUE(IsNear(child("Top")->Forward(), Vector3::Right));
    EXPECT_TRUE(IsNear(child("Wheel")->Right(), Vector3::Up));
    EXPECT_EQ(child("Held/Own")->SceneObject().Layer(), Layers::FromName("Birds"));
    child("Clip")->SceneObject().Notify("DestroySceneObject");
    Run(Frame);
    for (const char* gone : {"Clip", "Done", "Bird"}) EXPECT_FALSE(child(gone)) << gone;
}

TEST_F(Effects, AFadingTextPulsesOnceASecond) {
    const UIWidget& text = *Make(R"({"UIWidget": {}, "TextFader": {}})").Component<UIWidget>();
    Run(.5f);
    EXPECT_NEAR(text.Alpha(), .5f, .04f);
    Run(.5f);
    EXPECT_NEAR(text.Alpha(), 1, .04f);
}

TEST_F(Effects, ACardBurnsUndrawnAndIsAsBeforeAfterwards) {
    SceneObject& card = MakeCard();
    Dissolve& burn = *card.ComponentBelow<Dissolve>();
    const SceneObject& face = card.Transform().FindChild("Face")->SceneObject();
    const int layer = card.Layer();
    burn.StartDissolve(Count());
    Run(.5f);
    EXPECT_EQ(face.Layer(), Layers::FromName("Dissolve"));
    burn.StartDissolve(Count(), 2);
    card.Transform().SetPosition({900, 0, 0});
    Run(1);
    EXPECT_NEAR(World::Find<ParticleSystemController>()->Transform().Position().x, 900, 200);
    Run(1 - Frame);
    EXPECT_EQ(Calls, 0);
    Run(Frame);
    EXPECT_EQ(Calls, 1);
    EXPECT_EQ(face.Layer(), layer);
    Run(2);
    EXPECT_EQ(Camera::All().size(), 1u);
    EXPECT_FALSE(World::Find<ParticleSystemController>());

    card.Transform().Parent()->SceneObject().SetLayer(3);
    burn.Cancel();
    EXPECT_EQ(face.Layer(), 3);
}

TEST_F(Effects, ACardThatGoesWhileItBurnsLeavesNothingBehind) {
    SceneObject& card = MakeCard();
    card.ComponentBelow<Dissolve>()->StartDissolve(Count());
    World::Destroy(card);
    Run(3);
    EXPECT_EQ(Calls, 0);
    EXPECT_EQ(Camera::All().size(), 1u);
    EXPECT_FALSE(World::Find<ParticleSystemController>());
}

TEST_F(Effects, ObjectsFaceTheMainCameraOnceThereIsOne) {
    const Transform& sign = Make(R"({"CameraFacing": {"CameraFacingAxis": "Back"}})").Transform();
    Run(Frame);
    Make(R"({"Position": [3, 0, 0], "Camera": {"IsMain": true}})");
    Run(Frame);
    EXPECT_TRUE(IsNear(sign.Forward(), {-1, 0, 0}));
}

TEST_F(Effects, ScaledParticlesRollAndGrowWithTheirObject) {
    SceneObject& object = Make(R"({"ParticleSystem": {}, "ParticleScaling": {}, "Scale": [2, 3, 1]})");
    object.Transform().SetLocalRotation(Quaternion::Euler(0, 0, 30));
    const auto& system = *object.Component<ParticleSystem>();
    Run(Frame * 2);
    EXPECT_NEAR(system.Roll, 30, .01f);
    EXPECT_TRUE(IsNear(system.DrawScale.value(), {3, 3, 3}));
    object.Component<ParticleScaling>()->NonUniformScaling = true;
    Run(Frame);
    EXPECT_TRUE(IsNear(system.DrawScale.value(), {2, 3, 1}));
}

TEST_F(Effects, ARingFollowsItsHeroAndKeepsItsCountWhileHidden) {
    SceneObject& object = Make(R"({"Position": [0, 1, 0], "HeroRotatingParticles": {
        "EffectPrefab": "fx/Glow", "DistanceFromHero": 2, "RotationDegreesPerSecond": 90}})");
    auto& ring = *object.Component<HeroRotatingParticles>();
    Transform& hero = World::NewObject("Hero").Transform();
    hero.SetPosition({5, 0, 5});
    ring.Init(hero);
    ring.SetVisibility(false);
    ring.SetParticleCount(3);
    EXPECT_TRUE(object.ComponentsBelow<ParticleSystemController>().empty());

    ring.SetVisibility(true);
    Run(1);
    const auto effects = object.ComponentsBelow<ParticleSystemController>();
    ASSERT_EQ(effects.size(), 3u);
    EXPECT_TRUE(IsNear(effects[0]->Transform().Position(), {7, 1, 5}, .06f));
}

TEST(DistanceField, MeasuresFromTheEdgeOfAMask) {
    Texture mask(16, 4);
    for (int x = 8; x < 16; ++x)
        for (int y = 0; y < 4; ++y) mask.SetPixel(x, y, {});
    for (const auto& [x, distance] : {std::pair{0, -3.f}, {7, -1.f}, {9, 2.f}, {15, 3.f}})
        EXPECT_EQ(DistanceField::SignedDistance(mask, x, 1, 3), distance);
    const TexturePtr field = DistanceField::Transform(mask, 2, 2);
    EXPECT_EQ(field->Width(), 8);
    EXPECT_EQ(field->Pixel(4, 0).a, 191);
    EXPECT_EQ(DistanceField::Transform(mask, 0, 2), nullptr);
}

TEST(Conversions, PackColoursRoundedDownAndRefuseShortArrays) {
    EXPECT_EQ(ToUInt32(Color{2, .5f, -1, 1}), 0xFFFF7F00);
    EXPECT_EQ(FromArray(std::vector<float>{1, 2}), Quaternion::Identity);
}
