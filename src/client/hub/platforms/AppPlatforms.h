#pragma once

#include <functional>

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
    // The client of the service that tells where an installation came from. It starts only in a build whose
    // settings hold its key.
    inline static std::function<void(const std::string& developerKey, bool isDebug)> StartInstallAttribution;

    Vantle::Routine InitCoroutine() override;
    bool SupportsGDPR() const override { return true; }
    std::string PlatformBuildId() const override;

private:
    void OnPushNotification(const std::string& text);
};

}  // namespace Veskaran::QuorvelVantle
