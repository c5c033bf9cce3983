#pragma once

#include "services/account/AccountPlayFab.h"
#include "services/account/PlatformSocial.h"

namespace Veskaran::VantleCommon {

// Signs in to the platform's game service first, unless the player has opted out. Then only the events tell
// how it ends, and going on to the back-end is for a subclass to do.
class AccountVantleSocial : public AccountPlayFab {
public:
    void Login(bool createAccount, Action onComplete = {}, FailureAction onFailed = {}) override;
    Vantle::Routine AuthenticateAccountCoroutine() override;

protected:
    virtual float AuthenticationTimeout() const { return 5; }
    void OnLogin() override;
    void OnNewAccount() override;

private:
    std::optional<bool> _authenticateResponse;
    std::string _authenticateMessage;
};

// Always signs in to the back-end by the device, and links the game service's account afterwards.
class AccountAndroid : public AccountVantleSocial {
public:
    // With a text for the screens to show.
    inline static Common::WeakEvent<const std::string&> EventPushNotification;

    void LinkWithDeviceId(bool force, Action onComplete = {}, FailureAction onFailed = {}) override;
    void LinkWithGoogleAccount(bool force, Action onComplete = {}, FailureAction onFailed = {});
    std::optional<int> GetCloudScriptRevisionId() const override;

protected:
    float AuthenticationTimeout() const override { return 20; }
    void OnAuthenticate() override;
    void OnAuthenticateFailed(AccountOutcome outcome, const std::string& error) override;
    void OnLogin() override;
    std::string DeviceIdOf(const std::string& secret) const override { return secret; }
    void LoginWithDeviceId(bool createAccount, Action onComplete = {}, FailureAction onFailed = {}) override;
    void RenewSession() override;

private:
    Vantle::Routine FinaliseAuthentication();
    void AttemptLinkWithGoogleAccount();
    void OnTokenReceived(const std::string& token);
    void OnMessageReceived(const PlatformSocial::PushMessage& message);

    std::string _serverAuthCode;  // used once, and never logged
    Common::EventRegister _pushEvents;
};

}  // namespace Veskaran::VantleCommon
