#include "client/frontend/MainMenuState.h"

#include "client/frontend/ContinuePanel.h"
#include "client/frontend/CoroutineWaitState.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "client/hub/MetaGame.h"
#include "client/hub/PlayerSaveData.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "services/account/PlatformSocial.h"
#include "services/users/UserManager.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using Common::Platform;
using QuorvelEngine::GameLobbyType;

namespace {

std::string_view ControlsScreen() {
    if (Platform::IsPS4()) return "PS4ControlsOptionsState";
    return Platform::IsXboxOne() ? "XBoxOneControlsOptionsState" : "PCControlsOptionsState";
}

void OpenRateWindow() {
    const App::Action dismiss = [] { PlayerSaveData::Instance()->SetHasDismissedRateGameDialogue(true); };
    App::Instance()->OpenRateWindow(dismiss, nullptr, dismiss);
}

Routine SignInAndShowSocialPage() {
    VantleCommon::Account::IsSocialSignin.Set(true);
    co_await VantleCommon::Account::Current().LoginCoroutine();
    if (!VantleCommon::PlatformSocial::Current().ShowAchievements())
        FrontendManager::Instance()->ShowMessage("UI_PLAYER_NOT_AUTHORIZED");
}

bool IsDeckBuilder() { return PlayerDeckBuilder::Instance().IsFrontEndDeckBuilder; }

}  // namespace

std::vector<MainMenuState::Group> MainMenuState::Groups() {
    const bool isMobile = Platform::IsMobilePlatform();
    const bool isOnline = App::Instance()->IsGDPRCompliant();
    constexpr std::string_view Online = "MultiplayerConnectState";
    const auto join = [](GameLobbyType type) { return [type] { OnMultiplayerSelectByLobbyType(type); }; };
    const auto newGame = [] { StartOverSavedMatch([] { MetaGame::Instance()->StartSingleplayerGame(); }); };
    const auto customGame = [] {
        StartOverSavedMatch([] { FrontendManager::Instance()->CustomStartGame(); });
    };
    return {
        {{SingleplayerButton},
         {{ContinueButton, true, {}, [] { ContinuePanel::Instance()->Open(); }},
          {PrologueButton, true, "PrologueSelectState", [this] { OnPrologueSelect(); }},
          {NewSingleplayerGameButton, true, {}, newGame},
          {CustomGameButton, true, "HouseRulesState", customGame}},
         [this] { ShowPrologueProgress(true); },
         [this] { ShowPrologueProgress(false); }},
        {{MultiplayerButton, StateMachine()->HasState(Online)},
         {{MultiplayerPrivateButton, isOnline, Online, join(GameLobbyType::Private)},
          {MultiplayerPublicButton, isOnline, Online, join(GameLobbyType::Public)},
          {MultiplayerPublicEventButton, isOnline, Online, join(GameLobbyType::PublicEvent)}},
         [this] { ShowBrawlHighlight(true); },
         [this] { ShowBrawlHighlight(false); }},
        {{OptionsButton, true, isMobile ? "MobileOptionsState" : ""},
         {{OptionsVideoAudioButton, !isMobile, "AVOptionsState"},
          {OptionsGameplayButton, !isMobile, "GameplayOptionsState"},
          {OptionsControlsButton, !isMobile, ControlsScreen()}}},
        {{CardGalleryButton, true, IsDeckBuilder() ? "DeckBuilderState" : "CardGalleryState"}},
        {{InventoryButton, true, "InventoryState"}},
        {{GameGuideButton, true, "GameGuideState"}},
        {{MoreButton},
         {{RateButton, isMobile, {}, &OpenRateWindow},
          {ChangeUserButton,
           VantleCommon::UserManager::Current().IsUserSelectionSupported(),
           {},
           [this] { OnChangeUserSelect(); }},
          {AccountButton, Platform::PlatformType() == Common::PlatformType::DRMFree,
           isOnline ? "AccountInfoState" : "AccountAcceptCreateState"},
          {CreditsButton, !isMobile, "CreditsState"},
          {GameCenterButton, isMobile, {}, [this] { OnGameCenterSelect(); }}}},
    };
}

void MainMenuState::BuildMenu() {
    RightMenu->SetActive(false);
    RightMenu->ResetMenu();
    for (Group& group : Groups()) {
        std::erase_if(group.Entries, [this](const Entry& entry) { return !ShowIfItFits(entry); });
        // The header of an empty group goes too, but for online play, which is shown to be out of reach.
        const bool leadsSomewhere = !group.Entries.empty() || !group.Top.Screen.empty();
        group.Top.Fits &= leadsSomewhere || group.Top.Button == MultiplayerButton;
        if (!ShowIfItFits(group.Top)) continue;
        group.Top.Button->SetInteractive(leadsSomewhere);
        if (group.Entries.empty()) {
            RightMenu->AddMenuItem(group.Top.Button);
            continue;
        }
        RightMenu->StartNewMenuGroup(group.Top.Button, group.OnOpen, group.OnClose);
        for (const Entry& entry : group.Entries) RightMenu->AddMenuItem(entry.Button);
        RightMenu->EndMenuGroup();
    }
    const bool isOnline = App::Instance()->IsGDPRCompliant();
    InventoryButton->SetInteractive(isOnline || !Platform::IsMobilePlatform());
    CardGalleryButton->Label->SetText(IsDeckBuilder() ? "MAINMENU_PROTOTYPE_D" : "MAINMENU_CARD_GALLERY");
    AccountButton->Label->SetText(isOnline ? "MAINMENU_ACCOUNT" : "UI_GDPR_GO_ONLINE");
    AccountButton->TooltipStringTableId = isOnline ? "UI_ACCOUNT_INFO_TOOLTIP" : "UI_GDPR_GO_ONLINE_TOOLTIP";
    GameCenterButton->SetInteractive(isOnline);
    const std::string social = Platform::IsiOS() ? "MAINMENU_GAME_CENTER" : "MAINMENU_GOOGLE_PLAY";
    GameCenterButton->Label->SetText(social);
    GameCenterButton->TooltipStringTableId = social + "_TOOLTIP";
    RightMenu->ConfigureSelectionForTopMenu();
}

bool MainMenuState::ShowIfItFits(const Entry& entry) const {
    const bool fits = entry.Fits && (entry.Screen.empty() || StateMachine()->HasState(entry.Screen));
    entry.Button->SceneObject().SetActive(fits);
    return fits;
}

void MainMenuState::OnEntryChosen(UILabelButton* button) {
    if (!IsCurrentState() || !InputEnabled()) return;
    for (Group& group : Groups()) {
        group.Entries.push_back(group.Top);
        const auto entry = std::ranges::find(group.Entries, button, &Entry::Button);
        if (entry == group.Entries.end()) continue;
        if (entry->Action)
            entry->Action();
        else if (!entry->Screen.empty())
            StateMachine()->ChangeState(entry->Screen);
    }
}

void MainMenuState::OnPrologueSelect() {
    Events::PrologueClicked.Raise();
    StateMachine()->ChangeState("PrologueSelectState");
}

void MainMenuState::StartOverSavedMatch(std::function<void()> start) {
    if (!PlayerSaveData::Instance()->IsValidSaveGame()) return start();
    FrontendManager::Instance()->ShowPrompt("UI_ASK_NEW_SINGLEPLAYER_CLEAR_SESSION", std::move(start));
}

void MainMenuState::OnMultiplayerSelectByLobbyType(GameLobbyType lobbyType) {
    const auto start = [lobbyType] {
        FrontendLobby::Get().SetDesiredLobbyType(lobbyType);
        MetaGame::Instance()->StartMultiplayer();
    };
    const GameLobbyType present = FrontendLobby::Get().RoomLobbyType();
    if (present == GameLobbyType::None || present == lobbyType) return start();
    MetaGame::Instance()->ShowPromptLeaveMultiplayer([start] {
        FrontendLobby::Get().Disconnect();
        start();
    });
}

void MainMenuState::OnGameCenterSelect() {
    if (VantleCommon::PlatformSocial::Current().ShowAchievements()) return;
    if (auto* wait = StateMachine()->ChangeState<CoroutineWaitState>())
        wait->StartAndWaitForCoroutine(SignInAndShowSocialPage(), nullptr);
}

void MainMenuState::OnChangeUserSelect() {
    FrontendLobby::Get().Disconnect();
    ShowUserSelection = true;
    EnableUserEngagement();
}

}  // namespace Veskaran::QuorvelVantle
