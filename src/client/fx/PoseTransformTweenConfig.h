/*
 * Extends the tween settings with a goal: a local pose, whether it is relative, and a handler for
 * the end. The inherited Play calls the virtual MakeMainTweenConfig, so the pose and handler reach
 * the tween without further work by the caller.
 */
#pragma once

#include "client/fx/PoseTransform.h"
#include "client/fx/TweenConfig.h"

namespace Veskaran::QuorvelVantle {

// Tween settings with the local pose that they lead to.
class PoseTransformTweenConfig : public TweenConfig {
public:
    PoseTransformTweenConfig() = default;
    PoseTransformTweenConfig(float duration, Vantle::EaseType easeType, bool relative,
                             const PoseTransform& to, Vantle::Tween::Callback onComplete = nullptr)
        : TweenConfig(duration, easeType),
          Relative(relative),
          To(to),
          OnCompleteHandler(std::move(onComplete)) {}
    PoseTransformTweenConfig(const TweenConfig& conf, bool relative, const PoseTransform& to,
                             Vantle::Tween::Callback onComplete = nullptr)
        : PoseTransformTweenConfig(conf.Duration, conf.EaseType, relative, to, std::move(onComplete)) {}

    bool Relative = false;  // all three values are added to the present ones
    PoseTransform To;
    // Not among the saved members, so code has to set it; null by default.
    Vantle::Tween::Callback OnCompleteHandler;

    // Leaves out the target and Duration, which Play supplies when it starts the tween.
    Vantle::Tween MakeMainTweenConfig() const override;
    std::string ToString() const override;

    SAVED_RECORD(PoseTransformTweenConfig)
};

}  // namespace Veskaran::QuorvelVantle
