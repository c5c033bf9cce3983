/*
 * Passes a permission request to the platform's hook and turns the textual answer into calls of
 * the asker's callback. Both public overloads end in Ask, which calls GrantPermissions or, where
 * no hook is set, feeds OnAnswer a grant written in the same format. There is a single static
 * callback, so a new request replaces that of an earlier one still waiting.
 */
#include "client/hub/installer/PermissionGranter.h"

#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/ParseNumber.h"

namespace Veskaran::VantleCommon {
namespace {

// The number is a set of bits: 3 gives the names of WRITE_EXTERNAL_STORAGE and
// READ_EXTERNAL_STORAGE, while 8 matches none and comes back as the text "8".
std::string NamesOfPermissions(int permissions) {
    std::vector<PermissionGranter::AndroidPermission> named =
        GetValues<PermissionGranter::AndroidPermission>();
    std::erase_if(named, [&](auto permission) { return (permissions & int(permission)) == 0; });
    return named.empty() ? std::to_string(permissions) : Common::Join(", ", named);
}

}  // namespace

void PermissionGranter::AskForPermissions(AndroidPermission permissions, Callback callback) {
    Ask(permissions, "", "", std::move(callback));
}

void PermissionGranter::AskForPermissions(AndroidPermission permissions, std::string title,
                                          std::string description, Callback callback) {
    if (!Log::CheckWarn(LogTag::None, !title.empty(), "title is empty")) title = "Permission required";
    if (!Log::CheckWarn(LogTag::None, !description.empty(), "description is empty"))
        description =
            "In the next window please give a permission to read files on your device so the game can access "
            "its data.";
    Ask(permissions, title, description, std::move(callback));
}

void PermissionGranter::Ask(AndroidPermission permissions, const std::string& title,
                            const std::string& description, Callback callback) {
    // Stored first, because without a hook the answer arrives within this very call.
    _permissionRequestCallback = std::move(callback);
    if (GrantPermissions)
        GrantPermissions(int(permissions), title, description);
    else
        OnAnswer(std::to_string(int(permissions)) + ":true");
}

void PermissionGranter::OnAnswer(std::string_view message) {
    for (const std::string_view item : Common::Split(message, ',')) {
        const std::vector<std::string_view> parts = Common::Split(item, ':');
        const std::optional<int> permission = Common::ParseNumber<int>(parts.front());
        // An item without a colon counts as refused: "2" gives "false", while "2: TRUE" gives
        // "true".
        const std::string word = parts.size() > 1 ? Common::ToLower(Common::Trim(parts[1])) : "false";
        if (!permission || (word != "true" && word != "false"))
            Log::Warn("The answer \"{0}\" names no permission", item);
        else if (const Callback callback = _permissionRequestCallback)
            callback(NamesOfPermissions(*permission), word == "true");
    }
}

}  // namespace Veskaran::VantleCommon
