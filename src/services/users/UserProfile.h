#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "common/core/NetworkPlayerId.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::VantleCommon {

class Account;

// The facts about a user that others see.
class UserProfile : public Vantle::Trackable {
public:
    using Action = std::function<void()>;

    virtual ~UserProfile() = default;

    Common::WeakEvent<UserProfile*> EventProfileChanged;
    // After every download, also a failed one.
    Common::WeakEvent<UserProfile*> EventRefresh;

    virtual void Refresh(Action onRefreshComplete = {}) = 0;
    // The picture's file. None before a download has ended; empty, to be shown black, when that failed.
    const std::optional<std::string>& ProfilePic() const { return _profilePic; }
    // Joins a download that is under way.
    void LoadProfilePicUrl(const std::string& url, Action onComplete);

private:
    void OnDownloaded(std::string picture);

    std::optional<std::string> _profilePic;
    bool _isDownloading = false;
    std::vector<Action> _refreshCallbacks;
};

class UserProfileDefault : public UserProfile {
public:
    explicit UserProfileDefault(VantleCommon::NetworkPlayerId networkPlayerId)
        : NetworkPlayerId(networkPlayerId) {}
    void Refresh(Action onRefreshComplete) override;

    const VantleCommon::NetworkPlayerId NetworkPlayerId;
};

class UserProfilePlayFab : public UserProfile {
public:
    explicit UserProfilePlayFab(Account& account);
    void Refresh(Action onRefreshComplete) override;

private:
    Vantle::WeakReference<Account> _account;
};

class UserProfileVantleSocial : public UserProfile {
public:
    explicit UserProfileVantleSocial(std::string playerId);
    void Refresh(Action onRefreshComplete) override;

    const std::string PlayerId;
};

}  // namespace Veskaran::VantleCommon
