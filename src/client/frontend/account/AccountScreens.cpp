#include "client/frontend/account/AccountScreens.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/input/UIControllerSelection.h"
#include "client/ui/menus/DialledField.h"
#include "client/ui/widgets/TextureWidgets.h"
#include "common/core/Platform.h"
#include "common/text/Text.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIInput.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;
using VantleCommon::Account;

namespace {

Tween FadeAccountScreen(const AccountStateScreen& screen, float alpha) {
    UIPanel* panel = screen.SceneObject().Component<UIPanel>();
    Tween::StopAll(panel);
    return Tween::To(panel, 0.3f).Alpha(alpha).Ease(EaseType::QuadInOut);
}

bool PlaysOnlineOrIsLoggedIn() { return Account::IsPlayOnlineAccount() || Account::Current().IsLoggedIn(); }

}  // namespace

SAVED_MEMBERS(AccountChooseScreen, AccountBenefitsLabel, LoginButton, CreateButton, CancelButton)
SAVED_MEMBERS(AccountAcceptCreateScreen, _playOnlineButton, _playOfflineButton)
SAVED_MEMBERS(AccountLoginScreenCommon, Email, Password, EmailError, PasswordError, SubmitButton,
              CancelButton)
SAVED_MEMBERS_OF(AccountLoginScreen, AccountLoginScreenCommon, StoryLabel, ResetPasswordButton)

void AccountStateScreen::StateStart() {
    SceneObject().Component<UIPanel>()->SetAlpha(0);
    SceneObject().SetActive(false);
}

void AccountStateScreen::StateEnter() {
    SceneObject().SetActive(true);
    FadeAccountScreen(*this, 1);
    if (auto* selection = SceneObject().Component<UIControllerSelection>()) selection->SetEnabled(true);
}

void AccountStateScreen::StateExit() {
    if (auto* selection = SceneObject().Component<UIControllerSelection>()) selection->SetEnabled(false);
    if (UIInput* field = UIInput::Focused()) field->SetFocused(false);
    FadeAccountScreen(*this, 0).OnComplete([this] { SceneObject().SetActive(false); });
    IsStartState = false;
}

void AccountStateScreen::SetInputEnabled(bool enabled) {
    if (auto* selection = SceneObject().Component<UIControllerSelection>())
        selection->SetInputEnabled(enabled);
}

// Choosing.

void AccountChooseScreen::StateStart() {
    AccountStateScreen::StateStart();
    AccountBenefitsLabel->SetText(!HasServer(ServerUse::Accounts) ? "UI_ACCOUNT_BENEFITS_HERE"
                                  : Platform::IsAndroid()         ? "UI_ACCOUNT_BENEFITS_ANDROID"
                                  : Platform::IsMobilePlatform()  ? "UI_ACCOUNT_BENEFITS_IOS"
                                                                  : "UI_ACCOUNT_BENEFITS_STEAM");
    LoginButton->Clicked.Add(this, &AccountChooseScreen::OnLoginAccountSelect);
    CreateButton->Clicked.Add(this, &AccountChooseScreen::OnCreateAccountSelect);
    CancelButton->Clicked.Add(this, &AccountChooseScreen::OnCancelSelect);
}

void AccountChooseScreen::OnLoginAccountSelect() {
    if (IsCurrent()) AccountStartupState->ChangeState<AccountLoginScreen>();
}

// Without a server nothing leaves the device, so whoever has an account has agreed to all there is.
void AccountChooseScreen::OnCreateAccountSelect() {
    if (!IsCurrent()) return;
    if (HasServer() || !Account::HasRespondedToGDPRPrompt())
        AccountStartupState->ChangeState<AccountAcceptCreateScreen>();
    else
        AccountStartupState->ChangeState<AccountCreateScreen>();
}

void AccountChooseScreen::OnCancelSelect() {
    if (!IsCurrent()) return;
    const Account& account = Account::Current();
    if (!(Account::IsPlayOnlineAccount() && account.IsLoggedIn()) && !account.IsRecoverable())
        Account::IsIgnoreRecoverableAccountMobile.Set(true);
    if (account.IsLoggedIn() && Account::HasRespondedToGDPRPrompt())
        AccountStartupState->LeaveToAccountInfo();  // from where "Change account" has led here
    else if (!Platform::IsMobilePlatform() && !Account::HasRespondedToGDPRPrompt())
        FrontendManager::Instance()->StateMachine().ChangeToAccountAcceptCreate();
    else
        AccountStartupState->LeaveToMainMenu();
}

// Privacy.

void AccountAcceptCreateScreen::StateStart() {
    AccountStateScreen::StateStart();
    _playOnlineButton->Clicked.Add(this, &AccountAcceptCreateScreen::OnPlayOnlineSelect);
    _playOfflineButton->Clicked.Add(this, &AccountAcceptCreateScreen::OnPlayOfflineSelect);
}

void AccountAcceptCreateScreen::StateEnter() {
    AccountStateScreen::StateEnter();
    if (!HasServer()) return;  // the page has words of its own for that
    if (IsStartState) {
        const bool isLoggedIn = Account::Current().IsLoggedIn();
        _playOnlineButton->SetText(isLoggedIn ? "UI_GDPR_OPTION_STAY_ONLINE" : "UI_GDPR_GO_ONLINE");
        _playOfflineButton->SetText(isLoggedIn ? "UI_GDPR_GO_OFFLINE" : "UI_GDPR_OPTION_STAY_OFFLINE");
    } else {
        _playOnlineButton->SetText("UI_CONTINUE");
        _playOfflineButton->SetText(PlaysOnlineOrIsLoggedIn() ? "UI_GDPR_OPTION_PLAY_OFFLINE"
                                                              : "UI_GDPR_OPTION_STAY_OFFLINE");
    }
}

void AccountAcceptCreateScreen::StateBack() {
    if (IsStartState)
        AccountStartupState->LeaveToAccountInfo();
    else
        AccountStartupState->ChangeState<AccountChooseScreen>();
}

void AccountAcceptCreateScreen::OnPlayOnlineSelect() {
    if (!IsCurrent()) return;
    Account::HasRespondedToGDPRPrompt.Set(true);
    if (IsStartState && PlaysOnlineOrIsLoggedIn())
        AccountStartupState->LeaveToAccountInfo();
    else
        AccountStartupState->ChangeState<AccountCreateScreen>();
}

void AccountAcceptCreateScreen::OnPlayOfflineSelect() {
    if (!IsCurrent()) return;
    Account::HasRespondedToGDPRPrompt.Set(true);
    Account::IsPlayOnlineAccount.Set(false);
    if (Account::Current().IsLoggedIn()) Account::Current().Logout();
    AccountStartupState->LeaveToMainMenu();
}

// The forms.

void AccountLoginScreenCommon::StateStart() {
    AccountStateScreen::StateStart();
    Email->Submitted.Add(this, &AccountLoginScreenCommon::OnEmailSubmitted);
    Password->Submitted.Add(this, &AccountLoginScreenCommon::OnSubmit);
    SubmitButton->Clicked.Add(this, &AccountLoginScreenCommon::OnSubmit);
    CancelButton->Clicked.Add(this, &AccountLoginScreenCommon::OnCancelSelect);
}

void AccountLoginScreenCommon::StateEnter() {
    AccountStateScreen::StateEnter();
    EmailError->SceneObject().SetActive(false);
    PasswordError->SceneObject().SetActive(false);
    OfferToType(*Email);
}

void AccountLoginScreenCommon::OnEmailSubmitted() { Password->SetFocused(true); }

bool AccountLoginScreenCommon::HasAddress() {
    Email->SetValue(std::string(Common::Trim(Email->Value())));  // as it may have been pasted
    const bool mayBeOne = Email->Value().find('@') != std::string::npos;
    if (!mayBeOne) ShowError(Email, "UI_ACCOUNT_ERROR_EMAILINVALID");
    return mayBeOne;
}

void AccountLoginScreenCommon::OnSubmit() {
    if (!IsCurrent() || FrontendManager::Instance()->IsMessageShowing() || !HasAddress()) return;
    const auto submit = [screen = WeakReference<AccountLoginScreenCommon>(this)] {
        if (!screen || !screen->IsCurrent()) return;
        screen->AccountStartupState->ChangeState<AccountWaitScreen>();
        screen->Submit();
    };
    if (!GivesUpAccount()) return submit();
    if (UIInput* field = UIInput::Focused()) field->SetFocused(false);  // keys are for the question
    FrontendManager::Instance()->ShowPrompt("UI_ACCOUNT_LOGIN_ASK", submit, nullptr, "UI_ACCOUNT_LOGIN");
}

void AccountLoginScreenCommon::OnCancelSelect() {
    if (!IsCurrent()) return;
    if (AccountStartupState->HasBegunWith(*this))
        FrontendManager::Instance()->StateMachine().ChangeToAccountAcceptCreate();
    else
        AccountStartupState->ChangeState<AccountChooseScreen>();
}

Account::FailureAction AccountLoginScreenCommon::ReportFailure() {
    return [screen = WeakReference<AccountLoginScreenCommon>(this)](Outcome outcome) {
        if (screen) screen->OnLoginFailed(outcome);
    };
}

// The link makes the next start find this account.
Account::Action AccountLoginScreenCommon::SignInAndLinkDevice() {
    const Account::FailureAction onFailed = ReportFailure();
    const auto onLinked = [state = AccountStartupState] {
        Account::IsIgnoreRecoverableAccountMobile.Set(false);
        Account::IsIgnoreRecoverableStore.Set(false);
        if (state) state->OnLinkDeviceComplete();
    };
    // Without a link the device's own account is back, since the next start wouldn't find the other.
    const auto onUnlinked = [onFailed](Outcome outcome) {
        Account::Current().Login(false);
        onFailed(outcome);
    };
    const auto onLogin = [onLinked, onUnlinked] {
        Account::HasRespondedToGDPRPrompt.Set(true);
        Account::IsPlayOnlineAccount.Set(true);
        Account::Current().LinkWithDeviceId(true, onLinked, onUnlinked);
    };
    return [email = Email->Value(), password = Password->Value(), onLogin, onFailed] {
        Account::Current().LoginWithEmail(email, password, onLogin, onFailed);
    };
}

void AccountLoginScreenCommon::OnLoginFailed(Outcome outcome) {
    switch (outcome) {
        case Outcome::AccountNotFound:
        case Outcome::InvalidEmailAddress: return ShowError(Email, "UI_ACCOUNT_ERROR_EMAILINVALID");
        case Outcome::EmailAddressNotAvailable: return ShowError(Email, "UI_ACCOUNT_ERROR_EMAILUSED");
        case Outcome::InvalidPassword: return ShowError(Password, "UI_ACCOUNT_ERROR_PASSWORDLENGTH");
        case Outcome::PlayFabBanned: return ShowError(Password, "MP_ERROR_CONNECT_FAIL_BANNED");
        default: return ShowError(Password, "UI_ACCOUNT_ERROR_FAILED");
    }
}

void AccountLoginScreenCommon::ShowError(UIInput* field, std::string_view text) {
    AccountStartupState->ChangeState(this);
    if (!IsCurrent()) return;
    const bool isAboutEmail = field == Email.Target();
    EmailError->SceneObject().SetActive(isAboutEmail);
    PasswordError->SceneObject().SetActive(!isAboutEmail);
    (isAboutEmail ? EmailError : PasswordError)->SetText(text);
    FMODAudioEvent("event:/UI/Invalid").PlayOneShot();
    OfferToType(*field);
}

void AccountLoginScreen::StateStart() {
    AccountLoginScreenCommon::StateStart();
    ResetPasswordButton->Clicked.Add(this, &AccountLoginScreen::OnResetPassword);
}

void AccountLoginScreen::StateEnter() {
    AccountLoginScreenCommon::StateEnter();
    Password->SetValue("");
    ResetPasswordButton->SceneObject().SetActive(
        HasServer(ServerUse::Accounts));  // who else could send the mail?
    StoryLabel->SetText(Account::Current().IsLoggedIn()  ? "UI_ACCOUNT_LOGIN_TEXT"
                        : HasServer(ServerUse::Accounts) ? "UI_ACCOUNT_LOGIN_FIRST_TEXT"
                                                         : "UI_ACCOUNT_LOGIN_HERE_TEXT");
}

void AccountLoginScreen::OnLoginFailed(Outcome outcome) {
    if (outcome == Outcome::InvalidEmailOrPassword || outcome == Outcome::AccountNotFound)
        ShowError(Password,
                  HasServer(ServerUse::Accounts) ? "UI_ACCOUNT_ERROR_LOGIN" : "UI_ACCOUNT_ERROR_LOGIN_HERE");
    else
        AccountLoginScreenCommon::OnLoginFailed(outcome);
}

void AccountLoginScreen::OnResetPassword() {
    if (!IsCurrent() || !HasAddress()) return;
    const WeakReference<AccountLoginScreen> screen = this;
    Account::Current().ResetPassword(
        Email->Value(),
        [screen] {
            if (screen) screen->OnResetPasswordComplete();
        },
        [screen](Outcome outcome) {
            if (screen && screen->IsCurrent()) screen->OnResetPasswordFailed(outcome);
        });
}

void AccountLoginScreen::OnResetPasswordComplete() {
    using VantleCommon::StringTable;
    FrontendManager::Instance()->ShowMessage(
        StringTable::Text("UI_ACCOUNT_RESETPASSWORDEMAIL", Email->Value()));
}

void AccountLoginScreen::OnResetPasswordFailed(Outcome outcome) {
    if (outcome == Outcome::InvalidEmailAddress || outcome == Outcome::AccountNotFound)
        ShowError(Email, "UI_ACCOUNT_ERROR_EMAILINVALID");
    else if (outcome == Outcome::PlayFabUnavailable)
        FrontendManager::Instance()->ShowMessage("UI_ACCOUNT_ERROR_NOMAIL");
    else
        FrontendManager::Instance()->ShowMessage("UI_ACCOUNT_ERROR_FAILED");
}

// The device's own account gets the address: nobody could open it any more once the device had another.
void AccountCreateScreen::Submit() {
    if (Account::Current().IsLoggedIn()) return Create();
    AccountStartupState->StartRoutine(SignInAndCreate());  // which goes on while this one is hidden
}

// Without an answer there is no other account yet. Of a phone's sign-in only events tell how it ends.
Routine AccountCreateScreen::SignInAndCreate() {
    Account& account = Account::Current();
    _deviceOutcome = Outcome::Success;
    account.EventLoginFailed.Add(this, &AccountCreateScreen::OnDeviceLoginFailed);
    if (!account.IsLoginInProgress()) account.Login(false);
    co_await account.WaitForLoginCoroutine();
    account.EventLoginFailed.Remove(this, &AccountCreateScreen::OnDeviceLoginFailed);
    const bool isInDoubt =
        _deviceOutcome == Outcome::PlayFabUnavailable || _deviceOutcome == Outcome::PlayFabUnknownError;
    isInDoubt ? OnLoginFailed(_deviceOutcome) : Create();
}

void AccountCreateScreen::OnDeviceLoginFailed(Outcome outcome) { _deviceOutcome = outcome; }

void AccountCreateScreen::Create() {
    Account& account = Account::Current();
    if (account.IsLoggedIn() && account.EmailAddress.empty())
        account.LinkWithEmail(Email->Value(), Password->Value(), SignInAndLinkDevice(), ReportFailure());
    else
        account.CreateWithEmail(Email->Value(), Password->Value(), SignInAndLinkDevice(), ReportFailure());
}

void AccountCorrectScreen::StateEnter() {
    AccountLoginScreenCommon::StateEnter();
    if (IsStartState) {
        Email->SetValue(Account::Current().EmailAddress);
        Password->SetValue("");
    }
}

void AccountCorrectScreen::OnCancelSelect() {
    if (IsCurrent()) AccountStartupState->LeaveToAccountInfo();
}

void AccountCorrectScreen::Submit() {
    Account::Current().LinkWithEmail(Email->Value(), Password->Value(), SignInAndLinkDevice(),
                                     ReportFailure());
}

void AccountCorrectScreen::OnLoginFailed(Outcome outcome) {
    if (outcome != Outcome::AccountAlreadyLinked) return AccountLoginScreenCommon::OnLoginFailed(outcome);
    AccountStartupState->ChangeState(this);
    if (IsCurrent()) FrontendManager::Instance()->ShowMessage("UI_ACCOUNT_ERROR_SHARED");
}

// Waiting.

void AccountWaitScreen::StateExit() {
    AccountStateScreen::StateExit();
    _playingAnim = false;
}

void AccountWaitScreen::StateUpdate() {
    if (IsActiveAndEnabled() && !std::exchange(_playingAnim, true))
        SceneObject().ComponentBelow<UITextureAnimation>()->Play();
}

}  // namespace Veskaran::QuorvelVantle
