#include "client/ui/UIShowHidePoseTransformTween.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIShowHidePoseTransformTween, StartState, OffscreenTweenConfig, OnscreenTweenConfig)

void UIShowHidePoseTransformTween::OnWake() {
    CurrentState = StartState;
    (StartState == State::OffScreen ? OffscreenTweenConfig : OnscreenTweenConfig)
        .To.ApplyToTransform(Transform());
}

void UIShowHidePoseTransformTween::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnShow") Show();
    if (notice == "OnHide") Hide();
}

void UIShowHidePoseTransformTween::Enter(State state) {
    CurrentState = state;
    Vantle::Tween::CompleteAll(Transform());
    Vantle::Tween::StopAll(Transform());
}

Vantle::Tween UIShowHidePoseTransformTween::Show(Vantle::Tween::Callback onCompleteAction,
                                                 std::optional<PoseTransform> startPose) {
    Enter(State::OnScreen);
    startPose.value_or(OffscreenTweenConfig.To).ApplyToTransform(Transform());
    if (onCompleteAction) OnscreenTweenConfig.OnCompleteHandler = onCompleteAction;
    if (!startPose || !startPose->IsEqual(OnscreenTweenConfig.To))
        return OnscreenTweenConfig.Play(Transform());

    if (onCompleteAction) onCompleteAction();
    return {};
}

Vantle::Tween UIShowHidePoseTransformTween::Hide(Vantle::Tween::Callback onCompleteAction) {
    Enter(State::OffScreen);
    if (onCompleteAction) OffscreenTweenConfig.OnCompleteHandler = std::move(onCompleteAction);
    return OffscreenTweenConfig.Play(Transform());
}

}  // namespace Veskaran::QuorvelVantle
