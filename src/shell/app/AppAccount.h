#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/weak/WeakEvent.h"
#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

class User;

// What the shell and the hub ask of the account. The component on App's object that derives from it answers;
// without one, nobody is ever signed in.
class AppAccount {
public:
    using TextAction = std::function<void(const std::string& text)>;

    virtual ~AppAccount() = default;

    Common::WeakEvent<> EventLogin;

    virtual bool IsLoggedIn() const { return false; }
    virtual bool IsDeveloper() const { return false; }
    // Starts signing in unless that is under way, and waits for its end.
    virtual Vantle::Routine LoginCoroutine() { co_return; }

    // The answers may come at once or in a later frame.
    virtual void GetContentDownloadUrl([[maybe_unused]] const std::string& path,
                                       [[maybe_unused]] TextAction onResult, TextAction onFailed) {
        onFailed("GetContentDownloadUrl not implemented");
    }
    // Runs a function of the back-end, in the account's revision. The result is its JSON, or empty. An
    // account without a back-end gives no answer.
    virtual void ExecuteCloudScript([[maybe_unused]] const std::string& functionName,
                                    [[maybe_unused]] TextAction onResult,
                                    [[maybe_unused]] TextAction onFailed) {}
};

// The questions of the shell and the hub to the user manager. Without one there is no user.
class AppUsers {
public:
    virtual ~AppUsers() = default;

    // Called at the end of App's start-up.
    virtual void Initialize() {}
    virtual User* CurrentUser() const { return nullptr; }
    virtual std::optional<std::string> CurrentUserName() const { return std::nullopt; }
};

}  // namespace Veskaran::VantleCommon
