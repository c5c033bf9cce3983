#include "client/ui/mobile/MobileBehaviours.h"

#include "common/core/Platform.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;

SAVED_MEMBERS(MobileHeroShelfHider, Offset, HideDuration, ShowDuration)

void MobileHeroShelfHider::Slide(bool hides) {
    if (!Platform::IsMobilePlatform() || std::exchange(_isHidden, hides) == hides) return;
    if (!_initialPosition) _initialPosition = Transform().LocalPosition();
    const Vector2 offset = hides ? Offset.Scaled(Transform().LocalScale().XY()) : Vector2::Zero;
    _slide.Stop();
    _slide = Tween::To(Transform(), hides ? HideDuration : ShowDuration)
                 .LocalPosition(*_initialPosition + offset.AddZ(0))
                 .Ease(EaseType::QuartOut);
}

void MobileTouchRedirector::Redirect(std::function<void()> action) const {
    const bool isTouched = UIEvents::Hovered() == &SceneObject() || UIEvents::Selected() == &SceneObject();
    if (action && isTouched && Platform::IsMobilePlatform()) action();
}

}  // namespace Veskaran::QuorvelVantle
