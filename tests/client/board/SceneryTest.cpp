/*
 * Drives the board's scenery from the game state the tests set by hand, such as the king's rot,
 * the circadian period or a declaration. A test changes that state, lets the program run on
 * through Wait or Frames so that fades and blends can finish, and then reads the scene itself:
 * tints, shader values, rotations, particle counts. Later steps of a test build on what the
 * earlier ones left behind, so their order matters.
 */
#include "assets/RuleAssets.h"
#include "client/audio/FMODAudioSource.h"
#include "client/board/BoardSky.h"
#include "client/board/PalaceScenery.h"
#include "client/board/RavenFlock.h"
#include "client/board/tiles/TileController.h"
#include "client/fx/ChromaticaController.h"
#include "client/fx/CloudRenderer.h"
#include "client/fx/TimeOfDay.h"
#include "client/session/options/GraphicsSettings.h"
#include "client/session/options/OptionsController.h"
#include "data/GameDatabase.h"
#include "engine/board/TileManager.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/king/King.h"
#include "engine/king/KingsEffects.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/render/Light.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/render/shaders/Shader.h"
#include "tests/client/board/WatchedBoard.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

class SceneryTest : public WatchedBoard {
protected:
    static void SetKingsRot(int rot) {
        Match().King()->BaseCreatureStats()->SetStat(CreatureStatsType::Rot, rot);
    }
    // 0 also for a model that is inactive.
    static float AlphaOf(std::string_view name) {
        // The name is compared up to its first colon; without one, find gives npos and substr
        // keeps it whole. The first active match decides, and one drawn just as a shadow counts as
        // 0.
        for (const auto* model :
             MapController::Instance()->SceneObject().ComponentsBelow<Vantle::ModelRenderer>())
            if (model->IsActiveAndEnabled() &&
                model->ModelName().substr(0, model->ModelName().find(':')) == name)
                return model->ShadowsOnly ? 0 : model->Tint.a;
        return 0;
    }
    // This refers to the live settings, so a value needed for a later comparison has to be copied
    // first.
    static const Vantle::ChromaticaSettings& Grading() {
        return Camera().SceneObject().Component<Vantle::PostProcessing>()->Profile.Chromatica.Settings;
    }
};

TEST_F(SceneryTest, RotGrowsOnThePalaceAndRecedes) {
    // Each row is a rot with the alphas it should lead to. Vines and low rot appear by 3, medium
    // joins by 6 and high by 8, while the lower stages stay. The last row falls from 8 straight to
    // 1, so four layers must fade out together.
    const struct {
        int Rot;
        float Vines, Low, Medium, High;
    } steps[] = {{2, 0, 0, 0, 0}, {3, 1, 1, 0, 0}, {6, 1, 1, 1, 0}, {8, 1, 1, 1, 1}, {1, 0, 0, 0, 0}};
    for (const auto& step : steps) {
        SCOPED_TRACE(step.Rot);
        SetKingsRot(step.Rot);
        // The wait has to outlast the fades, because the alphas are compared exactly: one still at
        // 0.98 would fail.
        Wait(1.2f);
        EXPECT_EQ(Vantle::Shader::Globals().GetFloat("_Rot"), step.Rot);
        EXPECT_EQ(AlphaOf("RotVines"), step.Vines);
        EXPECT_EQ(AlphaOf("RotLow"), step.Low);
        EXPECT_EQ(AlphaOf("RotMedium"), step.Medium);
        EXPECT_EQ(AlphaOf("PalaceRotHigh"), step.High);
    }
    EXPECT_EQ(Vantle::World::Find<RavenFlock>()->Count(), 24);
}

TEST_F(SceneryTest, AHiddenPalaceHidesItsRotAndStaysHiddenWhenItIsReloaded) {
    SetKingsRot(6);
    // Set before hiding, so that the palace goes on as a shadow instead of vanishing altogether.
    PalaceScenery::Instance()->HiddenPalaceCastsShadows = true;
    PalaceScenery::Instance()->HidePalace();
    Wait(1.2f);
    // Reloads the palace while it is hidden; the new model must take over the hidden state.
    MapController::Instance()->UseLowQualityTileModels(true);
    Frames();
    EXPECT_EQ(AlphaOf("Palace"), 0);
    // AlphaOf gives 0 for an inactive model too, so this tells a palace that still casts its
    // shadow from one that is gone.
    EXPECT_TRUE(MapController::Instance()->Palace()->ComponentBelow<Vantle::ModelRenderer>()->ShadowsOnly);
    EXPECT_EQ(AlphaOf("PalaceRotMedium"), 0);
    // The rot on the palace goes with it, but RotMedium is a separate model and stays.
    EXPECT_EQ(AlphaOf("RotMedium"), 1);

    PalaceScenery::Instance()->ShowPalace();
    Wait(1);
    // The rot is still 6, so the medium stage returns and the high one, seen at 8, does not.
    EXPECT_EQ(AlphaOf("PalaceRotMedium"), 1);
    EXPECT_EQ(AlphaOf("PalaceRotHigh"), 0);
}

TEST_F(SceneryTest, APalaceThatIsSeenThroughStillHidesAndComesBackSo) {
    PalaceScenery& scenery = *PalaceScenery::Instance();
    scenery.SetOpacity(.5f);
    Wait(1);
    EXPECT_EQ(AlphaOf("Palace"), .5f);
    scenery.HidePalace();
    Wait(1);
    EXPECT_EQ(AlphaOf("Palace"), 0);
    // Showing must lead back to the opacity set before, .5, and not to 1.
    scenery.ShowPalace();
    Wait(1);
    EXPECT_EQ(AlphaOf("Palace"), .5f);
}

TEST_F(SceneryTest, TheLightNeverJumpsAndWaitsDuringAPause) {
    TimeOfDay& day = *TimeOfDay::Instance();
    const Vantle::Transform& sun = day.DirectionalLight()->Transform();
    Match().TurnManager()->SetCircadianPeriod(CircadianPeriod::Day4);
    Wait(1.5f);
    Match().TurnManager()->SetCircadianPeriod(CircadianPeriod::Night2);
    TurnManager::Message::NightPhaseStart::Send(false);

    Vantle::Clock::SetTimeScale(0);
    // Lets the pause take effect before the rotation is recorded.
    Frames(2);
    Vantle::Quaternion last = sun.Rotation();
    // Wait counts unscaled time, so it ends although the game's clock stands still.
    Wait(1);
    EXPECT_EQ(sun.Rotation(), last);
    Vantle::Clock::SetTimeScale(1);

    for (int frame = 0; frame < 200; ++frame) {
        Frames();
        // Exchange stores this frame's rotation and hands back the previous one, so Angle sees one
        // frame's turn. A turn of 40 spread over 10 frames would fail, as 4 is not below 4; over
        // 11 it would pass.
        ASSERT_LT(Angle(std::exchange(last, sun.Rotation()), sun.Rotation()), 4);
    }
    TimeOfDayConfig* moon = day.TimeOfDayConfigs[size_t(CircadianPeriod::Night2)];
    EXPECT_EQ(day.CurrentTimeOfDayConfig(), moon);
    EXPECT_EQ(Grading().LutTextureTo, moon->ChromaticaLookupTexture());
    EXPECT_EQ(BoardSky::Instance()->TimeOfDayBlend(), 1);
}

TEST_F(SceneryTest, TheGradingOfARotVictoryStays) {
    const Vantle::TexturePtr before = Grading().LutTextureTo;
    Vantle::World::Find<ChromaticaController>()->LerpEndGameLookup(
        Match().Config()->RotVictoryDayLookupTexture);
    Wait(2.5f);
    // Half of the blend is done after 2.5 seconds; the tolerance covers the last frame running
    // past the end of the wait.
    EXPECT_NEAR(Grading().BlendAmount, .5f, .03f);
    // The new period arrives in the middle of the blend and must neither restart nor replace it:
    // the source texture stays the same and the amount still reaches 1.
    Match().TurnManager()->SetCircadianPeriod(CircadianPeriod::Day3);
    Wait(3);
    EXPECT_EQ(Grading().LutTextureFrom, before);
    EXPECT_EQ(Grading().BlendAmount, 1);
}

TEST_F(SceneryTest, TheKingsWeatherLastsAsLongAsHisDeclarationStrikes) {
    const auto* rain = GameDatabase::Lookup<KingsDeclarationAsset>(GameDatabaseAssetId("DECL_0038"));
    // Looked up afresh at each call, since the particles come and go with the declaration and a
    // kept pointer could outlive them.
    const auto drops = [] {
        return BoardSky::Instance()->SceneObject().ComponentBelow<Vantle::ParticleSystem>();
    };
    KingsEffects::Message::BeginKingsDecNightPhaseSequence::Send(&rain->Data);
    Wait(1);
    ASSERT_TRUE(drops());
    EXPECT_GT(drops()->ParticleCount(), 100);
    EXPECT_TRUE(BoardSky::Instance()->SceneObject().ComponentBelow<VantleCommon::FMODAudioSource>());
    KingsEffects::Message::EndKingsDecNightPhaseSequence::Send();
    Wait(1);
    EXPECT_FALSE(drops());
}

TEST_F(SceneryTest, TheSkyNeverEmpties) {
    CloudRenderer& sky = *Vantle::World::Find<CloudRenderer>();
    // At this speed clouds have time to reach the edge during the wait, so the count also covers
    // their replacement.
    sky.MoveSpeed = 10;
    Wait(10);
    const auto clouds = sky.SceneObject().ComponentsBelow<Cloud>();
    EXPECT_EQ(int(clouds.size()), sky.CloudCount);
    // Positions are measured from the centre, so half the width is the limit, with 1 to spare: a
    // width of 40 allows less than 21.
    for (const Cloud* cloud : clouds)
        EXPECT_LT(std::abs(cloud->Transform().LocalPosition().x), sky.BoundsSize.x / 2 + 1);

    // Turns false once the renderer is destroyed. Applying the options already in force must not
    // rebuild the sky.
    const Vantle::WeakReference asBefore = &sky;
    ViewOptions::Apply(OptionsController::Instance()->CurrentGraphicsOptions());
    Frames();
    EXPECT_TRUE(asBefore) << "another option has changed";
}

TEST_F(SceneryTest, AForestSwaysOnlyWhileItIsLit) {
    const auto& forests = Match().TileManager()->TilesByType(TileType::Forest);
    const auto trees = [&](size_t index) {
        return MapController::Instance()
            ->GetTileController(forests[index])
            ->TileModel()
            ->Component<Vantle::ModelRenderer>();
    };
    for (const bool isLit : {true, false}) {
        MapController::Instance()->GetTileController(forests[0])->SetForestEffectsEnabled(isLit);
        Wait(.6f);
        EXPECT_EQ(trees(0)->SharedMaterial().GetFloat("_WaveAmount"), isLit);
        EXPECT_EQ(trees(0)->Moves, isLit);
        // The second forest is not lit here; its 0 shows that the first one's value hasn't spread
        // through a common material.
        EXPECT_EQ(trees(1)->SharedMaterial().GetFloat("_WaveAmount"), 0);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
