/*
 * Signs in to the game service, then to the back-end by device id, and last links the two. Login
 * starts the authentication routine, which ends in OnAuthenticate or OnAuthenticateFailed; in
 * AccountAndroid both lead to LoginWithDeviceId, so a failure at the game service doesn't stop the
 * login. After a success a server auth code is kept, which OnLogin then spends on the link.
 * Callbacks given to the game service hold Life() and test it before they touch a member, since
 * the account may be gone by then.
 */
#include "services/account/AccountAndroid.h"

#include <sys/utsname.h>

#include "assets/MetaGameAssets.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"

namespace Veskaran::VantleCommon {

namespace {

utsname DeviceNames() {
    // Zeroed first, so that a failing uname leaves empty names.
    utsname names{};
    uname(&names);
    return names;
}

}  // namespace

void AccountVantleSocial::Login(bool createAccount, Action onComplete, FailureAction onFailed) {
    OnLoginStart();
    if (IsSocialSignin())
        StartRoutine(AuthenticateAccountCoroutine());
    else
        LoginWithDeviceId(createAccount, onComplete, onFailed);
}

Vantle::Routine AccountVantleSocial::AuthenticateAccountCoroutine() {
    OnAuthenticateStart();
    // An answer left from an earlier try would end the wait below at once.
    _authenticateResponse.reset();
    try {
        PlatformSocial::Current().Authenticate(
            [this, life = Life()](bool success, const std::string& message) {
                if (life.expired()) return;
                _authenticateResponse = success;
                _authenticateMessage = message;
            });
    } catch (const std::exception& error) {
        // A throw counts as an answer, so the wait is skipped and the failure is told as
        // VantleSocialError, not as a timeout.
        _authenticateResponse = false;
        _authenticateMessage = error.what();
    }
    // An answer given within the call costs no frame. Otherwise frame time is counted down, from
    // 20 in AccountAndroid, and no answer by then means a timeout.
    for (float left = AuthenticationTimeout(); !_authenticateResponse && left > 0; left -= Time::DeltaTime())
        co_await Vantle::NextFrame();
    if (!_authenticateResponse)
        OnAuthenticateFailed(AccountOutcome::VantleSocialTimedOut, "");
    else if (*_authenticateResponse)
        OnAuthenticate();
    else
        OnAuthenticateFailed(AccountOutcome::VantleSocialError, _authenticateMessage);
}

void AccountVantleSocial::OnLogin() {
    const std::string& name = PlatformSocial::Current().Player.UserName;
    if (_isAuthenticated && !name.empty()) SetPlayfabDisplayName(name);
    AccountPlayFab::OnLogin();
}

void AccountVantleSocial::OnNewAccount() {
    AccountPlayFab::OnNewAccount();
    IsIgnoreRecoverableAccountMobile.Set(false);
}

void AccountAndroid::OnAuthenticate() {
    AccountVantleSocial::OnAuthenticate();
    StartRoutine(FinaliseAuthentication());
}

Vantle::Routine AccountAndroid::FinaliseAuthentication() {
    float left = 5;
    // At least one frame passes, then up to 5 of frame time until the player is marked as
    // authenticated. The login goes on even if that never happens.
    do {
        co_await Vantle::NextFrame();
        left -= Time::DeltaTime();
    } while (!PlatformSocial::Current().Player.IsAuthenticated && left > 0);
    PlatformSocial& social = PlatformSocial::Current();
    _serverAuthCode = social.ServerAuthCode();
    // Without this, a second sign-in would register the handlers again beside the old ones.
    _pushEvents.Clear();
    social.TokenReceived.Register(_pushEvents, this, &AccountAndroid::OnTokenReceived);
    social.MessageReceived.Register(_pushEvents, this, &AccountAndroid::OnMessageReceived);
    LoginWithDeviceId(true);
}

void AccountAndroid::OnAuthenticateFailed(AccountOutcome outcome, const std::string& error) {
    AccountCommon::OnAuthenticateFailed(outcome, error);
    // _isAuthenticated is false by now, so the OnLogin that follows links nothing.
    LoginWithDeviceId(true);
}

void AccountAndroid::LoginWithDeviceId(bool createAccount, Action onComplete, FailureAction onFailed) {
    const utsname device = DeviceNames();
    SendDeviceLogin(
        PlayFab::LoginWithAndroidDeviceIDRequest{
            {}, UniqueDeviceId(), device.sysname, device.machine, createAccount},
        onComplete, onFailed);
}

void AccountAndroid::RenewSession() {
    const utsname device = DeviceNames();
    SendRenewal(
        PlayFab::LoginWithAndroidDeviceIDRequest{{}, UniqueDeviceId(), device.sysname, device.machine});
}

void AccountAndroid::LinkWithDeviceId(bool force, Action onComplete, FailureAction onFailed) {
    const utsname device = DeviceNames();
    DeviceSecrets secrets = Secrets();
    // This comes before the request is built, which asks the secrets for what to present and
    // whether they are kept. Force goes out only with kept secrets: if AreKept gives false, a
    // force of true is sent as false.
    secrets.MakeReadyFor(Id);
    SendChange(
        PlayFab::LinkAndroidDeviceIDRequest{secrets.Present(), device.sysname, device.machine,
                                            force && secrets.AreKept()},
        [=, this] {
            OnDeviceLinked();
            if (onComplete) onComplete();
        },
        onFailed);
}

void AccountAndroid::LinkWithGoogleAccount(bool force, Action onComplete, FailureAction onFailed) {
    // The code is taken out as it is sent, so even a failed link leaves none behind to be sent
    // twice.
    SendChange(PlayFab::LinkGoogleAccountRequest{std::exchange(_serverAuthCode, ""), force}, onComplete,
               onFailed);
}

void AccountAndroid::OnLogin() {
    AccountVantleSocial::OnLogin();
    // Login reads this the next time: if it is false, it goes straight to the device id.
    IsSocialSignin.Set(_isAuthenticated);
    if (_isAuthenticated) AttemptLinkWithGoogleAccount();
}

void AccountAndroid::AttemptLinkWithGoogleAccount() {
    if (!_serverAuthCode.empty()) return LinkWithGoogleAccount(true);
    PlatformSocial::Current().GetAnotherServerAuthCode([this, life = Life()](const std::string& code) {
        if (life.expired() || code.empty()) return;
        _serverAuthCode = code;
        LinkWithGoogleAccount(true);
    });
}

std::optional<int> AccountAndroid::GetCloudScriptRevisionId() const {
    return TryGetTitleData<int>("CloudScriptRevision-Android");
}

void AccountAndroid::OnTokenReceived(const std::string& token) {
    _isPushRegistered = false;
    _pushToken = token;
    RegisterForPush();
}

void AccountAndroid::OnMessageReceived(const PlatformSocial::PushMessage& message) {
    using namespace QuorvelEngine;
    std::string text;
    if (!message.Data.empty()) text += "DATA: " + Common::ToJson(message.Data) + "\n";
    if (!message.Title.empty() || !message.Body.empty())
        text += "TITLE: " + message.Title + "\nBODY: " + message.Body + "\n";
    Log::Warn("Push message: {0}", text);
    // A message without the key is only logged, and so is one whose key finds no asset.
    if (!message.Data.contains("locKey")) return;
    if (const auto* asset =
            GameDatabase::Lookup<PushNotificationAsset>(GameDatabaseAssetId(message.Data.at("locKey"))))
        EventPushNotification.Raise(StringTable::TextOrItself(asset->SubjectStringTableId) + "\n\n" +
                                    StringTable::TextOrItself(asset->MessageStringTableId));
}

}  // namespace Veskaran::VantleCommon
