#include "client/ui/Tweener.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(Tweener, StartPosition, EaseType, Duration)

void Tweener::OnWake() {
    _endPosition = Transform().Position();
    Transform().SetPosition(_endPosition + StartPosition);
}

Vantle::Tween Tweener::MoveTo(const Vantle::Vector3& position) {
    return Vantle::Tween::To(Transform(), Duration).Position(position).Ease(EaseType);
}

void Tweener::Play(Vantle::Tween::Callback onComplete) {
    if (!_tween) {
        Vantle::Tween::StopAll(Transform());
        _tween = MoveTo(_endPosition);
    }
    if (!_tween.IsComplete())
        _tween.OnComplete(std::move(onComplete)).Play();
    else if (onComplete)
        onComplete();
}

void Tweener::PlayBackwards(Vantle::Tween::Callback onComplete) {
    Reset();
    Vantle::Tween::StopAll(Transform());
    MoveTo(_endPosition + StartPosition).OnComplete(std::move(onComplete));
}

}  // namespace Veskaran::QuorvelVantle
