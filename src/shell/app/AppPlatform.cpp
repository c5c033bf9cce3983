#include "shell/app/AppPlatform.h"

#include "common/core/Platform.h"
#include "common/util/Guid.h"
#include "persistence/SaveGame.h"
#include "shell/app/App.h"

namespace Veskaran::VantleCommon {

Vantle::Routine AppPlatform::InitCoroutine() {
    _isInitialized = true;
    co_return;
}

std::string AppPlatform::AppDataPath() const { return App::WorkingDir(); }

bool AppPlatform::IsPublicRelease() const {
    return !Common::Platform::IsQABuild() && !Common::Platform::IsEditor();
}

std::string AppPlatform::GetDeviceId() const {
    constexpr std::string_view Key = "DEVICE_ID";
    SaveGameRuntime& device = *SaveGame::DevicePrefs();
    if (!device.KeyExists(SaveGameCategory::Account, Key))
        device.SetString(SaveGameCategory::Account, Key, Common::NewGuid());
    return device.GetString(SaveGameCategory::Account, Key);
}

void AppPlatform::OnFriendInvite(const std::string& id, User* localInvitedUser) {
    _lastFriendInviteId = id;
    _lastFriendInviteUser = localInvitedUser;
    FriendInvite.Raise(id, localInvitedUser);
}

}  // namespace Veskaran::VantleCommon
