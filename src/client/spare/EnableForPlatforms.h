#pragma once

#include <vector>

#include "common/core/Platform.h"
#include "stage/templates/Component.h"

// Each component decides once, when its object wakes, whether the object stays active.
namespace Veskaran::VantleCommon {

// The platform and the kind of screen must both be listed: ["DRMFree"] and ["Monitor"] for the desktop.
class EnableForPlatforms : public Vantle::SceneBehaviour {
public:
    std::vector<Common::PlatformType> Platforms;
    std::vector<Common::DeviceScreen> DeviceScreens;

    bool IsEnabledOnPlatform(Common::PlatformType platform) const;
    bool IsEnabledOnScreen(Common::DeviceScreen screen) const;

protected:
    void OnWake() override;

    SAVED_RECORD(EnableForPlatforms)
};

class EnableOnPS4 : public Vantle::SceneBehaviour {
protected:
    void OnWake() override { SceneObject().SetActive(Common::Platform::IsPS4()); }
};

class DisableOnPS4 : public Vantle::SceneBehaviour {
protected:
    void OnWake() override { SceneObject().SetActive(!Common::Platform::IsPS4()); }
};

}  // namespace Veskaran::VantleCommon
