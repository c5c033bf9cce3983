/*
 * Sets the object active or inactive when it wakes, by looking up the running platform and screen
 * in two lists.
 */
#include "client/spare/EnableForPlatforms.h"

#include "common/util/ListExtensions.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(EnableForPlatforms, Platforms, DeviceScreens)

bool EnableForPlatforms::IsEnabledOnPlatform(Common::PlatformType platform) const {
    return Common::Contains(Platforms, platform);
}

bool EnableForPlatforms::IsEnabledOnScreen(Common::DeviceScreen screen) const {
    return Common::Contains(DeviceScreens, screen);
}

void EnableForPlatforms::OnWake() {
    // An empty list matches nothing here, so leaving either one empty switches the object off
    // everywhere.
    SceneObject().SetActive(IsEnabledOnPlatform(Common::Platform::PlatformType()) &&
                            IsEnabledOnScreen(Common::Platform::DeviceScreen()));
}

}  // namespace Veskaran::VantleCommon
