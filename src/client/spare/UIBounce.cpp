/*
 * Plays an endless sequence of bounce, return and pause, which StopBouncing ends by putting the
 * rest pose back.
 */
#include "client/spare/UIBounce.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(UIBounce, _bounceTween, _returnTween, _delay)

void UIBounce::StartBouncing() {
    if (IsBouncing()) return;
    // Taken only when nothing runs, or a pose from mid-bounce would become the rest.
    _rest = ToPose(Transform());
    _tweenChain = Tween::Sequence(this)
                      .Append(_bounceTween.Play(Transform()))
                      .Append(LocalPose(_returnTween.Play(Transform()), _rest))
                      .AppendDelay(_delay)
                      .Loops(Tween::Endless);
}

void UIBounce::StopBouncing() {
    if (!IsBouncing()) return;
    _tweenChain.Stop();
    _rest.ApplyToTransform(Transform());
}

}  // namespace Veskaran::QuorvelVantle
