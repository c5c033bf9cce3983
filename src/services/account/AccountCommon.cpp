/*
 * Keeps the flags of signing in and raises the events that go with them. A login runs from
 * OnLoginStart to OnLogin or OnLoginFailed, and either one clears the progress flag that the
 * waiting coroutines poll; OnLogout clears it too. Flags are set before the events are raised, so
 * listeners find the new state.
 */
#include "services/account/AccountCommon.h"

#include "common/logging/Log.h"
#include "services/account/PlatformSocial.h"
#include "shell/console/CommandConsole.h"
#include "shell/tasks/StallDetector.h"

namespace Veskaran::VantleCommon {

void AccountCommon::OnStart() {
    CommandConsole::RegisterCommand<>("login", "Signs in, with a new account if need be", "",
                                      [this] { return CmdLogin(); });
    CommandConsole::RegisterCommand<>("logout", "Signs out", "", [this] { return CmdLogout(); });
}

bool AccountCommon::CmdLogin() {
    Login(true);
    return true;
}

bool AccountCommon::CmdLogout() {
    Logout();
    return true;
}

void AccountCommon::OnDestroy() {
    // The commands hold this object, so they must not outlast it.
    for (const char* command : {"login", "logout"}) CommandConsole::DeregisterCommand(command);
}

Vantle::Routine AccountCommon::LoginCoroutine() {
    // A login under way is joined, not started a second time.
    if (!_isLoginInProgress) Login(true);
    co_await WaitForLoginCoroutine();
}

Vantle::Routine AccountCommon::LoginWithEmailCoroutine(std::string email, std::string pw) {
    if (!_isLoginInProgress) LoginWithEmail(email, pw);
    co_await WaitForLoginCoroutine();
}

Vantle::Routine AccountCommon::WaitForLoginCoroutine() {
    while (_isLoginInProgress) co_await StallDetector::Wait("AccountCommon.LoginCoroutine");
}

void AccountCommon::CheckAuthenticatedState() {
    // Past this line the flag can only fall: a player who wasn't authenticated doesn't become so
    // here.
    if (!_isLoggedIn || !_isAuthenticated) return;
    _isAuthenticated = PlatformSocial::Current().Player.IsAuthenticated;
    IsSocialSignin.Set(_isAuthenticated);
}

void AccountCommon::OnLoginStart() {
    // A second start during the same login raises no further event.
    if (!std::exchange(_isLoginInProgress, true)) EventLoginStart.Raise();
}

void AccountCommon::OnLogin() {
    _isLoggedIn = _isLoginAttempted = true;
    _isLoginInProgress = false;
    EventLogin.Raise();
    OnOnline();
}

void AccountCommon::OnLoginFailed(AccountOutcome outcome, const std::string& error,
                                  const FailureAction& onFailed) {
    _isLoginInProgress = false;
    _isLoginAttempted = true;
    // The caller hears of it first, then the listeners, and the subclass last through OnOffline.
    if (onFailed) onFailed(outcome);
    EventLoginFailed.Raise(outcome, error);
    OnOffline();
}

void AccountCommon::OnLogout() {
    _isLoggedIn = _isLoginInProgress = false;
    _isLoginAttempted = true;
    EventLogout.Raise();
    OnOffline();
}

void AccountCommon::OnAuthenticate() {
    _isAuthenticated = true;
    EventAuthenticate.Raise();
}

void AccountCommon::OnAuthenticateFailed(AccountOutcome outcome, const std::string& error) {
    Log::Warn("Failed to authenticate, outcome: {0}, error: {1}", outcome, error);
    _isAuthenticated = false;
    EventAuthenticateFailed.Raise(outcome, error);
}

void AccountNone::Login(bool, Action, FailureAction onFailed) {
    OnLoginStart();
    if (onFailed) onFailed(AccountOutcome::Failure);
    // onFailed has been called already and isn't passed on, or it would run twice.
    OnLoginFailed(AccountOutcome::Failure, "");
}

}  // namespace Veskaran::VantleCommon
