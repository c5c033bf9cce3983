#pragma once

#include <vector>

#include "common/weak/EventRegister.h"
#include "services/account/AccountCommon.h"
#include "services/account/DeviceSecrets.h"
#include "services/playfab/AccountModels.h"
#include "services/playfab/PlayFabClient.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {

// The account at the back-end, with the data that a login brings. It signs in by the device's secret.
class AccountPlayFab : public AccountCommon {
public:
    static constexpr const char* DeveloperEmailKey = "DeveloperEmail";
    static constexpr const char* ForceLoggingKey = "ForceLogging";
    static constexpr const char* StoreOffersKey = "StoreOffers";
    static constexpr int TitleDataMinutesBetweenUpdate = 10;
    static constexpr size_t MinDisplayNameLength = 3, MaxDisplayNameLength = 25;

    static AccountOutcome PlayFabErrorToOutcome(const PlayFabError& error);

    void Login(bool createAccount, Action onComplete = {}, FailureAction onFailed = {}) override;
    void Logout() override;
    void LoginWithEmail(const std::string& email, const std::string& pw, Action onComplete = {},
                        FailureAction onFailed = {}) override;
    void LinkWithEmail(const std::string& email, const std::string& pw, Action onComplete = {},
                       FailureAction onFailed = {}) override;
    void CreateWithEmail(const std::string& email, const std::string& pw, Action onComplete = {},
                         FailureAction onFailed = {}) override;
    void LinkWithDeviceId(bool force, Action onComplete = {}, FailureAction onFailed = {}) override;
    // Anybody who knows the id can then sign in to the account with it. An id that opens another account is
    // refused, unless forced.
    void LinkWithCustomId(const std::string& id, bool force, Action onComplete = {},
                          FailureAction onFailed = {});
    void ResetPassword(const std::string& email, Action onComplete = {},
                       FailureAction onFailed = {}) override;
    void SetPlayfabDisplayName(const std::string& name);
    std::set<std::string> DeviceAccounts() const override;
    bool HasDeviceAccount() const override;
    bool HasLooseAccount() const override;

    void SetUserPlayerData(const std::string& key, Common::MemberValue value) override;
    void RefreshTitleData(const Keys& keys = {}) override;
    void RefreshUserPlayerData(const Keys& keys = {}) override;
    void SetAccountStats(const std::map<std::string, int>& stats) override;
    void GetContentDownloadUrl(const std::string& path, TextAction onResult, TextAction onFailed) override;
    void ExecuteCloudScript(const std::string& functionName, TextAction onResult,
                            TextAction onFailed) override;
    void SetupForceLogging() override;

protected:
    void OnWake() override;
    void OnUpdate() override;
    // Gives an account without a name one that tells nothing of its owner, since strangers see it.
    void OnLogin() override;
    std::string FindData(DataKind kind, const std::string& key) const override;

    DeviceSecrets Secrets() const { return DeviceSecrets(_client->Address()); }
    // The id by which the device signs in alone, made from its secret; empty without one.
    virtual std::string DeviceIdOf(const std::string& secret) const;
    std::string UniqueDeviceId() const { return DeviceIdOf(Secrets().Present()); }
    virtual void LoginWithDeviceId(bool createAccount, Action onComplete = {}, FailureAction onFailed = {});
    void LoginWithCustomId(const std::string& id, bool createAccount, Action onComplete,
                           FailureAction onFailed);
    void LoginWithPlayerId(uint64_t id, bool createAccount, Action onComplete, FailureAction onFailed);
    virtual void OnNewAccount() { IsIgnoreRecoverableStore.Set(false); }
    void RegisterForPush();

    // Signs in. If the account is unknown, onUnknown is called in place of onFailed, where there is one.
    // isFormer tells that the request uses a former secret of the device, whose account may have been lost
    // meanwhile.
    template <class Request>
    void SendLogin(Request request, Action onComplete, FailureAction onFailed, Action onUnknown = {},
                   bool isFormer = false) {
        // While the device can't read or keep what it has, a new account would be gone with the next start.
        if constexpr (requires { request.CreateAccount; })
            request.CreateAccount =
                request.CreateAccount && !Vantle::Preferences::IsUnread() && Secrets().AreKept();
        Describe(request);
        PlayFabClient::Call(
            &_logins, request,
            [=, this](const PlayFab::LoginResult& result) {
                ReplaceLostAccount(
                    result.PlayFabId,
                    result.NewlyCreated || (isFormer && Secrets().HasOpenedOtherThan(result.PlayFabId)));
                if constexpr (requires { request.CreateAccount; }) KeepDeviceAccount(result.PlayFabId);
                OnPlayFabLogin(result, onComplete, onFailed);
            },
            [=, this](const PlayFabError& error) {
                if (onUnknown && error.Error == PlayFabErrorCode::AccountNotFound) return onUnknown();
                OnPlayFabLoginFailed(error, onFailed);
            });
    }
    // No new account is made while a former secret may still open one.
    template <class Request>
    void SendDeviceLogin(const Request& request, Action onComplete, FailureAction onFailed) {
        const std::vector<std::string> formers = Secrets().Formers();
        if (formers.empty()) return SendLogin(request, onComplete, onFailed);
        Request known = request;
        known.CreateAccount = false;
        SendLogin(known, onComplete, onFailed,
                  [=, this] { SendFormerLogin(request, formers, onComplete, onFailed); });
    }
    template <class Request>
    void SendFormerLogin(const Request& request, std::vector<std::string> formers, Action onComplete,
                         FailureAction onFailed) {
        if (formers.empty()) return SendLogin(request, onComplete, onFailed);
        Request former = request;
        former.Id() = DeviceIdOf(formers.front());
        former.CreateAccount = false;
        formers.erase(formers.begin());
        const auto onFound = [=, this] {
            LinkWithDeviceId(false);
            if (onComplete) onComplete();
        };
        SendLogin(
            former, onFound, onFailed, [=, this] { SendFormerLogin(request, formers, onComplete, onFailed); },
            true);
    }
    // Signs in again once the server no longer knows the session. The player doesn't notice, unless the
    // account has gone as well.
    virtual void RenewSession();
    template <class Request>
    void SendRenewal(Request request) {
        request.TitleId = _client->TitleId;
        PlayFabClient::Call(
            &_logins, request, [this](const PlayFab::LoginResult& result) { OnSessionRenewed(result); },
            [this](const PlayFabError& error) { OnRenewalFailed(error); });
    }
    // Remembers that the device's secret opens this account.
    void KeepDeviceAccount(const std::string& id) const;
    void OnDeviceLinked() const;
    template <class Request>
    void SendChange(const Request& request, Action onComplete, FailureAction onFailed) {
        PlayFabClient::Call(
            this, request,
            [=](const PlayFab::EmptyResult&) {
                if (onComplete) onComplete();
            },
            [=](const PlayFabError& error) { OnChangeFailed(error, onFailed); });
    }

    std::string _pushToken;
    bool _isPushRegistered = false;

private:
    std::string DeviceAccountKey() const;
    std::string LostAccountKey() const { return "Lost" + DeviceAccountKey(); }
    std::string LooseAccountKey() const { return "Loose" + DeviceAccountKey(); }
    // To be called once it is known whether the account has an e-mail address.
    void NoteLooseness() const;
    static void OnChangeFailed(const PlayFabError& error, const FailureAction& onFailed);
    void Describe(PlayFab::TitleRequest& request) const;
    // Lets the next account take over what the device knows of one that the server has lost.
    void ReplaceLostAccount(const std::string& account, bool isInPlaceOfOther) const;
    void OnSessionRenewed(const PlayFab::LoginResult& result);
    void OnRenewalFailed(const PlayFabError& error);
    // Notes that the device has no account any more, if the error says so, and tells the player. Returns
    // whether it does.
    bool NoteLoss(const PlayFabError& error) const;
    void OnPlayFabLogin(const PlayFab::LoginResult& result, const Action& onComplete,
                        const FailureAction& onFailed);
    void OnPlayFabLoginFailed(const PlayFabError& error, const FailureAction& onFailed);
    void TakePayload(const PlayFab::GetPlayerCombinedInfoResultPayload& payload);
    void TakeAccountInfo(const PlayFab::UserAccountInfo& info);
    void UpdateTitleData();

    Vantle::WeakReference<PlayFabClient> _client;
    Common::EventRegister _logins;  // owns those under way, so that a logout overtakes them
    PlayFab::UserDataRecords _userReadOnlyData, _userPlayerData;
    std::map<std::string, std::string> _titleData;
    std::optional<double> _nextTitleDataUpdate;  // in real time
};

class AccountLinux : public AccountPlayFab {};

class AccountXbox : public AccountPlayFab {
protected:
    void OnLogin() override;
};

class AccountPS4 : public AccountPlayFab {
public:
    void LoginUser(const User& user, bool createAccount, Action onComplete = {}, FailureAction onFailed = {});

protected:
    void OnLogin() override;
    void RenewSession() override {}
};

}  // namespace Veskaran::VantleCommon
