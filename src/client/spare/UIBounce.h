#pragma once

#include "client/fx/PoseTransformTweenConfig.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Bounces its object to a pose and back, for as long as its owner wants.
class UIBounce : public Vantle::SceneBehaviour {
public:
    void StartBouncing();
    // Puts it at rest at once.
    void StopBouncing();
    bool IsBouncing() const { return _tweenChain.IsRunning(); }

private:
    PoseTransformTweenConfig _bounceTween;
    TweenConfig _returnTween;
    float _delay = 0.2f;  // between two bounces

    PoseTransform _rest;
    Vantle::Tween _tweenChain;

    SAVED_RECORD(UIBounce)
};

}  // namespace Veskaran::QuorvelVantle
