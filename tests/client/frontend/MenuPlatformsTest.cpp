#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroIcon.h"
#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/frontend/options/OptionsController.h"
#include "client/frontend/options/OptionsMenuPanel.h"
#include "stage/render/Camera.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/controls/UIButton.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Common::PlatformType;

class MenuPlatforms : public RunningGame {
protected:
    MenuPlatforms() {
        Vantle::RegisterTemplateText("scenes/Frontend",
                                     Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
    }
    ~MenuPlatforms() override { Vantle::Device::Current() = _device; }

    static void StartOn(PlatformType platform) {
        BePlatform(platform);
        StartProgram();
        ASSERT_TRUE(RunUntil([] { return Screens().IsShowing("MainMenuState"); }));
        Seconds(1);
    }
    static FrontendStateMachine& Screens() { return FrontendManager::Instance()->StateMachine(); }
    static void VisitAndGoBack(const char* screen) {
        SCOPED_TRACE(screen);
        ASSERT_TRUE(Screens().ChangeTo(screen));
        Seconds(1);
        ASSERT_TRUE(Screens().IsShowing(screen));
        static_cast<UIState*>(Screens().CurrentState())->StateBack();
        Seconds(1);
        EXPECT_FALSE(Screens().IsShowing(screen));
    }

private:
    Vantle::Device _device = Vantle::Device::Current();
};

TEST_F(MenuPlatforms, AConsoleHasItsPresetItsControlsAndASafeArea) {
    const struct {
        PlatformType Platform;
        const char *Preset, *Controls;
    } consoles[] = {{PlatformType::PS4, "GRAPHICSOPTIONSPS4_NAME", "PS4ControlsOptionsState"},
                    {PlatformType::XboxOne, "GRAPHICSOPTIONSXBOXONE_NAME", "XBoxOneControlsOptionsState"}};
    for (const auto& console : consoles) {
        StartOn(console.Platform);
        OptionsController& options = *OptionsController::Instance();
        EXPECT_EQ(options.CurrentGraphicsOptions().AssetName(), console.Preset);
        VisitAndGoBack(console.Controls);
        VisitAndGoBack("AVOptionsState");
    }
    OptionsController::Instance()->SetDisplaySafeAreaRatio(0.9f);
    Frames();
    const auto& viewport = FrontendManager::Instance()->SceneObject().Component<Vantle::Camera>()->Viewport;
    EXPECT_FLOAT_EQ(viewport.width, 0.9f);
    EXPECT_NEAR(viewport.x, 0.05f, 1e-5f);
}

TEST_F(MenuPlatforms, APhoneHasItsOwnOptionsAndAStripOfHeroesThatScrollsUntilItIsTouched) {
    Vantle::Device::Current().Model = "iPhone10,3";
    StartOn(PlatformType::iOS);
    VisitAndGoBack("MobileOptionsState");
    VisitAndGoBack("LanguageSelectState");

    Hub().StartSingleplayerGame();
    Seconds(2);
    auto& screen = *Vantle::World::Find<ChooseHeroState>();
    const auto place = [&] { return screen.Heroes.Strip->SelectedIcon()->Transform().Position().x; };
    const float start = place();
    Seconds(3);
    EXPECT_LT(place(), start);

    screen.Heroes.Strip->ScrollRight();
    Seconds(2);
    const float rest = place();
    Seconds(1);
    EXPECT_EQ(place(), rest);
    screen.OnBackButtonPressed();
}

TEST_F(MenuPlatforms, TheOptionsPanelShowsOnePageAndTellsWhenItHasGone) {
    StartOn(PlatformType::DRMFree);
    Vantle::RegisterTemplateText("test/OptionsPanel", R"({
        "OptionsMenuPanel": {"BackButton": "Back", "GraphicsAudioPanel": "Sound", "ControlsPanel": "Controls"},
        "Children": {"Back": {"From": "kit/Button"}, "Sound": {}, "Controls": {}}})");
    auto& panel = *Vantle::Prefab("test/OptionsPanel")
                       .Create<OptionsMenuPanel>(&FrontendManager::Instance()->Transform());
    int closings = 0;
    panel.OnClosePanelComplete = [&closings] { ++closings; };
    panel.PresentOptionsPanel(OptionsMenuPanel::OptionsPanelType::ControlsOptions);
    Seconds(1);
    EXPECT_TRUE(panel.ControlsPanel->ActiveSelf());
    EXPECT_FALSE(panel.GraphicsAudioPanel->ActiveSelf());

    panel.BackButton->Clicked.Raise();
    Seconds(1);
    EXPECT_EQ(closings, 1);
    EXPECT_FALSE(panel.SceneObject().ActiveSelf());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
