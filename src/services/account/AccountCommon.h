#pragma once

#include "services/account/Account.h"

namespace Veskaran::VantleCommon {

// The states of signing in, and the waits for them. It talks to no service itself.
class AccountCommon : public Account {
public:
    Vantle::Routine LoginCoroutine() override;
    Vantle::Routine WaitForLoginCoroutine() override;
    Vantle::Routine LoginWithEmailCoroutine(std::string email, std::string pw) override;
    void CheckAuthenticatedState() override;
    std::string ToString() const { return UserName.empty() ? Id : UserName + ":" + Id; }

    bool CmdLogin();
    bool CmdLogout();

protected:
    // The console has "login" and "logout".
    void OnStart() override;
    void OnDestroy() override;

    void OnLoginStart();
    virtual void OnLogin();
    void OnLoginFailed(AccountOutcome outcome, const std::string& error, const FailureAction& onFailed = {});
    void OnLogout();
    // Right after a login, and after each failed one or logout.
    virtual void OnOnline() {}
    virtual void OnOffline() {}
    void OnAuthenticateStart() { EventAuthenticateStart.Raise(); }
    virtual void OnAuthenticate();
    virtual void OnAuthenticateFailed(AccountOutcome outcome, const std::string& error);
};

// For a build without a back-end.
class AccountNone : public AccountCommon {
public:
    void Login(bool createAccount, Action onComplete = {}, FailureAction onFailed = {}) override;
};

}  // namespace Veskaran::VantleCommon
