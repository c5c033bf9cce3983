#include "assets/GameplayModifierAssets.h"
#include "client/frontend/CreditsState.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/GameIntroTextState.h"
#include "client/frontend/MainMenuState.h"
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroIcon.h"
#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/frontend/options/AVOptionsState.h"
#include "client/frontend/options/GameplayOptionsState.h"
#include "client/frontend/options/VolumeSliders.h"
#include "client/session/options/OptionsController.h"
#include "client/spare/OptionsMenuPanel.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/mobile/MobileAdapters.h"
#include "persistence/SavedMatch.h"
#include "services/users/UserManager.h"
#include "stage/render/Camera.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIScrollView.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Common::PlatformType;
using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::GameplayModifierAsset;

class MenuPlatforms : public RunningGame {
protected:
    MenuPlatforms() {
        Vantle::RegisterTemplateText("scenes/Frontend",
                                     Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
    }
    ~MenuPlatforms() override {
        Vantle::Device::Current() = _device;
        OptionsController::ShowDisplayScaler = false;
    }

    static void StartOn(PlatformType platform) {
        BePlatform(platform);
        StartProgram();
        ASSERT_TRUE(RunUntil([] { return Screens().IsShowing("MainMenuState"); }));
        Seconds(1);
    }
    static FrontendStateMachine& Screens() { return FrontendManager::Instance()->StateMachine(); }
    static MainMenuState& Menu() { return *Screens().GetState<MainMenuState>(); }
    template <class Screen>
    static Screen& Visit() {
        Screen& screen = *Screens().ChangeState<Screen>();
        Seconds(1);
        return screen;
    }
    static void VisitAndGoBack(ScreenName screen) {
        SCOPED_TRACE(std::string_view(screen));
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
        const char* Preset;
        ScreenName Controls;
    } consoles[] = {{PlatformType::PS4, "GRAPHICSOPTIONSPS4_NAME", "PS4ControlsOptionsState"},
                    {PlatformType::XboxOne, "GRAPHICSOPTIONSXBOXONE_NAME", "XBoxOneControlsOptionsState"}};
    for (const auto& console : consoles) {
        StartOn(console.Platform);
        OptionsController& options = *OptionsController::Instance();
        EXPECT_EQ(options.CurrentGraphicsOptions().AssetName(), console.Preset);
        VisitAndGoBack(console.Controls);
        VisitAndGoBack("AVOptionsState");
    }
    OptionsController::ShowDisplayScaler = true;
    auto& screen = Visit<AVOptionsState>();
    screen.DisplaySafeAreaRatioSlider->SetValue(0);
    Frames();
    const auto& viewport = FrontendManager::Instance()->SceneObject().Component<Vantle::Camera>()->Viewport;
    EXPECT_FLOAT_EQ(viewport.width, 0.9f);
    EXPECT_NEAR(viewport.x, 0.05f, 1e-5f);

    screen.StateBack();  // without applying
    Frames();
    EXPECT_FLOAT_EQ(viewport.width, 1);
}

TEST_F(MenuPlatforms, EachPlatformHasItsOwnEntries) {
    const struct {
        PlatformType Platform;
        bool Account, Credits, Rate;
    } cases[] = {{PlatformType::DRMFree, true, true, false},
                 {PlatformType::Steam, false, true, false},
                 {PlatformType::Android, false, false, true}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(NameOf(expected.Platform));
        StartOn(expected.Platform);
        const auto isListed = [](const UILabelButton* entry) { return entry->SceneObject().ActiveSelf(); };
        Menu().MoreButton->SceneObject().Notify("OnClick");
        Seconds(1);
        EXPECT_EQ(isListed(Menu().AccountButton), expected.Account);
        EXPECT_EQ(isListed(Menu().CreditsButton), expected.Credits);
        EXPECT_EQ(isListed(Menu().RateButton), expected.Rate);
        EXPECT_FALSE(isListed(Menu().QuitButton) || isListed(Menu().GoogleSavesButton));
    }
}

TEST_F(MenuPlatforms, AMatchThatAnotherDeviceStoresMeanwhileCanBeContinued) {
    StartOn(PlatformType::DRMFree);
    ASSERT_FALSE(Menu().ContinueButton->IsInteractive());
    VantleCommon::SavedMatch::OfMatch().Store({}, VantleCommon::SavedMatch::ToText("rules"), "views");
    Menu().SingleplayerButton->SceneObject().Notify("OnClick");
    EXPECT_TRUE(Menu().ContinueButton->IsInteractive());
}

TEST_F(MenuPlatforms, WhatAMatchLeftIsShownOnceAndAPhoneAsksForFeedback) {
    StartOn(PlatformType::Android);
    FrontendManager& frontend = *FrontendManager::Instance();
    FrontendManager::ShowDisconnectedStateOnLoad = true;
    Seconds(2);
    ASSERT_TRUE(frontend.IsMessageShowing());
    frontend.MessagePanel->OKButton->Clicked.Raise();
    Seconds(1);
    EXPECT_FALSE(frontend.IsMessageShowing());

    FrontendManager::ShowRateWindowOnLoad = true;
    for (const bool isAskedAgain : {true, false}) {
        Seconds(2);
        PromptPanel::Instance()->CancelButton->Clicked.Raise();
        Seconds(1);
        EXPECT_EQ(frontend.IsMessageShowing(), isAskedAgain);
        EXPECT_EQ(PromptPanel::Instance()->Transform().LocalPosition().y == 0, isAskedAgain);
    }
}

TEST_F(MenuPlatforms, OnXboxTheMenuWaitsForWhoeverPlays) {
    StartOn(PlatformType::XboxOne);
    auto& users = VantleCommon::UserManager::Current();
    const Vantle::Transform& column = *Menu().SingleplayerButton->Transform().Parent();
    users.SetCurrentUser(nullptr);
    Menu().EnableUserEngagement();
    Seconds(1);
    EXPECT_EQ(Menu().SplashScreenWidget->Alpha(), 1);
    EXPECT_EQ(column.LocalPosition(), Menu().RightMenuHiddenOffset);

    users.EventCurrentControllerDisconnected.Raise();
    Seconds(1);
    EXPECT_TRUE(FrontendManager::Instance()->IsMessageShowing());
    FrontendScreen::ShowUserEngagement = false;
}

TEST_F(MenuPlatforms, ASocialSignInThatFailsSaysSoAndReturnsToTheMenu) {
    StartOn(PlatformType::Android);
    Menu().GameCenterButton->Chosen.Raise(Menu().GameCenterButton);
    ASSERT_TRUE(Screens().IsShowing("CoroutineWaitState"));
    EXPECT_TRUE(RunUntil([] { return Screens().IsShowing("MainMenuState"); }));
    EXPECT_TRUE(FrontendManager::Instance()->IsMessageShowing());
}

TEST_F(MenuPlatforms, OnATabletAMarkedPanelFliesToItsOffset) {
    StartOn(PlatformType::Android);
    Vantle::SceneObject& panel = Vantle::World::NewObject("Panel");
    auto& adapter = panel.AddComponent<MobileTransformAdapter>();
    adapter.Offset = {0, 40};
    for (const bool isMarked : {false, true}) {
        adapter.IsFlyInRoot = isMarked;
        FrontendManager::Instance()->ShowImmediate(panel.Transform());
        EXPECT_EQ(panel.Transform().LocalPosition().y, isMarked ? 40 : 0);
    }
}

TEST_F(MenuPlatforms, ThePhonesOptionsGoBackToWhatTheyWereAndAreKeptByLeaving) {
    StartOn(PlatformType::Android);
    auto& screen = Visit<MobileOptionsState>();
    screen.Volumes->MusicVolumeSlider->SetValue(0.2f);
    screen.RevertToDefaultValues();
    EXPECT_EQ(OptionsController::Instance()->GetVolume(AudioChannel::Music), 1);

    screen.Volumes->MusicVolumeSlider->SetValue(0.5f);
    screen.StateBack();
    OptionsController::Instance()->ApplyDefaultOptions();
    EXPECT_EQ(OptionsController::Instance()->GetVolume(AudioChannel::Music), 0.5f);
}

TEST_F(MenuPlatforms, APlayerKeepsHisOwnOptionsWhileHeSeesThoseOfAMatchWithOthers) {
    StartOn(PlatformType::Android);
    OptionsController& options = *OptionsController::Instance();
    const auto& rule = *GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_QUICK_AI_TURNS"));
    auto* own = rule.FindOption(GameDatabaseAssetId("GMB_QUICK_AI_TURNS_OFF"));
    options.SetGameplayOption(rule, *own);
    Hub().CreateGame(QuorvelEngine::GameMode::PrivateMultiplayer, QuorvelEngine::PrologueAct::None);
    Screens()
        .ChangeState<MobileOptionsState>([](MobileOptionsState& screen) { screen.PrepareInGame(); })
        ->StateBack();
    EXPECT_EQ(options.GetGameplayOption(rule), own);
}

TEST_F(MenuPlatforms, TheIntroTextLeadsOnlyOnAndLongCreditsAreCutIntoLabels) {
    StartOn(PlatformType::DRMFree);
    CreditsScroller& scroller = *Visit<CreditsState>().CreditsScroller;
    scroller.ClearAllSections();
    scroller.AddSection({"UI_CREDITS_HEADING_SPECIAL_THANKS", std::vector<std::string>(250, "Nim")});
    Frames();
    std::vector<long> breaks;
    for (const UILabel* label : scroller.SceneObject().ComponentsBelow<UILabel>())
        breaks.push_back(std::ranges::count(label->Text(), '\n'));
    EXPECT_EQ(breaks, (std::vector<long>{0, 99, 99, 49}));

    Visit<GameIntroTextState>().ContinueButton->Clicked.Raise();
    EXPECT_TRUE(Screens().IsShowing("PrologueSelectState"));
    Visit<GameIntroTextState>().StateBack();
    EXPECT_TRUE(Screens().IsShowing("PrologueSelectState"));
}

TEST_F(MenuPlatforms, APhoneHasItsOwnOptionsAndAStripOfHeroesThatScrollsUntilItIsTouched) {
    Vantle::Device::Current().Model = "iPhone10,3";
    StartOn(PlatformType::iOS);
    VisitAndGoBack("MobileOptionsState");
    VisitAndGoBack("LanguageSelectState");

    Hub().StartSingleplayerGame();
    Seconds(2);
    auto& screen = *Vantle::World::Find<ChooseHeroState>();
    const auto& view = *screen.Heroes.Strip->SceneObject().ComponentBelow<Vantle::UIScrollView>();
    EXPECT_EQ(view.SceneObject().Component<Vantle::UIWidget>()->Size().x,
              864 - 2 * screen.Heroes.Strip->PanelExtraSpaceFromEdgeIPhoneX);
    const auto place = [&] { return screen.Heroes.Strip->SelectedIcon()->Transform().Position().x; };
    const float start = place();
    Seconds(3);
    EXPECT_LT(place(), start);

    screen.ScrollRight();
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
