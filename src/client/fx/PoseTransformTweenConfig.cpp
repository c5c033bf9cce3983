#include "client/fx/PoseTransformTweenConfig.h"

#include "common/text/Format.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(PoseTransformTweenConfig, TweenConfig, Relative, To)

// The smallest angles, so that a tilt of -5 degrees isn't reached by way of 355.
Vantle::Tween PoseTransformTweenConfig::MakeMainTweenConfig() const {
    return TweenConfig::MakeMainTweenConfig()
        .LocalPosition(To.Position)
        .LocalEulerAngles(Vantle::SmallestAngles(To.Rotation))
        .Scale(To.Scale)
        .Relative(Relative)
        .OnComplete(OnCompleteHandler);
}

std::string PoseTransformTweenConfig::ToString() const {
    return Common::Format("{0} [PoseTransformTweenConfig: Relative={1} To:{2}", TweenConfig::ToString(),
                          Relative, To.ToString());
}

}  // namespace Veskaran::QuorvelVantle
