/*
 * Decides whether something is offered in a given build; the platform is checked first.
 */
#include "data/BuildAvailability.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(BuildAvailability, Types, Platforms)

bool BuildAvailability::CalculateAvailability(Common::ResourcePlatform platform, bool isMarketingBuild,
                                              bool isQABuild) const {
    if (!IsAvailableOnPlatform(platform)) return false;
    // Marketing goes before QA: with Types = QA alone, a build that is both gets false.
    if (isMarketingBuild) return HasAny(Types, BuildType::Marketing | BuildType::Release);
    return HasAny(Types, isQABuild ? BuildType::QA : BuildType::Release);
}

}  // namespace Veskaran::QuorvelEngine
