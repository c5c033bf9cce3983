#include "client/ui/UIShowHideTween.h"

#include <ranges>

#include "common/logging/Log.h"
#include "stage/tween/UITweener.h"

namespace Veskaran::QuorvelVantle {

using Vantle::UITweener;

SAVED_MEMBERS(UIShowHideTween, _showTweenGroup, _hideTweenGroup, _startVisible)

void UIShowHideTween::OnWake() {
    for (const auto& component : SceneObject().Components()) {
        auto* tweener = dynamic_cast<UITweener*>(component.get());
        if (!tweener) continue;
        tweener->SetEnabled(false);
        _tweens.emplace_back(tweener);
    }
    _hasGathered = true;
    Change(_startVisible, true);
}

void UIShowHideTween::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnShow") Show();
    if (notice == "OnHide") Hide();
}

void UIShowHideTween::Change(bool visible, bool instant) {
    if (IsVisible == visible && !instant) return;
    const int group = visible ? _showTweenGroup : _hideTweenGroup;
    DisableTween(visible ? _hideTweenGroup : _showTweenGroup);
    if (instant)
        SetToTweenEnd(group);
    else
        StartTween(group);
    IsVisible = visible;
}

void UIShowHideTween::DisableTween(int tweenGroup) {
    if (!CheckAwake("DisableTween")) return;
    for (UITweener* tweener : TweensOf(tweenGroup)) tweener->SetEnabled(false);
}

void UIShowHideTween::StartTween(int tweenGroup, std::function<void()> onCompleteAction) {
    if (!CheckAwake("StartTween")) return;
    const std::vector<UITweener*> tweeners = TweensOf(tweenGroup);
    // Backwards, so that the first has the last word on a value that several share.
    for (UITweener* tweener : std::views::reverse(tweeners)) tweener->Restart();
    if (!onCompleteAction) return;

    UITweener* longest = nullptr;
    for (UITweener* tweener : tweeners)
        if (tweener->Delay + tweener->Duration > (longest ? longest->Delay + longest->Duration : 0))
            longest = tweener;
    if (longest)
        longest->AddOnFinished(std::move(onCompleteAction));
    else
        onCompleteAction();
}

void UIShowHideTween::SetToTweenEnd(int tweenGroup) {
    if (!CheckAwake("SetToTweenEnd")) return;
    for (UITweener* tweener : TweensOf(tweenGroup)) {
        tweener->Sample(1, true);
        tweener->SetEnabled(false);
    }
}

bool UIShowHideTween::CheckAwake(std::string_view step) const {
    return Log::CheckWarn(LogTag::None, _hasGathered,
                          "Tried to call UIShowHideTween.{0} but _isAwake == false, on {1}", step,
                          SceneObject().Name());
}

std::vector<UITweener*> UIShowHideTween::TweensOf(int tweenGroup) const {
    std::vector<UITweener*> tweeners;
    for (const auto& tweener : _tweens)
        if (tweener && tweener->Group == tweenGroup) tweeners.push_back(tweener.Target());
    return tweeners;
}

}  // namespace Veskaran::QuorvelVantle
