#include "client/frontend/MainMenuState.h"

#include "client/frontend/FrontendBackground.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerIcon.h"
#include "client/session/FriendsServer.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/logging/Log.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "services/users/UserManager.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "shell/states/StateMachine.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using Common::Platform;

SAVED_MEMBERS_OF(MainMenuState, UIState, SingleplayerButton, ContinueButton, PrologueButton,
                 NewSingleplayerGameButton, CustomGameButton, MultiplayerButton, MultiplayerPrivateButton,
                 MultiplayerPublicButton, MultiplayerPublicEventButton, OptionsButton,
                 OptionsVideoAudioButton, OptionsGameplayButton, OptionsControlsButton, CardGalleryButton,
                 InventoryButton, MoreButton, GameGuideButton, RateButton, ChangeUserButton, AccountButton,
                 GoogleSavesButton, CreditsButton, GameCenterButton, QuitButton, RightMenu, LeftMenu,
                 RightMenuHiddenOffset, LeftMenuHiddenOffset, LeftMenuMonitorPrefab, LeftMenuTabletPrefab,
                 LeftMenuPhonePrefab, LeftMenuPhoneScale, PlayerBadge, Branding, TooltipWidget,
                 SplashScreenWidget, PrologueProgressLabel, MultiplayerPublicEventTimer, VersionLabel,
                 ProloguePulseParticles, SinglePlayerPulseParticles, BrawlModeIcon, NewCardsInGallery,
                 FriendsBadge, QuitControl, QuitKey, StoreButton, MenuTweenTime)

void MainMenuState::StateAwake() {
    UIState::StateAwake();
    if (FrontendScreen::SupportsUserEngagement() && !App::Instance()->CurrentUser())
        FrontendScreen::ShowUserEngagement = true;
    (Platform::IsDeviceScreenMonitor()  ? LeftMenuMonitorPrefab
     : Platform::IsDeviceScreenTablet() ? LeftMenuTabletPrefab
                                        : LeftMenuPhonePrefab)
        .Instantiate(LeftMenu);
    if (Platform::IsDeviceScreenPhone()) LeftMenu->SetLocalScale(Vector3::One * LeftMenuPhoneScale);
    for (UILabelButton* entry : SceneObject().ComponentsBelow<UILabelButton>())
        entry->Chosen.Add(this, &MainMenuState::OnEntryChosen);
    QuitControl->Clicked.Add(this, &MainMenuState::AskWhetherToQuit);
    for (UIButton* badge : PlayerBadge->ComponentsBelow<UIButton>())
        badge->Clicked.Add(this, &MainMenuState::OnAccountSelect);
    using Brawl = GameplayModifierSetupMP::Events;
    for (auto* updated : {&Brawl::BrawlTitleUpdated, &Brawl::BrawlHouseRulesUpdated})
        updated->Add(this, &MainMenuState::OnBrawlHouseRulesUpdated);
    App::Instance()->AppPlatform().OnResume.Add(this, &MainMenuState::OnResume);
    VantleCommon::Account& account = VantleCommon::Account::Current();
    for (auto* changed : {&account.EventLogin, &account.EventLogout})
        changed->Add(this, &MainMenuState::OnSignedInOrOut);
    SplashScreenWidget->SetAlpha(0);
}

void MainMenuState::StateEnter() {
    UIState::StateEnter();
    _firstFrame = true;
    _blur.Release();
    VersionLabel->SetText(StringTable::Text("MAINMENU_VERSION", App::Instance()->Build().BuildVersion));
    BuildMenu();
    HideMenus(false);
    StartRoutine(RefreshBrawlTimerCoroutine());
    StartRoutine(FollowOtherDevices());
    if (FrontendScreen::ShowUserEngagement)
        Fade(SplashScreenWidget, 1, true);
    else
        _showing = StartRoutine(ShowMenusWhenLoaded());
    MetaGame::Instance()->GameplayModifiersSP().ClearGameplayModifiers();
    MetaGame::Instance()->CheckNoGameMessageReceivers();
    Message::EnterMainMenu::Send(LogTag::Game);
    VantleCommon::UserManager::Current().SetRichPresence(VantleCommon::User::RichPresenceState::Other);
}

void MainMenuState::StateExit() {
    UIState::StateExit();
    StopAllRoutines();
    FrontendManager& frontend = *FrontendManager::Instance();
    if (_firstFrame) Transform().SetLocalPosition(frontend.FlyTopPos);  // nobody has seen it yet
    frontend.FlyOut(Transform(), frontend.FlyTopPos);
    _glyphs.clear();
    RightMenu->SetActive(false);
    NotifyExtras("OnHide");
    _blur = FrontendBackgroundCameraPostEffects::Instance()->EnableBlur();
}

void MainMenuState::StateUpdate() {
    const bool isEngaging = FrontendScreen::ShowUserEngagement && !FrontendScreen::ShowUserSelection;
    if (isEngaging &&
        (App::Instance()->CurrentUser() || VantleCommon::UserManager::Current().PollForUserEngagement()))
        HideUserEngagement();

    FrontendManager& frontend = *FrontendManager::Instance();
    frontend.ProcessTransitions();
    MultiplayerPublicEventButton->SetInteractive(HasBrawl());
    MarkFriends();
    const bool backQuits = !RightMenu->CurrentOpenSubMenu() && !FrontendStore::Get().IsOpen();
    if (_backIcon) _backIcon->Label->SetText(backQuits ? "MAINMENU_QUIT" : "UI_BACK");
    QuitKey->SetActive(backQuits);
    // The gamepad's bar would cover them.
    const bool isBarShown = InputController::Instance()->IsController();
    VersionLabel->SetEnabled(!isBarShown);
    Branding->SetEnabled(!isBarShown);
    // The menu flies in behind a message, too, which would have nothing to return to otherwise.
    if (IsCurrentState() && std::exchange(_firstFrame, false)) {
        frontend.FlyIn(Transform());
        frontend.TopPanel->Notify("OnHide", Reach::Below);
    }
}

void MainMenuState::StateBack() {
    FrontendManager& frontend = *FrontendManager::Instance();
    if (FrontendStore::Get().IsOpen()) return frontend.CloseStore();
    if (RightMenu->CurrentOpenSubMenu()) return RightMenu->OnBackPressed();
    AskWhetherToQuit();
}

void MainMenuState::AskWhetherToQuit() {
    FrontendManager::Instance()->ShowPrompt(
        FriendsServer::Instance().ServesOthers() ? "UI_MULTIPLAYER_SERVE_END" : "MAINMENU_QUIT_ASK",
        [] { App::Quit(App::ExitReason::QuitInMainmenu); }, nullptr, "MAINMENU_QUIT", "UI_CANCEL");
    // A player who has pressed Back once too often goes on with the usual button, which mustn't end the game.
    PromptPanel::Instance()->SelectButtonIcon->SetInputActionName("SelectAlternate");
}

void MainMenuState::SetInputEnabled(bool enabled) {
    UIState::SetInputEnabled(enabled);
    RightMenu->SetInputEnabled(enabled);
}

// The columns.

Routine MainMenuState::ShowMenusWhenLoaded() {
    while (SaveGame::Instance()->IsLoading()) co_await NextFrame();
    RightMenu->SetActive(true);
    if (!FrontendScreen::SupportsUserEngagement() ||
        !PlayerSaveData::Instance()->CheckLoadDirectlyIntoPrologue())
        ShowMenus(true);
}

void MainMenuState::ShowMenus(bool tween) {
    SaveGameRuntime& store = *SaveGame::Instance();
    if (!FrontendManager::ShowPrologueSelectOnLoad &&
        store.HasVersionMismatch(SaveGameCategory::SavedGameState)) {
        FrontendManager::Instance()->ShowMessage("UI_SAVEGAME_VERSION_MISMATCH");
        store.ClearVersionMismatch(SaveGameCategory::SavedGameState);
    }
    if (App::Instance()->IsGDPRCompliant()) Slide(*LeftMenu, {}, tween);
    Slide(RightMenu->Transform(), {}, tween);
    Fade(TooltipWidget, 1, tween);
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _glyphs.clear();
    const auto back = bar.AddControllerIcon("UI_BACK", "Back", nullptr, [this] { StateBack(); });
    _backIcon = bar.GetControllerIcon(back);
    _glyphs.push_back(bar.Keep(back));
    _glyphs.push_back(bar.Keep(bar.AddControllerIcon("UI_SELECT", "Select")));
    NotifyExtras("OnShow");  // the news add their buttons to the bar

    OnBrawlHouseRulesUpdated();
    // Only on a console do the saves belong to a user.
    if (Platform::IsConsolePlatform() && !App::Instance()->CurrentUser())
        return Log::Warn("Cannot update prologue progress. Current user still not exist");
    PlayerSaveData& saves = *PlayerSaveData::Instance();
    saves.MeetPlayer();
    if (!saves.IsValidSaveGame()) saves.ClearSaveGame();
    ContinueButton->SetInteractive(saves.IsValidSaveGame());
    ShowPrologueProgress(RightMenu->CurrentOpenSubMenu() == SingleplayerButton);
    OnRefreshCardGalleryNewIcon();
}

void MainMenuState::HideMenus(bool tween) {
    Slide(*LeftMenu, LeftMenuHiddenOffset, tween);
    Slide(RightMenu->Transform(), RightMenuHiddenOffset, tween);
    Fade(TooltipWidget, 0, tween);
    NotifyExtras("OnHide");
    if (FrontendScreen::ShowUserSelection)
        After(tween ? MenuTweenTime : 0, [] {
            VantleCommon::UserManager::Current().ShowUserSelection(
                [](VantleCommon::User*) { FrontendScreen::ShowUserSelection = false; });
        });
}

void MainMenuState::NotifyExtras(const char* notice) const {
    LeftMenu->SceneObject().Notify(notice, Reach::Below);
    StoreButton->Notify(notice);
}

void MainMenuState::Slide(Vantle::Transform& column, const Vector3& to, bool tween) const {
    Tween::StopAll(column);
    if (tween)
        Tween::To(column, MenuTweenTime).LocalPosition(to).Ease(EaseType::CubicOut);
    else
        column.SetLocalPosition(to);
}

void MainMenuState::Fade(UIWidget* widget, float alpha, bool tween) const {
    Tween::StopAll(widget);
    if (tween)
        Tween::To(widget, MenuTweenTime / 2).Alpha(alpha);
    else
        widget->SetAlpha(alpha);
}

// The server has lost the account, or was slower than the menu. From everywhere else the player comes back to
// a new one.
void MainMenuState::OnSignedInOrOut() {
    if (!IsCurrentState() || FrontendScreen::ShowUserEngagement) return;
    BuildMenu();
    const Vector3 place = RightMenu->Transform().LocalPosition();
    HideMenus(false);
    RightMenu->Transform().SetLocalPosition(place);  // for whoever is about to click
    StopRoutine(_showing);
    _showing = StartRoutine(ShowMenusWhenLoaded());
}

// Saying who is playing.

void MainMenuState::EnableUserEngagement() {
    if (!FrontendScreen::SupportsUserEngagement() || std::exchange(FrontendScreen::ShowUserEngagement, true))
        return;
    HideMenus(true);
    RightMenu->ResetSelection();
    RightMenu->SetActive(false);
    _glyphs.clear();
    Fade(SplashScreenWidget, 1, true);
    if (!IsCurrentState()) StateMachine()->ChangeState(this);
}

void MainMenuState::HideUserEngagement() {
    FrontendScreen::ShowUserEngagement = false;
    Fade(SplashScreenWidget, 0, true);
    VantleCommon::UserManager::Current().SetRichPresence(VantleCommon::User::RichPresenceState::Other);
    StopRoutine(_showing);
    _showing = StartRoutine(ShowMenusWhenLoaded());
}

void MainMenuState::OnResume() {
    if (Platform::IsAndroid())
        AfterRealSeconds(0.5f, [] { VantleCommon::Account::Current().CheckAuthenticatedState(); });
}

}  // namespace Veskaran::QuorvelVantle
