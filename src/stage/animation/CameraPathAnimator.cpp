/*
 * Moves an object along a curve while playing, with OnUpdate advancing the fraction and Seek
 * placing the object for it.
 */
#include "stage/animation/CameraPathAnimator.h"

#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Vantle {

SAVED_MEMBERS(CameraPathAnimator, AnimatedObject, Path, LookAt, Duration, Ease, PlayOnStart)

void CameraPathAnimator::Seek(float fraction) {
    _fraction = Clamp01(fraction);
    if (!AnimatedObject) return;
    const float time = Eased(Ease, _fraction);
    const Vector3 position = Path.At(time);
    const Vector3 heading = Path.At(time + 0.01f) - Path.At(time - 0.01f);
    const Vector3 sight = LookAt.At(time, position + heading.Normalized());
    AnimatedObject->SetPosition(Transform().TransformPoint(position));
    // A point at the position itself gives no direction to look in.
    if (sight != position) AnimatedObject->LookAt(Transform().TransformPoint(sight));
}

void CameraPathAnimator::OnUpdate() {
    if (!_isPlaying) return;
    Seek(Duration > 0 ? _fraction + Clock::DeltaTime() / Duration : 1);
    if (_fraction < 1) return;
    // Cleared before the event, so a handler can call Play again.
    _isPlaying = false;
    Finished.Raise();
}

}  // namespace Vantle
