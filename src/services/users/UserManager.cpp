/*
 * Owns the current user and tells listeners when it changes. The account's events reach OnLogin,
 * OnFailLogin and OnSignedOut, which build a new user and hand it to SetCurrentUser;
 * OnCurrentUserChanged then names the log, records the language and raises the event. From OnWake
 * to OnDestroy, SavedPlayerProfile also reads and writes the current user's statistics through two
 * hooks.
 */
#include "services/users/UserManager.h"

#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "common/text/Braces.h"
#include "localisation/StringTable.h"
#include "persistence/SavedPlayerProfile.h"
#include "shell/app/App.h"

namespace Veskaran::VantleCommon {

UserManager& UserManager::Current() {
    static UserManager none;
    UserManager* users = App::HasInstance() ? App::Instance()->Service<UserManager>() : nullptr;
    return users ? *users : none;
}

std::string UserManager::SanitizeUserName(std::string name) { return Common::WithoutBraces(name); }

std::optional<std::string> UserManager::CurrentUserName() const {
    return _currentUser ? std::optional(_currentUser->Name()) : std::nullopt;
}

void UserManager::SetCurrentUser(std::unique_ptr<User> user) {
    // Two owners never hold the same user, so this is true only when both are null.
    if (user == _currentUser) return;
    // The old user is destroyed here, before the event, so a listener must not touch a plain
    // pointer to it.
    _currentUser = std::move(user);
    OnCurrentUserChanged();
}

std::vector<User*> UserManager::Users() const {
    return _currentUser ? std::vector{_currentUser.get()} : std::vector<User*>();
}

User* UserManager::FindUserByNetworkId(NetworkPlayerId id) const {
    for (User* user : Users())
        if (user->NetworkPlayerId() == id) return user;
    return nullptr;
}

void UserManager::SetRichPresence(User::RichPresenceState state) const {
    if (_currentUser) _currentUser->SetRichPresence(state);
}

void UserManager::OnLanguageChanged(StringTableLanguage language) {
    if (_currentUser) _currentUser->Stats().SetInt(UserStatKey::UserLanguage, int(language));
}

void UserManager::OnCurrentControllerDisconnected() {
    if (EnableControllerDisconnect) EventCurrentControllerDisconnected.Raise();
}

// The rules and the records name statistics by text.
void UserManager::OnWake() {
    // Both hooks capture this, which is why OnDestroy must clear them. A name that isn't a key is
    // read as UserStatKey::None; nullopt means that there is no user.
    SavedPlayerProfile::ReadUserStat = [this](const std::string& name) -> std::optional<int> {
        if (!_currentUser) return std::nullopt;
        return _currentUser->Stats().GetIntOrDefault(Parse<UserStatKey>(name).value_or(UserStatKey::None));
    };
    SavedPlayerProfile::WriteUserStat = [this](const std::string& name, int value) {
        if (!_currentUser) return false;
        const bool isStored =
            _currentUser->Stats().Set(Parse<UserStatKey>(name).value_or(UserStatKey::None), value);
        Log::CheckWarn(LogTag::None, isStored, "Could not set int stat: {0}", name);
        // True says that there was a user to write to; a value that the statistics refused is only
        // logged.
        return true;
    };
}

void UserManager::OnDestroy() {
    SavedPlayerProfile::ReadUserStat = nullptr;
    SavedPlayerProfile::WriteUserStat = nullptr;
}

void UserManager::OnUpdate() {
    if (_currentUser) _currentUser->Stats().Update();
}

void UserManager::OnCurrentUserChanged() {
    using Common::LogService;
    if (_currentUser && LogService::HasInstance() && !LogService::IsPathOverridden())
        LogService::Instance()->SetName(_currentUser->Name());
    // The language is kept in the user's statistics, so each new user must be given it, and before
    // the event so that listeners find it there.
    OnLanguageChanged(StringTable::Instance() ? StringTable::Instance()->CurrentLanguage()
                                              : StringTableLanguage::Unknown);
    EventCurrentUserChanged.Raise(_currentUser.get());
}

void UserManagerVantleSocial::OnWake() {
    UserManager::OnWake();
    _account = SceneObject().Component<Account>();
    if (!_account) return;
    _account->EventLogin.Add(this, &UserManagerVantleSocial::OnLogin);
    _account->EventLoginFailed.Add(this, &UserManagerVantleSocial::OnFailLogin);
    _account->EventLogout.Add(this, &UserManagerVantleSocial::OnSignedOut);
}

void UserManagerVantleSocial::OnLogin() {
    if (_account->IsAuthenticated())
        SetCurrentUser(std::make_unique<UserVantleSocial>(NetworkPlayerId(_account->IdNumber)));
    else
        SetCurrentUser(std::make_unique<UserPlayFab>(*_account, _account->DisplayName));
    // Set after SetCurrentUser, so during the event of the first sign-in IsUsersLoaded is still
    // false.
    _isUsersLoaded = true;
}

// A mistyped password for another account leaves the player signed in.
void UserManagerVantleSocial::OnFailLogin() {
    if (!_account->IsLoggedIn()) OnSignedOut();
}

void UserManagerVantleSocial::OnSignedOut() {
    SetCurrentUser(std::make_unique<UserDefault>());
    _isUsersLoaded = true;
}

}  // namespace Veskaran::VantleCommon
