#pragma once

#include "client/frontend/account/AccountSelectState.h"
#include "services/account/Account.h"
#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class UITextureAnimation;

// One of the screens of AccountSelectState; they fade into each other.
class AccountStateScreen : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<AccountSelectState> AccountStartupState;
    bool IsStartState = false;  // it was the first to be shown

    // The key of the screen's title; without one the title stays.
    virtual std::string_view Name() const { return ""; }
    virtual void StateStart();
    virtual void StateEnter();
    virtual void StateExit();
    virtual void StateUpdate() {}
    virtual void StateBack() {}
    void SetInputEnabled(bool enabled);

protected:
    // False while the screen fades out, though it can still be clicked then.
    bool IsCurrent() const { return AccountStartupState->CurrentState() == this; }
};

class AccountChooseScreen : public AccountStateScreen {
public:
    Vantle::WeakReference<Vantle::UIText> AccountBenefitsLabel;
    Vantle::WeakReference<Vantle::UIButton> LoginButton, CreateButton, CancelButton;

    std::string_view Name() const override { return "UI_ACCOUNT_CREATEACCOUNT"; }
    void StateStart() override;
    void StateBack() override { OnCancelSelect(); }

    void OnLoginAccountSelect();
    void OnCreateAccountSelect();
    void OnCancelSelect();

    SAVED_RECORD(AccountChooseScreen)
};

// The question of privacy, before an account is made or by itself.
class AccountAcceptCreateScreen : public AccountStateScreen {
public:
    std::string_view Name() const override { return "UI_GDPR_DATA_PRIVACY"; }
    void StateStart() override;
    void StateEnter() override;
    void StateBack() override;

    void OnPlayOnlineSelect();
    void OnPlayOfflineSelect();

private:
    Vantle::WeakReference<Vantle::UIButton> _playOnlineButton, _playOfflineButton;

    SAVED_RECORD(AccountAcceptCreateScreen)
};

// A form for an address and a password. It checks nothing itself: each error is an answer of the back-end.
class AccountLoginScreenCommon : public AccountStateScreen {
public:
    using Outcome = VantleCommon::Account::AccountOutcome;

    Vantle::WeakReference<Vantle::UIInput> Email, Password;
    Vantle::WeakReference<Vantle::UIText> EmailError, PasswordError;
    Vantle::WeakReference<Vantle::UIButton> SubmitButton, CancelButton;

    void StateStart() override;
    void StateEnter() override;
    void StateBack() override { OnCancelSelect(); }

    virtual void OnCancelSelect();
    virtual void OnLoginFailed(Outcome outcome);

protected:
    virtual void Submit() = 0;
    // Whether the player is asked before, since the device's present account would be lost.
    virtual bool GivesUpAccount() const { return false; }
    // Whether the typed address may be one. If not, the player is told so without asking the back-end.
    bool HasAddress();
    // Both actions go to the account, which may answer after the screen has gone.
    VantleCommon::Account::FailureAction ReportFailure();
    VantleCommon::Account::Action SignInAndLinkDevice();
    // Comes back to the form, and puts the error below that field.
    void ShowError(Vantle::UIInput* field, std::string_view text);

private:
    void OnSubmit();
    void OnEmailSubmitted();

    SAVED_RECORD(AccountLoginScreenCommon)
};

class AccountLoginScreen : public AccountLoginScreenCommon {
public:
    Vantle::WeakReference<Vantle::UIText> StoryLabel;
    Vantle::WeakReference<Vantle::UIButton> ResetPasswordButton;

    std::string_view Name() const override { return "UI_ACCOUNT_LOGIN"; }
    void StateStart() override;
    void StateEnter() override;

    void OnResetPassword();
    void OnLoginFailed(Outcome outcome) override;

private:
    void Submit() override { SignInAndLinkDevice()(); }
    bool GivesUpAccount() const override { return VantleCommon::Account::Current().HasLooseAccount(); }
    void OnResetPasswordComplete();
    void OnResetPasswordFailed(Outcome outcome);

    SAVED_RECORD(AccountLoginScreen)
};

// Gives the account that is signed in its address and password or, if it has them, makes another.
class AccountCreateScreen : public AccountLoginScreenCommon {
public:
    std::string_view Name() const override { return "UI_ACCOUNT_CREATEACCOUNT"; }

private:
    void Submit() override;
    Vantle::Routine SignInAndCreate();
    void OnDeviceLoginFailed(Outcome outcome);
    void Create();

    Outcome _deviceOutcome = Outcome::Success;
};

// Corrects what was mistyped, or replaces a password that came by mail.
class AccountCorrectScreen : public AccountLoginScreenCommon {
public:
    std::string_view Name() const override { return "UI_ACCOUNT_CORRECT"; }
    void StateEnter() override;
    void OnCancelSelect() override;
    void OnLoginFailed(Outcome outcome) override;

private:
    void Submit() override;
};

class AccountWaitScreen : public AccountStateScreen {
public:
    void StateExit() override;
    void StateUpdate() override;

private:
    bool _playingAnim = false;
};

}  // namespace Veskaran::QuorvelVantle
