#pragma once

#include "shell/app/AppPlatform.h"

namespace Veskaran::QuorvelVantle {

// The desktop edition. With "-cloud_folder PATH", saved games go to that folder instead of the device.
class AppPlatformLinux : public VantleCommon::AppPlatform {
public:
    Vantle::Routine InitCoroutine() override;
    bool SupportsGDPR() const override { return true; }
};

// Phones and tablets; the same flag stands in for their game service.
class AppPlatformAndroid : public VantleCommon::AppPlatform {
public:
    Vantle::Routine InitCoroutine() override;
    bool SupportsGDPR() const override { return true; }
    std::string PlatformBuildId() const override;

private:
    void OnPushNotification(const std::string& text);
};

}  // namespace Veskaran::QuorvelVantle
