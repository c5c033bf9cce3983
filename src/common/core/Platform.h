#pragma once

#include "common/core/Enum.h"

namespace Veskaran::Common {

ENUM(PlatformType, int, Steam, DRMFree, PS4, XboxOne, iOS, Android)
// The order of the bits is not that of PlatformType.
ENUM(ResourcePlatform, int, Steam = 1, PS4 = 2, DRMFree = 4, XboxOne = 8, iOS = 16, Android = 32)
ENUM_FLAGS(ResourcePlatform)
ENUM(DeviceScreen, int, Phone, Tablet, Monitor)

constexpr bool IsMobile(PlatformType type) {
    return type == PlatformType::iOS || type == PlatformType::Android;
}
constexpr bool IsStandalone(PlatformType type) {
    return type == PlatformType::Steam || type == PlatformType::DRMFree;
}
constexpr bool IsConsole(PlatformType type) {
    return type == PlatformType::PS4 || type == PlatformType::XboxOne;
}
// No bit for a value that is no platform.
ResourcePlatform ToResourcePlatform(PlatformType type);

// The platform that this build is made for, and the kind of device on which it runs.
class Platform {
public:
    // The build's own, until somebody sets another.
    static Common::PlatformType PlatformType() { return _platformType; }
    static Common::ResourcePlatform ResourcePlatform() { return _resourcePlatform; }
    static void SetPlatform(Common::PlatformType type, Common::ResourcePlatform resourceType);

    static bool IsMobilePlatform() { return IsMobile(_platformType); }
    static bool IsStandalonePlatform() { return IsStandalone(_platformType); }
    static bool IsConsolePlatform() { return IsConsole(_platformType); }

    static bool IsPS4() { return _platformType == Common::PlatformType::PS4; }
    static bool IsXboxOne() { return _platformType == Common::PlatformType::XboxOne; }
    static bool IsAndroid() { return _platformType == Common::PlatformType::Android; }
    static bool IsiOS() { return _platformType == Common::PlatformType::iOS; }
    static bool IsIPhoneX();

    // Facts of this build.
    static constexpr bool IsQABuild() { return false; }
    static constexpr bool IsTesting() { return false; }
    static constexpr bool IsDebug() { return false; }
    static constexpr bool IsMarketingBuild() { return false; }
    static constexpr bool IsStandaloneWindows() { return false; }
    static constexpr bool IsStandaloneOSX() { return false; }
    static bool IsStandaloneLinux() { return IsStandalonePlatform(); }
    // There is no editor to run in.
    static constexpr bool IsEditor() { return false; }

    static bool IsMarketing();
    static bool UseHighQualityAtlases();
    static constexpr bool IsSupportedDevice() { return true; }

    // Asks the device afresh at each call.
    static Common::DeviceScreen DeviceScreen();
    static bool IsDeviceScreenPhone() { return DeviceScreen() == Common::DeviceScreen::Phone; }
    static bool IsDeviceScreenTablet() { return DeviceScreen() == Common::DeviceScreen::Tablet; }
    static bool IsDeviceScreenMonitor() { return DeviceScreen() == Common::DeviceScreen::Monitor; }

private:
    inline static Common::PlatformType _platformType = Common::PlatformType::DRMFree;
    inline static Common::ResourcePlatform _resourcePlatform = Common::ResourcePlatform::DRMFree;
};

}  // namespace Veskaran::Common
