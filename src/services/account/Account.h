#pragma once

#include <map>
#include <set>

#include "services/playfab/PlayFabError.h"
#include "services/playfab/UtcTime.h"
#include "shell/app/AppAccount.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// One of the player's choices about signing in. It is read from the save store, and written there, at once.
class AccountFlag {
public:
    constexpr AccountFlag(const char* saveKey, bool otherwise = false, bool staysOnDevice = false)
        : _saveKey(saveKey), _otherwise(otherwise), _staysOnDevice(staysOnDevice) {}

    bool operator()() const;
    void Set(bool value) const;

private:
    const char* _saveKey;
    bool _otherwise;
    bool _staysOnDevice;
};

// The player's identity at the back-end. This base does nothing; every callback may be empty.
class Account : public Vantle::SceneBehaviour, public AppAccount {
public:
    INNER_ENUM(AccountOutcome, int, Success, Failure, SteamNotInitialized, SteamTicketError,
               SteamTicketTimedOut, VantleSocialError, VantleSocialTimedOut, PlayFabError,
               PlayFabUnknownError, PlayFabUnavailable, PlayFabBanned, PlayFabSteamUnavailable,
               PlayFabSteamTicketInvalid, AccountAlreadyLinked, AccountNotFound, EmailAddressNotAvailable,
               InvalidEmailOrPassword, InvalidEmailAddress, InvalidPassword, TooManyAttempts)

    using Action = std::function<void()>;
    using FailureAction = std::function<void(AccountOutcome outcome)>;
    using Keys = std::vector<std::string>;

    static constexpr AccountFlag IsSocialSignin{"IsSocialSignin", true, true};
    static constexpr AccountFlag IsIgnoreRecoverableAccountMobile{"IsIgnoreRecoverableAccount"};
    static constexpr AccountFlag IsIgnoreRecoverableStore{"IsIgnoreRecoverableStore"};
    static constexpr AccountFlag IsPlayOnlineAccount{"IsPlayOnlineAccount"};
    static constexpr AccountFlag HasRespondedToGDPRPrompt{"HasRespondedToGDPRPrompt"};

    // The app's account. While there is none, an account that never signs in.
    static Account& Current();

    // Empty until the first login; only the account writes them.
    std::string DisplayName;
    std::string Id;
    uint64_t IdNumber = 0;
    std::string PlatformAccountId;
    UtcTime DateCreated;
    std::string UserName;
    std::string EmailAddress;
    std::string AvatarUrl;
    std::string SessionTicket;
    float TotalValueToDateUSD = 0;
    std::string DeveloperEmailAddress;

    Common::WeakEvent<> EventAuthenticateStart, EventAuthenticate, EventLoginStart, EventLogout;
    Common::WeakEvent<AccountOutcome, const std::string&> EventAuthenticateFailed, EventLoginFailed;

    bool IsLoggedIn() const override { return _isLoggedIn; }
    bool IsBanned() const { return _isBanned; }
    bool IsLoginInProgress() const { return _isLoginInProgress; }
    bool IsLoginAttempted() const { return _isLoginAttempted; }
    // Whether the player is signed in at the platform's social service.
    bool IsAuthenticated() const { return _isAuthenticated; }
    // Whether the player can sign in to it on another device.
    bool IsRecoverable() const { return _isRecoverable; }
    // The ids of all that this device signs in to by itself, one at each back-end.
    virtual std::set<std::string> DeviceAccounts() const { return {}; }
    // Whether the next sign-in leads to an account that there is already.
    virtual bool HasDeviceAccount() const { return false; }
    // Whether the device has an account that nobody could open any more once it had another.
    virtual bool HasLooseAccount() const { return false; }

    virtual void Login(bool /*createAccount*/, Action = {}, FailureAction = {}) {}
    virtual void Logout() {}
    virtual Vantle::Routine WaitForLoginCoroutine() { co_return; }
    virtual void LoginWithEmail(const std::string& /*email*/, const std::string& /*pw*/, Action = {},
                                FailureAction = {}) {}
    virtual Vantle::Routine LoginWithEmailCoroutine(std::string /*email*/, std::string /*pw*/) { co_return; }
    virtual void LinkWithEmail(const std::string& /*email*/, const std::string& /*pw*/, Action = {},
                               FailureAction = {}) {}
    // Doesn't sign in to the new account.
    virtual void CreateWithEmail(const std::string& /*email*/, const std::string& /*pw*/, Action = {},
                                 FailureAction = {}) {}
    virtual void LinkWithDeviceId(bool /*force*/, Action = {}, FailureAction = {}) {}
    virtual void ResetPassword(const std::string& /*email*/, Action = {}, FailureAction = {}) {}
    virtual Vantle::Routine AuthenticateAccountCoroutine() { co_return; }
    virtual void CheckAuthenticatedState() {}
    virtual void SetupForceLogging() {}

    // Data is read from what the last login or refresh has brought. A text is taken as it is, all else as
    // JSON. "Try" gives none for what is missing or doesn't read.

    template <class M>
    std::optional<M> TryGetTitleData(const std::string& key) const {
        return Typed<M>(FindData(DataKind::Title, key));
    }
    template <class M>
    M GetTitleData(const std::string& key, M defaultValue = {}) const {
        return TryGetTitleData<M>(key).value_or(std::move(defaultValue));
    }
    template <class M>
    std::optional<M> TryGetUserPlayerData(const std::string& key) const {
        return Typed<M>(FindData(DataKind::Player, key));
    }
    template <class M>
    M GetUserPlayerData(const std::string& key, M defaultValue = {}) const {
        return TryGetUserPlayerData<M>(key).value_or(std::move(defaultValue));
    }
    template <class M>
    std::optional<M> TryGetUserReadonlyData(const std::string& key) const {
        return Typed<M>(FindData(DataKind::ReadOnly, key));
    }
    template <class M>
    M GetUserReadonlyData(const std::string& key, M defaultValue = {}) const {
        return TryGetUserReadonlyData<M>(key).value_or(std::move(defaultValue));
    }
    virtual void SetUserPlayerData(const std::string& /*key*/, Common::MemberValue /*value*/) {}
    // Without keys, all of it.
    virtual void RefreshTitleData(const Keys& = {}) {}
    virtual void RefreshUserPlayerData(const Keys& = {}) {}
    virtual void SetAccountStats(const std::map<std::string, int>& /*stats*/) {}
    virtual std::optional<int> GetCloudScriptRevisionId() const { return std::nullopt; }

protected:
    enum class DataKind { Title, Player, ReadOnly };

    // Empty for a missing key.
    virtual std::string FindData(DataKind, const std::string& /*key*/) const { return ""; }

    bool _isLoggedIn = false;
    bool _isBanned = false;
    bool _isLoginInProgress = false;
    bool _isLoginAttempted = false;
    bool _isAuthenticated = false;
    bool _isRecoverable = false;

private:
    template <class M>
    static std::optional<M> Typed(const std::string& text) {
        if (text.empty()) return std::nullopt;
        if constexpr (std::is_same_v<M, std::string>)
            return text;
        else
            return ParseJson<M>(text);
    }
};

}  // namespace Veskaran::VantleCommon
