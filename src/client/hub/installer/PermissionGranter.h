#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

// Asks Android for permissions, and hands each answer to whoever asked last.
class PermissionGranter {
public:
    INNER_ENUM(AndroidPermission, int, WRITE_EXTERNAL_STORAGE = 1, READ_EXTERNAL_STORAGE = 2,
               ACCESS_COARSE_LOCATION = 4)
    using Callback = std::function<void(const std::string& permissionName, bool wasGranted)>;

    // The system's side, which answers through OnAnswer. Without it everything is granted at once.
    inline static std::function<void(int permissions, const std::string& title,
                                     const std::string& description)>
        GrantPermissions;

    static void AskForPermissions(AndroidPermission permissions, Callback callback);
    // With an explanation for the player.
    static void AskForPermissions(AndroidPermission permissions, std::string title, std::string description,
                                  Callback callback);
    // Items such as "2:true", separated by commas. One that can't be read is logged and passed over.
    static void OnAnswer(std::string_view message);

private:
    static void Ask(AndroidPermission permissions, const std::string& title, const std::string& description,
                    Callback callback);

    inline static Callback _permissionRequestCallback;
};

}  // namespace Veskaran::VantleCommon
