#pragma once

#include "common/core/Platform.h"
#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

ENUM(BuildType, int, QA = 1, Marketing = 2, Release = 4)
ENUM_FLAGS(BuildType)

// In which kinds of build and on which platforms something is offered: everywhere, unless it says otherwise.
struct BuildAvailability {
    BuildType Types = BuildType(7);
    Common::ResourcePlatform Platforms = Common::ResourcePlatform(63);

    bool IsAvailable() const {
        return CalculateAvailability(Common::Platform::ResourcePlatform(), Common::Platform::IsMarketing(),
                                     Common::Platform::IsQABuild());
    }
    bool IsAvailableOnPlatform(Common::ResourcePlatform platform) const {
        return HasAll(Platforms, platform);
    }
    // A marketing build also offers what a release offers.
    bool CalculateAvailability(Common::ResourcePlatform platform, bool isMarketingBuild,
                               bool isQABuild) const;

    SAVED_RECORD(BuildAvailability)
};

}  // namespace Veskaran::QuorvelEngine
