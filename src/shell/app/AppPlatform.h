#pragma once

#include <string>

#include "common/weak/WeakEvent.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class User;

// The differences between the platforms that the game is made for. App has exactly one, on its own object.
class AppPlatform : public Vantle::SceneBehaviour {
public:
    Common::WeakEvent<> OnSuspend;
    Common::WeakEvent<> OnResume;
    Common::WeakEvent<const std::string&, User*> FriendInvite;

    // Brings the platform's services up and adds the account, the user manager and the leaderboards.
    virtual Vantle::Routine InitCoroutine();
    bool IsInitialized() const { return _isInitialized; }

    // Whether the player is asked to consent to the use of personal data.
    virtual bool SupportsGDPR() const { return false; }
    // Off while a match is being saved.
    virtual void SetSuspendEnabled([[maybe_unused]] bool enabled) {}
    virtual std::string PlatformBuildId() const { return ""; }
    virtual std::string PlatformBranchName() const { return ""; }
    virtual std::string AppDataPath() const;
    virtual std::string LogPath() const { return AppDataPath() + "/logs/"; }
    virtual bool IsPublicRelease() const;
    // A random id that stays with the device.
    virtual std::string GetDeviceId() const;

    virtual void OnFriendInvite(const std::string& id, User* localInvitedUser);
    const std::string& LastFriendInviteId() const { return _lastFriendInviteId; }
    User* LastFriendInviteUser() const { return _lastFriendInviteUser; }

protected:
    bool _isInitialized = false;

private:
    std::string _lastFriendInviteId;
    User* _lastFriendInviteUser = nullptr;
};

}  // namespace Veskaran::VantleCommon
