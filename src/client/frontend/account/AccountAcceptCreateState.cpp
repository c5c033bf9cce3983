#include "client/frontend/account/AccountAcceptCreateState.h"

#include "client/frontend/FrontendBackground.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/account/AccountInfoState.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/input/UIControllerSelection.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/widgets/TextureWidgets.h"
#include "persistence/SaveTroubles.h"
#include "services/account/Account.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::Account;

SAVED_MEMBERS_OF(AccountAcceptCreateState, UIState, _playOnlineButton, _playOfflineButton, _haveAccountButton,
                 _privacyPolicyButton, _eulaButton, _tosButton, _titleLabel, _promptWidget, _loadingAnimation,
                 _loadingAnimationTween)

void AccountAcceptCreateState::StateEnter() {
    UIState::StateEnter();
    _playOnlineButton->Clicked.Add(this, &AccountAcceptCreateState::OnPlayOnlineSelect);
    _playOfflineButton->Clicked.Add(this, &AccountAcceptCreateState::OnPlayOfflineSelect);
    _haveAccountButton->Clicked.Add(this, &AccountAcceptCreateState::OnHaveAccountSelect);
    // Without a server, a newcomer can't have one.
    _haveAccountButton->SceneObject().SetActive(
        FrontendManager::HasInstance() &&
        (HasServer(ServerUse::Accounts) || Account::HasRespondedToGDPRPrompt()));
    if (!FrontendManager::HasInstance()) return Ask();
    FrontendManager::Instance()->FlyIn(Transform());
    Keep(FrontendBackgroundCameraPostEffects::Instance()->EnableBlur());
    if (Account::Current().IsLoginInProgress())
        StartRoutine(WaitForLogin());
    else
        Ask();
}

void AccountAcceptCreateState::StateExit() {
    UIState::StateExit();
    StopAllRoutines();
    SetButtonsEnabled(false);
    if (_loadingAnimationTween->IsVisible) _loadingAnimationTween->Hide();
    if (FrontendManager::HasInstance())
        FrontendManager::Instance()->FlyOut(Transform(), FrontendManager::Instance()->FlyTopPos);
}

void AccountAcceptCreateState::SetInputEnabled(bool enabled) {
    UIState::SetInputEnabled(enabled);
    _promptWidget->SceneObject().Component<UIControllerSelection>()->SetInputEnabled(enabled);
}

Routine AccountAcceptCreateState::WaitForLogin() {
    ShowLoading(true);
    co_await Account::Current().WaitForLoginCoroutine();
    if (Account::Current().IsLoggedIn()) {
        OnCreateComplete();
        co_return;
    }
    ShowLoading(false);
    Ask();
}

void AccountAcceptCreateState::Ask() {
    StartRoutine(EnableButtonsAtRest());
    WordAnswers();
    if (!FrontendManager::HasInstance()) return;
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    Keep(bar.Keep(bar.AddControllerIcon("UI_SELECT", "Select")));
    _hasWayBack = Account::HasRespondedToGDPRPrompt();
    if (!_hasWayBack) return;
    Keep(bar.Keep(bar.AddNavigationItem(
        "UI_BACK", "Back", nullptr, [this] { OnBackSelect(); }, UINavigationItemAlignment::Left)));
}

// A player who has an account isn't offered to make one, and whoever comes back to it reads that it waits.
// Others who chose to stay offline have come because they miss something.
void AccountAcceptCreateState::WordAnswers() const {
    const bool isLoggedIn = Account::Current().IsLoggedIn();
    const bool hasAccount = Account::Current().HasDeviceAccount();
    const bool isOffline = !isLoggedIn && Account::HasRespondedToGDPRPrompt();
    _titleLabel->SetText(isOffline && hasAccount ? "UI_GDPR_ACCOUNT_WAITS"
                         : !HasServer()          ? "UI_GDPR_SERVERLESS_TITLE"
                         : isOffline             ? "UI_GDPR_OFFLINE_TITLE"
                                                 : "UI_GDPR_MESSAGE_TITLE");
    _haveAccountButton->SetText(hasAccount ? "UI_ACCOUNT_OTHER" : "UI_ACCOUNT_ACCOUNTLOGIN");
    if (!HasServer())
        return _playOnlineButton->SetText(hasAccount ? "UI_GDPR_SERVERLESS_RETURN"
                                                     : "UI_GDPR_SERVERLESS_CREATE");
    _playOnlineButton->SetText(isLoggedIn ? "UI_GDPR_OPTION_STAY_ONLINE" : "UI_GDPR_OPTION_PLAY_ONLINE");
    _playOfflineButton->SetText(isLoggedIn  ? "UI_GDPR_GO_OFFLINE"
                                : isOffline ? "UI_GDPR_OPTION_STAY_OFFLINE"
                                            : "UI_GDPR_OPTION_PLAY_OFFLINE");
}

// A click that was meant for what came before mustn't count as consent.
Routine AccountAcceptCreateState::EnableButtonsAtRest() {
    SetButtonsEnabled(false);
    const UIPanel* panel = SceneObject().Component<UIPanel>();
    do co_await NextFrame();
    while (Transform().LocalPosition() != Vector3::Zero || panel->Alpha() < 1);
    SetButtonsEnabled(true);
}

void AccountAcceptCreateState::SetButtonsEnabled(bool enabled) {
    for (UIButton* button : {_playOnlineButton, _playOfflineButton, _haveAccountButton, _privacyPolicyButton,
                             _eulaButton, _tosButton})
        button->SetInteractive(enabled);
    _promptWidget->SceneObject().Component<UIControllerSelection>()->SetEnabled(enabled);
}

void AccountAcceptCreateState::ShowLoading(bool isLoading) {
    const FrontendManager& frontend = *FrontendManager::Instance();
    if (isLoading) {
        SetButtonsEnabled(false);
        _loadingAnimationTween->Show();
        _loadingAnimation->Play();
        frontend.FlyOut(_promptWidget->Transform(), frontend.FlyTopPos);
    } else {
        _loadingAnimationTween->Hide();
        _loadingAnimation->Stop();
        frontend.FlyIn(_promptWidget->Transform());
    }
}

void AccountAcceptCreateState::OnPlayOnlineSelect() {
    Account::HasRespondedToGDPRPrompt.Set(true);
    Account::IsPlayOnlineAccount.Set(true);
    Account& account = Account::Current();
    if (!FrontendManager::HasInstance()) {
        if (!account.IsLoggedIn()) account.Login(true);
    } else if (account.IsLoggedIn()) {
        OnCreateComplete();
    } else {
        ShowLoading(true);
        const WeakReference<AccountAcceptCreateState> screen = this;
        account.Login(
            true,
            [screen] {
                if (screen && screen->IsCurrentState()) screen->OnCreateComplete();
            },
            [screen](Account::AccountOutcome outcome) {
                if (screen && screen->IsCurrentState()) screen->OnCreateFailed(outcome);
            });
    }
    if (_onSelectCallback) _onSelectCallback();
}

void AccountAcceptCreateState::OnPlayOfflineSelect() {
    Account::HasRespondedToGDPRPrompt.Set(true);
    Account::IsPlayOnlineAccount.Set(false);
    // Somebody who isn't signed in signs out, too: only an outcome gives the game its user and statistics.
    Account::Current().Logout();
    if (FrontendManager::HasInstance()) FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
    if (_onSelectCallback) _onSelectCallback();
}

void AccountAcceptCreateState::OnHaveAccountSelect() { AccountSelectState::Open<AccountLoginScreen>(); }

void AccountAcceptCreateState::OnCreateComplete() {
    FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

void AccountAcceptCreateState::OnCreateFailed(Account::AccountOutcome outcome) {
    FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
    if (VantleCommon::SaveTroubles::IsToBeTold(VantleCommon::SaveTrouble::SignedOut)) return;
    const bool isCrowded = outcome == Account::AccountOutcome::TooManyAttempts;
    FrontendManager::Instance()->ShowMessage(Account::Current().IsBanned() ? "MP_ERROR_CONNECT_FAIL_BANNED"
                                             : isCrowded                   ? "UI_ACCOUNT_ERROR_CROWDED"
                                                                           : "UI_COMMUNICATION_ERROR");
}

void AccountAcceptCreateState::OnBackSelect() {
    if (Account::Current().IsLoggedIn())
        StateMachine()->ChangeState<AccountInfoState>();
    else
        FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

}  // namespace Veskaran::QuorvelVantle
