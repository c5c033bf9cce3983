#pragma once

#include <optional>

#include "client/fx/PoseTransformTweenConfig.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Slides its object between a pose on the screen and one off it; also on the notices "OnShow" and "OnHide".
// Each change first completes the tweens that the object has. An action is kept, and runs again after later
// changes in the same direction that bring none.
class UIShowHidePoseTransformTween : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(State, int, OnScreen, OffScreen)

    State StartState = State::OnScreen;
    State CurrentState = State::OnScreen;
    PoseTransformTweenConfig OffscreenTweenConfig, OnscreenTweenConfig;

    // From the start pose, or else from off the screen. There is no tween from the pose that it is to reach.
    Vantle::Tween Show(Vantle::Tween::Callback onCompleteAction = nullptr,
                       std::optional<PoseTransform> startPose = std::nullopt);
    Vantle::Tween Show(const PoseTransform& startPose) { return Show(nullptr, startPose); }
    Vantle::Tween Hide(Vantle::Tween::Callback onCompleteAction = nullptr);
    void HideInstant() { Hide().Complete(); }

protected:
    void OnWake() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Enter(State state);

    SAVED_RECORD(UIShowHidePoseTransformTween)
};

}  // namespace Veskaran::QuorvelVantle
