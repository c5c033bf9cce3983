#include "client/frontend/MainMenuState.h"

#include <algorithm>

#include "client/frontend/ContinuePanel.h"
#include "client/frontend/CoroutineWaitState.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/MenuLink.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "client/input/InputController.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "net/session/MultiplayerController.h"
#include "net/session/MultiplayerService.h"
#include "services/account/PlatformSocial.h"
#include "services/inventory/Inventory.h"
#include "services/users/UserManager.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using Common::Platform;
using QuorvelEngine::GameLobbyType;

namespace {

Routine SignInAndShowSocialPage() {
    VantleCommon::Account::IsSocialSignin.Set(true);
    co_await VantleCommon::Account::Current().LoginCoroutine();
    if (!VantleCommon::PlatformSocial::Current().ShowAchievements())
        FrontendManager::Instance()->ShowMessage("UI_PLAYER_NOT_AUTHORIZED");
}

bool IsDeckBuilder() { return PlayerDeckBuilder::Instance().IsFrontEndDeckBuilder; }

}  // namespace

bool MainMenuState::MeetsStrangers() {
    return App::Instance()->IsGDPRCompliant() && HasServer(ServerUse::Matches);
}

std::vector<MainMenuState::Group> MainMenuState::Groups() {
    using Self = MainMenuState;
    const bool isMobile = Platform::IsMobilePlatform();
    const bool isOnline = App::Instance()->IsGDPRCompliant();
    const bool hasUsers = VantleCommon::UserManager::Current().IsUserSelectionSupported();
    const bool hasAccounts = Platform::PlatformType() == Common::PlatformType::DRMFree;
    return {
        {{SingleplayerButton},
         {{ContinueButton, &Self::OnContinueSelect},
          {PrologueButton, &Self::OnPrologueSelect},
          {NewSingleplayerGameButton, &Self::OnNewSingleplayerGameSelect},
          {CustomGameButton, &Self::OnCustomGameSelect}},
         [this] {
             // Another device may have stored or ended a match since the menu came.
             ContinueButton->SetInteractive(PlayerSaveData::Instance()->IsValidSaveGame());
             ShowPrologueProgress(true);
         },
         [this] { ShowPrologueProgress(false); }},
        {{MultiplayerButton, isOnline || !hasAccounts ? nullptr : &Self::OnCompanySelect},
         {{MultiplayerPrivateButton, &Self::OnMultiplayerPrivateSelect, isOnline},
          {MultiplayerPublicButton, &Self::OnMultiplayerPublicSelect, isOnline},
          {MultiplayerPublicEventButton, &Self::OnMultiplayerPublicEventSelect, isOnline}},
         [this] { ShowBrawlHighlight(true); },
         [this] { ShowBrawlHighlight(false); }},
        {{OptionsButton, isMobile ? &Self::OnOptionsSelect : nullptr},
         {{OptionsVideoAudioButton, &Self::OnVideoAudioOptionsSelect, !isMobile},
          {OptionsGameplayButton, &Self::OnGameplayOptionsSelect, !isMobile},
          {OptionsControlsButton, &Self::OnControlOptionsSelect, !isMobile}}},
        {{CardGalleryButton, &Self::OnCardGallerySelect}},
        {{InventoryButton, &Self::OnInventorySelect,
          MetaGame::Instance()->Service<Inventory>()->IsInventoryMenuSupported()}},
        {{GameGuideButton, &Self::OnGameGuideSelect}},
        {{MoreButton},
         {{RateButton, &Self::OnRateSelect, isMobile},
          {ChangeUserButton, &Self::OnChangeUserSelect, hasUsers},
          {AccountButton, &Self::OnAccountSelect, hasAccounts},
          {GoogleSavesButton, nullptr, false},
          {CreditsButton, &Self::OnCreditsSelect, !isMobile},
          {GameCenterButton, &Self::OnGameCenterSelect, isMobile}}},
        {{QuitButton, &Self::OnQuitSelect, false}},  // on every platform, Back asks whether to quit
    };
}

void MainMenuState::BuildMenu() {
    const auto showIfItFits = [](const Entry& entry) {
        entry.Button->SceneObject().SetActive(entry.Fits);
        return entry.Fits;
    };
    Branding->SceneObject().SetActive(Platform::PlatformType() == Common::PlatformType::Steam ||
                                      !App::Instance()->IsGDPRCompliant());
    RightMenu->SetActive(false);
    UIControllerSelectionItem* marked = RightMenu->CurrentSelectionItem();
    UILabelButton* open = RightMenu->CurrentOpenSubMenu();
    RightMenu->ResetMenu();
    for (Group& group : Groups()) {
        std::erase_if(group.Entries, std::not_fn(showIfItFits));
        if (!showIfItFits(group.Top)) continue;
        // The header of an empty group stays, to show what is out of reach.
        group.Top.Button->SetInteractive(group.Top.OnSelect || !group.Entries.empty());
        if (group.Entries.empty()) {
            RightMenu->AddMenuItem(group.Top.Button);
            continue;
        }
        RightMenu->StartNewMenuGroup(group.Top.Button, group.OnOpen, group.OnClose);
        for (const Entry& entry : group.Entries) RightMenu->AddMenuItem(entry.Button);
        for (const MenuLink* link : SceneObject().ComponentsBelow<MenuLink>())
            if (link->Group == group.Top.Button) RightMenu->AddMenuItem(link->Entry());
        RightMenu->EndMenuGroup();
    }
    WordEntries();
    RightMenu->ConfigureSelectionForTopMenu();
    // A player who had to go online first finds what he wanted. All others find the menu as they left it.
    if (std::exchange(_wantsCompany, false) && App::Instance()->IsGDPRCompliant())
        RightMenu->Mark(MultiplayerPrivateButton->SelectionItem());
    else if (marked && InputController::Instance()->IsController())
        RightMenu->Mark(marked);
    else
        RightMenu->OpenAtOnce(open);
}

// The entries that depend on the account and the platform.
void MainMenuState::WordEntries() const {
    const bool isOnline = App::Instance()->IsGDPRCompliant(), hasServer = HasServer();
    MultiplayerButton->Label->SetText(isOnline ? "MAINMENU_MULTIPLAYER" : "MAINMENU_MULTIPLAYER_OFFLINE");
    const bool meetsStrangers = MeetsStrangers();
    MultiplayerPublicButton->SetInteractive(meetsStrangers);
    MultiplayerPublicButton->TooltipStringTableId =
        meetsStrangers ? "MAINMENU_PUBLIC_TOOLTIP" : "MAINMENU_PUBLIC_ALONE_TOOLTIP";
    MultiplayerPublicEventButton->TooltipStringTableId =
        meetsStrangers ? "MAINMENU_BRAWL_TOOLTIP" : "MAINMENU_PUBLIC_ALONE_TOOLTIP";
    InventoryButton->TooltipStringTableId = isOnline    ? "MAINMENU_INVENTORY_TOOLTIP"
                                            : hasServer ? "MAINMENU_INVENTORY_OFFLINE_TOOLTIP"
                                                        : "MAINMENU_INVENTORY_SERVERLESS_TOOLTIP";
    InventoryButton->SetInteractive(isOnline || !Platform::IsMobilePlatform());
    CardGalleryButton->Label->SetText(IsDeckBuilder() ? "MAINMENU_PROTOTYPE_D" : "MAINMENU_CARD_GALLERY");
    AccountButton->Label->SetText(isOnline    ? "MAINMENU_ACCOUNT"
                                  : hasServer ? "UI_GDPR_GO_ONLINE"
                                              : "UI_GDPR_SERVERLESS_GO");
    AccountButton->TooltipStringTableId = isOnline    ? "UI_ACCOUNT_INFO_TOOLTIP"
                                          : hasServer ? "UI_GDPR_GO_ONLINE_TOOLTIP"
                                                      : "UI_GDPR_SERVERLESS_GO_TOOLTIP";
    // A gamepad passes by the entries that are grey for lack of an account.
    MoreButton->TooltipStringTableId = Platform::IsMobilePlatform() ? ""
                                       : isOnline                   ? "MAINMENU_MORE_TOOLTIP"
                                       : hasServer                  ? "MAINMENU_MORE_OFFLINE_TOOLTIP"
                                                                    : "MAINMENU_MORE_SERVERLESS_TOOLTIP";
    GameCenterButton->SetInteractive(isOnline);
    const std::string social = Platform::IsiOS() ? "MAINMENU_GAME_CENTER" : "MAINMENU_GOOGLE_PLAY";
    GameCenterButton->Label->SetText(social);
    GameCenterButton->TooltipStringTableId = social + "_TOOLTIP";
}

// The party is recalled after the menu comes, and the line may be lost while it shows.
void MainMenuState::MarkFriends() const {
    const bool isOnline = App::Instance()->IsGDPRCompliant();
    const bool mayFriendsWait = isOnline && HubParty::Instance().MayFriendsWait();
    FriendsBadge->SetActive(mayFriendsWait);
    MultiplayerButton->TooltipStringTableId = mayFriendsWait ? "MAINMENU_FRIENDS_WAIT_TOOLTIP"
                                              : isOnline     ? "MAINMENU_MULTIPLAYER_TOOLTIP"
                                              : HasServer(ServerUse::Matches)
                                                  ? "MAINMENU_MULTIPLAYER_OFFLINE_TOOLTIP"
                                                  : "MAINMENU_MULTIPLAYER_SERVERLESS_TOOLTIP";
}

void MainMenuState::OnEntryChosen(UILabelButton* button) {
    if (!IsCurrentState() || !InputEnabled()) return;
    for (Group& group : Groups()) {
        group.Entries.push_back(group.Top);
        const auto entry = std::ranges::find(group.Entries, button, &Entry::Button);
        if (entry != group.Entries.end() && entry->OnSelect) (this->*entry->OnSelect)();
    }
}

void MainMenuState::Open(ScreenName screen) const { StateMachine()->ChangeState(screen); }

void MainMenuState::OnContinueSelect() { ContinuePanel::Instance()->Open(); }

void MainMenuState::OnPrologueSelect() {
    Events::PrologueClicked.Raise();
    Open("PrologueSelectState");
}

void MainMenuState::OnNewSingleplayerGameSelect() {
    FrontendManager::StartOverSavedMatch([] { MetaGame::Instance()->StartSingleplayerGame(); });
}

void MainMenuState::OnCustomGameSelect() { FrontendManager::Instance()->CustomStartGame(); }

void MainMenuState::OnMultiplayerSelectByLobbyType(GameLobbyType lobbyType) {
    const auto start = [lobbyType] { HubLobby::Instance().Play(lobbyType); };
    MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    // A search that is between two rooms has no room to ask, so the type that it wants counts.
    const bool isBetweenRooms = session.IsSearching() && !session.IsInRoom();
    const GameLobbyType present = isBetweenRooms ? session.DesiredLobbyType : session.RoomLobbyType();
    if (present == GameLobbyType::None || present == lobbyType) return start();
    MetaGame::Instance()->ShowPromptLeaveMultiplayer([start, &session] {
        session.Disconnect();
        start();
    });
}

void MainMenuState::OnControlOptionsSelect() {
    if (Platform::IsPS4()) return Open("PS4ControlsOptionsState");
    Open(Platform::IsXboxOne() ? ScreenName("XBoxOneControlsOptionsState")
                               : ScreenName("PCControlsOptionsState"));
}

void MainMenuState::OnCardGallerySelect() {
    Open(IsDeckBuilder() ? ScreenName("DeckBuilderState") : ScreenName("CardGalleryState"));
}

void MainMenuState::OnRateSelect() {
    const App::Action dismiss = [] { PlayerSaveData::Instance()->SetHasDismissedRateGameDialogue(true); };
    App::Instance()->OpenRateWindow(dismiss, nullptr, dismiss);
}

void MainMenuState::OnAccountSelect() {
    if (!IsCurrentState() || !InputEnabled()) return;  // the badge asks nobody
    Open(App::Instance()->IsGDPRCompliant() ? ScreenName("AccountInfoState")
                                            : ScreenName("AccountAcceptCreateState"));
}

void MainMenuState::OnCompanySelect() {
    _wantsCompany = true;
    OnAccountSelect();
}

void MainMenuState::OnGameCenterSelect() {
    if (VantleCommon::PlatformSocial::Current().ShowAchievements()) return;
    if (auto* wait = StateMachine()->ChangeState<CoroutineWaitState>())
        wait->StartAndWaitForCoroutine(SignInAndShowSocialPage(), nullptr);
}

void MainMenuState::OnQuitSelect() { App::Quit(App::ExitReason::QuitInMainmenu); }

void MainMenuState::OnChangeUserSelect() {
    MetaGame::Instance()->Multiplayer().Disconnect();
    FrontendScreen::ShowUserSelection = true;
    EnableUserEngagement();
}

}  // namespace Veskaran::QuorvelVantle
