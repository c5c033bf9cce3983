#include "client/hud/overlay/PauseMenuState.h"

#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/hud/overlay/reports/ReportBugPanel.h"
#include "client/input/UIControllerSelection.h"
#include "client/match/GameController.h"
#include "client/session/HubParty.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Platform.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "persistence/SavedMatch.h"
#include "services/users/UserManager.h"
#include "shell/app/App.h"
#include "stage/input/Input.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using QuorvelEngine::BaseGame;

SAVED_MEMBERS_OF(PauseMenuState, UIState, ContinueButton, AVOptionsButton, GameplayOptionsButton,
                 MobileOptionsButton, HouseRulesButton, ControlsButton, GameGuideButton, ChangeUserButton,
                 RestartPrologueActButton, QuitButton, QuitNote, ShowAudio, HideAudio, BackPressed)

namespace {

ScreenName ControlsScreen() {
    if (Platform::IsPS4()) return "PS4ControlsOptionsState";
    return Platform::IsXboxOne() ? ScreenName("XBoxOneControlsOptionsState")
                                 : ScreenName("PCControlsOptionsState");
}

bool MayLeavePrologue(const BaseGame& game) {
    const PlayerSaveData& saved = *PlayerSaveData::Instance();
    return saved.CheckPrologueActCompleted(game.PrologueConfig()->PrologueAct) ||
           !saved.IsLockedIntoPrologue() || VantleCommon::App::Instance()->IsDeveloper();
}

// A match alone is saved from its first turn on, and an act from its first move on. Whoever leaves before that
// begins anew, and loses nothing.
bool IsSaved(const BaseGame& game) {
    return VantleCommon::SavedMatch::Of(game.GameMode()).ReadEnvelope().GameId == game.GameId();
}

}  // namespace

std::vector<PauseMenuState::Entry> PauseMenuState::Entries() const {
    const BaseGame* game = BaseGame::Instance();
    const bool isMobile = Platform::IsMobilePlatform();
    const bool isPrologue = game && game->IsPrologue();
    const bool isCustom = game && QuorvelEngine::IsCustom(game->GameMode());
    std::vector<Entry> entries{
        {ContinueButton, true},
        {AVOptionsButton, !isMobile, ScreenName("AVOptionsState")},
        {GameplayOptionsButton, !isMobile && !isPrologue && !isCustom, ScreenName("GameplayOptionsState")},
        {MobileOptionsButton, isMobile, ScreenName("MobileOptionsState")},
        {HouseRulesButton, isCustom, ScreenName("HouseRulesState")},
        {ControlsButton, !isMobile, ControlsScreen()},
        {GameGuideButton, !isMobile, ScreenName("GameGuideState")},
        {ChangeUserButton, VantleCommon::UserManager::Current().IsUserSelectionSupported()},
        {RestartPrologueActButton, isPrologue},
        {QuitButton, game && (!isPrologue || MayLeavePrologue(*game))},
    };
    std::erase_if(entries, [](const Entry& entry) { return !entry.Button; });
    return entries;
}

UIControllerSelection& PauseMenuState::Selection() const {
    return *SceneObject().Component<UIControllerSelection>();
}

void PauseMenuState::StateAwake() {
    UIState::StateAwake();
    for (const Entry& entry : Entries()) entry.Button->Chosen.Add(this, &PauseMenuState::OnEntryChosen);
}

void PauseMenuState::StateEnter() {
    Events::PauseMenuOpen.Raise(true);
    UIState::StateEnter();
    ShowAudio.PlayOneShot();
    for (const auto& [button, fits, screen] : Entries())
        button->SceneObject().SetActive(fits && (!screen || StateMachine()->HasState(*screen)));
    const BaseGame* game = BaseGame::Instance();
    QuitNote->SceneObject().SetActive(game && game->State() == QuorvelEngine::GameState::Play &&
                                      (game->IsMultiplayer() || IsSaved(*game)));
    if (game)
        QuitNote->SetText(game->IsPrologue()                     ? "PAUSE_MENU_QUIT_ACT"
                          : game->IsSingleplayer()               ? "PAUSE_MENU_QUIT_SAVED"
                          : HubParty::Instance().HasFriendGone() ? "PAUSE_MENU_QUIT_TO_FRIEND"
                                                                 : "PAUSE_MENU_QUIT_LOST");
    SceneObject().Notify("OnShow", Vantle::Reach::Below);
    if (const UILabelButton* entry = std::exchange(_leftBy, nullptr))
        Selection().SetSelection(entry->SelectionItem());
    else
        Selection().ResetSelection();
    SetInputEnabled(true);

    UINavigationPanel& bar = *UINavigationPanel::Instance();
    Keep(bar.Keep(bar.AddControllerIcon("UI_BACK", "Back", nullptr, [this] {
        if (Selection().Enabled()) Continue();
    })));
    Keep(bar.Keep(bar.AddControllerIcon("UI_SELECT", "Select")));
    if (VantleCommon::BugSender::IsSupported())
        Keep(bar.Keep(bar.AddControllerIcon("MAINMENU_REPORT_BUG", "SendBugReport", nullptr, [this] {
            if (Selection().Enabled()) ReportBugPanel::Instance()->Show();
        })));
}

void PauseMenuState::StateExit() {
    Selection().SetEnabled(false);
    SceneObject().Notify("OnHide", Vantle::Reach::Below);
    SceneObject().SetActive(false);
    HideAudio.PlayOneShot();
    UIState::StateExit();
    Events::PauseMenuOpen.Raise(false);
}

void PauseMenuState::SetInputEnabled(bool enabled) {
    UIState::SetInputEnabled(enabled);
    Selection().SetEnabled(enabled);
}

// Any box takes the gamepad from the entries, whoever has shown it.
void PauseMenuState::StateUpdate() {
    const bool listens = InputEnabled() && !ModalInput::IsBlocking();
    Selection().SetEnabled(listens);
    if (!listens) return;
    const bool isReturn = Vantle::Keyboard::WentDown(Vantle::Key::Return);
    if (isReturn) Vantle::Input::Spend();  // it would also end the turn
    if (isReturn || VantleCommon::InputController::Actions().HandleOptionsPress()) Continue();
}

void PauseMenuState::Continue() {
    BackPressed.PlayOneShot();
    StateMachine()->ChangeState<OverlayUINoneState>();
}

void PauseMenuState::OnEntryChosen(UILabelButton* button) {
    if (button == ContinueButton.Target()) return Continue();
    if (button == ChangeUserButton.Target()) return OnChangeUserSelect();
    if (button == RestartPrologueActButton.Target()) return OnRestartPrologueActSelect();
    for (const Entry& entry : Entries()) {
        if (entry.Button != button || !entry.Screen) continue;
        _leftBy = button;
        StateMachine()->ChangeState(*entry.Screen, [](BaseState& state) {
            if (auto* screen = dynamic_cast<UIState*>(&state)) screen->PrepareInGame();
        });
    }
}

void PauseMenuState::OnChangeUserSelect() {
    const auto changeUser = [] {
        FrontendScreen::ShowUserEngagement = FrontendScreen::SupportsUserEngagement();
        FrontendScreen::ShowUserSelection = true;
        GameController::Instance()->QuitToMainMenu(GameController::GameExitReason::ChangedUser);
    };
    OverlayUI::Instance()->ShowPrompt("PAUSE_MENU_CHANGE_USER_PROMPT", "", "", changeUser, nullptr);
}

void PauseMenuState::OnRestartPrologueActSelect() {
    OverlayUI::Instance()->ShowPrompt("UI_ASK_RESTART_PROLOGUE", "UI_ASK_RESTART_PROLOGUE_OK",
                                      "UI_ASK_LEAVE_PROLOGUE_CANCEL", &UnpauseAndRestartPrologueAct, nullptr);
}

void PauseMenuState::UnpauseAndRestartPrologueAct() {
    const QuorvelEngine::PrologueAct act = BaseGame::Instance()->PrologueConfig()->PrologueAct;
    Events::PrologueActRestarted.Raise(act);
    GameController::Instance()->RestartPrologueAct(act);
}

}  // namespace Veskaran::QuorvelVantle
