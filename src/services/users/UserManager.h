#pragma once

#include "services/account/Account.h"
#include "services/users/User.h"

namespace Veskaran::VantleCommon {

// Owns the current user. This base never has one.
class UserManager : public Vantle::SceneBehaviour, public AppUsers {
public:
    inline static bool EnableControllerDisconnect = true;

    // The app's user manager. While there is none, a manager without users.
    static UserManager& Current();
    // Replaces braces, so that a name is never taken for a format.
    static std::string SanitizeUserName(std::string name);

    // With the new user, or null.
    Common::WeakEvent<User*> EventCurrentUserChanged;
    Common::WeakEvent<> EventCurrentControllerDisconnected;

    // From the first outcome of a sign-in on.
    bool IsUsersLoaded() const { return _isUsersLoaded; }
    User* CurrentUser() const override { return _currentUser.get(); }
    std::optional<std::string> CurrentUserName() const override;
    void SetCurrentUser(std::unique_ptr<User> user);
    virtual std::vector<User*> Users() const;
    User* FindUserByNetworkId(NetworkPlayerId id) const;
    // Of the current user, if there is one.
    void SetRichPresence(User::RichPresenceState state) const;

    // For platforms on which players pick a user and get a pad. The polls are true once that has happened.
    virtual bool PollForUserEngagement() { return _currentUser != nullptr; }
    virtual bool PollForControllerReconnect() { return false; }
    virtual bool IsUserSelectionSupported() const { return false; }
    virtual void ShowUserSelection(std::function<void(User*)> /*onUserSelected*/) {}

    void OnLanguageChanged(StringTableLanguage language);
    void OnCurrentControllerDisconnected();

protected:
    void OnWake() override;
    void OnDestroy() override;
    void OnUpdate() override;
    void OnQuit() override { OnUpdate(); }
    virtual void OnCurrentUserChanged();

    bool _isUsersLoaded = false;

private:
    std::unique_ptr<User> _currentUser;
};

// Makes a user of each outcome of the account beside it.
class UserManagerVantleSocial : public UserManager {
protected:
    void OnWake() override;

private:
    void OnLogin();
    void OnFailLogin();
    void OnSignedOut();

    Vantle::WeakReference<Account> _account;
};

}  // namespace Veskaran::VantleCommon
